// The hero's way through the levels of a run. Gains count at once; the bar on the screen follows, level by level.
// Values are hundredths of what the level table counts.
#pragma once

#include <map>

#include "engine/sequence.h"

class ProgressAniManager : public engine::Live {
 public:
  // What the bar shows; told at every step.
  struct ProgressTransfer {
    int currentlevel = 1;
    float currentvalue = 0;
    float changevalue = 0;   // shown since the last gain
    float currentmax = 0;    // of the level
    bool islevelup = false;  // this step is one
    bool isend = true;       // the last step

    float percent() const { return currentmax > 0 ? currentvalue / currentmax : 1; }
  };

  // Levels and what each takes.
  void Init(int level, float value, std::map<int, float> levels);
  void SetUpdate(engine::Callback<void(const ProgressTransfer&)> update) { update_ = std::move(update); }
  // Gains. What the bar has not shown yet of the gain before is shown with it. At the top level the rest is lost.
  void Play(float add, int maxLevel);
  void KillSequence();
  const ProgressTransfer& Shown() const { return shown_; }  // told last

  int currentlevel = 1;  // where the bar will end
  float currentvalue = 0;
  float progresstime = 1;  // seconds for a whole level

 private:
  float MaxOf(int level) const;
  void Tell(bool levelUp, bool end);
  void ShowValue(float value);
  void FillTo(engine::Sequence& sequence, float value, float max);

  std::map<int, float> levels_;
  float gained_ = 0;
  ProgressTransfer shown_;
  engine::Callback<void(const ProgressTransfer&)> update_;
  engine::Ref<engine::Sequence> sequence_;
};
