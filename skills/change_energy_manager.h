// The hero's other form. Striking and being struck fill a bar; with a full one the player may transform the hero. Then
// the bar drains, and at 0 the hero is human again, as healthy as it was.
//
// The display shows the bar and has the buttons. It is told of every change, and asks for the way back:
//
//   auto& energy = ChangeEnergyManager::Get();
//   energy.action = {this, &BattleLevelUICtrl::UpdateSlider};   // which calls energy.ChangeHuman()
//   if (energy.CanChange()) energy.ChangeZorvik();
#pragma once

#include "battle/doors.h"
#include "core/ask.h"
#include "engine/sequence.h"
#include "engine/service.h"

class ChangeEnergyManager : public engine::Live,
                            public engine::Service<ChangeEnergyManager>,
                            public core::Answers<battle::Transformation> {
 public:
  enum PlayerState { Normal, Change };
  using AddEnergyType = battle::Transformation::Energy;
  static constexpr int kAttackAddEnergy = 2, kDamageAddEnergy = 4, kSuperSkillCost = 40;
  static constexpr float MaxCollTime = 5;  // seconds between two super skills at least; each may take longer itself

  ChangeEnergyManager() { CloseOnClick(); }

  // --- the bar ---
  int MinEnergy = 0, MaxEnergy = 120;
  int UseEnergy = 4;     // a second, while transformed
  int SuperEnergy = 40;  // what the button of the super skill counts up to before that
  int Energy = 0;
  void AddEnergy(AddEnergyType type) override;
  void ReduceEnergy(int count);
  bool EnergyFull() const { return Energy >= MaxEnergy; }
  bool SuperEnergyFull() const { return Energy >= SuperEnergy; }

  // --- the form ---
  PlayerState playerState = Normal;
  bool IsChangeState() const override { return playerState == Change; }
  bool CanChange() const;                                   // the bar is full, and it is a living human
  void ChangeZorvik();                                      // if it can
  void ChangeHuman();                                       // if it is transformed and the bar is empty
  void Revived() { playerChangeHp_ = playerChangeMaxHp_; }  // whichever form has risen, the human is whole, too
  bool releaseWillKill = false;                             // the hero's next bullet is the one that kills

  // --- the super skill ---
  float SuperSkillCollTime() const;  // seconds until its button works again
  bool CanUseSuperSkill() const;
  bool SuperSkillCollDown() const { return SuperSkillCollTime() <= 0; }
  void CloseOnClick();       // it was used
  void SetSuperSkillTime();  // and paid for, which is free while transformed
  float currrentSuperEngryFillOut() const;
  float currrentTimeFillOut() const;

  // --- who shows it ---
  engine::Callback<void()> action;                     // the energy has changed
  engine::Callback<void()> action1;                    // the hero transforms
  engine::Callback<void(bool)> updateSuperSkillEngry;  // it has done so, or is human again

  // --- the end of a run ---
  void ClearEnergy() override;  // the next one begins with nothing; a body that stands there stays as it is
  void LeaveBattle();           // the player goes home, and may still change its mind: the hero is human again first

 private:
  bool isfirstChange() const override { return zorvikChangeMaxHp_ == 0; }
  int64_t zorvikChangeMaxHp() const override { return zorvikChangeMaxHp_; }
  void SetZorvikChangeMaxHp(int64_t value) override { zorvikChangeMaxHp_ = value; }
  int64_t playerChangeHp() const override { return playerChangeHp_; }
  int64_t playerChangeMaxHp() const override { return playerChangeMaxHp_; }

  int64_t playerChangeHp_ = 0, playerChangeMaxHp_ = 0;  // of the human, when it transformed
  int64_t zorvikChangeMaxHp_ = 0;                       // of the other one, from its first time in a run on
  float superSkillUsed_ = 0;                            // when
  engine::Ref<engine::Sequence> drain_;
};
