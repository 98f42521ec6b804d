// Single numbers that tune the game.
#pragma once

#include "tables/record.h"

namespace TableTool {

struct Config_config : LocalBean {
  int ID = 0;
  std::string Notes;
  float Value = 0;

  void Columns(ColumnList& c) { c("ID", ID)("Notes", Notes)("Value", Value); }
};

}  // namespace TableTool
