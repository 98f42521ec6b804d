// What waits at home after a run: the chest along the road, and all that the player wears and could raise now. A boss
// that was nearly beaten is named above it.
#pragma once

#include <string>

#include "engine/ui/image.h"
#include "engine/ui/text.h"

// "Name: only 12% left"; empty when no boss is there, and when it was hardly touched.
std::string BossWasLeft();

class NextStep : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<engine::Object> Raises;  // an arrow: it is there already, and grows
  void Fields(engine::Fields& f) { f(FIELDS(Image_Icon, Raises)); }
};

class NextSteps : public engine::Component {
 public:
  engine::Ref<engine::Text> Text_Head;
  engine::Ref<engine::Object> copystep;

  bool Fill();  // false: nothing waits
  void Fields(engine::Fields& f) { f(FIELDS(Text_Head, copystep)); }
};
