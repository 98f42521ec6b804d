// The button that sorts a bag, by quality or by position. Whichever page it stands on, the player's choice is the same
// and stays.
#pragma once

#include <vector>

#include "save/equips.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"

class CharSortCtrl : public engine::Component {
 public:
  engine::Ref<ButtonCtrl> Button_Sort;
  engine::Ref<Label> Text_Sort;
  engine::Callback<void()> OnButtonClick;  // it has another order now

  static std::vector<LocalSave::EquipRef> GetList(TableTool::EquipType type);  // what is not worn, in that order

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(Button_Sort, Text_Sort)); }

 private:
  void UpdateText();
};
