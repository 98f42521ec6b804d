// How each element looks: on bullets, and as the colour and name of its hits.
#pragma once

#include <string_view>

#include "battle/hits.h"
#include "engine/math.h"

struct ElementDataClass {
  std::string_view name;  // text id
  engine::Colour color;
  // Of several elements the highest priority shows. Without a path an element has no such effect.
  int TrailPriority = 0;
  std::string_view TrailPath{};
  int HeadPriority = 0;
  std::string_view HeadPath{};
};

const ElementDataClass& ElementData(EElementType element);
