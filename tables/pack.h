// Turns the designers' tables into the files that the game reads.
#pragma once

#include <string>
#include <vector>

namespace TableTool {

struct Packed {
  std::vector<std::string> mistakes;  // "file:line: what"; with any of them nothing is written
  std::vector<std::string> notes;
  int written = 0;  // files that changed
};

// From "{tables}/{file}.csv" (or several "{file}.{part}.csv") to "{out}/ExcelData/{file}.bytes" and
// "{out}/JsonCfg/{file}.json". Curves are in "{tables}/curves.txt", the texts of the language table in "{texts}/*.csv".
// Tables without a CSV become empty ones; files that would not change are left alone.
Packed PackTables(const std::string& tables, const std::string& texts, const std::string& out);

}  // namespace TableTool
