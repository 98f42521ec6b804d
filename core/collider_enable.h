// Switches the colliders of its object some time after it was shown: on with `bDelayEnable`, else off.
#pragma once

#include "core/updater.h"
#include "engine/collider.h"

class ColliderEnable : public engine::Component {
 public:
  float DelayTime = 0;  // seconds
  bool bDelayEnable = false;

  static void Fields(engine::Fields<ColliderEnable>& f) {
    f("DelayTime", &ColliderEnable::DelayTime)("bDelayEnable", &ColliderEnable::bDelayEnable);
  }
  void Activated() override {
    start_ = Vyx::Util::Updater::AliveTime();
    done_ = false;
    Switch(!bDelayEnable);
  }
  void FrameStep() override {
    if (done_ || DelayTime > Vyx::Util::Updater::AliveTime() - start_) return;
    done_ = true;
    Switch(bDelayEnable);
  }

 private:
  void Switch(bool on) {
    for (auto& component : GetObject().Components()) {
      if (auto* collider = engine::Cast<engine::Collider>(component.get())) collider->SetEnabled(on);
    }
  }
  float start_ = 0;
  bool done_ = false;
};
