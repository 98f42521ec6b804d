// Tables as people write them: the first line names the columns, lists have | between their elements, lines that begin
// with # are comments, columns that are left out keep their defaults. In lists 3x5 stands for 5|5|5, and 0x5 for
// nothing.
//
// Numbers in braces follow a rule (formula.h); they may use n and, by name, the row's cells further to the left. A key
// such as "{101..160}" or "A{1..12:D3}" stands for that many rows and n counts through them. A key with a + before it
// changes the row of that key above: only what it fills in.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "tables/formula.h"
#include "tables/model.h"

namespace TableTool {

struct CsvFile {
  std::string name;  // for messages
  std::string text;
};

// Fills the table from all files, one after the other. Answers every mistake as "file:line: what"; the table is only
// good without any. `notes` gets what is worth knowing. Without formulas braces are braces.
std::vector<std::string> ReadCsv(const std::vector<CsvFile>& files, const Formulas* formulas, TableModel& table,
                                 std::vector<std::string>* notes = nullptr);

// One cell. Setting it answers what is wrong, empty for nothing.
std::string CellText(const Column& column, const void* row);
std::string SetCell(const Column& column, void* row, std::string_view text);

}  // namespace TableTool
