// Achievements and daily tasks.
#pragma once

#include "tables/record.h"

namespace TableTool {

struct Achieve_Achieve : LocalBean {
  int ID = 0;
  int Index = 0;  // place in the lists
  int Stage = 0;
  int GlobalType = 0;
  int UnlockType = 0, ShowTypeArgs = 0;
  int CondType = 0;  // the rule "AchieveCondition{CondType}"
  std::vector<std::string> CondTypeArgs;
  std::vector<std::string> Rewards;  // currencies: "id:count"

  bool IsGlobal() const { return GlobalType == 1; }

  void Columns(ColumnList& c) {
    c("ID", ID)("Index", Index)("Stage", Stage)("GlobalType", GlobalType)("UnlockType", UnlockType)(
        "ShowTypeArgs", ShowTypeArgs)("CondType", CondType)("CondTypeArgs", CondTypeArgs)("Rewards", Rewards);
  }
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
