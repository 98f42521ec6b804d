// The life of an entity: made from its row, stepped, rebuilt, taken down.
#include "battle/entity_base.h"

#include <tuple>

#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/hero_bodies.h"
#include "battle/layer_manager.h"
#include "battle/release_manager.h"
#include "battle/self_attribute_data.h"
#include "core/game_tools.h"
#include "core/report.h"
#include "core/run_doors.h"
#include "core/text.h"
#include "core/updater.h"
#include "engine/physics.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "media/sound_manager.h"
#include "save/battle_in.h"
#include "save/equips.h"
#include "save/heroes.h"
#include "tables/characters.h"
#include "tables/general.h"
#include "tables/goods.h"
#include "tables/registry.h"
#include "tables/skills.h"
#include "tables/weapons.h"

using engine::Object;
using engine::Vec3;
using Vyx::Util::Updater;

namespace {

// Character ids below this take their first skills from the saved hero, the others from their own
// row: 1007 asks the save, 1008 reads Skills in AddInitSkills.
constexpr int kHeroes = 1008;
constexpr int kReviveBuff = 1003, kHandWeapon = 1010101;

}  // namespace

EntityBase::EntityBase() = default;
EntityBase::~EntityBase() = default;

void EntityBase::Fields(engine::Fields& f) {
  f("CantHitTarget", CantHitTarget, engine::Need::Optional)("HitTarget", HitTarget, engine::Need::Optional);
}

// --- what it is ---

bool EntityBase::IsSelf() const { return GameLogic::Self() == this; }

EntityType EntityBase::Type() const {
  if (type_ == EntityType::Invalid) core::Reported("EntityBase", "EntityType Invalid {0}", Name());
  return type_;
}
void EntityBase::SetEntityType(EntityType type) {
  type_ = type;
  UpdateName();
}
void EntityBase::SetRoomType(bool bossRoom) {
  // One that is summoned keeps the kind of its row, so bCall has to be set before this is called.
  if (bossRoom && !bCall) SetEntityType(EntityType::Boss);
}
void EntityBase::SetEntityDivide(bool bossRoom) {
  if (bossRoom) SetEntityType(EntityType::Boss);
}
void EntityBase::UpdateName() {
  GetObject().name = Vyx::Util::Utils::FormatString("Entity_{0}_{1}_{2}", NameOf(type_), ClassID, GetObject().Id());
}

// --- made ---

void EntityBase::Init(int id) {
  ClassID = id;
  if (id >= TableTool::kFirstBoss && id <= TableTool::kLastBoss) core::Ask<battle::Guide>().ShowBossInfo(id);
  m_Data = FindCharacter(id);
  // Without a row the object is switched off and nothing below is made. m_EntityData then stays
  // empty, which GetIsDead reads as dead and which makes UpdateProcess and DeInitLogic stop early.
  if (!m_Data) return GetObject().SetActive(false);
  auto* body = Get<engine::Body>();
  if (body && m_Data->Speed == 0) body->frozen = true;
  // A kind given before Init, as SetRoomType gives Boss, wins over the row's TypeID. SetEntityType
  // is called even then, because a name made earlier still has ClassID 0 in it.
  SetEntityType(type_ == EntityType::Invalid ? EntityType(m_Data->TypeID) : type_);
  OnInitBefore();
  m_HitEdit = Get<HitEdit>();
  if (!m_HitEdit) core::Reported("EntityBase", "{0} dont have HitEdit!!!", Name());

  m_EntityData = engine::MakeOwn<EntityData>();
  m_AniCtrl = engine::MakeOwn<AnimatorBase>();
  mHitCtrl = engine::MakeOwn<EntityHitCtrl>();
  mHitCtrl->Init(*this);
  AddController<EntityLifeCtrl>();
  Join(core::Ask<battle::Skills>().MakeBuffs());
  mAction.Init();
  InitCharacter();
  CreateModel();
  // The order matters from here on: the hook makes the controls for a body that exists by now, and
  // OnInitAfter starts whichever controls it finds. A control made later would not be started.
  OnInit();
  OnInitAfter();
  MissBossHP();
}

void EntityBase::InitCharacter() { m_EntityData->Init(*this, ClassID); }

void EntityBase::CreateModel() {
  MakeModel(1, battle::HumanBody(LocalSave::Equip_GetWeapon()));
  CreateHP();
  m_AniCtrl->Init(*this);
  OnCreateModel();
}

// `closeId`: the body that goes with the hero's weapon.
void EntityBase::MakeModel(float scale, int closeId) {
  auto load = [](std::string_view model) {
    return engine::Resources::Get().Load<engine::Template>("Game/Models/" + std::string(model));
  };
  // Only the hero looks for a body by closeId. When there is none of that name, the row's ModelID
  // is used as for everybody else. If that fails too, the entity lives on without a model, which
  // is why m_Body is tested wherever it is used.
  auto model = IsSelf() && closeId > 0 ? load(std::to_string(closeId)) : nullptr;
  if (!model) model = load(m_Data->ModelID);
  if (!model) {
    core::Reported("EntityBase", "there is no model {0} for {1}", m_Data->ModelID, ClassID);
    return;
  }
  Object& made = model->Instantiate(&GetObject());
  made.SetLocalPosition({0, made.tag == "Spider" ? 0.4f : 0, 0});
  made.SetLocalRotation({});
  made.SetLocalScale({scale, scale, scale});
  Child = &made;
  m_Body = made.Get<BodyMask>();
}

void EntityBase::CreateHP() {
  // The bar is made only where the scene has a node to hold bars. Otherwise m_HPSlider stays empty
  // and the code that shows or ends the bar skips it.
  Object* bar = GameNode::m_HP ? GameLogic::EffectGet("Game/UI/" + HPSliderName) : nullptr;
  if (!bar) return;
  GameTools::SetParentNormal(*bar, *GameNode::m_HP);
  m_HPSlider = bar->Get<HpSlider>();
}

void EntityBase::OnInitAfter() {
  if (m_MoveCtrl) m_MoveCtrl->Start();
  if (m_AttackCtrl) m_AttackCtrl->Start();
  if (m_HitEdit) m_HitEdit->Init(*this);
  if (m_HPSlider) m_HPSlider->Init(*this);
  AddInitSkills();
  AliveTime = Updater::AliveTime();
  InitBossHP();
  if (m_Body) m_Body->SetEntity(*this);
  m_EntityData->InitAfter();
  StartInit();
}

void EntityBase::AddInitSkills() {
  bool hero = m_Data->CharID < kHeroes;
  for (int id : hero ? LocalSave::mHeroData().Current().GetHeroUnlockSkills() : m_Data->Skills) AddSkillAuto(id);
}

// What moves, shoots, waits and glows with this body.
static void StopParts(EntityBase& entity) {
  if (entity.m_AttackCtrl) entity.m_AttackCtrl->DeInit();
  if (entity.m_MoveCtrl) entity.m_MoveCtrl->DeInit();
  if (entity.m_HitEdit) entity.m_HitEdit->DeInit();
  entity.mAction.DeInit();
  if (entity.m_Body) entity.m_Body->DeInit();
}

// --- another form ---

void EntityBase::BSInit(bool transformed) {
  bSettles = true;
  for (auto& controller : controllers_) controller->OnLeaveBody();
  // This also empties the list of learned skills. The innate ones come back through AddInitSkills
  // in OnInitAfter, the learned ones from the run's record in ChangeAddSkills, and only then is
  // OnNewForm told.
  UnInstallAllSkills();
  if (GameLogic::Release()) GameLogic::Release()->Entity().RemoveLogic(*this);
  StopParts(*this);
  m_EntityData->DeInit();
  if (auto weapon = std::exchange(m_Weapon, nullptr)) weapon->UnInstall();  // it listens for stuns

  m_EntityData->Init1(*this, ClassID, transformed);
  // Read after the numbers are made anew and before any skill is installed again, so that it can
  // be put back at the end, whatever the skills have done to it meanwhile.
  int64_t hp = m_EntityData->CurrentHP;
  mAction.Init();
  if (Child) {
    Destroy(Child.get());
    int weapon = LocalSave::Equip_GetWeapon();
    int hero = LocalSave::mHeroData().Current().heroID;
    MakeModel(transformed ? 1.5f : 1, transformed ? battle::ChangedBody(weapon, hero) : battle::HumanBody(weapon));
    m_AniCtrl->Init(*this);
  }
  GameLogic::SelfAttribute().InitBabies();
  OnInit();
  OnInitAfter();
  for (auto& controller : controllers_) controller->OnBody();
  LocalSave::ChangeAddSkills();
  OnNewForm();
  bSettles = false;
  // Skills that raise the most hit points are no heal.
  m_EntityData->SetHP(transformed ? m_EntityData->MaxHP : std::min(hp, m_EntityData->MaxHP));

  // Where one form has stood. The other one falls from above.
  if (Object* effect = GameLogic::EffectGet(transformed ? "Effect/Battle/Ascend" : "Effect/Battle/Divide")) {
    effect->SetPosition(position());
  }
  if (transformed) {
    core::Ask<battle::Room>().Changedrop();
    GameLogic::SendBuff(this, this, kReviveBuff);
  }
}

// --- taken down ---

void EntityBase::DeInit() {
  DeInitLogic();
  DeInitMesh(false);
  OnDeInit();
}

// What they did to its blows stays: a shot that is still in the air divides and leaves fire as its shooter would.
static void EndSkills(EntityBase& entity) {
  EntityData& data = *entity.m_EntityData;
  EntityAttributeBase& set = data.attribute;
  auto strength = std::tuple(set.AttackValue, set.Attack_Value, set.AttackModify, data.BulletSpeed);
  entity.UnInstallAllSkills();
  // Uninstalling has just taken the skills' share out of these four, and the copies put it back.
  // The rest of the set stays as uninstalling left it. A further number that flying shots depend
  // on has to be added to both lines.
  std::tie(set.AttackValue, set.Attack_Value, set.AttackModify, data.BulletSpeed) = strength;
}

void EntityBase::DeInitLogic() {
  if (GameLogic::Release()) GameLogic::Release()->Entity().RemoveLogic(*this);
  // One that was never fully initialised has only its place in the release to give up. Past this
  // line mHitCtrl can be used untested, since Init makes both together.
  if (!m_EntityData) return;
  StopParts(*this);
  // The member is emptied before the part is ended, here and for the weapon, so a second call
  // finds nothing left to end.
  if (auto bar = std::exchange(m_HPSlider, nullptr)) bar->DeInit();
  if (auto weapon = std::exchange(m_Weapon, nullptr)) weapon->UnInstall();
  m_EntityData->DeInit();
  if (m_MoveCtrl) m_MoveCtrl->ResetRigidBody();
  SetCollider(false);
  mHitCtrl->RemoveColliders();
  RemoveControllers();
  EndSkills(*this);
  RemoveDivideUpdate();
  m_Orbits.DeInit();
  OnDeInitLogic();
}

void EntityBase::DeInitMesh(bool showeffect) {
  if (showeffect && fall_ == Fall::Boss) {
    CryOut();
    GameLogic::CameraShake(GameLogic::CameraShakeType::BridgeDown);
  }
  if (showeffect && m_Body && GameLogic::Release()) {
    Object* effect = GameLogic::Release()->MapEffect().Get(fall_ == Fall::Boss   ? "Effect/Battle/eff_die_boss"
                                                           : fall_ == Fall::Last ? "Effect/Battle/eff_die_last"
                                                                                 : "Effect/Battle/eff_die");
    if (effect) {
      // The place is read from the body, so this has to come before the model is handed to the
      // cache further down.
      effect->SetPosition(m_Body->DeadNode().Position());
      effect->SetLocalScale(Vec3{1, 1, 1} * float(m_Data->BodyScale));  // it hides the body
    }
  }
  if (m_AniCtrl) m_AniCtrl->DeInit();
  if (mDeadSeq) mDeadSeq->Kill();
  if (m_Body) m_Body->CacheEffect();
  if (m_HitEdit) m_HitEdit->DeInit();  // the body goes back as it was
  if (Child && m_Data) GameLogic::EntityCache(std::exchange(Child, nullptr).get(), m_Data->Cache);
  Destroy(&GetObject());
}

// Its numbers may be read for longer, by a bullet that it has fired; nothing of it may go on.
void EntityBase::Destroyed() {
  if (m_AniCtrl) m_AniCtrl->DeInit();
  mAction.DeInit();
  RemoveControllers();
}

// --- commands ---

void EntityBase::Join(engine::Own<EntityCtrlBase> controller) {
  controller->m_Entity = this;
  // The updater is given a plain pointer to the controller. It stays right when the list grows,
  // because only the owner moves and not the controller itself, but TakeOut has to withdraw it
  // before the controller ends.
  if (controller->UseUpdate()) Updater::AddUpdate({controller.get(), &EntityCtrlBase::OnUpdate});
  controllers_.push_back(std::move(controller));
}
void EntityBase::TakeOut(size_t index) {
  engine::Own<EntityCtrlBase> controller = std::move(controllers_[index]);
  // It leaves the list before OnRemove runs, so whatever that calls no longer finds it there. The
  // local owner keeps it alive until the function returns.
  controllers_.erase(controllers_.begin() + long(index));
  if (controller->UseUpdate()) Updater::RemoveUpdate({controller.get(), &EntityCtrlBase::OnUpdate});
  controller->OnRemove();
}
// Last added, first removed. The list is asked again after each one, so a controller that is added
// during a removal goes as well.
void EntityBase::RemoveControllers() {
  while (!controllers_.empty()) TakeOut(controllers_.size() - 1);
}

// One that is taken out meanwhile does not get the command any more.
void EntityBase::ExcuteCommend(EBattleAction action, const BattleData& data) {
  // The count is taken once: a controller that joins while the command runs does not get it. The
  // second test in the loop is for a list that has become shorter.
  size_t count = controllers_.size();
  for (size_t i = 0; i < count && i < controllers_.size(); ++i) {
    engine::Keep<EntityCtrlBase> controller = controllers_[i].get();
    controller->ExcuteCommend(action, data);
  }
}

// --- steps ---

void EntityBase::FrameStep() {
  if (!GameLogic::Paused()) UpdateProcess(Updater::delta());
}
void EntityBase::FixedStep() {
  if (!GameLogic::Paused()) UpdateFixed();
}

void EntityBase::UpdateProcess(float delta) {
  if (!m_EntityData) return;
  if (!m_EntityData->IsDizzy()) AliveTime += delta;
  HideFarFromHero();
  UpdateDead();
}

void EntityBase::HideFarFromHero() {
  auto& run = BattleModuleData::Get();
  EntityBase* hero = GameLogic::Self();
  if (!hero || hero == this || !run.Rules().MonsterHide) return;
  bool shown = (hero->position() - position()).Length() <= run.Rules().MonsterHideRange;
  // Told only when the answer changes, because hides are counted and each needs its show. Calling
  // it every frame out of range would pile up hides that a single show could not undo.
  if (shown != shownToHero_) ShowEntity(shownToHero_ = shown);
}

// --- place ---

void EntityBase::SelfMoveBy(Vec3 way) {
  if (!m_EntityData || !m_EntityData->IsDizzy()) SetPositionBy(way);
}
void EntityBase::SetPositionBy(Vec3 way) {
  if (!GetCanPositionBy()) return;
  // The shortened way replaces the wanted one before anything moves, so the listeners and the hook
  // learn how far it really went.
  way = GetMoveDistance(way);
  GetObject().MoveAlongOwnAxes(way);
  Event_PositionBy(way);
  OnSetPositionBy(way);
}

// A knock-back stops before the first obstacle; a step keeps what leads along it.
Vec3 EntityBase::GetMoveDistance(Vec3 way) const {
  constexpr float offset = 0.1f;
  const auto* capsule = Get<engine::CapsuleCollider>();
  uint32_t layers = bFlyStone || overObstacles_ ? LayerManager::Move_Fly : LayerManager::Get().Move_Ground;
  layers |= LayerManager::Get().OuterWalls;  // nobody is pushed out of the room
  // The hero is not held back here, and neither is anything without a capsule: both get the whole
  // way.
  if (IsSelf() || !capsule || layers == 0 || way == Vec3{}) return way;
  // A step is looked at from a little behind. Whoever is knocked away from a wall has that behind it, and went into it.
  const bool knocked = m_State == EntityState::Hitted;
  const float behind = knocked ? 0 : offset;
  Vec3 along = way.Normalized(), start = position() - along * behind;
  Vec3 half{0, (capsule->Height() - 1) / 2, 0};
  // The capsule is swept a little thinner than it is, so that a wall it merely stands beside does
  // not count. At scale 1 a radius of 0.5 becomes 0.38, and very small bodies stop at 0 instead of
  // going negative.
  float radius = GetObject().LocalScale().x * capsule->Radius() - offset - 0.02f;
  engine::Hits hits = engine::Physics::Get().SweepCapsule(start + half, start - half, std::max(radius, 0.f), along,
                                                          way.Length() + behind, layers);
  for (const engine::Hit& hit : hits) {
    // The sweep began at the entity itself, so the distance needs no correction: pushed by 2 with
    // a wall at 0.7, it goes 0.7.
    if (knocked) return along * hit.distance;
    float x = std::fabs(hit.normal.x), z = std::fabs(hit.normal.z);
    // The part of the way that runs into the wall is dropped. With a normal of (1, 0, 0) the way
    // (0.3, 0, 0.4) becomes (0, 0, 0.4). On an exact diagonal the smaller part goes. Two walls
    // that meet in a corner can take both parts and leave no step at all.
    bool acrossX = x == z ? std::fabs(way.x) <= std::fabs(way.z) : x > z;
    (acrossX ? way.x : way.z) = 0;
  }
  return way;
}

// --- shown, flying, touchable ---

void EntityBase::ShowHP(bool show) {
  if (showHP_.Set(show) && m_HPSlider) m_HPSlider->ShowHP(showHP_.On());
}
void EntityBase::ShowMesh(bool show) {
  if (!m_Body) return;
  const LayerManager& layers = LayerManager::Get();
  // The count is changed first and then asked, so the layer follows the sum of all hides and not
  // this one argument: after two hides, one show leaves the mesh hidden.
  int layer = (showMesh_.Set(show), showMesh_.On()) ? layers.Player : layers.Hide;
  if (m_Body->Body && layer >= 0) m_Body->Body->SetLayerBelow(layer);
}
void EntityBase::ShowEntity(bool show) {
  ShowHP(show);
  ShowMesh(show);
  SetCollider(show);
}

void EntityBase::SetFlyWater(bool fly) {
  bFlyWater = fly;
  // Passing over obstacles wins over the entity's own flag, but the flag is remembered. One that
  // does not fly passes while SetObstacleCollider(false) holds, and is stopped again after
  // SetObstacleCollider(true), because SetFlying sends both flags anew.
  if (mHitCtrl) mHitCtrl->SetFlyOne(EntityHitCtrl::Entity2Water, fly || overObstacles_);
}
void EntityBase::SetFlyStone(bool fly) {
  bFlyStone = fly;
  if (mHitCtrl) mHitCtrl->SetFlyOne(EntityHitCtrl::Entity2Stone, fly || overObstacles_);
  if (m_Body) m_Body->SetFlyStone(fly);
  if (m_Weapon) m_Weapon->SetFlying(fly);
  OnSetFlying(fly);
}
void EntityBase::SetFlying(bool fly) {
  SetFlyWater(fly);
  SetFlyStone(fly);
}
// Again, as it does: what it may pass over has changed.
void EntityBase::SetFlying() {
  SetFlyStone(bFlyStone);
  SetFlyWater(bFlyWater);
}
void EntityBase::SetObstacleCollider(bool value) {
  overObstacles_ = !value;
  SetFlying();
}
void EntityBase::SetCollider(bool enable) {
  // Counted even before there is a hit control, so that a hide from that time still needs its
  // show.
  collider_.Set(enable);
  if (!mHitCtrl) return;
  mHitCtrl->SetCollider(collider_.On());
  SetFlying();
}
void EntityBase::SetBodyScale(float value) {
  // The colliders multiply what they are given, the body takes it as it is.
  if (mHitCtrl) mHitCtrl->SetBodyScale(value / (bodyScale_ == 0 ? 1 : bodyScale_));
  // Stored only after the quotient above is formed. Going from 1.5 to 3 gives the colliders a
  // factor of 2 and the body 3; storing first would give the colliders 1.
  bodyScale_ = value;
  if (m_Body) m_Body->SetBodyScale(value);
}

// --- whom it fights ---

EntityBase* EntityBase::GetHatredTarget() {
  EntityBase* target = hatredTarget_.get();
  // A target is kept until it dies, but the hero is kept even when dead. When nobody is found the
  // result is none, and the next call searches again.
  if (!target || (!target->IsSelf() && target->GetIsDead())) hatredTarget_ = target = GameLogic::FindTarget(*this);
  return target;
}
void EntityBase::SetHatredTarget(EntityBase* target) {
  // The hero takes whatever it is given, none included. The others accept only a living target, so
  // passing none does not make them forget the one they have.
  if (IsSelf() || (target && !target->GetIsDead())) hatredTarget_ = target;
}

// --- weapon and skills ---

void EntityBase::InitWeapon(int WeaponID) {
  m_Weapon = core::Ask<battle::Weapons>().Make(WeaponID);
  if (m_Weapon) m_Weapon->Init(*this, WeaponID);
}
void EntityBase::ChangeWeapon(int WeaponID) {
  if (auto weapon = std::exchange(m_Weapon, nullptr)) weapon->UnInstall();
  InitWeapon(WeaponID);
}
void EntityBase::PlayAttack() {
  m_AniCtrl->SendEvent("AttackEnd");
  if (m_Weapon) m_Weapon->Attack();
}

void EntityBase::WeaponHandUpdate() {
  // The old one goes before any test, so an entity that has lost its weapon is left with an empty
  // hand.
  Destroy(std::exchange(weaponHand_, nullptr).get());
  if (!m_Weapon || !m_Weapon->m_Data || !m_Body) return;
  // One fixed row decides the hand for all weapons, not the row of the weapon that is held.
  // Without that row it is the left hand.
  auto* row = Tables().Weapon_weapon().GetBeanById(kHandWeapon);
  Object* node = (row && row->WeaponNode == 1 ? m_Body->RightWeapon : m_Body->LeftWeapon).get();
  if (!node) return;
  Object* hand = GameLogic::EffectGet("Game/WeaponHand/WeaponHand" + std::to_string(m_Weapon->m_Data->WeaponID));
  if (!hand) return;
  GameTools::SetParentNormal(*hand, *node);
  if (LayerManager::Get().Player >= 0) hand->SetLayerBelow(LayerManager::Get().Player);
  weaponHand_ = hand;
}
// Most bodies hold a weapon of their own.
void EntityBase::WeaponHandShow(bool show) {
  Object* held = weaponHand_ ? weaponHand_.get() : Child ? Child->FindDeep("Weapon") : nullptr;
  if (held) held->SetActive(show);
}

void EntityBase::Install(SkillKind kind, int skillId, const SkillArgs& args) {
  auto* row = Tables().Skill_skill().GetBeanById(skillId);
  // Once for each kind, not once altogether: a skill that is innate can still be learned, and then
  // it is installed twice. Stacking and attribute skills may be there any number of times.
  bool once = kind == Learned || kind == Innate;
  auto same = [&](const Skill& one) { return one.kind == kind && one.id == skillId; };
  if (!row || (once && std::any_of(skills_.begin(), skills_.end(), same))) return;
  auto made = core::Ask<battle::Skills>().Make(skillId);
  battle::Skill& skill = *made;
  // Listed before it is installed, so that HasSkill and HasLearned already answer yes while it
  // installs. The reference taken above points to the skill itself and not into the list, so it
  // holds even if installing adds more skills and the list moves.
  skills_.push_back({kind, skillId, std::move(made), args});
  if (kind == Learned) {
    skillidList_.push_back(skillId);
    OnLearned(skillId);
  }
  skill.Install(*this, *row, args);
  if (kind == Learned && IsSelf()) LocalSave::BattleIn_UpdateSkill(skillId);
}
bool EntityBase::HasLearned(int skillId) const {
  return std::find(skillidList_.begin(), skillidList_.end(), skillId) != skillidList_.end();
}
bool EntityBase::HasSkill(int skillId) const {
  return std::any_of(skills_.begin(), skills_.end(), [&](const Skill& one) { return one.id == skillId; });
}
void EntityBase::AddSkill(int skillId, const SkillArgs& args) { Install(Learned, skillId, args); }
void EntityBase::Uninstall(SkillKind kind, int skillId) {
  auto found = std::find_if(skills_.begin(), skills_.end(),
                            [&](const Skill& one) { return one.kind == kind && one.id == skillId; });
  if (found == skills_.end()) return;
  // Taken over and struck from the lists first, so that whatever Uninstall sets off no longer
  // finds the skill.
  engine::Own<battle::Skill> skill = std::move(found->skill);
  skills_.erase(found);
  if (kind == Learned) std::erase(skillidList_, skillId);
  skill->Uninstall();
}
void EntityBase::UnInstallAllSkills() {
  // The lists are empty before the first skill ends, so none of them counts as present meanwhile.
  // A skill that is installed during this goes into the new list and stays.
  auto skills = std::exchange(skills_, {});
  skillidList_.clear();
  for (SkillKind kind : {Learned, Innate, Stacking, Attribute}) {
    for (Skill& one : skills) {
      if (one.kind == kind) one.skill->Uninstall();
    }
  }
}

void EntityBase::BattleInGetGoods(int goodid) {
  if (auto* row = Tables().Goods_food().GetBeanById(goodid)) row->GetGoods(*this);
}
// BattleInGetGoods has the effect alone; only this way is the food also recorded for the run.
void EntityBase::GetGoods(int goodid) {
  BattleInGetGoods(goodid);
  LocalSave::BattleIn_UpdateGood(goodid);
}

int64_t EntityBase::GetBabyArgs(int index) const {
  if (index >= 0 && index < int(babyArgs_.size())) return babyArgs_[size_t(index)];
  return core::Reported("EntityBase_Baby", "GetBabyArgs[{0}] is out of range.", index);
}

// --- effects ---

Object* EntityBase::PlayEffect(int fxId, Vec3 position, engine::Quat rotation) {
  Object* effect = GameLogic::MapEffect(fxId);
  if (!effect) return nullptr;
  int index = Tables().Fx_fx().GetBeanById(fxId)->Node;
  // A node of the body takes precedence, and the position that was passed is then not used. It
  // counts only when the row names no node or this body lacks it.
  if (Object* node = GetKetNode(index)) {
    effect->SetParent(node, Object::Placement::KeepLocal);
    effect->SetLocalPosition({});
    effect->SetLocalScale({1, 1, 1});
    // The effect was first put on the node to get its place and only then moved to the pool. Node
    // 2 is the same spot, but there the effect goes on following the body.
    if (index == 8) effect->SetParent(GameNode::m_PoolParent);  // stays where it began
  } else {
    effect->SetParent(GameNode::m_PoolParent);
    effect->SetPosition(position);
  }
  effect->SetRotation(rotation);
  return effect;
}

Object* EntityBase::GetKetNode(int index) const {
  // The object itself and the bar can be had without a body, so they are answered before the body
  // is tested.
  if (index == 9) return &GetObject();
  if (index == 7) return m_HPSlider ? &m_HPSlider->GetObject() : nullptr;
  if (!m_Body) return nullptr;
  switch (index) {
    case 1:
      return m_Body->Body.get();
    case 2:
    case 8:
      return m_Body->EffectMask.get();
    case 3:
      return m_Body->HPMask.get();
    case 4:
      return m_Body->FootMask.get();
    case 5:
      return m_Body->HeadMask.get();
    case 6:
      return m_Body->BulletHitMask.get();
    default:
      return nullptr;
  }
}
Object* EntityBase::GetBulletCreateNode(int index) const {
  if (index == 2 || !m_Body) return &GetObject();
  if (index == 1) return m_Body->FootMask.get();
  size_t place = size_t(index - 10);
  // Numbers from 10 on count through BulletList: 10 is its first entry, 12 its third. With only
  // two entries 12 falls back to LeftBullet, as does any other number not handled above. For
  // numbers below 10 the subtraction wraps round, which does no harm because the index is tested
  // first.
  return index >= 10 && place < m_Body->BulletList.size() ? m_Body->BulletList[place].get() : m_Body->LeftBullet.get();
}

void EntityBase::PlaySound(int soundid) {
  if (soundid != 0) SoundManager::Get().PlayHitted(soundid, position());
}
