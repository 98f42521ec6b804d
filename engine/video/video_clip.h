// A film as an asset: an MP4 file, read while it plays.
#pragma once

#include <memory>
#include <string>

#include "engine/assets.h"

namespace engine {

class VideoClip : public Asset {
 public:
  std::string file;  // none in the stand-in of a broken one, which shows a still picture
  int width = 0, height = 0;
  float length = 0;  // seconds
};

void AddVideoKind(Resources& resources);

}  // namespace engine
