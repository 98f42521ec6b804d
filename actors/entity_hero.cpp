/*
 * Carries the player's hero through a run. OnInitBefore makes it the battle's own entity, OnInit
 * builds its movement and attack controls, and StartInit adds what equipment, weapon and saved
 * levels give. Contacts with the map lead to EnterDoor, where three callbacks to the loading
 * window share one hold on the stick. Death goes through Reborn_Dead and DeadCallBack; from there
 * DoRebornInternal undoes what death switched off, or Reborn_DeadEnd takes the hero apart and ends
 * the run.
 */
#include "actors/entity_hero.h"

#include "actors/camera_control.h"
#include "actors/hero_move_control.h"
#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/layer_manager.h"
#include "battle/release_manager.h"
#include "core/chance.h"
#include "core/const_string.h"
#include "core/game_mode.h"
#include "core/game_tools.h"
#include "core/notify_const.h"
#include "core/run_doors.h"
#include "core/text.h"
#include "core/updater.h"
#include "engine/clock.h"
#include "engine/physics.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "media/sound_manager.h"
#include "save/battle_in.h"
#include "save/doors.h"
#include "save/equips.h"
#include "save/heroes.h"
#include "save/super_skills.h"
#include "sdk/pay_and_ad_utils.h"
#include "skills/change_energy_manager.h"
#include "tables/goods.h"
#include "tables/registry.h"
#include "ui/window_ui.h"
#include "weapons/hero_attack_control.h"

using core::Ask;
using engine::Object;
using engine::Vec3;

namespace {

constexpr float kHitInterval = 0.5f, kPickUpInterval = 0.3f;  // seconds
constexpr float kUntilRevival = 1.5f, kUntilFall = 0.5f;
constexpr int kFallSound = 5000004, kReviveBuff = 1003, kReviveEffect = 3100012;

// Effects of what is picked up, by food; equipment has a number of its own.
constexpr int kEquipment = 9999;
int PickUpEffect(int food) {
  switch (food) {
    case 1001:
      return 1200002;
    case 2001:
    case 2002:
    case 2003:
    case 2004:
      return 1200004;
    case kEquipment:
      return 1200003;
    default:
      return 1200001;
  }
}

int GetMode() { return BattleModuleData::Get().GetMode(); }
// Needs a running battle, as Release() is not checked here; OnDeInit, which may come later than
// that, tests it first.
GameManager& TheGame() { return GameLogic::Release()->Game(); }

}  // namespace

// None if there is no own entity, and also if that is of another class.
EntityHero* GameLogic::Hero() { return dynamic_cast<EntityHero*>(Self()); }

// --- made ---

void EntityHero::OnInitBefore() {
  GetObject().SetFirst();  // what is beside it goes with its height: move_control.cpp
  GameLogic::Release()->Entity().SetSelf(*this);
  TheGame().OnGotoNextRoom.Add({this, &EntityHero::OnGotoNextRoom});
  OnLevelUp.Add({this, &EntityHero::OnLevelUpEvent});
}

void EntityHero::OnCreateModel() {
  // In this mode FootDirection stays empty, so death and revival test it before they switch it.
  if (GetMode() == GameMode::eBombRun) return;
  FootDirection = engine::MakeFrom("Game/Player/FootDirection", &GetObject());
  if (FootDirection) GameTools::SetParentNormal(*FootDirection, GetObject());
}

// Again in another form.
void EntityHero::OnInit() {
  auto move = engine::MakeOwn<MoveControlHero>();
  move->Init(*this);
  m_MoveCtrl = std::move(move);
  m_AttackCtrl = engine::MakeOwn<HeroAttackControl>();
  m_AttackCtrl->Init(*this);
  m_EntityData->HittedInterval = kHitInterval;
  if (!GetSuperArmor()) SetSuperArmor(true);
  Coin_Absorb_ = Child ? Child->FindDeep("Coin_Absorb") : nullptr;
  // The count outlives the form, so a newly found ring takes up its state. It starts at 1: the
  // ring is on at first.
  if (Coin_Absorb_) Coin_Absorb_->SetActive(mAbsorb_ > 0);
  m_AttackCtrl->SetRotate(0);
}

void EntityHero::StartInit() {
  m_EntityData->InitExp();
  // Handed over in ten-thousandths: an attack speed of 1.25 becomes 12500.
  m_EntityData->ExcuteAttributes(ConstString::GoodsType::AttackSpeedPercent,
                                 engine::ToLong(double(m_EntityData->attribute.AttackSpeed.Value() * 10000)));
  equipskills_ = LocalSave::Equip_GetSkills();
  for (int id : equipskills_) AddSkillOverLying(id);
  InitWeapon(LocalSave::Equip_GetWeapon());
  InitSkillList();
  int hero = LocalSave::mHeroData().Current().heroID;
  // Heroes with other numbers get 0 in place of the saved super skill.
  InitSuperSkill(hero >= 1001 && hero <= 1008 ? LocalSave::mSuperSkillData().InRuns() : 0);
  // Level 1 gives nothing: a hero saved at level 4 is called for 2, 3 and 4.
  for (int level = 2; level <= m_EntityData->Level; ++level) OnLevelUpEvent(level);  // it has gained them already
}

// --- steps ---

void EntityHero::UpdateProcess(float delta) {
  EntityBase::UpdateProcess(delta);
  if (m_AttackCtrl) m_AttackCtrl->UpdateProgress();
}
void EntityHero::UpdateFixed() {
  if (m_MoveCtrl) m_MoveCtrl->UpdateProgress();
}

// Dust behind its feet.
void EntityHero::OnSetPositionBy(Vec3 way) {
  constexpr float kEvery = 2;
  mBubbleDistance_ += way.Length();
  if (mBubbleDistance_ < kEvery) return;
  // The rest is carried on, so the spacing holds at any pace: steps of 0.9 add up to 2.7, one puff
  // is made and 0.7 stays. The distance is spent even if no puff can be had.
  mBubbleDistance_ -= kEvery;
  Object* bubble = m_Body && m_Body->FootMask ? GameLogic::EffectGet("Game/Player/RunBubble") : nullptr;
  if (!bubble) return;
  // It hangs on the foot only to take its place; then it goes to the pool's parent, or it would be
  // dragged along with the hero.
  GameTools::SetParentNormal(*bubble, *m_Body->FootMask);
  bubble->SetLocalEuler({0, GameLogic::Random(0.f, 360.f), 0});
  bubble->SetParent(GameNode::m_PoolParent);
}

// --- picking up ---

void EntityHero::SetAbsorb(bool enable) {
  // The ring is switched only where the count passes between 0 and 1. After two calls to disable,
  // from 1 to -1, the first to enable reaches 0 and changes nothing; the second reaches 1 and
  // lights it.
  mAbsorb_ += enable ? 1 : -1;
  if (Coin_Absorb_ && mAbsorb_ == (enable ? 1 : 0)) Coin_Absorb_->SetActive(enable);
}

// Of a burst of equal goods one is seen and heard.
bool EntityHero::ShowsPickUp(int food, int effect) {
  // A kind that was not picked up before gets an entry with time 0.
  float& last = mAbsorbTimes_[food];
  float now = float(engine::Clock::Get().Time());
  // Hidden ones do not renew the time, so a steady stream still shows itself: after one at 10.0
  // seconds, 10.2 is silent and 10.31 is shown.
  if (now - last <= kPickUpInterval) return false;
  last = now;
  PlayEffect(effect);
  return true;
}

void EntityHero::AbsorbFoods(battle::Food& good) {
  if (good.equip) {
    BattleModuleData::Get().AddEquip(*good.equip);
    // All equipment shares one key, so two different pieces taken at once count as one burst.
    ShowsPickUp(kEquipment, PickUpEffect(kEquipment));
    return;
  }
  // Given before the test for a burst: what is not shown must still count.
  good.GetGoods(*this);
  if (!ShowsPickUp(good.FoodID, PickUpEffect(good.FoodID))) return;
  auto* row = Tables().Goods_food().GetBeanById(good.FoodID);
  if (row && row->GetSound != 0) SoundManager::Get().PlayGetGoods(row->GetSound, position());
}

// --- doors and bridges ---

void EntityHero::TriggerBegin(const engine::Contact& contact) {
  LayerManager& layers = BattleHub::Get().layers;
  if (contact.object.Layer() != layers.Map) return;
  if (contact.object.tag == "Map_Brage") layers.IsStep = true;
  if (contact.object.tag != "Map_Door") return;
  layers.IsStep = false;
  // throughDoor_ expires only when the hold on the stick is let go, so touching the door again
  // during the passage does not start a second one.
  if (throughDoor_.expired() && Ask<battle::Room>().IsBattleLoad()) EnterDoor();
}

void EntityHero::TriggerEnd(const engine::Contact& contact) {
  LayerManager& layers = BattleHub::Get().layers;
  if (contact.object.Layer() != layers.Map || contact.object.tag != "Map_Brage") return;
  layers.IsStep = false;
  Object* parent = GetObject().Parent();
  // Everything beside the hero, and itself too, is set back to the ground's height when a bridge
  // is left. Without a parent the loop does not run.
  for (size_t i = 0; parent && i < parent->Children().size(); ++i) {
    Vec3 at = parent->Child(i)->Position();
    parent->Child(i)->SetPosition({at.x, 0, at.z});
  }
}

// The next room is built behind the loading window.
void EntityHero::EnterDoor() {
  constexpr float kBehind = 1.2f, kSlowly = 5;
  std::shared_ptr<void> stick = TheGame().HoldStick();
  // Only watched here. The last callback owns the hold, so its end frees the stick and the door
  // together.
  throughDoor_ = stick;
  Ask<battle::Stage>().ShowLoading(
      [] {
        TheGame().roomState = RoomState::Throughing;
        Ask<battle::Room>().EnterDoor();
      },
      [] {
        CameraControlM* camera = CameraControlM::Instance();
        if (!camera || !GameLogic::Self()) return;
        // The camera starts 1.2 short of its place and closes up at 5 instead of its usual 30. It
        // follows in the state Throughing as well, so it glides while the passage lasts.
        camera->ResetCameraPosition(kBehind);
        camera->SetCameraSpeed(kSlowly);
      },
      [stick = std::move(stick)]() mutable {
        stick.reset();
        if (CameraControlM* camera = CameraControlM::Instance()) camera->ResetCameraSpeed();
        TheGame().roomState = RoomState::Runing;
      });
}

// --- who wants to know how it moves ---

template <class... Args, class... Given>
void EntityHero::Call(const std::vector<MoveEvent<Args...>>& list, const Given&... args) {
  if (list.empty()) return;
  auto now = list;  // one may take itself off
  for (const auto& event : now) {
    if (event.delay <= 0) {
      event.mEvent(args...);
      continue;
    }
    // Calls that are over leave empty references; without this the list would grow with each
    // delayed event.
    std::erase_if(mSequenceList_, [](auto& one) { return !one; });
    auto& later = engine::Sequence::Make(this).Wait(event.delay);
    // The arguments are copied into the action: a delayed listener gets the stick as it was at the
    // event, and no reference to data that is gone by then.
    mSequenceList_.push_back(&later.Call([action = event.mEvent, args...] { action(args...); }));
  }
}

void EntityHero::DoMoveStart() { Call(mMoveStartList_); }
void EntityHero::DoMoving(const JoyData& data) { Call(mMovingList_, data); }
void EntityHero::DoMoveEnd() { Call(mMoveEndList_); }

void EntityHero::OnGotoNextRoom() {
  // The member is emptied first, so nothing that Kill sets off can change the list being walked.
  for (auto& later : std::exchange(mSequenceList_, {})) {
    if (later) later->Kill();
  }
}

// --- hits ---

// A shield in front takes most of what does not come from behind.
HittedData EntityHero::OnHittedData(HittedData data, bool bulletthrough, float bulletangle) {
  if (!m_EntityData->GetFrontShield() || bulletthrough) return data;
  float off = eulerAngles.y - bulletangle;
  // The bullet's angle is its heading, so one that flies the way the hero faces comes from behind.
  // The turns by 360 bridge the jump at north: facing 350 with a bullet at 10 gives 340, but also
  // -20, which is below 90 and passes the shield. Facing 0 with a bullet at 180 leaves 180, and
  // the shield takes it.
  if (std::min({std::fabs(off), std::fabs(off + 360), std::fabs(off - 360)}) < 90) return data;
  data.type = EHittedType::eDefence;
  data.hitratio = 0.4f;
  return data;
}

void EntityHero::OnChangeHP(EntityBase*, int64_t change) {
  if (GetIsDead()) Reborn_Dead();
  if (GetIsDead() && change < 0) ShowEnd();
  // Told of healing too, not only of hits.
  Ask<battle::Room>().PlayerHitted(change);
}

// Dusk falls, and one sees by whom it was.
void EntityHero::ShowEnd() {
  constexpr float kSlow = 0.55f, kMusic = 0.4f;
  // Time starts at 0.15 of its pace and rises with the square: about 0.36 halfway, and 1 at the
  // end, so it goes over into normal time without a jump.
  BattleHub::Get().time.Slow(
      kSlow, [](float passed) { return 0.15f + 0.85f * passed * passed / (kSlow * kSlow); }, kMusic);
  if (engine::Object* effect = GameLogic::EffectGet("Effect/Battle/HeroFalls")) effect->SetPosition(position());
}

// --- death and revival ---

void EntityHero::Reborn_Dead() {
  Ask<battle::Match>().Send(battle::Match::eDead);
  SetAbsorb(false);
  ShowHP(false);
  constexpr float kViewer = 180;
  m_AttackCtrl->SetRotate(kViewer);  // from other sides one would see a ball fall
  m_AniCtrl->SendEvent("Dead");
  m_AniCtrl->DeadDown();
  // Cleared before the sound of the fall is queued, or that would be dropped with the rest.
  mAction.ActionClear();
  mAction.AddActionWaitDelegate(kUntilFall, [this] { SoundManager::Get().PlayMonsterSkill(kFallSound, position()); });
  TheGame().UpdateStick();
  SoundManager::Get().StopWalk();
  if (FootDirection) FootDirection->SetActive(false);
  Ask<battle::Room>().PlayerDead();
  m_MoveCtrl->ResetRigidBody();
}

void EntityHero::DeadCallBack() {
  m_AniCtrl->SendEvent("Dead");
  // An earlier wait is dropped, so that one death is not decided twice.
  if (mDeadSeq) mDeadSeq->Kill();
  mDeadSeq = &engine::Sequence::Make(this).Wait(kUntilRevival).Call([this] {
    if (GetMode() == GameMode::eMatchDefenceTime) {
      WindowUI::SendNotification(NotifyConst::MatchDefenceTime::me_dead);
    } else if (BattleModuleData::Get().GetCanReborn()) {
      Ask<battle::Stage>().ShowReborn();
    } else {
      Reborn_Dead();
      Reborn_DeadEnd();
    }
  });
}

void EntityHero::DoReborn() { BattleModuleData::Get().GetCanReborn() ? DoRebornInternal() : Reborn_DeadEnd(); }

void EntityHero::DoRebornInternal() {
  Ask<battle::Match>().Send(battle::Match::eReborn);
  BattleModuleData::Get().UseReborn();
  if (FootDirection) FootDirection->SetActive(true);
  m_EntityData->ChangeHP(nullptr, m_EntityData->MaxHP, EntityData::Heal::Revival);
  TheGame().UpdateStick();
  ChangeEnergyManager::Get().Revived();
  m_AniCtrl->Reborn();
  m_MoveCtrl->OnMoveEnd();  // the stick may have been held when it died
  m_AttackCtrl->Reset();
  ShowHP(true);
  SetCollider(true);
  PlayEffect(kReviveEffect);
  GameLogic::SendBuff(this, this, kReviveBuff);
  // Gives back the count that Reborn_Dead took, which lights the ring again.
  SetAbsorb(true);
  if (GetMode() == GameMode::eLevel) LocalSave::BattleIn_SetHaveBattle(true);  // no other run can be taken up again
}

void EntityHero::Reborn_DeadEnd() {
  if (!GameLogic::Challenge()) {
    auto& run = BattleModuleData::Get();
    // Stage and room are read before the run is taken apart below; stage 3, room 7 is counted as
    // playerDead_levelPosition_3_7.
    SDKTool::CountPage(SDKTool::kOutsideRun,
                       Vyx::Util::Utils::FormatString("playerDead_levelPosition_{0}_{1}", run.Level_CurrentStage(),
                                                      run.GetCurrentRoomID()));
  }
  OnDeInit();
  DeInitLogic();
  DeInitMesh(true);
  Ask<battle::Room>().RunOver();
  WindowUI::SendNotification(NotifyConst::BATTLE_GAMEOVER);
}

void EntityHero::OnDeInitLogic() {
  EndSuperSkill();
  SoundManager::Get().StopWalk();  // it may have been left in the middle of a step
}

// Its run is over.
void EntityHero::OnDeInit() {
  // The base's version is named outright because the hero's own is empty: what was kept for a
  // revival is let go here.
  EntityBase::OnDeadBefore();
  LocalSave::BattleIn_DeInit();
  if (GameLogic::Release()) TheGame().RemoveJoy();
  BattleModuleData::Get().SetWin(false);
}
