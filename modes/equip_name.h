// The name over a piece of equipment that lies on the floor, in the colour of its quality.
#pragma once

#include "engine/ui/text.h"

class FoodEquipBase;

class EquipNameCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> Image_BG;
  engine::Ref<engine::Text> Text_Name;

  void Init(FoodEquipBase& equip);
  void Activated() override { Place(); }  // or it would be seen elsewhere for a frame
  void AfterFrameStep() override;
  void Fields(engine::Fields& f) { f("Image_BG", Image_BG)("Text_Name", Text_Name); }

 private:
  void Place();
  engine::Ref<FoodEquipBase> equipitem_;
  bool many_ = false;
  float since_ = 0;  // it lies there, in seconds
};
