#include "battle/entity_manager.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"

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

void EntityManager::SetSelf(EntityBase& hero) {
  BattleHub::Get().self = &hero;
  heroes_.push_back(&hero);
}

void EntityManager::Add(EntityBase& monster) {
  if (std::find(entities_.begin(), entities_.end(), &monster) == entities_.end()) entities_.push_back(&monster);
}
void EntityManager::RemoveLogic(EntityBase& entity) { std::erase(entities_, &entity); }

void EntityManager::MonstersClear() {
  while (!entities_.empty()) {  // one that ends may take others with it
    EntityBase* last = entities_.back().get();
    entities_.pop_back();
    if (last) last->DeInit();
  }
}

void EntityManager::DeInit() {
  MonstersClear();
  if (EntityBase* hero = GameLogic::Self()) {
    hero->DeInit();
    Destroy(&hero->GetObject());
  }
  BattleHub::Get().self = nullptr;
  heroes_.clear();
}

const EntityManager::List& EntityManager::GetTargetList(const EntityBase& of, bool issameteam) const {
  return issameteam == GameLogic::IsSameTeam(&of, GameLogic::Self()) ? heroes_ : entities_;
}

EntityBase* EntityManager::GetNearTarget(const EntityBase& of) const {
  EntityBase* nearest = nullptr;
  float best = 0x1p31f;
  for (auto& one : GetTargetList(of, false)) {
    if (!one || one == &of || !one->Active() || one->GetIsDead() || one->position().y < 0 || !one->GetMeshShow())
      continue;
    float distance = (one->position() - of.position()).Length();
    if (distance >= best) continue;
    best = distance;
    nearest = one.get();
  }
  return nearest;
}

namespace GameLogic {

int GetTeam(const EntityBase* entity) {
  if (!entity) return 0;
  if (entity->Type() == EntityType::Baby || entity->Type() == EntityType::PartBody) entity = entity->Parent();
  return entity && entity->Type() == EntityType::Hero ? 1 : 2;
}
bool IsSameTeam(const EntityBase* me, const EntityBase* other) { return GetTeam(me) == GetTeam(other); }
EntityBase* FindTarget(const EntityBase& me) { return Release() ? Release()->Entity().GetNearTarget(me) : nullptr; }

}  // namespace GameLogic

void EntityManager::AddDivide(const std::string& divideid, int charid, EntityType type) {
  auto [group, fresh] = divides_.try_emplace(divideid, DivideData{charid, type, 0});
  ++group->second.count;
}
void EntityManager::RemoveDivide(const std::string& divideid) {
  if (auto group = divides_.find(divideid); group != divides_.end()) --group->second.count;
}
bool EntityManager::GetDivideDead(const std::string& divideid, EntityType* type) {
  if (type) *type = EntityType::Invalid;
  auto group = divides_.find(divideid);
  if (group == divides_.end()) return true;
  if (group->second.count != 0) return false;
  if (type) *type = group->second.entitytype;
  divides_.erase(group);
  return true;
}
