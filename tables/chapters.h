// The chapters and their rooms.
#pragma once

#include "tables/record.h"

namespace TableTool {

struct Stage_Level_stagechapter : LocalBean {
  int ID = 0;  // 100 + chapter
  std::string Notes;
  int TiledID = 0;                         // map folder
  int GameType = 0;                        // 1: rooms fill in waves
  std::vector<int> GameArgs;               // then: waves and their seconds in a normal room, the same in a boss room
  std::vector<std::string> StyleSequence;  // one style for ten rooms, again from the start after the last
  std::string StageLevel, OpenCondition;
  int ArgsOpen = 0;  // the room of the chapter before that opens this one
  float GoldRate = 0;
  int EquipDropID = 0;  // first row of the chapter's Drop_FakeDrop chain; 0 for none
  int EquipProb = 0;
  float IntegralRate = 0;
  int ExpBase = 0, ExpAdd = 0;        // for a run, and for each room of it
  std::vector<std::string> GoldTurn;  // turntable prizes: "kind, amount"
  std::vector<int> DropAddCond;       // first and last room that may bring a bonus
  int DropAddProb = 0;                // percent
  int AdProb = 0;
  std::vector<std::string> AdTurn;
  std::vector<std::string> ScrollRate, ScrollRateBoss;  // equipment experience: "count, weight, min, max"

  void Columns(ColumnList& c) {
    c("ID", ID)("Notes", Notes)("TiledID", TiledID)("GameType", GameType)("GameArgs", GameArgs)(
        "StyleSequence", StyleSequence)("StageLevel", StageLevel)("OpenCondition", OpenCondition)("ArgsOpen", ArgsOpen)(
        "GoldRate", GoldRate)("EquipDropID", EquipDropID)("EquipProb", EquipProb)("IntegralRate", IntegralRate)(
        "ExpBase", ExpBase)("ExpAdd", ExpAdd)("GoldTurn", GoldTurn)("DropAddCond", DropAddCond)(
        "DropAddProb", DropAddProb)("AdProb", AdProb)("AdTurn", AdTurn)("ScrollRate", ScrollRate)("ScrollRateBoss",
                                                                                                  ScrollRateBoss);
  }
};

// A room of a chapter; its number is its place in the table.
struct Stage_Level_chapter : LocalBean {
  using Key = std::string_view;
  std::string RoomID, Notes;
  std::vector<std::string> Attributes;     // modifiers of the monsters
  std::vector<std::string> MapAttributes;  // of goods and traps
  int64_t StandardDefence = 0;
  std::vector<std::string> RoomIDs;   // maps, one is drawn
  std::vector<std::string> RoomIDs1;  // those of the first visit, if any

  void Columns(ColumnList& c) {
    c("RoomID", RoomID)("Notes", Notes)("Attributes", Attributes)("MapAttributes", MapAttributes)(
        "StandardDefence", StandardDefence)("RoomIDs", RoomIDs)("RoomIDs1", RoomIDs1);
  }
};

// The one chapter whose file has no notes.
struct Stage_Level_chapter4 : Stage_Level_chapter {
  void Columns(ColumnList& c) {
    c("RoomID", RoomID)("Attributes", Attributes)("MapAttributes", MapAttributes)("StandardDefence", StandardDefence)(
        "RoomIDs", RoomIDs)("RoomIDs1", RoomIDs1);
  }
};

}  // namespace TableTool
