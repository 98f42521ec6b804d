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

  // An answer of several. It is the asker's own, for as long as it is held, and takes no new memory: whoever hits one
  // of them may ask again.
  class Found {
   public:
    Found();
    Found(Found&& other) noexcept : list_(std::exchange(other.list_, nullptr)) {}
    Found& operator=(Found&& other) noexcept { return std::swap(list_, other.list_), *this; }
    ~Found();

    void Add(const engine::Ref<EntityBase>& one) { list_->push_back(one); }
    size_t size() const { return list_->size(); }
    bool empty() const { return list_->empty(); }
    const engine::Ref<EntityBase>& operator[](size_t i) const { return (*list_)[i]; }
    auto begin() const { return list_->begin(); }
    auto end() const { return list_->end(); }
    operator List() const { return *list_; }  // a copy: the list goes back with the answer

   private:
    List* list_;
  };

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

  const List& GetEntities() const { return entities_; }  // the live list: walk a copy where one of them may end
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
  EntityBase* FindCanAttackRandom(const EntityBase& of) const;
  EntityBase* FindArrowEject(const EntityBase& hit) const;  // where an arrow jumps to from there

  // --- several ---
  Found GetRoundEntities(const EntityBase& of, float range, bool haveself) const;  // monsters, whoever asks
  Found GetRoundSelfEntities(const EntityBase& of, float range, bool sameteam) const;
  Found GetSectorEntities(const EntityBase& of, float range, float middleangle, float offsetangle, bool sameteam) const;

  // --- monsters that split count as one as long as a part of them lives ---
  void AddDivide(const std::string& divideid, int charid, EntityType type);
  void RemoveDivide(const std::string& divideid);
  bool GetDivideDead(const std::string& divideid, EntityType* type = nullptr);  // and forgets it then
  int GetDivideEnded(const std::string& divideid) const;  // who it was that split, if the last part is dead; else 0

 private:
  static void End(List& list, EntityBase& entity);
  static void EndAll(List& list);

  struct DivideData {
    int charid = 0;
    EntityType entitytype = EntityType::Invalid;
    int count = 0;
  };
  List heroes_, entities_, towers_, babies_, partBodies_;
  std::map<std::string, DivideData, std::less<>> divides_;
};
