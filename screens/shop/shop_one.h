// A section of the shop: the panel "UIPanel/ShopUI/NAME", 720 units wide and as high as it needs, with such a component
// on its root. "Shop/Section" is one with its heading.
#pragma once

#include <functional>

#include "engine/sequence.h"

class ShopOneBase : public engine::Component {
 public:
  virtual void OnInit() {}  // whenever the page or the window that it lies in opens
  virtual void OnDeinit() {}
};

// What can be had for nothing shakes now and then, so that it is found.
engine::Sequence& Beckon(engine::Component& owner, engine::Object& what, std::function<bool()> free);

// A glint: it waits a while, then grows and shrinks, turning, again and again.
class ShopUI_Discount_StarCtrl : public engine::Component {
 public:
  float delaytime_min = 0, delaytime_max = 0;  // seconds before the first time

  void FirstRun() override;
  void Fields(engine::Fields& f) { f(FIELDS(delaytime_min, delaytime_max)); }

 private:
  void Glint();
};
