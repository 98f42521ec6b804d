// The rules of a match: who has more gold when the time is over. Both phones count for themselves, so at 0:00 each says
// that its score is final, and waits for the other to say so.
#pragma once

#include "core/undo.h"
#include "core/xrandom.h"
#include "modes/challenge/challenge_mode.h"
#include "modes/match/match_bar.h"

class ChallengeMode106 : public ChallengeModeBase {
 public:
  static ChallengeMode106* Now();  // that is played or has just ended; or none

  enum class Outcome { None, Won, Lost, Draw, OtherLeft, LineBroke };
  struct Player {
    std::string name;
    int score = 0;
  };
  Outcome GetOutcome() const { return outcome_; }
  const Player& Me() const { return me_; }
  const Player& Other() const { return other_; }
  // At 0:00, and again before the result opens: nobody fights on, and nothing may cover it.
  engine::CallbackList<void()> OnStop;

  // --- what the line says ---
  void OtherEnded();
  void OtherLeft();
  void LineBroke();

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
  double SecondsLeft() const;
  void Step();
  void Compare();
  void Finish(Outcome outcome);

  engine::Ref<BattleMatchDefenceTime_ConditionCtrl> mCtrl_;
  std::optional<XRandom> mRandom_;
  int roomids_index_ = 0;  // which of the three lists of rooms
  Player me_, other_;
  bool meEnded_ = false, otherEnded_ = false;  // the score is final, and the other side has been told
  Outcome outcome_ = Outcome::None;
  double ends_ = 0;  // in real time: the other one does not wait for a phone in a pocket
  core::Undo clock_;
};
