// Prints rows of the designers' tables as the game reads them. From the project's folder:
//   table                       every table and how many rows it has
//   table Equip_equip           all rows, one a line
//   table Equip_equip 1010201   one row, a column a line
#include <cstdio>

#include "engine/log.h"
#include "tables/csv.h"
#include "tables/pack.h"
#include "tables/registry.h"

int main(int count, char** arguments) {
  using namespace TableTool;
  Packed packed = PackTables("content/tables", "content/text");
  for (const std::string& mistake : packed.mistakes) std::fprintf(stderr, "%s\n", mistake.c_str());
  engine::SetLogOutput(true);
  LocalModelManager manager(TableFiles::InMemory(packed.files));
  std::string wanted = count > 1 ? arguments[1] : "", wantedKey = count > 2 ? arguments[2] : "";
  bool found = false;
  for (size_t i = 0; i < manager.Entries().size(); ++i) {
    const auto& entry = manager.Entries()[i];
    const TableModel& table = manager.At(i);
    if (wanted.empty()) std::printf("%6zu %s\n", table.Size(), entry.name);
    found |= wanted.empty();
    if (wanted != entry.name && wanted != entry.FileName()) continue;
    for (size_t r = 0; r < table.Size(); ++r) {
      if (!wantedKey.empty() && CellText(table.Columns()[0], table.Row(r)) != wantedKey) continue;
      found = true;
      for (const Column& column : table.Columns()) {
        std::string cell = CellText(column, table.Row(r));
        if (!wantedKey.empty()) {
          std::printf("%-20s %s\n", column.name, cell.c_str());
        } else if (!cell.empty() && cell != "0") {
          std::printf("%s=%s  ", column.name, cell.c_str());
        }
      }
      if (wantedKey.empty()) std::printf("\n");
    }
  }
  if (!found) std::fprintf(stderr, "there is no such table or row\n");
  return found ? 0 : 1;
}
