// A new day brings a free revive to who has none. Until then its text shows how long that takes, and today's date.
#pragma once

#include "engine/ui/text.h"

class CurrrentTimeTest : public engine::Component {
 public:
  void FrameStep() override;
};
