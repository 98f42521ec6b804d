// Things that lie in rooms.
#pragma once

#include "tables/record.h"

namespace TableTool {

struct Goods_goods : LocalBean {
  int GoodID = 0;
  std::string Notes;
  int GoodsType = 0;
  int Ground = 0;
  std::string DropSound;
  int GetSound = 0;
  int SizeX = 0, SizeY = 0;  // cells
  float OffsetX = 0, OffsetY = 0;
  std::vector<std::string> Args;  // modifiers

  void Columns(ColumnList& c) {
    c("GoodID", GoodID)("Notes", Notes)("GoodsType", GoodsType)("Ground", Ground)("DropSound", DropSound)(
        "GetSound", GetSound)("SizeX", SizeX)("SizeY", SizeY)("OffsetX", OffsetX)("OffsetY", OffsetY)("Args", Args);
  }
};

// What changes the hero who takes it.
struct Goods_food : LocalBean {
  int GoodID = 0;
  std::string Notes;
  std::string DropSound;
  int GetSound = 0;
  std::vector<std::string> Values;  // modifiers

  void Columns(ColumnList& c) {
    c("GoodID", GoodID)("Notes", Notes)("DropSound", DropSound)("GetSound", GetSound)("Values", Values);
  }
};

}  // namespace TableTool
