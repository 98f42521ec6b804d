// Lets through what fights behind a button: it fades while anybody stands there. In great moments it fades, too, and
// stays away for as long again as time was slow: there is something to be seen.
#pragma once

#include "engine/ui/canvas.h"

class ClearView : public engine::Component {
 public:
  float wide = 40;     // units around its rectangle that count too
  float least = 0.3f;  // what is seen of it then

  void Created() override { group_ = Get<engine::CanvasGroup>(); }
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(wide, least)); }

 private:
  bool Covers() const;
  engine::Ref<engine::CanvasGroup> group_;
  int frame_ = 0, slow_ = 0;
  bool covers_ = false;
};
