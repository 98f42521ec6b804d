// The number of one hit or heal: it springs out of whom it concerns, rises and fades.
#pragma once

#include "battle/hits.h"
#include "engine/curve.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

class HPChanger : public engine::Component {
 public:
  engine::Ref<engine::Text> Text;

  virtual void Init(EntityBase& entity, const HitStruct& hit);

  void Created() override;
  void AfterFrameStep() override;
  static void Fields(engine::Fields<HPChanger>& f) { f("Text", &HPChanger::Text, engine::Need::Optional); }

 private:
  void Show(const HitStruct& hit);

  engine::Ref<EntityBase> entity_;
  engine::Ref<engine::CanvasGroup> fade_;
  engine::Vec3 place_, drift_;  // of the entity; how far it goes aside
  float anchor_ = 0, start_ = 0, fontSize_ = 28, width_ = 0;
  int frames_ = 0;  // that it has drifted
  HitType type_ = HitType::Normal;
  const engine::Curve *rise_ = nullptr, *size_ = nullptr, *alpha_ = nullptr;
};
