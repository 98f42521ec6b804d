// A banner at the top of the screen: the player's power counts up or down to what it has become. It waits until what
// has changed it has been seen: a draw of a talent, a fusion, levels of a piece, a payment that still flies.
#pragma once

#include "ui/label.h"

class PowerUpdateCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child, image_bg;  // all of it; what lies behind the words
  engine::Ref<Label> Text_Value, Text_Change;

  static void Show(int before, int after);
  static PowerUpdateCtrl* Last() { return last_.get(); }  // none once it has gone
  bool Comes() const { return comes_; }                   // else it still waits

  void Init(int before, int after);
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(child, image_bg, Text_Value, Text_Change)); }

 private:
  void SetTextValue(int value);
  int before_ = 0, after_ = 0;
  bool comes_ = false;
  static inline engine::Ref<PowerUpdateCtrl> last_;
};
