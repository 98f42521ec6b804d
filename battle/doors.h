// What the battle's rules ask of the rooms above. How doors work: core/ask.h.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "battle/battle_drop_data.h"
#include "battle/challenge.h"
#include "engine/callback.h"
#include "engine/math.h"

namespace TableTool {
struct Soldier_soldier;
}
class EntityBase;
namespace LocalSave {
struct EquipOne;
}
namespace engine {
class Object;
}

namespace battle {

// The other player of a match.
class Match {
 public:
  enum Message { eLearnSkill = 21, eDead, eReborn };
  virtual void Send(Message, int /*skill*/ = 0) {}
};

// The room; its cells and free places are GameLogic::Map().
class Room {
 public:
  virtual void MonsterDead(EntityBase&) {}
  virtual void BossEnded(EntityBase& /*lastPart*/) {}  // of one that splits, once nothing is left of it
  virtual void Changedrop() {}                         // the hero falls into the room again, in its other form
  virtual void PlayerMove() {}                         // the hero sets off,
  virtual void PlayerHitted(int64_t /*change*/) {}     // its hit points have changed,
  virtual void PlayerDead() {}                         // it has died,
  virtual void RunOver() {}                            // and does not rise again: the run is paid
  virtual engine::Object* GetMoveJoy() const { return nullptr; }  // the stick that moves it
  virtual bool IsBattleLoad() { return false; }     // another room follows; if none does, the run has just ended
  virtual void EnterDoor() {}                       // builds it
  virtual void CheckOpenDoor() {}                   // the last monster may be gone
  virtual bool IsCleared() const { return false; }  // it was, and nobody else is to come
  virtual bool IsDoorOpen() const { return false; }
  // Things to pick up, at most so far from there. They spring out of who has died when its body bursts.
  virtual void CreateGoods(engine::Vec3 /*position*/, const std::vector<BattleDropData>& /*list*/, int /*radius*/,
                           EntityBase* /*dead*/ = nullptr) {}
};

// What happens in a room while the fight goes on.
class Newcomers {
 public:
  // Summoned monsters, and the parts of one that splits, at a place on the ground; none without a template.
  virtual EntityBase* CreateEntityCall(int /*id*/, float /*x*/, float /*z*/) { return nullptr; }
  virtual EntityBase* CreateDivideEntity(int /*id*/, float /*x*/, float /*z*/) { return nullptr; }
  engine::CallbackList<void()> Event_Button1101;  // somebody steps on the room's floor button
  engine::CallbackList<void(int)> Event_Wave;     // another wave has begun: 1, 2 or 3; 0: there is none
};

// The hero's other form.
class Transformation {
 public:
  enum Energy { ATTACK, DAMAGE, FULL };
  virtual void AddEnergy(Energy) {}
  virtual void ClearEnergy() {}                         // a new run begins
  virtual bool IsChangeState() const { return false; }  // the hero has its other form
  virtual bool isfirstChange() const { return true; }
  virtual int64_t zorvikChangeMaxHp() const { return 0; }  // of the transformed hero, from its first time on
  virtual void SetZorvikChangeMaxHp(int64_t) {}            // that was the first time
  virtual int64_t playerChangeHp() const { return 0; }     // of the hero when it changed
  virtual int64_t playerChangeMaxHp() const { return 0; }
};

// What one monster leaves behind beside experience and hearts; some do while they are hit.
class DropBase : public engine::Live {
 public:
  virtual void Init(const TableTool::Soldier_soldier&, int64_t /*maxHP*/) {}
  virtual std::vector<BattleDropData> GetHittedList(int64_t /*change*/) { return {}; }
  virtual std::vector<BattleDropData> GetDropDead() { return {}; }
};
class Drops {
 public:
  enum Rule { DropDefault, DropGold, DropChallenge101 };
  virtual engine::Own<DropBase> Make(Rule) const { return engine::MakeOwn<DropBase>(); }
};

class Bullets {
 public:
  virtual void Prepare(int /*bullet*/, int /*count*/, bool /*hero*/) {}  // so many wait in the hero's or the other pool
  virtual void CreateSlopeBullet(EntityBase& /*owner*/, int /*bullet*/, engine::Vec3 /*from*/, engine::Vec3 /*to*/,
                                 int64_t /*attack*/) {}
};

// The screen around the battle.
class Stage {
 public:
  virtual void CameraPositionZero() {}
  // A curtain: what is done behind it, as it lifts, and when it is gone.
  virtual void ShowLoading(std::function<void()> covered, std::function<void()> lifts, std::function<void()> gone) {
    covered();
    lifts();
    gone();
  }
  virtual void ChooseSkill(int /*kind*/) {}                 // offers skills: 1 the first ones of a run
  virtual bool ChoiceWaits() const { return false; }        // a new level's skill is still to be chosen
  virtual void ShowReborn() {}                              // asks whether the hero is to come back to life
  virtual void SetDoubleClick(engine::Callback<void()>) {}  // what a double tap does from now on
};

// The kinds of challenges, by the number that an activity's row begins with.
class Challenges {
 public:
  virtual engine::Own<Challenge> Make(int /*mode*/) const { return {}; }
};

class Guide {
 public:
  virtual bool GetNeedGuide() const { return false; }  // the first run is to be the tutorial
  virtual void GuideBattleNext() {}                    // a room has been made
  virtual void ShowBossInfo(int /*boss*/) {}           // before its fight begins
  virtual void ForgetBossInfo() {}                     // the run was left before it was shown
  virtual bool NeedShowBossInfo() const { return false; }
};

}  // namespace battle
