// How a run for an achievement stands, while it lasts: green as long as it counts, red once it does not.
#pragma once

#include <optional>

#include "engine/ui/image.h"
#include "modes/challenge/achieve_condition.h"
#include "ui/label.h"

class BattleLevelAchieveCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child;
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<Label> Text_Content;
  void Show(bool show);
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(child, Image_Icon, Text_Content)); }

 private:
  std::optional<AchieveCondition> mCondition_;
  int shown_ = 0;
};
