// table_writer --in content/tables [--text content/text] --out DIR
// Makes the game's table files; says every mistake with its file and line.
#include <cstdio>
#include <cstring>

#include "tables/pack.h"

int main(int count, char** arguments) {
  std::string in, text, out;
  for (int i = 1; i + 1 < count; i += 2) {
    if (!std::strcmp(arguments[i], "--in")) in = arguments[i + 1];
    if (!std::strcmp(arguments[i], "--text")) text = arguments[i + 1];
    if (!std::strcmp(arguments[i], "--out")) out = arguments[i + 1];
  }
  if (in.empty() || out.empty()) {
    std::fprintf(stderr, "usage: table_writer --in content/tables [--text content/text] --out DIR\n");
    return 2;
  }
  TableTool::Packed packed = TableTool::PackTables(in, text);
  TableTool::WriteTables(packed, out);
  if (packed.written)
    for (const std::string& note : packed.notes) std::printf("%s\n", note.c_str());
  for (const std::string& mistake : packed.mistakes) std::fprintf(stderr, "%s\n", mistake.c_str());
  if (packed.written) std::printf("%d tables written\n", packed.written);
  return packed.mistakes.empty() ? 0 : 1;
}
