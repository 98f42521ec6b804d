// Bombs that are laid, and bombs that fall.
#pragma once

#include <optional>
#include <vector>

#include "core/undo.h"
#include "engine/live.h"
#include "engine/object.h"
#include "maps/cells.h"

class EntityBase;
class ProgressCtrl;

// Everybody who stands still on a cell without a bomb for so many seconds lays one there: monsters too. The hero sees
// where, and when.
class BombRun : public engine::Live {
 public:
  explicit BombRun(float seconds);

 private:
  struct Layer {
    engine::Ref<EntityBase> entity;
    bool moved = false, stands = false;  // a first step comes first
    float starttime = 0;                 // since when
  };
  void Update(float);
  void Step(Layer& layer);
  void ShowProgress(engine::Vec3 place, float part);

  float updatetime_;
  std::vector<Layer> layers_;
  engine::Ref<engine::Object> groundlight_, progress_;
  core::Undo undo_;
};

namespace BombRain {
// A volley: where each of them lands. Somewhere in the room no blast will come; fewer bombs fall where there is not
// enough of it. `room`: 0 is free.
std::vector<Cell> Choose(const CellGrid<int>& room, int count);
void Throw(float percent);  // the fraction of the time that is gone: more and more
}  // namespace BombRain
