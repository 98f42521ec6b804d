/*
 * Keeps the lists of those who take part in a battle, ends them, and answers who is near, in view
 * or open to a shot. A query starts from heroes_ or entities_, drops the entries that fail Fights,
 * and takes the nearest, a random one or several. Those that use GameLogic::GetCanHit also change
 * what they look at, since that call sets the target's can-hit mark. Groups that split are counted
 * by id, apart from the lists: RemoveDivide leaves a group at zero in place, and GetDivideDead
 * erases it.
 */
#include "battle/entity_manager.h"

#include "battle/battle_hub.h"
#include "battle/doors.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/layer_manager.h"
#include "battle/release_manager.h"
#include "core/chance.h"
#include "core/heading.h"
#include "core/pools.h"
#include "core/report.h"
#include "engine/collider.h"
#include "engine/physics.h"
#include "maps/room_map.h"

using engine::Ref;
using engine::Vec3;

namespace {

constexpr float kBottom = -1;  // who is lower has sunk into the ground
constexpr float kEjectDistance = 7.5f;

float Distance(const EntityBase& a, const EntityBase& b) { return (a.position() - b.position()).Length(); }
bool Fights(const Ref<EntityBase>& one) { return one && one->Active() && !one->GetIsDead(); }

// The nearest to a place of those that `wanted` agrees to.
template <class F>
EntityBase* Nearest(const EntityManager::List& list, Vec3 from, F&& wanted) {
  EntityBase* nearest = nullptr;
  float best = 0x1p31f;
  for (auto& one : list) {
    if (!Fights(one)) continue;
    float distance = (one->position() - from).Length();
    // The distance is tested first so that a costly condition, such as one that casts a ray, runs
    // only for a closer candidate. At distances 5, 3, 3 and 7 the first 3 wins, and the second 3
    // and the 7 are never put to it.
    if (distance >= best || !wanted(*one, distance)) continue;
    best = distance;
    nearest = one.get();
  }
  return nearest;
}

}  // namespace

const char* NameOf(EntityType type) {
  switch (type) {
    case EntityType::Hero:
      return "Hero";
    case EntityType::Soldier:
      return "Soldier";
    case EntityType::Elite:
      return "Elite";
    case EntityType::Boss:
      return "Boss";
    case EntityType::Baby:
      return "Baby";
    case EntityType::PartBody:
      return "PartBody";
    case EntityType::Tower:
      return "Tower";
    case EntityType::Ornament:
      return "Ornament";
    default:
      return "Invalid";
  }
}

EntityManager::Found::Found() : list_(&Vyx::ListPool<engine::Ref<EntityBase>>::Get()) {}
// A moved-from answer has no list, hence the test. Otherwise the list goes back to the pool, so
// iterators into it must not outlive the answer.
EntityManager::Found::~Found() {
  if (list_) Vyx::ListPool<engine::Ref<EntityBase>>::Release(*list_);
}

// --- who is there ---

void EntityManager::SetSelf(EntityBase& hero) {
  BattleHub::Get().self = &hero;
  heroes_.push_back(&hero);
}
void EntityManager::Add(EntityBase& monster) {
  if (std::find(entities_.begin(), entities_.end(), &monster) == entities_.end()) entities_.push_back(&monster);
}
// Ends the entity but does not itself take it out of the list; RemoveLogic does that for monsters.
// One that is neither listed as a monster nor the hero is left alone.
void EntityManager::Remove(EntityBase& entity) {
  bool monster = std::find(entities_.begin(), entities_.end(), &entity) != entities_.end();
  if (monster || entity.IsSelf()) entity.DeInit();
}
void EntityManager::RemoveLogic(EntityBase& entity) { std::erase(entities_, &entity); }

void EntityManager::AddTower(EntityBase& tower) {
  if (std::find(towers_.begin(), towers_.end(), &tower) == towers_.end()) {
    towers_.push_back(&tower);
  } else {
    core::Reported("EntityManager", "AddTower is already contains {0}", tower.Name());
  }
}

void EntityManager::SetBaby(EntityBase& pet) { babies_.push_back(&pet); }
void EntityManager::SetPartBody(EntityBase& part) { partBodies_.push_back(&part); }

void EntityManager::End(List& list, EntityBase& entity) {
  // Taken out first, so that a DeInit that leads back here finds nothing and does not end the
  // entity twice.
  if (std::erase(list, &entity) > 0) entity.DeInit();
}
void EntityManager::EndAll(List& list) {
  while (!list.empty()) {  // one that ends may take others with it
    EntityBase* last = list.back().get();
    list.pop_back();
    if (last) last->DeInit();
  }
}
void EntityManager::MonstersClear() {
  EndAll(entities_);
  EndAll(towers_);
}
void EntityManager::DeInit() {
  MonstersClear();
  // The hero ends while self still points to it; pets and parts end after self has been cleared.
  if (EntityBase* hero = GameLogic::Self()) hero->DeInit();
  BattleHub::Get().self = nullptr;
  heroes_.clear();
  EndAll(babies_);
  EndAll(partBodies_);
}

const EntityManager::List& EntityManager::GetTargetList(const EntityBase& of, bool issameteam) const {
  // What is asked for is compared with whether the asker is on the hero's side. A monster looking
  // for enemies has false == false and gets heroes_; the hero looking for enemies has false ==
  // true and gets entities_.
  return issameteam == GameLogic::IsSameTeam(&of, GameLogic::Self()) ? heroes_ : entities_;
}
int EntityManager::GetActiveEntityCount() const {
  return int(std::count_if(entities_.begin(), entities_.end(), Fights));
}
EntityBase* EntityManager::GetEntityByChild(const engine::Object& object) { return object.Get<EntityBase>(); }

// --- one of them ---

EntityBase* EntityManager::GetNearTarget(const EntityBase& of) const {
  return Nearest(GetTargetList(of, false), of.position(),
                 [&](EntityBase& one, float) { return &one != &of && one.position().y >= 0 && one.GetMeshShow(); });
}
EntityBase* EntityManager::GetNearEntity(const EntityBase& of, float range, bool sameteam) const {
  return Nearest(GetTargetList(of, sameteam), of.position(),
                 [&](EntityBase& one, float distance) { return &one != &of && distance < range; });
}
EntityBase* EntityManager::GetNearEntity(const battle::Bullet& bullet, bool sameteam) const {
  if (!bullet.m_Entity) return nullptr;
  return Nearest(GetTargetList(*bullet.m_Entity, sameteam), bullet.GetObject().Position(),
                 [](EntityBase&, float) { return true; });
}

EntityBase* EntityManager::GetRandomEntity(const EntityBase& of, float range, bool sameteam) const {
  const List& list = GetTargetList(of, sameteam);
  size_t start = size_t(GameLogic::Random(0, int(list.size())));
  for (size_t i = 0; i < list.size(); ++i) {
    // Wraps around from the random start. With four entries of which only 2 and 3 are suitable, a
    // start at 0, 1 or 2 yields entry 2 and a start at 3 yields entry 3, so the choice is not
    // even.
    auto& one = list[(start + i) % list.size()];
    if (Fights(one) && one != &of && Distance(*one, of) < range) return one.get();
  }
  return nullptr;
}

EntityBase* EntityManager::FindTargetInCamera() const {
  EntityBase* hero = GameLogic::Self();
  if (!hero) return nullptr;
  auto inSight = [&](const EntityBase& one) {
    return one.GetIsInCamera() && !GameLogic::IsSameTeam(&one, hero) && one.GetColliderEnable() && one.GetMeshShow() &&
           one.position().y >= kBottom;
  };
  EntityBase* hittable = Nearest(entities_, hero->position(), [&](EntityBase& one, float) {
    return inSight(one) && GameLogic::GetCanHit(*hero, &one);
  });
  if (hittable) return hittable;
  // Nobody in view can be hit from here, so the nearest in view is taken even if a wall stands
  // between.
  return Nearest(entities_, hero->position(), [&](EntityBase& one, float) { return inSight(one); });
}
EntityBase* EntityManager::FindTargetExclude(const EntityBase* exclude) const {
  EntityBase* hero = GameLogic::Self();
  if (!hero) return nullptr;
  return Nearest(entities_, hero->position(), [&](EntityBase& one, float) {
    return &one != exclude && one.GetIsInCamera() && !GameLogic::IsSameTeam(&one, hero) && one.GetColliderEnable() &&
           GameLogic::GetCanHit(*hero, &one);
  });
}

static EntityBase* Pick(const EntityManager::Found& list) {
  // Relies on the upper bound of Random being exclusive: an index equal to size() would lie
  // outside the list.
  return list.empty() ? nullptr : list[size_t(GameLogic::Random(0, int(list.size())))].get();
}
EntityBase* EntityManager::FindCanAttackRandom(const EntityBase& of) const {
  Found found;
  for (auto& one : GetTargetList(of, false)) {
    if (Fights(one) && one->GetIsInCamera() && one->GetColliderEnable() && one->GetMeshShow()) found.Add(one);
  }
  return Pick(found);
}
EntityBase* EntityManager::FindArrowEject(const EntityBase& hit) const {
  Found found, reachable;
  for (auto& one : entities_) {
    if (!Fights(one) || one == &hit || one->Type() != hit.Type()) continue;
    if (Distance(*one, hit) >= kEjectDistance || !one->GetIsInCamera()) continue;
    found.Add(one);
    // Those with a clear line from the struck entity are kept apart; the choice falls back on the
    // others nearby only when there are none.
    if (GameLogic::GetCanHit(hit, one.get())) reachable.Add(one);
  }
  return Pick(reachable.empty() ? found : reachable);
}

// --- several ---

EntityManager::Found EntityManager::GetRoundEntities(const EntityBase& of, float range, bool haveself) const {
  Found found;
  for (auto& one : entities_) {
    if (Fights(one) && (haveself || one != &of) && Distance(*one, of) < range) found.Add(one);
  }
  return found;
}
EntityManager::Found EntityManager::GetRoundSelfEntities(const EntityBase& of, float range, bool sameteam) const {
  Found found;
  for (auto& one : entities_) {
    if (Fights(one) && one != &of && GameLogic::IsSameTeam(one.get(), &of) == sameteam && Distance(*one, of) < range) {
      found.Add(one);
    }
  }
  return found;
}
EntityManager::Found EntityManager::GetSectorEntities(const EntityBase& of, float range, float middleangle,
                                                      float offsetangle, bool sameteam) const {
  Found found;
  for (auto& one : GetTargetList(of, sameteam)) {
    if (!Fights(one) || one == &of || Distance(*one, of) >= range) continue;
    float off = Vyx::Util::Utils::getAngle(one->position() - of.position()) - middleangle;
    // Angles wrap at 360: a target at 350 with the middle at 10 has off = 340, and the least of
    // 340, 700 and 20 is 20. offsetangle is half the width, so 30 covers a sector of 60 degrees,
    // edges included.
    float least = std::min({std::fabs(off), std::fabs(off + 360), std::fabs(off - 360)});
    if (least <= offsetangle) found.Add(one);
  }
  return found;
}

// --- split groups ---

void EntityManager::AddDivide(const std::string& divideid, int charid, EntityType type) {
  // Only the first part of a group sets charid and type; later ones just raise the count, so three
  // calls with one id give 3.
  auto [group, fresh] = divides_.try_emplace(divideid, DivideData{charid, type, 0});
  ++group->second.count;
}
void EntityManager::RemoveDivide(const std::string& divideid) {
  // A group that reaches 0 stays in the map, because GetDivideEnded still has to read who it was.
  if (auto group = divides_.find(divideid); group != divides_.end()) --group->second.count;
}
bool EntityManager::GetDivideDead(const std::string& divideid, EntityType* type) {
  if (type) *type = EntityType::Invalid;
  auto group = divides_.find(divideid);
  // An unknown id counts as dead, with the type left Invalid. The same answer comes once a dead
  // group has been erased, so its real type is given out a single time.
  if (group == divides_.end()) return true;
  if (group->second.count != 0) return false;
  if (type) *type = group->second.entitytype;
  divides_.erase(group);
  return true;
}

int EntityManager::GetDivideEnded(const std::string& divideid) const {
  auto group = divides_.find(divideid);
  return group != divides_.end() && group->second.count == 0 ? group->second.charid : 0;
}

// --- friends, foes, and what stands between them ---

namespace GameLogic {

// Pets and parts take the team of their parent, and fall to 2 without one. Null gives 0, which
// matches neither side.
int GetTeam(const EntityBase* entity) {
  if (!entity) return 0;
  if (entity->Type() == EntityType::Baby || entity->Type() == EntityType::PartBody) entity = entity->Parent();
  return entity && entity->Type() == EntityType::Hero ? 1 : 2;
}
bool IsSameTeam(const EntityBase* me, const EntityBase* other) { return GetTeam(me) == GetTeam(other); }
EntityBase* FindTarget(const EntityBase& me) { return Release() ? Release()->Entity().GetNearTarget(me) : nullptr; }

bool GetCanHit(const EntityBase& me, EntityBase* other) {
  if (!me.Child || !other || !other->GetMeshShow() || other->position().y < kBottom) return false;
  // Where the shot would leave the body if it looked at the other one.
  const engine::Object& body = *me.Child;
  Vec3 muzzle = me.m_Body && me.m_Body->LeftBullet ? body.ToLocal(me.m_Body->LeftBullet->Position()) : Vec3{};
  float heading = Vyx::Util::Utils::getAngle(other->position() - me.position());
  engine::Quat turned = me.GetObject().Rotation() * engine::Quat::Euler({0, heading, 0});
  Vec3 from = body.Position() + turned * Scale(muzzle, body.Scale());
  auto flat = [](Vec3 v) { return With(v, engine::Axis::Y, 0); };
  Vec3 way = flat(other->position() - from);
  engine::Hits walls = engine::Physics::Get().Ray(flat(from), way, way.Length(), LayerManager::Get().Walls);
  // With nothing in the way all_of gives true. A wall is also ignored when the target, not the
  // shooter, hovers over it.
  bool free = std::all_of(walls.begin(), walls.end(), [&](auto& wall) { return FliesOver(*other, *wall.collider); });
  // The mark changes only when the line was really tested; the early return above leaves it as it
  // was.
  other->SetCanHit(free);
  return free;
}

bool FliesOver(const EntityBase& one, const engine::Collider& stone) {
  if (!one.GetFlying() || stone.GetObject().Layer() != LayerManager::Get().Bullet2Map) return false;
  // A small sphere at its position has to overlap the stone, so flying helps only over this very
  // stone, not over others on the way.
  return Overlap(engine::Convex::Sphere(one.position(), 0.1f), stone.Shape());
}

bool CheckLine(const EntityBase& self, const EntityBase& other) {
  Vec3 way = other.position() - self.position(), along = way.Normalized();
  // The sweep starts 0.01 ahead and stops 0.5 short of the other's position: at a distance of 3 it
  // covers 2.49, from 0.01 to 2.5. At 0.51 or less nothing is swept and the answer is false; true
  // means that something is in the way.
  float length = way.Length() - 0.5f - 0.01f, size = self.mHitCtrl ? self.mHitCtrl->GetCollidersSize() : 0;
  if (length <= 0) return false;
  return !engine::Physics::Get()
              .SweepSphere(self.position() + along * 0.01f, size, along, length, LayerManager::Get().Move_Ground)
              .empty();
}

Vec3 RandomItem(const EntityBase& entity, int range) { return Map().RandomItem(entity.position(), range); }

}  // namespace GameLogic
