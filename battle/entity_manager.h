// Everything that fights in one battle, and who of it is near, in sight, or to be hit next.
//
// Queries go over the enemies or the friends of an entity in the order in which they came; of several at the same
// distance the first counts. Only what is alive, active and not dead is found.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "battle/entity_types.h"
#include "engine/live.h"

namespace engine {
class Object;
}
namespace battle {
class Bullet;
}
class EntityBase;

class EntityManager : public engine::Live {
 public:
  using List = std::vector<engine::Ref<EntityBase>>;

  // --- who is there ---
  void SetSelf(EntityBase& hero);   // the hero, also to be found by monsters
  void Add(EntityBase& monster);    // once
  void Remove(EntityBase& entity);  // and ends it
  void RemoveLogic(EntityBase& entity);
  // Towers, pets and parts of bosses are no targets of these queries. Removing one ends it.
  void AddTower(EntityBase& tower);
  void RemoveTower(EntityBase& tower) { End(towers_, tower); }
  void SetBaby(EntityBase& pet);
  void RemoveBaby(EntityBase& pet) { End(babies_, pet); }
  void SetPartBody(EntityBase& part);
  void RemovePartBody(EntityBase& part) { End(partBodies_, part); }
  void MonstersClear();  // the hero leaves the room
  void DeInit();

  const List& GetEntities() const { return entities_; }
  const List& GetTargetList(const EntityBase& of, bool issameteam) const;
  int GetActiveEntityCount() const;
  static EntityBase* GetEntityByChild(const engine::Object& object);  // what a collider belongs to, or none

  // --- one of them, or none ---
  EntityBase* GetNearTarget(const EntityBase& of) const;  // an enemy that stands on the ground
  EntityBase* GetNearEntity(const EntityBase& of, float range, bool sameteam) const;
  EntityBase* GetNearEntity(const battle::Bullet& bullet, bool sameteam) const;
  EntityBase* GetRandomEntity(const EntityBase& of, float range, bool sameteam) const;  // from a random place on
  EntityBase* FindTargetInCamera() const;  // for the hero: one that it can hit, if there is one
  EntityBase* FindTargetExclude(const EntityBase* exclude) const;
  EntityBase* FindCanAttackRandom(const EntityBase& of);
  EntityBase* FindArrowEject(const EntityBase& hit);  // where an arrow jumps to from there

  // --- several; shared lists, good until the next question ---
  const List& GetRoundEntities(const EntityBase& of, float range, bool haveself);  // monsters, whoever asks
  const List& GetRoundSelfEntities(const EntityBase& of, float range, bool sameteam);
  const List& GetSectorEntities(const EntityBase& of, float range, float middleangle, float offsetangle, bool sameteam);

  // --- monsters that split count as one as long as a part of them lives ---
  void AddDivide(const std::string& divideid, int charid, EntityType type);
  void RemoveDivide(const std::string& divideid);
  bool GetDivideDead(const std::string& divideid, EntityType* type = nullptr);  // and forgets it then

 private:
  static void End(List& list, EntityBase& entity);
  static void EndAll(List& list);
  EntityBase* Pick(const List& list) const;

  struct DivideData {
    int charid = 0;
    EntityType entitytype = EntityType::Invalid;
    int count = 0;
  };
  List heroes_, entities_, towers_, babies_, partBodies_;
  List found_, reachable_;
  std::map<std::string, DivideData, std::less<>> divides_;
};
