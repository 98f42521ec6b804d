#include "engine/input.h"

#include "engine/screen.h"

namespace engine {

bool Input::WentDown(Key key) const { return std::find(keys_.begin(), keys_.end(), key) != keys_.end(); }

float Input::SidewaysMovement() const {
  return touches_.empty() ? 0 : touches_.front().moved.x * Screen::Get().UnitsPerPixel() / 20;
}

void Input::NextFrame() {
  std::swap(keys_, nextKeys_);
  nextKeys_.clear();
  std::swap(typed_, nextTyped_);
  nextTyped_.clear();

  std::erase_if(touches_, [](const Touch& touch) { return touch.ended; });
  for (Touch& touch : touches_) {
    touch.began = false;
    touch.moved = {};
  }
  events_.clear();
  for (const TouchEvent& event : nextEvents_) {
    auto known = std::find_if(touches_.begin(), touches_.end(),
                              [&](const Touch& touch) { return touch.id == event.id && !touch.ended; });
    if (event.kind == TouchEvent::Down) {
      if (known != touches_.end()) continue;  // a finger cannot come down twice
      touches_.push_back({event.id, event.position, {}});
    } else {
      if (known == touches_.end()) continue;  // a mouse that moves without its button
      known->moved += event.position - known->position;
      known->position = event.position;
      known->ended = event.kind == TouchEvent::Up;
    }
    events_.push_back(event);
  }
  nextEvents_.clear();
}

}  // namespace engine
