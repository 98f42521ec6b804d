// How far a run has come: the hero runs along the chapter's road, and who guards its end waits there.
#pragma once

#include "engine/clip_player.h"
#include "ui/progress_ctrl.h"

class RunRoad : public ProgressCtrl {
 public:
  engine::Ref<engine::Object> Walker, Guard, Prize;
  engine::Ref<engine::ClipPlayer> Hero;
  std::string ends = "Idle";  // what the hero does there

  void Walk();  // in the run that is played: nothing is shown when it goes through no chapter
  void Walk(int stage, int layer);
  void FieldsChanged() override;
  void Fields(engine::Fields& f) {
    ProgressCtrl::Fields(f), f(FIELDS(Walker, Guard, Prize))("Walker/Hero", Hero)(FIELDS(ends));
  }

 private:
  engine::Ref<engine::Sequence> walk_;
};
