// What circles around an entity: objects that skills hang on it, and companions that follow it in a ring. All of them
// turn by so many degrees a frame and stand still while the game is paused.
#pragma once

#include <array>
#include <map>
#include <vector>

#include "core/undo.h"
#include "engine/object.h"

class EntityBase;

class Orbits : public engine::Live {
 public:
  explicit Orbits(EntityBase& owner) : owner_(owner) {}
  void DeInit() { turning_.End(); }  // nothing turns any more

  // --- objects of the effects' pool, evenly spread; removed, they go back there ---
  // Attributes and swords are pairs: their children "0" and "1" stand on opposite sides.
  void AddNewRotateAttribute(engine::Object& o) { Add(0, o); }
  void RemoveRotateAttribute(engine::Object* o) { Remove(0, o); }
  void AddNewRotateSword(engine::Object& o) { Add(1, o); }
  void RemoveRotateSword(engine::Object* o) { Remove(1, o); }
  void AddNewRotateShield(engine::Object& o) { Add(2, o); }
  void RemoveRotateShield(engine::Object* o) { Remove(2, o); }

  // --- companions; those of one character id share a ring and close up when one leaves ---
  void AddRotateFollow(EntityBase& entity);
  void RemoveRotateFollow(EntityBase& entity);
  // Its place in the ring; the owner's own when there is no ring for it.
  engine::Vec3 GetRotateFollowPosition(const EntityBase& entity) const;

 private:
  struct Group {
    engine::Ref<engine::Object> pivot;
    std::vector<engine::Ref<engine::Object>> objects;
    float angle = 0;
  };
  struct Ring {
    std::vector<engine::Ref<EntityBase>> followers;
    float angle = 0;
  };
  void Add(size_t kind, engine::Object& o);
  void Remove(size_t kind, engine::Object* o);
  void Arrange(size_t kind);
  void Begin();
  void OnUpdate(float delta);

  EntityBase& owner_;
  std::array<Group, 3> groups_;
  std::map<int, Ring> rings_;  // by character id
  core::Undo turning_;
};
