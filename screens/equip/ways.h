// A row that tells how something is got, and leads there. The book of pieces and that of heroes have lists of them.
//
//   FillRows<BookAcquireButton>(*copyway, ways.size(), [&](size_t i, auto& row) { row.Init(i, text, EquipWay(ways[i]));
//   });
#pragma once

#include <string>

#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/window_id.h"

// Where it leads: to a page of the menu, to a window, to both.
struct WayTo {
  int page = -1;
  WindowID opens = WindowID_Invaild;
  bool Open() const;  // neither locked nor still to come
  void Go() const;    // the books close when another page comes
};
WayTo EquipWay(int way);  // by Equip_AcquireIntro.Way
WayTo HeroWay(int type);  // by Hero_AcquireIntro.Type

class BookAcquireButton : public engine::Component {
 public:
  engine::Ref<Label> Text_GetWay;
  engine::Ref<ButtonCtrl> ButtonCtrl_GotoGet;  // hidden where it leads nowhere

  void Init(size_t index, const std::string& text, WayTo to);
  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(Text_GetWay, ButtonCtrl_GotoGet)); }

 private:
  WayTo to_;
};
