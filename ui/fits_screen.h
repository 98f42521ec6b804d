// On a panel that is too high for short screens: there it is smaller, and stands in the middle of what is left.
//
//   <object name="Panel"><RectTransform size="648 972"/><FitsScreen above="122"/>      below the bar of currencies
#pragma once

#include "engine/object.h"

class FitsScreen : public engine::Component {
 public:
  float above = 30, below = 12;  // units that stay free; what sticks out of the panel lies there

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(above, below)); }

 private:
  void Fit();
  engine::Vec2 place_;  // on a screen that is high enough
};
