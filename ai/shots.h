// What monsters shoot without a weapon. Headings are degrees, places those of the bullets' start.
#pragma once

#include "engine/math.h"

class EntityBase;

namespace ai {

constexpr float kBraces = 0.45f;

engine::Vec3 Muzzle(const EntityBase& entity);
engine::Vec3 Above(const EntityBase& entity, float lift = 1);
engine::Vec3 Away(float heading, float distance);  // on the ground

void Shoot(EntityBase& entity, int bullet, engine::Vec3 from, float heading);
void ShootAt(EntityBase& entity, int bullet, engine::Vec3 from, EntityBase& target);
void Ring(EntityBase& entity, int count, int bullet, engine::Vec3 from, float first = 0);  // evenly in all directions
void Drop(EntityBase& entity, int bullet, engine::Vec3 place);                             // from high above it
void RingAround(EntityBase& entity, int count, int bullet);                                // they move with the entity
void Carry(EntityBase& entity, int bullet);  // in its weapon hand: strikes whom that reaches
void Brace(EntityBase& entity);              // shows that it will shoot in kBraces seconds
void Use(EntityBase& entity, int weapon);    // changes to that weapon, and shoots with it once

}  // namespace ai
