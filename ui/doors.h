// What windows and widgets ask of the rooms above; see core/ask.h.
#pragma once

#include "engine/live.h"

namespace ui {

class Battle {
 public:
  virtual bool HasSelf() const { return false; }  // the hero exists
  // Shows an effect on top of the joysticks, at a place in the interface's world.
  virtual void PlayTouchEffect(std::string_view /*path*/, engine::Vec3 /*at*/) {}
};

// The hero's super skill, as the interface shows it.
class ShownSuperSkill : public engine::Live {
 public:
  virtual int SkillID() const = 0;
  virtual float RemainTime() const = 0;  // seconds since it was last used
  virtual float CD() const = 0;          // seconds that it takes to be ready again
};

}  // namespace ui
