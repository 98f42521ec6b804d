// The tutorial, and the tours through the menu.
//
// A new player's first run is one of its own: each room is a step, with a hint on the floor of the first three, and the
// display of the run says what belongs to that step. Who loses it plays it again, also after a restart, until the
// second level is reached. It also remembers which boss is still to be introduced, in any run: until the player has
// seen who it is, nobody begins to fight.
#pragma once

#include <set>

#include "battle/doors.h"
#include "battle/game_logic.h"
#include "core/ask.h"
#include "engine/object.h"
#include "engine/service.h"
#include "screens/guide/tour.h"

class GuideManager : public engine::Service<GuideManager>,
                     core::Answers<battle::Guide>,
                     core::Answers<LocalSave::Guides>,
                     core::Answers<LocalSave::Tours> {
 public:
  explicit GuideManager(bool forNewPlayers) : bBattleNeedGuide(forNewPlayers), leads(forNewPlayers) {}

  bool bBattleNeedGuide;  // the first run is still to be learned from; once it is not, it stays so for this player
  bool leads;             // a hand shows the way through the menu
  int showBossId = 0;
  double learned = -1e9;  // in real time: the last step of a tour was done, and what it has brought is to be seen
  GuideUIBase mCard{Card}, mEquip{Equipment}, mChallenge{Challenge}, mSuperSkill{SuperSkill}, mChangeZorvik{HeroChange};

  State Process(Tour tour) const override { return parts_[tour]->process(); }
  void StartGuide(Tour tour) override;
  bool CheckGuide();                 // the main window stands alone: begins a tour that is due, one at a time
  bool Guides() const;               // a tour is on its way
  engine::Object* PointsAt() const;  // its hand, or none

  void Init() override;  // the account has been read
  void Forget() override;
  void FirstRunLearned() override;
  void ShowHint(engine::Object* on) override;  // a hand that taps there; others can be pressed, too
  // Wanted bosses, trophies, events and matches have rooms of their own, also for who has not learned all yet.
  bool GetNeedGuide() const override;
  void GuideBattleNext() override;
  void RemoveLastGuide();
  void DeInit();

  void ShowBossInfo(int boss) override;
  void ForgetBossInfo() override { bBattleShowBossInfo_ = false, introduced_.clear(); }
  bool NeedShowBossInfo() const override { return bBattleShowBossInfo_; }
  void BossInfoSeen() { bBattleShowBossInfo_ = false; }

 private:
  void CheckFirstRun();
  engine::Object* GetGuideObj(int index) const;

  GuideUIBase* const parts_[5] = {&mCard, &mEquip, &mChallenge, &mSuperSkill, &mChangeZorvik};  // as Tour counts them

  engine::Ref<engine::Object> currentobj_, hint_;
  bool bBattleShowBossInfo_ = false;
  std::set<int> introduced_;  // in this room: who falls apart is not presented again in pieces
  int room_ = 0;
};
