// The health bar that follows an entity on the screen: what is lost drains behind it, a shield lies over it, and the
// hero's has a line for every 200 points and grows with the most that it can have.
#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "engine/ui/text.h"

class EntityBase;

class HpSlider : public engine::Component {
 public:
  using Node = engine::Ref<engine::Object>;
  Node HPSlider;                                // all that is seen
  Node HP_BG, HP_FG, HP_FG_Reduce, HP_FG_Blue;  // back, health, what drains, shield
  Node Line, LineParent;                        // flashes where health was lost; the lines hang there
  Node Image_HpWarning;
  engine::Ref<engine::Text> Text_HP, Text_Name;

  virtual void Init(EntityBase& entity);
  virtual void DeInit();           // the bar is gone
  virtual void ShowHP(bool show);  // each hide needs its show
  virtual void UpdateHP();         // and the shield

  void FrameStep() override;
  void AfterFrameStep() override;
  void Fields(engine::Fields& f);

 private:
  void MaxChanged(int64_t before, int64_t after);
  void LayOut();
  void Flash();

  engine::Ref<EntityBase> entity_;
  std::vector<Node> lines_;
  float widest_ = 0;  // in hit points
  int shown_ = 1, flash_ = 0;
  bool drains_ = false, flashes_ = false;
};
