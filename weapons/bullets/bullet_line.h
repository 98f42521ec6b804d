// A glowing line between a bullet and the one that its shooter fired before it, while a skill joins them. It lies on
// the template "Effect/Attributes/BulletLine" and ends with either bullet.
#pragma once

#include "battle/line_ctrl.h"

class BulletBase;

class BulletLineCtrl : public LineCtrl {
 public:
  // None when the shooter has no such skill, or the older bullet has ended.
  static BulletLineCtrl* Create(BulletBase& bullet, BulletBase* last);
  void Cache();  // back to the pool
  void FrameStep() override;
  void Fields(engine::Fields& f) { f("BulletLining", line_)("BulletLineStart", startMark_)("BulletLineEnd", endMark_); }

 private:
  engine::Lease<BulletBase> bullet_, last_;
  bool live_ = false;
};
