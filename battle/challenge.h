// What a challenge lays over a run: a goal, usually against a clock, and restrictions. The run knows it by this; the
// kinds of challenges stand in modes/challenge/.
#pragma once

#include <any>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "engine/live.h"

namespace engine {
class Object;
}
namespace TableTool {
struct Stage_Level_activity;
}

namespace battle {

// A run without a challenge has these.
struct ChallengeRules {
  bool RecoverHP = true;       // the hero may regain hit points
  bool DropExp = true;         // monsters leave experience behind
  bool AttackEnable = true;    // the hero and its pets attack
  bool BombRunEnable = false;  // who stands still lays a bomb,
  float BombRunTime = 0.5f;    // one in so many seconds
  bool MonsterHide = false;    // monsters further away than this are not seen
  float MonsterHideRange = std::numeric_limits<float>::max();
};

class Challenge : public engine::Live {
 public:
  ChallengeRules rules;

  virtual void Init(const TableTool::Stage_Level_activity&) {}
  virtual void Start() {}                       // the display is there: clocks begin
  virtual void SetUIParent(engine::Object&) {}  // the part of the display that shows how it stands
  virtual void MonsterDead() {}                 // killed by the hero
  virtual std::string GetSuccessString() const { return {}; }
  virtual std::vector<std::string> GetConditions() const { return {}; }
  virtual void GetRewards() {}
  // Of the match: what is told, and what is asked, by name.
  virtual void SendEvent(std::string_view /*name*/, const std::any& /*body*/) {}
  virtual std::any GetEvent(std::string_view /*name*/) { return {}; }
};

}  // namespace battle
