// The rules of a match: who has more when the time is over.
#pragma once

#include "core/xrandom.h"
#include "modes/challenge/challenge_mode.h"
#include "modes/match/match_bar.h"

class ChallengeMode106 : public ChallengeModeBase {
 public:
  std::string GetSuccessString() const override;
  void SendEvent(std::string_view name, const std::any& body) override;
  std::any GetEvent(std::string_view name) override;

 protected:
  void OnInit() override;
  void OnStart() override;
  std::string GetRule() const override { return Say("match_rule"); }
  void ShowTime() override;
  void OnTimeUp() override;

 private:
  void SetSeed(int64_t seed);
  engine::Ref<BattleMatchDefenceTime_ConditionCtrl> mCtrl_;
  std::optional<XRandom> mRandom_;
  int roomids_index_ = 0;  // which of the three lists of rooms
};
