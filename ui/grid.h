// Cells in rows, from above, and how each springs into its place.
#pragma once

#include "engine/tween.h"
#include "engine/ui/rect_transform.h"

struct Grid {
  int columns = 5;
  engine::Vec2 step, first;  // from one cell to the next, down and to the right; where the first one lies

  int Rows(int cells) const { return (cells + columns - 1) / columns; }
  engine::Vec2 At(int cell) const {
    return {first.x + step.x * float(cell % columns), first.y - step.y * float(cell / columns)};
  }
  void Place(engine::Object& object, int cell) const { object.GetRect()->SetAnchoredPosition(At(cell)); }
};

// Shown from the moment at which the tween begins.
inline engine::Tween Pop(engine::Object& object, float from, float to, float seconds) {
  return engine::Tween(seconds,
                       [&object, from, to](float part) {
                         object.SetActive(true);
                         float scale = from + (to - from) * part;
                         object.SetLocalScale({scale, scale, 1});
                       })
      .Of(object);
}
