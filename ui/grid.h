// Cells in rows, from above, and how each springs into its place.
#pragma once

#include <algorithm>

#include "engine/tween.h"
#include "engine/ui/rect_transform.h"

struct Grid {
  int columns = 5;
  engine::Vec2 step, first;  // from one cell to the next, down and to the right; where the first one lies
  int cells = 0;             // so many: a last row that is not full stands in the middle

  int Rows(int cells) const { return (cells + columns - 1) / columns; }
  engine::Vec2 At(int cell) const {
    const int row = cell / columns, missing = std::clamp((row + 1) * columns - cells, 0, columns);
    const float middle = cells ? float(missing) / 2 : 0;
    return {first.x + step.x * (float(cell % columns) + middle), first.y - step.y * float(row)};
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
