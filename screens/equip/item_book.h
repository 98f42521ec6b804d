// What the book tells of a piece (28): what it does at first, without what the hero adds, and how it is got.
#pragma once

#include "screens/equip/item_window.h"

class EquipBookInfoUICtrl : public ItemWindow {
 public:
  engine::Ref<engine::Object> equipGetPrefab;  // the template of a way

  void OnOpen() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) { ItemWindow::Fields(f), f(FIELDS(equipGetPrefab)); }
};
