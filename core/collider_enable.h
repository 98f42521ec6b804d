// Switches the colliders of its object some time after it was shown: on with `bDelayEnable`, else off.
#pragma once

#include "core/countdown.h"
#include "engine/collider.h"

class ColliderEnable : public Countdown {
 public:
  ColliderEnable() : Countdown(0) {}
  bool bDelayEnable = false;

  void Fields(engine::Fields& f) { f("DelayTime", seconds)(FIELDS(bDelayEnable)); }
  void Activated() override {
    Countdown::Activated();
    Switch(!bDelayEnable);
  }

 protected:
  void Over() override { Switch(bDelayEnable); }

 private:
  void Switch(bool on) {
    for (auto& component : GetObject().Components()) {
      if (auto* collider = engine::Cast<engine::Collider>(component.get())) collider->SetEnabled(on);
    }
  }
};
