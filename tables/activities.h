// Runs outside the chapters: activities by difficulty, challenges, and the rooms of both.
#pragma once

#include "tables/record.h"

namespace TableTool {

struct Stage_Level_activity : LocalBean {
  int ID = 0;         // below 2000 a difficulty of an activity, from 2101 without a gap the challenges
  int Type = 0;       // GameMode
  std::string Notes;  // the name as shown
  int Difficult = 0;
  std::string StageLevel;  // what the ids of its rooms begin with
  int MaxLayer = 0;
  std::vector<std::string> StyleSequence;
  int LevelCondition = 0;  // player level
  std::vector<int> TimeCondition;
  int Number = 0;  // runs
  std::vector<int> Power, Price;
  float GoldRate = 0;
  int EquipDropID = 0, EquipProb = 0;
  float IntegralRate = 0;
  std::vector<int> Reward;        // type, id, count
  std::vector<std::string> Args;  // of a challenge: "mode:data", then conditions "number:argument"
  std::string StandardRoom;
  float Integral_Ratio = 0;
  int ExpBase = 0, ExpAdd = 0;

  int GetMode() const { return Type; }

  void Columns(ColumnList& c) {
    c("ID", ID)("Type", Type)("Notes", Notes)("Difficult", Difficult)("StageLevel", StageLevel)("MaxLayer", MaxLayer)(
        "StyleSequence", StyleSequence)("LevelCondition", LevelCondition)("TimeCondition", TimeCondition)(
        "Number", Number)("Power", Power)("Price", Price)("GoldRate", GoldRate)("EquipDropID", EquipDropID)(
        "EquipProb", EquipProb)("IntegralRate", IntegralRate)("Reward", Reward)("Args", Args)(
        "StandardRoom", StandardRoom)("Integral_Ratio", Integral_Ratio)("ExpBase", ExpBase)("ExpAdd", ExpAdd);
  }
};

struct Stage_Level_activitylevel : LocalBean {
  using Key = std::string_view;
  std::string RoomID;  // StageLevel and the room's number with three digits
  std::string Notes;
  std::vector<std::string> Attributes, MapAttributes;
  int64_t StandardDefence = 0;
  std::vector<std::string> RoomIDs, RoomIDs1, RoomIDs2;  // maps; the match mode draws which list
  std::vector<std::string> Args;

  void Columns(ColumnList& c) {
    c("RoomID", RoomID)("Notes", Notes)("Attributes", Attributes)("MapAttributes", MapAttributes)(
        "StandardDefence", StandardDefence)("RoomIDs", RoomIDs)("RoomIDs1", RoomIDs1)("RoomIDs2", RoomIDs2)("Args",
                                                                                                            Args);
  }
};

}  // namespace TableTool
