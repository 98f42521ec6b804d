// A blade that goes to and fro on its rail and hurts the hero whom it touches.
#pragma once

#include "battle/pause_object.h"

class Goods2001 : public PauseObject {
 public:
  engine::Ref<engine::Object> trapEntity;  // what turns around at the ends
  float speed = 3;
  void Fields(engine::Fields& f) { f(FIELDS(trapEntity, speed)); }

  void SetEndPosition(engine::Vec3 end);  // beside its parent, as its own place is

  void TriggerBegin(const engine::Contact& contact) override;

 protected:
  void UpdateProcess() override;

 private:
  engine::Vec3 startpos_, endpos_;
  bool returns_ = false;
};
