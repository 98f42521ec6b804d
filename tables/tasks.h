// Achievements and daily tasks.
#pragma once

#include <map>

#include "tables/model.h"
#include "tables/reward.h"

namespace TableTool {

struct Achieve_Achieve : LocalBean {
  int ID = 0;
  int Index = 0;  // place in the lists
  int Stage = 0;
  int GlobalType = 0;
  int UnlockType = 0, ShowTypeArgs = 0;
  int CondType = 0;  // the rule "AchieveCondition{CondType}"
  std::vector<std::string> CondTypeArgs;
  // "1:500" is 500 gold.
  std::vector<std::string> Rewards;  // currencies: "id:count"

  bool IsGlobal() const { return GlobalType == 1; }
  // Reads the texts anew at each call, and reports the bad ones each time.
  std::vector<DropData> GetRewards() const;

  void Columns(ColumnList& c) {
    c("ID", ID)("Index", Index)("Stage", Stage)("GlobalType", GlobalType)("UnlockType", UnlockType)(
        "ShowTypeArgs", ShowTypeArgs)("CondType", CondType)("CondTypeArgs", CondTypeArgs)("Rewards", Rewards);
  }
};

// Keeps the ids by stage beside the rows. Init fills the lists; before that GetStageList finds
// nothing and gives an empty one.
class Achieve_AchieveModel : public LocalModel<Achieve_Achieve> {
 public:
  void Init() override;
  // The list belongs to the model, so the reference must not be kept longer than that.
  const std::vector<int>& GetStageList(int stageid, bool haveglobal) const;  // ids, in the order of the table
  int GetStage(int id) const;                                                // 0 without a row

 private:
  // By Stage. Global ones are in all_ alone; an id in local_ is in all_ as well.
  std::map<int, std::vector<int>> all_, local_;
};

struct DailyTask : LocalBean {
  int ID = 0;
  int Type = 0;
  int Amount = 0;
  std::string Desp;  // text id

  void Columns(ColumnList& c) {
    c("ID", ID, As::Parsed, "TaskID")("Type", Type, As::Parsed, "TaskType")("Amount", Amount, As::Parsed, "TaskAmount")(
        "Desp", Desp, As::Usual, "TaskDesp");
  }
};

}  // namespace TableTool
