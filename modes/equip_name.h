// The name over a piece of equipment that lies on the floor, in the colour of its quality. Equal stones and scrolls
// that lie together have one label, which counts them.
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
  void Fields(engine::Fields& f) { f(FIELDS(Image_BG, Text_Name)); }

 private:
  bool ReachesHero() const;
  void Place();
  void Count();
  void Tell(int count);
  engine::Ref<FoodEquipBase> equipitem_;
  engine::Ref<EquipNameCtrl> speaker_;  // another label, which counts this one
  int shown_ = 0, counted_ = 0;         // pieces: that it tells, and that it has found in this frame
  bool many_ = false;
  float since_ = 0;  // it lies there, in seconds
};
