// Kinds and states of entities. The numbers are those of the column TypeID of characters.
#pragma once

enum class EntityType {
  Invalid = 0,
  Hero = 1,
  Soldier = 11,
  Elite = 12,
  Boss = 21,
  Baby = 31,
  PartBody = 32,
  Tower = 33,
  Ornament = 51,
};
const char* NameOf(EntityType type);

enum class EntityState { Normal, Hitted, Dead };
