// What falls, what boxes hold and what they cost.
#pragma once

#include "tables/record.h"

namespace TableTool {

// An entry is "type, id, min, max, weight" or "type, id, count".
struct Drop_Drop : LocalBean {
  int DropID = 0;
  std::string Notes;
  int DropType = 0;               // 1: each group with its chance; 2: the fixed list
  std::vector<std::string> Prob;  // one chance a group, in ten-thousandths
  std::vector<std::string> Rand1, Rand2, Rand3, Rand4, Rand5;
  std::vector<std::string> Fixed;

  void Columns(ColumnList& c) {
    c("DropID", DropID, As::Parsed)("Notes", Notes)("DropType", DropType, As::Parsed)("Prob", Prob)("Rand1", Rand1)(
        "Rand2", Rand2)("Rand3", Rand3)("Rand4", Rand4)("Rand5", Rand5)("Fixed", Fixed);
  }
};

// The boxes along the chapter road.
struct Box_ChapterBox : LocalBean {
  int ID = 0;                       // 1, 2, 3 … without a gap
  int Chapter = 0;                  // the overall room from which it opens
  std::vector<std::string> Reward;  // "type, id, count"

  void Columns(ColumnList& c) { c("ID", ID)("Chapter", Chapter)("Reward", Reward); }
};

// The large box of the shop, by chapter.
struct Box_SilverBox : LocalBean {
  int ID = 0;  // the chapter
  int Type = 0;
  std::vector<int> Price1;  // for one box, by how many were opened; the last price holds on
  std::vector<int> Price2;  // for ten
  int Price10 = 0, Time = 0;
  int SingleDrop = 0, GiftDrop = 0, PurpleDrop = 0;

  void Columns(ColumnList& c) {
    c("ID", ID)("Type", Type)("Price1", Price1)("Price2", Price2)("Price10", Price10)("Time", Time)(
        "SingleDrop", SingleDrop)("GiftDrop", GiftDrop)("PurpleDrop", PurpleDrop);
  }
};

// The normal box of the shop, by chapter.
struct Box_SilverNormalBox : LocalBean {
  int ID = 0;
  int Type = 0;
  std::vector<int> Price1, Price2;
  int Time = 0;
  int SingleDrop = 0;

  void Columns(ColumnList& c) {
    c("ID", ID)("Type", Type)("Price1", Price1)("Price2", Price2)("Time", Time)("SingleDrop", SingleDrop);
  }
};

struct Box_TimeBox : LocalBean {
  int ID = 0;  // the chapter
  int Time = 0;
  int DropId = 0;

  void Columns(ColumnList& c) { c("ID", ID)("Time", Time)("DropId", DropId); }
};

// A chain of drops that is walked row by row, so that luck has a script.
struct Drop_FakeDrop : LocalBean {
  int ID = 0;
  int DropID = 0;
  int RandNum = 0;   // rolls on this row
  int JumpDrop = 0;  // the row after it

  void Columns(ColumnList& c) { c("ID", ID)("DropID", DropID)("RandNum", RandNum)("JumpDrop", JumpDrop); }
};

struct Drop_Gold : LocalBean {
  int ID = 0;
  std::vector<std::string> GoldDropLevel;  // piles: "count, weight, min, max"

  void Columns(ColumnList& c) { c("ID", ID)("GoldDropLevel", GoldDropLevel); }
};

// What the idle harvest brings a minute, by the level of its talent card.
struct Drop_harvest : LocalBean {
  int ID = 0;
  int GoldDrop = 0;
  int EquipExp = 0;  // chance in ten-thousandths

  void Columns(ColumnList& c) { c("ID", ID)("GoldDrop", GoldDrop)("EquipExp", EquipExp); }
};

}  // namespace TableTool
