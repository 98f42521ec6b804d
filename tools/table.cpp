// Prints rows of the tables as the game reads them.
//   table DIR                 every table and how many rows it has
//   table DIR Equip_equip     all rows, one a line
//   table DIR Equip_equip 1010201
#include <cstdio>
#include <cstring>

#include "engine/log.h"
#include "tables/csv.h"
#include "tables/registry.h"

int main(int count, char** arguments) {
  using namespace TableTool;
  if (count < 2) {
    std::fprintf(stderr, "usage: table DIR [TABLE [KEY]]   (DIR holds ExcelData and JsonCfg)\n");
    return 2;
  }
  engine::SetLogOutput(true);
  LocalModelManager manager(TableFiles::InFolder(arguments[1]));
  bool found = false;
  for (size_t i = 0; i < manager.Tables().size(); ++i) {
    const auto& entry = manager.Tables()[i];
    if (count == 2) {
      std::printf("%6zu %s\n", manager.At(i).Size(), entry.name);
      found = true;
    }
    if (count == 2 || (std::strcmp(arguments[2], entry.name) && std::strcmp(arguments[2], entry.FileName()))) continue;
    const TableModel& table = manager.At(i);
    for (size_t r = 0; r < table.Size(); ++r) {
      std::string key = CellText(table.Columns()[0], table.Row(r));
      if (count > 3 && key != arguments[3]) continue;
      found = true;
      for (const Column& column : table.Columns()) {
        std::string cell = CellText(column, table.Row(r));
        if (count > 3) {
          std::printf("%-20s %s\n", column.name, cell.c_str());
        } else if (!cell.empty() && cell != "0") {
          std::printf("%s=%s  ", column.name, cell.c_str());
        }
      }
      std::printf("\n");
    }
  }
  if (!found) std::fprintf(stderr, "there is no such table or row\n");
  return found ? 0 : 1;
}
