// How an entity takes hits, dies and splits, and the bar of bosses.
#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/line_ctrl.h"
#include "battle/release_manager.h"
#include "core/ask.h"
#include "core/heading.h"
#include "core/lists.h"
#include "core/report.h"
#include "core/updater.h"
#include "maps/room_map.h"
#include "media/sound_manager.h"
#include "tables/characters.h"
#include "tables/weapons.h"

using engine::Vec3;
using Vyx::Util::Updater;
namespace MathVyx = Vyx::Util::MathVyx;

float HittedData::angle() const { return bullet ? bullet->GetObject().Euler().y : 0; }

// --- hits ---

HittedData EntityBase::GetHittedData(const battle::Bullet& bullet) {
  using battle::Transformation;
  bool monster = m_Data->CharID >= TableTool::kFirstMonster;
  core::Ask<Transformation>().AddEnergy(monster ? Transformation::DAMAGE : Transformation::ATTACK);
  return GetHittedData(bullet.m_Data && bullet.m_Data->bThroughWall(), bullet.GetObject().Euler().y);
}
HittedData EntityBase::GetHittedData(bool bulletthrough, float bulletangle) {
  if (!GetCanHitted()) return {.type = EHittedType::eInvincible};
  return OnHittedData({}, bulletthrough, bulletangle);
}
bool EntityBase::GetCanHitted() const {
  return Updater::AliveTime() - HittedLastTime >= m_EntityData->HittedInterval && !m_EntityData->GetInvincible();
}
void EntityBase::UpdateHittedTime() { HittedLastTime = Updater::AliveTime(); }

bool EntityBase::SetHitted(const HittedData& data) {
  if (superArmor_.On()) return false;
  HittedAngle = data.angle();
  HittedX = MathVyx::Sin(HittedAngle) * data.backtatio;
  HittedY = MathVyx::Cos(HittedAngle) * data.backtatio;
  if (data.GetPlayHitted()) {
    m_AniCtrl->SendEvent("Hitted");
    if (!IsSelf() && m_Body) m_Body->Hitted();
  }
  return true;
}

void EntityBase::SetCanHit(bool value) {
  if (value == canHit_) return;
  canHit_ = value;
  if (CantHitTarget) CantHitTarget->SetActive(!value);
  if (HitTarget) HitTarget->SetActive(value);
}

void EntityBase::RemoveDebuff(int debuffid) { core::EraseFirst(debuffs_, debuffid); }

// --- hit points and death ---

void EntityBase::ChangeHP(EntityBase* source, int64_t HP) {
  if (GetIsDead()) return;
  ChangeHPMust(source, HP);
  if (HP < 0) UpdateHittedTime();
}

void EntityBase::ChangeHPMust(EntityBase* source, int64_t HP) {
  int64_t change = m_EntityData->ChangeHP(source, HP);
  if (Type() == EntityType::Boss) BattleModuleData::Get().BossChangeHP(change);
  if (GetIsDead()) DeadCallBack();
  OnChangeHP(source, change);
  if (GetIsDead() && !IsSelf()) ShowFall();  // the room knows now whether it was the last one
  if (source) source->OnHitAction(this, GetHittedDirection());
  if (!GetIsDead()) return;
  if (fall_ != Fall::Boss) CryOut();
  SetCollider(false);
  if (source) source->m_EntityData->ExcuteKillAdd();
}

void EntityBase::OnDeadBefore() {
  RemoveController<battle::Buffs>();
  RemoveMove();
}

// The fight goes on without it at once; the body stays for most of its last clip.
void EntityBase::DeadCallBack() {
  if (auto bar = std::exchange(m_HPSlider, nullptr)) bar->DeInit();
  if (m_MoveCtrl) m_MoveCtrl->ResetRigidBody();
  m_AniCtrl->SendEvent("Dead");
  core::Ask<battle::Room>().MonsterDead(*this);
  DeInitLogic();
  m_AniCtrl->DeadDown();
  if (m_Body) m_Body->Hitted();
  float seconds = 0.8f * m_AniCtrl->GetAnimationTime("Dead");
  mDeadSeq = &engine::Sequence::Make(this).Wait(seconds).Call([this] { DeInitMesh(true); });
}

void EntityBase::CryOut() {
  constexpr float kFifthLower = 2 / 3.f;
  if (m_Data->DeadSoundID == 0) return;
  SoundManager::Get().PlayEntityDead(m_Data->DeadSoundID, position(), fall_ == Fall::Last ? kFifthLower : 1);
}

// Of its companions, and of all that comes out of one that splits, only the last part is the boss's end.
int EntityBase::GetEndedBoss() const {
  if (type_ != EntityType::Boss || bCall || !GetIsDead() || !GameLogic::Release()) return 0;
  int id = divideID_.empty() ? ClassID : GameLogic::Release()->Entity().GetDivideEnded(divideID_);
  return id >= TableTool::kFirstBoss ? id : 0;
}

// The blow that takes somebody down is larger than a hit; at the last one of a room the whole game holds its breath, at
// a boss's it stands still and comes back slowly.
void EntityBase::ShowFall() {
  fall_ = GetEndedBoss() ? Fall::Boss : core::Ask<battle::Room>().IsCleared() ? Fall::Last : Fall::Usual;
  if (fall_ == Fall::Last) GameLogic::CameraShake(GameLogic::CameraShakeType::Last);
  constexpr const char* kEffects[] = {"Effect/Battle/Falls", "Effect/Battle/LastFalls", "Effect/Battle/BossFalls"};
  if (engine::Object* effect = GameLogic::EffectGet(kEffects[int(fall_)])) effect->SetPosition(position());
  if (fall_ != Fall::Boss) StartDeadOffSet();
  if (m_HitEdit) m_HitEdit->Falls(*this, fall_ == Fall::Boss ? "boss" : "usual");
  constexpr float kBreath = 0.1f, kStill = 1 / 6.f, kComesBack = 0.6f, kMusic = 0.25f;
  TimeFlow& time = BattleHub::Get().time;
  if (fall_ == Fall::Last) time.Slow(kBreath, [](float) { return 0.2f; });
  if (fall_ == Fall::Boss) {
    m_AniCtrl->DeadStands();
    if (m_Body && m_Body->EffectMask) GameLogic::PlayEffect("Effect/Battle/BossLight", *m_Body->EffectMask);
    time.Slow(
        kStill + kComesBack,
        [](float passed) { return passed < kStill ? 0 : 0.25f + 0.75f * (passed - kStill) / kComesBack; }, kMusic);
  }
}

// Flies on in the direction of the last hit, slower from frame to frame, and no further than the room.
void EntityBase::UpdateDead() {
  if (deadSlide_ <= 0 || --deadSlide_ >= kDeadSlide) return;
  GetObject().MoveAlongOwnAxes(GetHittedDirection() * float(deadSlide_) * 0.02f);
  GetObject().SetPosition(GameLogic::Map().GetInside(position()));
}

// --- one that splits ---

void EntityBase::SetDivideID(std::string id) {
  if (!divideID_.empty() || id.empty()) return;
  divideID_ = std::move(id);
  if (GameLogic::Release()) GameLogic::Release()->Entity().AddDivide(divideID_, m_Data->CharID, Type());
}

// Pushed to a place in the room that lies that way.
void EntityBase::DivideAction(float x, float z) {
  divideMove_ = GameLogic::Map().GetInside(position() + Vec3{x, 0, z}) - position();
  divideFrame_ = kDivideFrames;
  Updater::AddUpdate({this, &EntityBase::OnDivideUpdate});
}
void EntityBase::OnDivideUpdate(float) {
  SetPositionBy(divideMove_ / float(kDivideFrames));
  if (--divideFrame_ == 0) RemoveDivideUpdate();
}
void EntityBase::RemoveDivideUpdate() { Updater::RemoveUpdate({this, &EntityBase::OnDivideUpdate}); }

// --- the bar of bosses, which several share ---

void EntityBase::InitBossHP() {
  if (Type() != EntityType::Boss || bDivide || bCall) return;
  BattleModuleData& run = BattleModuleData::Get();
  // Guards who came with a boss share its bar, not its name.
  const bool named = run.BossID >= TableTool::kFirstBoss && run.GetBossHPPercent() > 0;
  if (!named || m_Data->CharID >= TableTool::kFirstBoss) run.BossID = m_Data->CharID;
  run.AddBossMaxHP(GetBossHP());
}
void EntityBase::MissBossHP() {
  if (Type() == EntityType::Boss && m_Data->Divide == 0 && divideID_.empty() && !bDivide) ShowHP(false);
}
int64_t EntityBase::GetBossHP() const {
  return core::Reported("EntityBase", "Entity {0} not achieve [GetBossHP]", m_Data->CharID);
}

// --- lightning ---

void EntityBase::AddThunder2Round(EntityBase& target, int debuffid, float range, float ThunderRatio) {
  if (!GameLogic::Release()) return;
  float args[] = {ThunderRatio};
  Vec3 from = target.position();
  auto struck = GameLogic::Release()->Entity().GetRoundEntities(target, range, false);
  for (auto& one : struck) {
    GameLogic::SendBuff(one.get(), this, debuffid, args);
    engine::Object* line = GameLogic::EffectGet("Effect/Attributes/ThunderLine");
    if (auto* thunder = line ? line->Get<ThunderLineCtrl>() : nullptr) thunder->UpdateEntity(target, *one);
  }
  if (!struck.empty()) SoundManager::Get().PlayBattleSpecial(5000010, from);
}
