// Everything that fights in one battle.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "battle/entity_types.h"
#include "engine/live.h"

class EntityBase;

class EntityManager : public engine::Live {
 public:
  void SetSelf(EntityBase& hero);  // the hero, also to be found by monsters
  void Add(EntityBase& monster);   // once
  void RemoveLogic(EntityBase& entity);
  void MonstersClear();  // the hero leaves the room
  void DeInit();

  // Monsters that split count as one as long as a part of them lives.
  void AddDivide(const std::string& divideid, int charid, EntityType type);
  void RemoveDivide(const std::string& divideid);
  bool GetDivideDead(const std::string& divideid, EntityType* type = nullptr);  // and forgets it then

  using List = std::vector<engine::Ref<EntityBase>>;
  const List& GetEntities() const { return entities_; }
  const List& GetTargetList(const EntityBase& of, bool issameteam) const;
  EntityBase* GetNearTarget(const EntityBase& of) const;  // the nearest enemy that stands on the ground, or none

 private:
  struct DivideData {
    int charid = 0;
    EntityType entitytype = EntityType::Invalid;
    int count = 0;
  };
  List heroes_, entities_;
  std::map<std::string, DivideData, std::less<>> divides_;
};
