/*
 * Sets up a run and then stands between the battle and its rooms. Init chooses the sequence of
 * rooms by mode, clears the last run's data, makes the hero, restores the saved record and starts
 * the first room. From then on events and questions about the room are passed to roomGenerate_;
 * while there is none, the events are ignored and the yes-or-no questions answered with false.
 * Ended lets go of the drops and then of the rooms.
 */
#include "modes/release_mode_manager.h"

#include "actors/camera_control.h"
#include "actors/entity_hero.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/hold_manager.h"
#include "battle/release_manager.h"
#include "battle/self_attribute_data.h"
#include "core/ask.h"
#include "core/game_tools.h"
#include "core/report.h"
#include "engine/template.h"
#include "media/resource_manager.h"
#include "modes/activity_rooms.h"
#include "modes/food_base.h"
#include "modes/game_form_manager.h"
#include "modes/hero_drop_ctrl.h"
#include "modes/match/match_rooms.h"
#include "modes/room_generate_level.h"
#include "modes/run_prize.h"
#include "save/battle_in.h"
#include "ui/window_ui.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Object;

namespace {

constexpr int kHero = 1001;
constexpr float kAboveTheRoom = 1000, kSmall = 0.7f;  // where it waits; what dodges bombs

engine::Own<RoomGenerateBase> MakeRooms(int mode) {
  if (core::Ask<battle::Guide>().GetNeedGuide()) return MakeGuideRooms();  // before any other run
  if (mode == GameMode::eLevel) return engine::MakeOwn<RoomGenerateLevel>();
  if (mode == GameMode::eMatchDefenceTime) return MakeMatchRooms();
  return MakeActivityRooms(mode);
}

}  // namespace

GameFormManager& ReleaseManager::Form() { return Made<GameFormManager>(form_); }
ReleaseModeManager& ReleaseManager::Mode() { return Made<ReleaseModeManager>(mode_); }

// --- the start ---

bool ReleaseModeManager::Init() {
  BattleModuleData& run = BattleModuleData::Get();
  run.Prepare();
  // Held locally until the hero exists. A mode without rooms returns before the game is marked as
  // running, and a missing hero leaves roomGenerate_ as it was.
  engine::Own<RoomGenerateBase> rooms = MakeRooms(run.GetMode());
  if (!rooms) {
    core::Reported("ReleaseModeManager", "SwitchModeNotGuide In {0} the GameNode.{1} is not achieve!",
                   "ReleaseModeManager", run.GetMode());
    return false;
  }
  GameLogic::SetInGame(true);
  // The old battle data goes before LoadingModel, which sets up the attributes for this run;
  // clearing them afterwards would undo its work.
  GameLogic::Hold()->BattleDataReset();
  GameLogic::SelfAttribute().ClearBattle();
  EntityHero* hero = LoadingModel();
  if (!hero) return false;
  // Comes after LoadingModel, so the record is restored with the hero already initialised.
  LocalSave::BattleIn_Restore();
  hero->bSettles = false;
  moveJoy_ = engine::MakeFrom("Game/UI/MoveJoy", GameNode::m_Joy);
  if (moveJoy_) moveJoy_->SetActive(false);
  // Stored before Init and StartGame, so that calls about the room which come in while it starts
  // already find it.
  roomGenerate_ = std::move(rooms);
  roomGenerate_->Init();
  roomGenerate_->StartGame();
  if (CameraControlM* camera = CameraControlM::Instance()) camera->ResetCameraPosition();
  roomGenerate_->SetGuideEndAction(&EndRun);
  if (run.GetMode() == GameMode::eBombDodge) hero->mHitCtrl->SetCollidersScale(kSmall);
  HeroDropCtrl::StartDrop(*hero);
  return true;
}

EntityHero* ReleaseModeManager::LoadingModel() {
  Object* node = engine::MakeFrom("Game/Player/PlayerNode", GameNode::m_Battle);
  GameLogic::SelfAttribute().Init();
  auto* hero = node ? node->Get<EntityHero>() : nullptr;
  if (!hero) return core::Reported("ReleaseModeManager", "there is no hero");
  // Stays true through the hero's Init and the restore of the record; ReleaseModeManager::Init
  // sets it back to false.
  hero->bSettles = true;
  hero->Init(kHero);
  // The hero is kept 1000 units away on the second axis until Init has everything ready and calls
  // StartDrop as its last step.
  hero->SetPosition({0, kAboveTheRoom, 0});
  GameLogic::SelfAttribute().InitBabies();
  return hero;
}

void ReleaseModeManager::Ended() {
  mDeadGoodMgr_.DeInit();
  roomGenerate_.reset();
}

// --- the room ---

void ReleaseModeManager::LeaveRoom() {
  // Needs an existing ReleaseManager, as the pointer is used without a check; call this only while
  // the battle is up.
  ReleaseManager& battle = *GameLogic::Release();
  battle.MapEffect().CacheAll();
  battle.Bullet().CacheAll();
  mDeadGoodMgr_.DeInit();
}

void ReleaseModeManager::KeepRun() {
  if (roomGenerate_) roomGenerate_->KeepRun();
}

void ReleaseModeManager::PutAway() {
  if (roomGenerate_) roomGenerate_->PutAway();
}

void ReleaseModeManager::MonsterDead(EntityBase& entity) {
  if (roomGenerate_) roomGenerate_->MonsterDead(entity);
}
void ReleaseModeManager::BossEnded(EntityBase& lastPart) {
  // The bullets are disarmed whether or not there is a camera to visit the place.
  GameLogic::Release()->Bullet().Disarm();
  if (auto* camera = CameraControlM::Instance()) camera->Visit(lastPart.position(), 0.9f);
}
void ReleaseModeManager::Changedrop() {
  if (auto* hero = GameLogic::Hero()) HeroDropCtrl::ChangeDrop(*hero);
}
void ReleaseModeManager::PlayerMove() {
  if (roomGenerate_) roomGenerate_->PlayerMove();
}
void ReleaseModeManager::PlayerHitted(int64_t change) {
  if (roomGenerate_) roomGenerate_->PlayerHitted(change);
}
void ReleaseModeManager::PlayerDead() {
  if (roomGenerate_) roomGenerate_->PlayerDead();
}
// Goes straight to PayRun and so does not depend on a sequence of rooms.
void ReleaseModeManager::RunOver() { PayRun(); }
void ReleaseModeManager::EnterDoor() {
  if (roomGenerate_) roomGenerate_->EnterDoor();
}
void ReleaseModeManager::CheckOpenDoor() {
  if (roomGenerate_) roomGenerate_->CheckOpenDoor();
}
bool ReleaseModeManager::IsCleared() const { return roomGenerate_ && roomGenerate_->IsCleared(); }

void ReleaseModeManager::TakeDropped() {
  // Comes before the search below, so that whatever it puts under goodsParent is collected in the
  // same call. Without a parent or a hero this is the only step that happens.
  mDeadGoodMgr_.DropAll();
  if (!goodsParent || !GameLogic::Self()) return;
  for (FoodBase* food : goodsParent->GetAllBelow<FoodBase>()) {
    // Food that still waits is left lying.
    if (!food->Waits()) food->AbsorbNow();
  }
}

void ReleaseModeManager::CreateGoods(engine::Vec3 position, const std::vector<BattleDropData>& list, int radius,
                                     EntityBase* dead) {
  // Without a dead entity the goods have no body to come from and no fan; the fan is only for one
  // whose GetEndedBoss says so.
  mDeadGoodMgr_.StartDrop({.position = position,
                           .goodslist = list,
                           .parent = goodsParent.get(),
                           .body = dead ? &dead->GetObject() : nullptr,
                           .fan = dead && dead->GetEndedBoss()},
                          radius);
}
