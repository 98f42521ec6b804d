// Turns the designers' tables into the files that the game reads.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "tables/files.h"

namespace TableTool {

struct Packed {
  std::vector<std::string> mistakes;  // "file:line: what"; with any of them nothing is written
  std::vector<std::string> notes;
  std::map<std::string, std::string> files;  // "ExcelData/Exp_exp": its bytes
  int written = 0;                           // files that changed
};

// Each table from "{tables}/{file}.csv" (or several "{file}.{part}.csv"), the language table from "{texts}/*.csv".
// Curves are in "{tables}/curves.txt". Tables without a CSV become empty ones.
Packed PackTables(const std::string& tables, const std::string& texts);
// Writes "{out}/ExcelData/{file}.bytes" and "{out}/JsonCfg/{file}.json"; files that would not change are left alone.
void WriteTables(Packed& packed, const std::string& out);

// For tests: the tables that are given as CSV, by file ("Exp_exp"); the others are empty. Throws what is wrong.
TableFiles TablesFromCsv(const std::map<std::string, std::string>& tables);

}  // namespace TableTool
