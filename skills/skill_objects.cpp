/*
 * Runs the objects that skills place in a battle, which hit or mark enemies by touch, while they
 * stand inside, or by a timer. New contacts pass through EnemyIn, and the blows and buffs go out
 * through GameLogic. The objects are pooled and used again, so Add or Init must hand over an owner
 * before a contact counts, and leases tell a running use from a finished one. TouchingObjects
 * lists those given to Add and sends them back or blinks them at a room change; the floor and
 * timed kinds also end by their own clocks.
 */
#include "skills/skill_objects.h"

#include "battle/entity_manager.h"
#include "battle/layer_manager.h"
#include "battle/line_ctrl.h"
#include "battle/release_manager.h"
#include "core/lists.h"
#include "core/math_vyx.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/particle_system.h"
#include "skills/common.h"
#include "skills/skill_base.h"
#include "tables/characters.h"
#include "tables/weapons.h"
#include "weapons/bullets/area_bullets.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Object;
using engine::ToLong;
using Vyx::Util::Updater;

namespace {

// Whoever touches a skill's object and is an enemy of its owner.
EntityBase* EnemyIn(const engine::Contact& contact, const EntityBase* owner) {
  // Without an owner nobody is an enemy, so an object whose owner is gone stops striking. A
  // contact that belongs to no entity also gives null, whichever way the team test goes.
  if (!owner || contact.object.Layer() != LayerManager::Get().Player) return nullptr;
  EntityBase* entity = EntityManager::GetEntityByChild(contact.object);
  return GameLogic::IsSameTeam(entity, owner) ? nullptr : entity;
}

// All objects that strike by touch, from their first use to the end of the battle.
class TouchingObjects : public engine::Component {
 public:
  struct Entry {
    engine::Ref<Object> object;
    engine::Lease<Object> used;  // none while it waits in its pool
    bool leaves;
  };
  std::vector<Entry> entries;

  // The list is made at its first use and subscribes to the room change in Created, so a battle
  // must be running by then.
  static TouchingObjects& Get() { return GameNode::m_Battle->GetOrAdd<TouchingObjects>(); }
  void Created() override { GameLogic::Release()->Game().OnGotoNextRoom.Add({this, &TouchingObjects::OnGotoNextRoom}); }

 private:
  void OnGotoNextRoom() {
    std::erase_if(entries, [](const Entry& entry) { return !entry.object; });
    // Walks a copy, so that entries may change while objects are cached or switched off.
    auto present = entries;
    for (const Entry& entry : present) {
      // The object still exists but its use is over: it waits in the pool and must not be cached
      // again or shown.
      if (!entry.used) continue;
      entry.leaves ? GameLogic::EffectCache(entry.object.get()) : Blink(*entry.object);
    }
  }
  // Out of sight while its owner is carried to the other end of the room.
  static void Blink(Object& object) {
    for (auto* particles : object.GetAllBelow<engine::ParticleSystem>()) particles->Clear();
    object.SetActive(false);
    // The lease makes sure the same use still runs after 0.2 seconds. If the object went back to
    // its pool meanwhile, switching it on would show something nobody uses.
    engine::Sequence::Make(&object).Wait(0.2f).Call([used = engine::Lease<Object>(&object)] {
      if (used) used->SetActive(true);
    });
  }
};

}  // namespace

// --- what strikes by touch ---

bool SkillAloneAttrGoodBase::Add(EntityBase& entity, Object& o, bool bGotoRoomDeInit, std::span<const float> args) {
  auto& entries = TouchingObjects::Get().entries;
  auto entry = std::find_if(entries.begin(), entries.end(), [&](auto& one) { return one.object == &o; });
  bool known = entry != entries.end();
  if (known) {
    // The lease of the earlier use may have ended with its return to the pool, so a new one is
    // taken. The entry keeps its first choice of leaving or staying; bGotoRoomDeInit is not read
    // again.
    entry->used = &o;
  } else {
    entries.push_back({&o, &o, bGotoRoomDeInit});
    for (auto* mesh : o.GetAllBelow<engine::MeshRenderer>()) mesh->sorting = "Hit";
  }
  for (auto* one : o.GetAllBelow<SkillAloneAttrGoodBase>()) {
    // Decided for each component: one whose owner still exists keeps owner and arguments, one
    // whose owner is gone takes the new ones.
    if (known && one->m_Entity) continue;
    one->m_Entity = &entity;
    one->args.assign(args.begin(), args.end());
  }
  // False for any object already listed, even if its components have just taken a new owner.
  return !known;
}

void SkillAloneAttrGoodBase::TriggerBegin(const engine::Contact& contact) {
  if (EntityBase* enemy = EnemyIn(contact, m_Entity.get())) TriggerEnter(*enemy);
}

// Needs a living owner; TriggerBegin has made sure of it through EnemyIn. Damage is sent as a
// negative number: an attack of 50 with a ratio of 1.5 sends -75. An owner without a weapon counts
// as having one of 20.
void SkillAloneAttrGoodBase::Attack(EntityBase& entity, float hitratio) {
  const auto* weapon = m_Entity->m_Weapon ? m_Entity->m_Weapon->m_Data : nullptr;
  int64_t attack = m_Entity->m_EntityData->GetAttack(weapon ? weapon->Attack : 20);
  GameLogic::SendHit_Skill(&entity, ToLong(float(-attack) * hitratio));
}

namespace {

// Circles around its owner: strikes, and leaves a buff.
class SkillAlone1016GoodCtrl01 : public SkillAloneAttrGoodBase {
  void TriggerEnter(EntityBase& entity) override {
    // Arg(0) is the share of the attack and Arg(1) the buff's id: a share of 0.5 and an attack of
    // 200 send -100.
    GameLogic::SendHit_Skill(&entity, -ToLong(Arg(0) * float(m_Entity->m_EntityData->GetAttack(0))));
    GameLogic::SendBuff(&entity, m_Entity.get(), engine::ToInt(Arg(1)));
    entity.PlaySound(entity.m_Data->HittedEffectID);
  }
};
// Adds nothing, but is a type of its own so that it can be registered beside the others.
class SkillAlone1016GoodCtrl02 : public SkillAlone1016GoodCtrl01 {};
class SkillAlone1016GoodCtrl03 : public SkillAlone1016GoodCtrl01 {};
// The buff is as strong as the blow.
class SkillAlone1016GoodCtrl04 : public SkillAlone1016GoodCtrl01 {
  void TriggerEnter(EntityBase& entity) override {
    float strength[] = {Arg(0)};
    // Here the buff goes out before the blow and carries Arg(0) as its own argument; the blow is
    // reckoned from the base attack.
    GameLogic::SendBuff(&entity, m_Entity.get(), engine::ToInt(Arg(1)), strength);
    GameLogic::SendHit_Skill(&entity, -ToLong(Arg(0) * float(m_Entity->m_EntityData->GetAttackBase())));
  }
};

// Left by the dead.
class SkillAlone1023GoodCtrl : public SkillAloneAttrGoodBase {
  void TriggerEnter(EntityBase& entity) override {
    float attack = float(m_Entity->m_EntityData->attribute.AttackValue.Value());
    // Rounds up before the sign is turned: 0.3 of an attack of 11 is 3.3 and sends -4.
    GameLogic::SendHit_Skill(&entity, -Vyx::Util::MathVyx::CeilToInt(Arg(0) * attack));
  }
};
class SkillAlone1032GoodCtrl : public SkillAloneAttrGoodBase {
  void TriggerEnter(EntityBase& entity) override { GameLogic::SendBuff(&entity, m_Entity.get(), 1017); }
};

class SkillAlone1014GoodCtrl : public SkillAloneGoodCtrlBase {};

}  // namespace

// --- what lies on the floor ---

void SkillAloneGoodCtrlBase::Init(EntityBase& entity, const std::vector<int>& debuffs, float seconds) {
  m_Entity = &entity;
  // Only the address is kept, so the list must outlive the object's stay; a temporary one would
  // dangle.
  debuffs_ = &debuffs;
  endTime_ = Updater::AliveTime() + seconds;
  // A pooled object may still list those who stood in it during its last use.
  mList.clear();
}
void SkillAloneGoodCtrlBase::DeInit() { GameLogic::EffectCache(&GetObject()); }

void SkillAloneGoodCtrlBase::UpdateProcess() {
  // Nothing to give until Init has been called.
  if (!debuffs_) return;
  if (Updater::AliveTime() > endTime_) DeInit();
  // Nobody says that a contact is over when a collider is switched off: it may be elsewhere when it is seen again.
  std::erase_if(mList, [](auto& one) { return !one || !one->GetColliderEnable(); });
  // A buff may move or kill someone and so change mList through TriggerEnd, hence the copy.
  auto inside = mList;
  for (auto& entity : inside) {
    for (int buff : *debuffs_) GameLogic::SendBuff(entity.get(), m_Entity.get(), buff);
  }
}

void SkillAloneGoodCtrlBase::TriggerBegin(const engine::Contact& contact) {
  EntityBase* enemy = EnemyIn(contact, m_Entity.get());
  // No test for duplicates: an entity with two colliders inside is listed twice and gets the buffs
  // twice in an update.
  if (enemy && CanHitEntity(*enemy)) mList.push_back(enemy);
}
void SkillAloneGoodCtrlBase::TriggerEnd(const engine::Contact& contact) {
  // Takes out one entry only, so an entity stays listed until its last collider has left.
  core::EraseFirst(mList, EntityManager::GetEntityByChild(contact.object));
}

// --- what works by itself ---

void SkillCreateBase::Init(EntityBase& entity, SkillAloneBase& skill) {
  // Set before OnInit, because SkillCreate1012 already creates its bullet for this owner there.
  m_Entity = &entity;
  float seconds = OnInit(skill);
  if (seconds == 0) skills::ReportedOnce("SkillCreateBase", "Init {0} time is 0", Class().name);
  // The timer is held by undo_, so an earlier Deinit stops it too and it cannot end a later use of
  // the pooled object.
  undo_.Kill(engine::Sequence::Make(this).Wait(seconds).Call({this, &SkillCreateBase::Deinit}));
}
void SkillCreateBase::Deinit() {
  // Timers and bullets must end before the object returns to the pool, or they would work on from
  // there.
  undo_.End();
  GameLogic::EffectCache(&GetObject());
}

namespace {

// A cloud with lightning for who is near its owner.
class SkillCreate1003 : public SkillCreateBase {
  float OnInit(SkillAloneBase& skill) override {
    float seconds = skill.Float(0), interval = skill.Float(1);
    hitratio_ = skill.Float(2);
    range_ = skill.Float(3);
    // Strikes once per interval until undo_ ends, so about seconds / interval times: 10 seconds at
    // 2 give some five.
    undo_.Kill(engine::Sequence::Make(this).Wait(interval).Loop().OnRound({this, &SkillCreate1003::Strike}));
    return seconds;
  }
  void Strike() {
    EntityBase* target = m_Entity ? GameLogic::Release()->Entity().GetNearEntity(*m_Entity, range_, false) : nullptr;
    if (!target) return;
    Object* cloud = GetObject().FindDeep("child/cloud");
    Object* line = GameLogic::EffectGet("Game/SkillPrefab/SkillAlone1042_One");
    // The bolt is only for show: if its object is missing, the blow still lands. Without a
    // "child/cloud" it starts from the object itself.
    if (auto* bolt = line ? line->Get<LightingLineCtrl>() : nullptr) bolt->Init(cloud ? *cloud : GetObject(), *target);
    GameLogic::SendHit_Skill(target, -ToLong(hitratio_ * float(m_Entity->m_EntityData->GetAttackBase())));
  }
  float hitratio_ = 0, range_ = 0;
};

// Carries a bullet that works on its own.
class SkillCreate1012 : public SkillCreateBase {
  float OnInit(SkillAloneBase& skill) override {
    float seconds = skill.Float(0), range = skill.Float(1), hitratio = skill.Float(2);
    Object* child = GetObject().FindDeep("child");
    BulletBase* bullet = GameLogic::CreateBullet(m_Entity.get(), 1056, (child ? *child : GetObject()).Position(), 0);
    if (!bullet) return seconds;
    // Only a beam takes range and ratio; another kind of bullet flies with its own values.
    if (auto* beam = dynamic_cast<BulletBeamBase*>(bullet)) beam->InitData(range, hitratio);
    // The bullet may end before its carrier, and the lease keeps Deinit from ending it a second
    // time.
    undo_.Add([bullet = engine::Lease<BulletBase>(bullet)] {
      if (bullet) bullet->DeInit();
    });
    return seconds;
  }
};

// A cloud that harms whoever enters it.
class SkillCreate1022 : public SkillCreateBase {
  float OnInit(SkillAloneBase& skill) override { return skill.Float(0); }
  void TriggerBegin(const engine::Contact& contact) override {
    if (EntityBase* enemy = EnemyIn(contact, m_Entity.get())) GameLogic::SendBuff(enemy, m_Entity.get(), 1031);
  }
};

}  // namespace

// Registers the concrete components. SkillAloneAttrGoodBase is among them because it works as it
// is, striking with a ratio of 1; the abstract SkillCreateBase cannot be made and is left out.
void AddSkillObjects(engine::Classes& classes) {
  classes.Add<SkillAlone1014GoodCtrl>();
  classes.Add<SkillAlone1016GoodCtrl01>();
  classes.Add<SkillAlone1016GoodCtrl02>();
  classes.Add<SkillAlone1016GoodCtrl03>();
  classes.Add<SkillAlone1016GoodCtrl04>();
  classes.Add<SkillAlone1023GoodCtrl>();
  classes.Add<SkillAlone1032GoodCtrl>();
  classes.Add<SkillAloneAttrGoodBase>();
  classes.Add<SkillCreate1003>();
  classes.Add<SkillCreate1012>();
  classes.Add<SkillCreate1022>();
}
