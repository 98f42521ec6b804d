// The tutorial. A new player's first run is one of its own: in every room it goes a step on, writes a hint on the floor
// of the first three, and lets the display of the run say what belongs to that step. It also remembers which boss is
// still to be introduced, in any run: until the player has seen who it is, nobody begins to fight.
#pragma once

#include <set>

#include "battle/doors.h"
#include "core/ask.h"
#include "engine/object.h"
#include "engine/service.h"
#include "save/doors.h"

class GuideManager : public engine::Service<GuideManager>,
                     core::Answers<battle::Guide>,
                     core::Answers<LocalSave::Guides> {
 public:
  explicit GuideManager(bool forNewPlayers) : bBattleNeedGuide(forNewPlayers) {}

  bool bBattleNeedGuide;  // the first run is still to be played; once it is not, it stays so
  int showBossId = 0;

  void Init() override;  // the account has been read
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
  engine::Ref<engine::Object> currentobj_;
  bool bBattleShowBossInfo_ = false;
  std::set<int> introduced_;  // in this room: who falls apart is not presented again in pieces
  int room_ = 0;
};
