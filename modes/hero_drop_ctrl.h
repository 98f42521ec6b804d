// The hero falls into the room: as the run begins, and again in its other form.
#pragma once

#include "engine/sequence.h"

class EntityHero;

namespace HeroDropCtrl {
engine::Sequence& StartDrop(EntityHero& hero);   // then the stick is there, and perhaps a choice of skills
engine::Sequence& ChangeDrop(EntityHero& hero);  // only falls
}  // namespace HeroDropCtrl
