// What an achievement asks of the runs that are made for it. Its row names one of six conditions and gives it texts as
// arguments, of which the first is the goal.
//
//   AchieveCondition condition(id);
//   condition.GetConditionString();     "Win within 4 min"
//   condition.GetBattleString();        "01:20/04:00", while its run lasts
#pragma once

#include <array>
#include <string>

#include "core/ask.h"
#include "save/doors.h"

class BattleModuleData;

class AchieveCondition {
 public:
  struct Kind;
  explicit AchieveCondition(int achieveid);  // what its row lacks counts as 0, and is reported

  bool Known() const { return kind_; }  // there is a condition of that kind
  std::string GetName() const;
  std::string GetConditionString() const;
  int GetMax() const;  // the goal
  int GetCurrent() const;

  // --- of the run that is played ---
  void Excute() const;    // it has ended: what it has brought is added
  bool HasLimit() const;  // a run counts as one, if at all; otherwise everybody that it has beaten does
  bool IsFinish() const;  // the limit holds so far
  std::string GetBattleMaxString() const;  // the limit; empty without
  int GetBattleValue() const;              // what has been used of it; without one, how far the achievement has come
  std::string GetBattleString() const;     // both

 private:
  int id_;
  const Kind* kind_ = nullptr;
  std::array<int, 3> n_{};  // the arguments
};

// Measures a run that has ended.
class AchieveConditions : core::Answers<LocalSave::AchieveConditions> {
  bool Excute(LocalSave::AchieveDataOne& one) override;
};
