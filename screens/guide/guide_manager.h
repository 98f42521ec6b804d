// The tutorial, and the tours through the menu.
//
// A new player's first run is one of its own: in every room it goes a step on, writes a hint on the floor of the first
// three, and lets the display of the run say what belongs to that step. It also remembers which boss is still to be
// introduced, in any run: until the player has seen who it is, nobody begins to fight.
#pragma once

#include <map>
#include <set>

#include "battle/doors.h"
#include "core/ask.h"
#include "engine/object.h"
#include "engine/service.h"
#include "engine/ui/rect_transform.h"
#include "save/doors.h"

// A tour through the menu: a few buttons, one after the other, that the player is led to. Whoever shows such a button
// says so, and says when it was pressed; whoever is locked or hidden before a tour asks how far it is.
//
//   GuideManager::Get().mCard.GoNext(1, *Button_Card->GetObject().GetRect());
//   GuideManager::Get().mCard.CurrentOver(1);
//
// Nothing points at them yet, so no tour begins: the buttons are written down, as before the beginning of any.
class GuideUIBase {
 public:
  explicit GuideUIBase(LocalSave::Tours::Tour tour) : tour_(tour) {}
  LocalSave::Tours::State process() const { return core::Ask<LocalSave::Tours>().Process(tour_); }
  void GoNext(int index, engine::RectTransform& target);  // the first one stays as long as it is there
  void CurrentOver(int /*index*/) {}                      // only counts on the way

 private:
  LocalSave::Tours::Tour tour_;
  std::map<int, engine::Ref<engine::RectTransform>> mGuideList_;
};

class GuideManager : public engine::Service<GuideManager>,
                     core::Answers<battle::Guide>,
                     core::Answers<LocalSave::Guides> {
 public:
  explicit GuideManager(bool forNewPlayers) : bBattleNeedGuide(forNewPlayers) {}

  bool bBattleNeedGuide;  // the first run is still to be played; once it is not, it stays so
  int showBossId = 0;
  GuideUIBase mCard{LocalSave::Tours::Card}, mEquip{LocalSave::Tours::Equipment},
      mChallenge{LocalSave::Tours::Challenge}, mSuperSkill{LocalSave::Tours::SuperSkill},
      mChangeZorvik{LocalSave::Tours::HeroChange};

  void Init() override;  // the account has been read
  void FirstRunLearned() override;
  void ShowHint(engine::Object* on) override;  // a hand that taps there; others can be pressed, too
  bool GetNeedGuide() const override { return bBattleNeedGuide; }
  void GuideBattleNext() override;
  void RemoveLastGuide();

  void ShowBossInfo(int boss) override;
  void ForgetBossInfo() override { bBattleShowBossInfo_ = false, introduced_.clear(); }
  bool NeedShowBossInfo() const override { return bBattleShowBossInfo_; }
  void BossInfoSeen() { bBattleShowBossInfo_ = false; }

 private:
  engine::Object* GetGuideObj(int index) const;

  int guideStep_ = 0;
  engine::Ref<engine::Object> currentobj_, hint_;
  bool bBattleShowBossInfo_ = false;
  std::set<int> introduced_;  // in this room: who falls apart is not presented again in pieces
  int room_ = 0;
};
