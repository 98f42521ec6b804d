// A flat band along a line of points that always shows its broad side to the camera: what lines and trails are made of.
#pragma once

#include "engine/draw_list.h"

namespace engine {

struct RibbonPoint {
  Vec3 at;
  float width = 0;
  uint32_t colour = 0xffffffff;
  float along = 0;  // 0 to 1, the picture's place here
};

struct RibbonLook {
  float glow = 0;     // see Vertex
  float core = 0;     // share of the width that is white
  bool round = true;  // ends; a band with a picture has straight ones
  std::shared_ptr<Texture> texture;
  std::shared_ptr<Material> material;
};

void AddRibbon(DrawList& list, const SortKey& key, std::span<const RibbonPoint> points, const RibbonLook& look,
               const DrawScope& scope);

}  // namespace engine
