// The battle yard: one room in which the battle's rules can be seen and tried. The hero walks under the stick among
// monsters made from their rows; buttons give hits, heals, elements, shields, revives and modifiers.
#pragma once

#include <memory>

#include "engine/object.h"
#include "engine/ui/controls.h"

class BattleYard : public engine::Component {
 public:
  engine::Ref<engine::Object> Deeds;   // its buttons
  engine::Ref<engine::Object> Reborn;  // asks whether the hero is to come back to life
  engine::Ref<engine::Object> Paused;
  engine::Ref<engine::Button> Open, Pause, GoOn, Leave, Revive, GiveUp;

  BattleYard();
  ~BattleYard() override;
  static void Enter();

  void Created() override;
  void FrameStep() override;
  void Destroyed() override;
  void AppPaused(bool paused) override;
  void Fields(engine::Fields& f) {
    f("Deeds", Deeds)("Reborn", Reborn)("Paused", Paused)("Open", Open)("Pause", Pause)("GoOn", GoOn)("Leave", Leave)(
        "Revive", Revive)("GiveUp", GiveUp);
  }

 private:
  void Begin();
  void SetPause(bool paused);
  void End();
  struct Rules;  // what the modes will answer
  std::unique_ptr<Rules> rules_;
  float over_ = 0;  // seconds since the hero was gone
};
