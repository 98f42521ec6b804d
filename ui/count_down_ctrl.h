// A clock that runs down: a disc, a hand, and the time that is left.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"

class CountDownCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child;
  engine::Ref<engine::Image> Image_Fill, Image_Arrow;
  engine::Ref<engine::Text> Text_Time;

  void Show(bool show);
  void Refresh(int64_t seconds, float percent);  // that are left; of the whole time, 0 to 1
  const std::string& GetTimeString() const { return Text_Time->GetText(); }
  static std::string TimeString(int64_t seconds);  // "2 h 5 m"

  void Fields(engine::Fields& f) { f(FIELDS(child, Image_Fill, Image_Arrow, Text_Time)); }
};
