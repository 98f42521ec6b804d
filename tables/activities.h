// Runs outside the chapters: activities by difficulty, challenges, and the rooms of both.
#pragma once

#include "tables/model.h"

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
  bool Unlock() const;  // the player's level is high enough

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

class Stage_Level_activityModel : public LocalModel<Stage_Level_activity> {
 public:
  // One activity: its difficulties, easiest id first.
  struct ActivityTypeData {
    int index = 0;  // its place among the activities
    int type = 0;
    std::vector<const Stage_Level_activity*> rows;

    const Stage_Level_activity* GetData(size_t index) const { return index < rows.size() ? rows[index] : nullptr; }
    int GetCount(size_t index) const { return index < rows.size() ? rows[index]->Number : 0; }
  };

  void Init() override;
  const std::vector<ActivityTypeData>& GetDifficults() const { return activities_; }  // by type
  const std::vector<const Stage_Level_activity*>& GetChallengeList() const { return challenges_; }

 private:
  std::vector<ActivityTypeData> activities_;
  std::vector<const Stage_Level_activity*> challenges_;
};

class Stage_Level_activitylevelModel : public LocalModel<Stage_Level_activitylevel> {
 public:
  int GetMaxLayer(int activityid) const;  // rooms of an activity
  int GetMaxLayer() const;                // of the one that is played
  // None when the activity has no such room.
  const Stage_Level_activitylevel* GetRoom(int activityid, int room) const;
};

}  // namespace TableTool
