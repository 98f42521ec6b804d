/*
 * Runs a monster from its setup to its death. OnInit finds the table row that the later methods
 * read, and StartInit makes the drops from that row and the full HP. Contacts merely note one
 * enemy in touched_; UpdateTouch, run with each process step, turns that note into hits at an
 * interval. A hit that lands puts the monster into the Hitted state with a count of steps, which
 * UpdateFixed plays out as a fading push. Every change of HP passes through OnChangeHP, which
 * leaves goods behind and calls Died once the monster is dead.
 */
#include "actors/entity_monster_base.h"

#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/layer_manager.h"
#include "battle/monster_parts.h"
#include "battle/release_manager.h"
#include "battle/special_entities.h"
#include "core/ask.h"
#include "core/chance.h"
#include "core/game_mode.h"
#include "core/game_tools.h"
#include "core/report.h"
#include "core/updater.h"
#include "engine/clock.h"
#include "engine/physics.h"
#include "save/daily_tasks.h"
#include "tables/characters.h"
#include "tables/goods.h"
#include "tables/registry.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Object;
using engine::Vec3;
using LocalSave::DailyTasks;
using Vyx::Util::Updater;

namespace {

constexpr float kTouchInterval = 1.2f;
constexpr int kBackSteps = 3;
constexpr float kBackSpeed = 30;
constexpr int kBurns = 2004, kWardsOff = 1300001;  // buff; effect

// Gold mode and the challenges from 101 to 104, both ends included, have rules of their own; every
// other mode gets the default.
battle::Drops::Rule DropRule() {
  int mode = BattleModuleData::Get().GetMode();
  if (mode == GameMode::eGold1) return battle::Drops::DropGold;
  return mode >= GameMode::eChallenge101 && mode <= GameMode::eChallenge104 ? battle::Drops::DropChallenge101
                                                                            : battle::Drops::DropDefault;
}

}  // namespace

// --- made ---

void EntityMonsterBase::OnInitBefore() { HPSliderName = IsElite() ? "HPSlider_Elite" : "HPSlider_Monster"; }

void EntityMonsterBase::OnCreateModel() {
  EntityCallBase::OnCreateModel();
  ExcuteSoldierUp();
}

// The run makes its monsters stronger, and elites twice as strong as that.
void EntityMonsterBase::ExcuteSoldierUp() {
  for (const std::string& modifier : BattleModuleData::Get().GetMonsterTmxAttributes()) {
    auto data = TableTool::Goods_goods::GetGoodData(modifier);
    // Only the HP share differs for elites: a modifier of 5000 becomes 5000 * 2 + 10000 = 20000,
    // while other attributes pass unchanged.
    if (IsElite() && data.goodType == "HPMax%") data.value = engine::Times(data.value, 2) + 10000;
    m_EntityData->ExcuteAttributes(data.goodType, data.value);
  }
}

void EntityMonsterBase::OnInit() {
  // An empty row stands in for one that the table lacks, so soldier_ is never null after OnInit
  // and later methods may read it without a test.
  static const TableTool::Soldier_soldier kNothing;
  soldier_ = Tables().Soldier_soldier().GetBeanById(ClassID);
  if (!soldier_) {
    core::Reported("EntityMonsterBase", "Soldier_soldier dont have {0} monster", ClassID);
    soldier_ = &kNothing;
  }
  const SpecialEntity& special = SpecialEntity::Of(ClassID);
  int facing = special.facing.value_or(180);
  // Random leaves out its upper bound, so a diagonal one faces 45, 135, 225 or 315 degrees.
  Begin({.list = &EntityManager::Add,
         .facing = facing == SpecialEntity::kDiagonal ? 45 + 90 * GameLogic::Random(0, 4) : facing,
         .bar = true});
  if (special.Is(SpecialEntity::StandsBehind) && m_Body) m_Body->SetLocalPosition(0, -5);
  // Its own object's id names the group; Died hands the same id to RemoveDivide.
  if (special.Is(SpecialEntity::Splits)) SetDivideID(std::to_string(GetObject().Id()));
}

void EntityMonsterBase::StartInit() {
  const SpecialEntity& special = SpecialEntity::Of(ClassID);
  SetCollider(true);
  mDrop = core::Ask<battle::Drops>().Make(DropRule());
  mDrop->Init(*soldier_, m_EntityData->MaxHP);
  if (special.Is(SpecialEntity::Steadfast)) m_AniCtrl->ClearString("Hitted");
  if (special.Is(SpecialEntity::Burning) && m_Body) m_Body->AddElement(EElementType::eFire);
  if (special.Is(SpecialEntity::Strong) && m_Body) strength_ = StrenghEffectCtrl::Show(*this);
  EntityCallBase::StartInit();
}

void EntityMonsterBase::StartCall() {
  ShowHP(false);
  // The sequence is kept so that OnDeInitLogic can stop it: a monster put away within these 0.3
  // seconds must not have its bar shown afterwards.
  showsBar_ = &engine::Sequence::Make(this).Wait(0.3f).Call([this] { ShowHP(true); });
}

void EntityMonsterBase::OnDeInitLogic() {
  if (showsBar_) showsBar_->Kill();
  touched_ = nullptr;
  GameLogic::EffectCache(std::exchange(strength_, nullptr).get());  // its body may be used again
  EntityCallBase::OnDeInitLogic();
}

// --- steps ---

void EntityMonsterBase::UpdateProcess(float delta) {
  EntityCallBase::UpdateProcess(delta);
  UpdateTouch();
}

void EntityMonsterBase::UpdateFixed() {
  if (m_State == EntityState::Hitted) {
    // The count runs 3, 2, 1, 0, so a push at speed 21 goes 21, 14, 7, 0; the fifth step finds -1,
    // stops the body and returns it to Normal.
    if (backSteps_ < 0) {
      HittedV = 0;
      if (m_MoveCtrl) m_MoveCtrl->ResetRigidBody();
      m_State = EntityState::Normal;
    } else {
      HittedV = backSpeed_ * float(backSteps_--) / kBackSteps;
    }
  }
  EntityCallBase::UpdateFixed();
  GiveWay();
}

// Bodies may overlap, but two in one place look like one: they drift apart, faster than they walk toward the hero.
void EntityMonsterBase::GiveWay() {
  constexpr float kNear = 1, kPace = 8;                                       // a share of both bodies; units a second
  bool part = Type() == EntityType::Boss && ClassID < TableTool::kFirstBoss;  // or one that came with the boss
  bool walks = (Type() == EntityType::Soldier || part) && !GetIsDead() && m_EntityData->GetSpeed() > 0;
  // Those lifted above 0.1 are left alone, as are those that cannot walk.
  if (!walks || position().y > 0.1f || !mHitCtrl || !GameLogic::Release()) return;
  Vec3 out, aside{1, 0, 0};  // those who stand in one point: the first go to one side, the last to the other
  for (auto& other : GameLogic::Release()->Entity().GetEntities()) {
    // The flip happens where the list reaches this monster. If A stands before B in it and both
    // share one point, A has passed itself when it meets B and goes to -x, while B meets A first
    // and goes to +x.
    if (other.get() == this) aside = -aside;
    if (!other || other.get() == this || other->GetIsDead() || !other->mHitCtrl) continue;
    Vec3 way = position() - other->position();
    if (std::fabs(way.y) > 0.5f) continue;
    way.y = 0;
    float apart = way.Length(), near = kNear * (mHitCtrl->GetCollidersSize() + other->mHitCtrl->GetCollidersSize());
    // This also keeps the division below from a zero: two bodies without size give near = 0, and
    // no distance is less than that.
    if (apart >= near) continue;
    way = apart > 0.01f ? way / apart : aside;
    // The push grows as they come closer: with near = 1 and a distance of 0.25 it is 0.75, which
    // makes 6 units a second. Pushes from several neighbours add up.
    out += way * (1 - apart / near);
  }
  if (out != Vec3{}) SelfMoveBy(out * (kPace * engine::Clock::Get().Delta()));
}

// --- touches ---

void EntityMonsterBase::TriggerBegin(const engine::Contact& contact) {
  // Triggers and solid contacts share one handling; a trigger event counts only while the
  // monster's own collider is a trigger.
  if (mHitCtrl && mHitCtrl->GetColliderTrigger()) CollisionBegin(contact);
}
void EntityMonsterBase::TriggerEnd(const engine::Contact& contact) {
  if (mHitCtrl && mHitCtrl->GetColliderTrigger()) CollisionEnd(contact);
}
void EntityMonsterBase::CollisionBegin(const engine::Contact& contact) {
  const LayerManager& layers = LayerManager::Get();
  int layer = contact.object.Layer();
  if (layer != layers.Player && layer != layers.Fly) return;
  EntityBase* entity = EntityManager::GetEntityByChild(contact.object);
  // There is room for one enemy, so a newer contact replaces the older.
  if (entity && !GameLogic::IsSameTeam(this, entity)) touched_ = entity;
}
void EntityMonsterBase::CollisionEnd(const engine::Contact& contact) {
  if (touched_ && &touched_->GetObject() == &contact.object) touched_ = nullptr;
}

// Hurts at once, and again and again while it lasts. Whoever stood where a boss appears may first step out of it.
void EntityMonsterBase::UpdateTouch() {
  // While the boss info is due the last hit is kept at the present, so the first touch hurts only
  // when more than 1.2 have passed after it.
  if (core::Ask<battle::Guide>().NeedShowBossInfo()) touchTime_ = Updater::AliveTime();
  if (!touched_) return;
  // Nobody says that a contact is over when a collider is switched off: one of the two may be elsewhere by now.
  bool apart = !GetColliderEnable() || !touched_->GetColliderEnable();
  if (apart || GetIsDead() || touched_->GetIsDead() || !GetMeshShow()) {
    touched_ = nullptr;
  } else if (Updater::AliveTime() - touchTime_ > kTouchInterval) {
    // This time outlives the contact: whoever steps out and back in before the interval is over is
    // not hit any sooner.
    touchTime_ = Updater::AliveTime();
    HitEntity(*touched_);
  }
}
void EntityMonsterBase::HitEntity(EntityBase& entity) {
  if (!GetColliderEnable()) return;
  GameLogic::SendHit_Body(&entity, this, -int64_t(m_EntityData->GetBodyHit()), soldier_->BodyHitSoundID);
  if (SpecialEntity::Of(ClassID).Is(SpecialEntity::Burning)) GameLogic::SendBuff(&entity, this, kBurns);
}

// --- hits ---

HittedData EntityMonsterBase::OnHittedData(HittedData data, bool bulletthrough, float bulletangle) {
  // The shield works only while its bearer moves, and not against bullets that pass through.
  if (!SpecialEntity::Of(ClassID).Is(SpecialEntity::ShieldBearer) || bulletthrough || !m_MoveCtrl->GetMoving()) {
    return data;
  }
  // A bullet that flies the way the monster faces comes from behind. The two shifts by 360 mend
  // the jump at the full circle: facing 350 with a bullet at 10 gives 340, which is really 20.
  float off = eulerAngles.y - bulletangle;
  if (std::min({std::fabs(off), std::fabs(off + 360), std::fabs(off - 360)}) < 90) return data;  // from behind
  if (m_Body && m_Body->SpecialHitMask) GameLogic::PlayEffect(kWardsOff, m_Body->SpecialHitMask->Position());
  data.type = EHittedType::eDefence;
  data.hitratio = 0.4f;
  data.backtatio = 0.7f;
  return data;
}

bool EntityMonsterBase::SetHitted(const HittedData& data) {
  if (!EntityBase::SetHitted(data)) return false;
  // A hit during a push does not start it anew; only one in the Normal state does. A guarded hit,
  // with its ratio of 0.7, begins at 0.7 * 30 = 21.
  if (data.backtatio > 0 && m_State == EntityState::Normal) {
    m_State = EntityState::Hitted;
    backSteps_ = kBackSteps;
    backSpeed_ = data.backtatio * kBackSpeed;
  }
  if (SpecialEntity::Of(ClassID).Is(SpecialEntity::ShootsBack) && m_Body && m_Body->EffectMask) {
    // One bullet goes into each half of the circle, at a random angle within it.
    for (float side : {0.f, 180.f}) {
      GameLogic::CreateBullet(this, m_Data->WeaponID, m_Body->EffectMask->Position(),
                              GameLogic::Random(side, side + 180));
    }
  }
  return true;
}

bool EntityMonsterBase::GetCanPositionBy() const {
  return !SpecialEntity::Of(ClassID).Is(SpecialEntity::Steadfast) || !m_AniCtrl->GetPlayHittedCallback();
}

// --- drops and death ---

void EntityMonsterBase::CreateDeadGoods(const std::vector<BattleDropData>& list) {
  if (list.empty()) return;
  // The monster itself is passed along only when it is dead; goods struck out of a living one come
  // without a source.
  core::Ask<battle::Room>().CreateGoods(position(), list, soldier_->DropRadius, GetIsDead() ? this : nullptr);
}

std::vector<BattleDropData> EntityMonsterBase::OnGetGoodList() {
  if (!GameLogic::Release() || GameLogic::Release()->Game().roomState != RoomState::Runing || bCall) return {};
  auto& run = BattleModuleData::Get();
  const EntityAttributeBase& attribute = m_EntityData->attribute;
  std::vector<BattleDropData> list;
  if (run.Rules().DropExp) {
    // The bonus is a share on top: 10 points with a bonus of 0.5 make 15.
    list = GameLogic::GetExpList(engine::ToInt(float(soldier_->Exp) * (1 + attribute.Monster_ExpPercent.Value())));
  }
  for (BattleDropData& one : mDrop->GetDropDead()) list.push_back(std::move(one));
  if (run.Rules().RecoverHP) {
    for (int chance : {soldier_->HPDrop1, soldier_->HPDrop2, soldier_->HPDrop3}) {
      // The table's chance counts double: 10 with a bonus of 0.5 gives 30 in 100. The three
      // chances are drawn apart, so one monster may leave up to three of these.
      float sure = 2 * float(chance) * (1 + attribute.Monster_HPDrop.Value());
      if (GameLogic::Random(0.f, 100.f) < sure) list.push_back({FoodType::eHP, FoodOneType::eHP0020});
    }
  }
  return list;
}

void EntityMonsterBase::OnChangeHP(EntityBase*, int64_t change) {
  // Goods for the hit come before those for the death, and a deadly hit can bring both.
  if (mDrop) CreateDeadGoods(mDrop->GetHittedList(change));  // none yet: its own skills heal it as it begins
  if (GetIsDead()) Died();
}

void EntityMonsterBase::Died() {
  auto& run = BattleModuleData::Get();
  if (!GetDivideID().empty() && GameLogic::Release()) GameLogic::Release()->Entity().RemoveDivide(GetDivideID());
  // Zero means that no boss has ended with this death, and the monster is then counted by its
  // CharID.
  if (int boss = GetEndedBoss()) {
    DailyTasks::UpdateTaskProgress(DailyTasks::BossesKilled, 1);
    run.AddKillBoss(boss);
    core::Ask<battle::Room>().BossEnded(*this);
  } else {
    run.AddKillMonsters(m_Data->CharID);
  }
  touched_ = nullptr;
  core::Ask<battle::Room>().CheckOpenDoor();
  // One that splits leaves nothing here.
  if (m_Data->Divide == 0) CreateDeadGoods(OnGetGoodList());
  RemoveMove();
}

// One that splits is gone at once.
void EntityMonsterBase::DeadCallBack() {
  if (m_Data->Divide == 0) return EntityBase::DeadCallBack();
  m_AniCtrl->DeadDown();
  if (engine::Object* smoke = GameLogic::EffectGet("Effect/Battle/Splits")) smoke->SetPosition(position());
  // Comes last, since the smoke takes its place from this monster.
  DeInit();
}

int64_t EntityMonsterBase::GetBossHP() const {
  int64_t all = m_EntityData->MaxHP;
  // Adds the full HP of the parts to its own: 1000 and two parts of 300 give 1600.
  for (auto [id, count] : SpecialEntity::Of(ClassID).parts) {
    if (count > 0) all = engine::Plus(all, engine::Times(GameLogic::GetMaxHP(id), count));
  }
  return all;
}
