// What the battle's rules ask of rooms that stand above or are not there yet. How doors work: core/doors.h.
#pragma once

#include <vector>

#include "core/doors.h"

namespace battle {

// The player's heroes and talent cards.
class Belongings {
 public:
  struct Card {
    int id = 0, level = 0;
  };
  virtual int currentIntensifyId() const { return 1001; }        // the hero whose numbers count
  virtual std::vector<Card> GetWearCards() const { return {}; }  // those above level 0, in the save's order
};

}  // namespace battle
