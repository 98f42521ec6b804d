// Behaviours by character id.
#pragma once

#include "battle/entity_parts.h"
#include "core/ask.h"

// Whoever has it running gives entities their behaviours.
class Minds : core::Answers<battle::Behaviours> {
 public:
  engine::Own<battle::Mind> Make(int id) const override;
};
engine::Own<battle::Mind> MakeHeroMind();  // of a hero that plays by itself
