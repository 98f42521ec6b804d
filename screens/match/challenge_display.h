// The displays of runs with a challenge: what a chapter has, and how the challenge stands.
#pragma once

#include "modes/match/match_bar.h"
#include "screens/battle/battle_level_ui.h"

// Darkness with a hole around the hero: as far as monsters are seen.
class ChallengeHideCtrl : public engine::Component {
 public:
  void AfterFrameStep() override;
};

class BattleChallengeUICtrl101 : public BattleLevelUICtrl {
 public:
  engine::Ref<engine::Object> parent;  // the challenge finds its texts below it
  void OnOpen() override;
  void Fields(engine::Fields& f) { BattleLevelUICtrl::Fields(f), f(FIELDS(parent)); }

 private:
  engine::Ref<engine::Object> dark_;
};

// In a match a dead hero always comes back, after ten seconds.
class BattleMatchDefenceTime_DeadCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child;
  engine::Ref<Label> Text_DeadTime;
  void SetTime(int seconds, engine::Callback<void()> callback);
  void Show(bool show);
  void Fields(engine::Fields& f) { f(FIELDS(child, Text_DeadTime)); }

 private:
  void Tick();
  int mCurrentTime_ = 0;
  engine::Callback<void()> mCallback_;
  core::Undo clock_;
};

class BattleMatchDefenceTimeCtrl : public BattleChallengeUICtrl101 {
 public:
  engine::Ref<BattleMatchDefenceTime_DeadCtrl> mDeadCtrl;
  engine::Ref<engine::Object> TimeUp;  // while the other one's last word is awaited
  void OnInit() override;
  void OnOpen() override;
  void OnClose() override;
  void OnHandleNotification(const Notification& notification) override;
  void Fields(engine::Fields& f) { BattleChallengeUICtrl101::Fields(f), f(FIELDS(mDeadCtrl, TimeUp)); }

 protected:
  bool CanPause() const override;

 private:
  void Revive();
  void Stop();
  core::Undo match_;  // what this match has begun
};
