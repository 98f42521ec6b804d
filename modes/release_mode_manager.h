// A run from its first room to its end: makes the hero and its stick, chooses the sequence of rooms by the mode, and
// answers what the battle asks of the room.
//
//   GameLogic::Release()->Mode().Init();    // the battle window is open; BattleModuleData knows which run
//   GameLogic::Release()->Release();        // its display closes
//   BattleModuleData::Get().PutBack();      // the window has closed
#pragma once

#include "battle/doors.h"
#include "core/ask.h"
#include "modes/dead_good_mgr.h"
#include "modes/room_generate_base.h"

class EntityHero;

class ReleaseModeManager : public engine::Live, core::Answers<battle::Room> {
 public:
  bool Init();  // false, and a report, for a mode that has no rooms
  RoomGenerateBase* RoomGenerate() const { return roomGenerate_.get(); }  // none before the first room
  void LeaveRoom();                                                       // what lay about in it goes
  void KeepRun();  // something has changed that the run's record is to know; see RoomGenerateBase
  void PutAway();

  engine::Ref<engine::Object> goodsParent;  // of what is dropped in the room
  void TakeDropped();                       // the hero has all that would come to it

  // --- battle::Room ---
  void MonsterDead(EntityBase& entity) override;
  void BossEnded(EntityBase& lastPart) override;
  void Changedrop() override;
  void PlayerMove() override;
  void PlayerHitted(int64_t change) override;
  void PlayerDead() override;
  void RunOver() override;
  bool IsBattleLoad() override { return roomGenerate_ && roomGenerate_->IsBattleLoad(); }
  void EnterDoor() override;
  void CheckOpenDoor() override;
  bool IsCleared() const override;
  bool IsDoorOpen() const override { return roomGenerate_ && roomGenerate_->IsDoorOpen(); }
  void CreateGoods(engine::Vec3 position, const std::vector<BattleDropData>& list, int radius,
                   EntityBase* dead = nullptr) override;
  engine::Object* GetMoveJoy() const override { return moveJoy_.get(); }

 private:
  EntityHero* LoadingModel();
  void Ended() override;

  engine::Ref<engine::Object> moveJoy_;
  DeadGoodMgr mDeadGoodMgr_;
  engine::Own<RoomGenerateBase> roomGenerate_;
};
