#include "engine/live.h"

#include <vector>

namespace engine {

// The table of slots is never given back: things may end as late as the process does.
// Slot 0 stays unused, so it also ends the chain of free slots.
Live::Live() {
  static std::vector<Slot>& slots = *new std::vector<Slot>(1);
  if (uint32_t free = slots[0].nextFree) {
    slots[0].nextFree = slots[free].nextFree;
    slot_ = free;
  } else {
    slot_ = uint32_t(slots.size());
    slots.emplace_back();
    slots_ = slots.data();
  }
  generation_ = slots_[slot_].generation;
}

void Live::End() {
  if (!alive_) return;
  alive_ = false;
  ++slots_[slot_].generation;
  slots_[slot_].nextFree = slots_[0].nextFree;
  slots_[0].nextFree = slot_;
  Ended();
}

Live::~Live() { End(); }

}  // namespace engine
