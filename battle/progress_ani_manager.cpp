#include "battle/progress_ani_manager.h"

#include <algorithm>

using engine::Sequence;

void ProgressAniManager::Init(int level, float value, std::map<int, float> levels) {
  levels_ = std::move(levels);
  // The hero takes another form where the bar is on its way to: it goes on, and tells of the levels that it passes.
  if (sequence_ && level == currentlevel && value == currentvalue) return;
  KillSequence();  // of the run before
  gained_ = 0;
  currentlevel = level;
  currentvalue = value;
  shown_ = {level, value, 0, MaxOf(level), false, true};
}

// 0 for a level that the table lacks: nothing fills it.
float ProgressAniManager::MaxOf(int level) const {
  auto found = levels_.find(level);
  return found == levels_.end() ? 0 : found->second * 100;
}

void ProgressAniManager::Tell(bool levelUp, bool end) {
  shown_.islevelup = levelUp;
  shown_.isend = end;
  update_(shown_);
}
void ProgressAniManager::ShowValue(float value) {
  shown_.changevalue += value - shown_.currentvalue;
  shown_.currentvalue = value;
}
void ProgressAniManager::FillTo(Sequence& sequence, float value, float max) {
  float seconds = max > 0 ? (value - currentvalue) / max * progresstime : 0;
  sequence.Append(engine::ValueTo(currentvalue, value, seconds, [this](float now) {
    ShowValue(now);
    Tell(false, false);
  }));
}

void ProgressAniManager::Play(float add, int maxLevel) {
  float left = add * 100 + (gained_ - shown_.changevalue);
  gained_ = left;
  currentlevel = shown_.currentlevel;
  currentvalue = shown_.currentvalue;
  shown_.changevalue = 0;
  KillSequence();
  Sequence& sequence = Sequence::Make(this);
  sequence_ = &sequence;

  // What the bar has shown comes in many small steps: a level that is full up to their rounding is full.
  constexpr float kFull = 1 - 1e-5f;
  float max = MaxOf(currentlevel);
  while (currentlevel < maxLevel && max > 0 && currentvalue + left >= max * kFull) {
    FillTo(sequence, max, max);
    ++currentlevel;
    sequence.Call([this] {
      shown_.currentmax = MaxOf(++shown_.currentlevel);
      Tell(true, false);
    });
    sequence.Call([this] {
      shown_.currentvalue = 0;
      Tell(false, false);
    });
    left = std::max(left - (max - currentvalue), 0.f);
    currentvalue = 0;
    max = MaxOf(currentlevel);
  }
  if (currentlevel < maxLevel) {
    FillTo(sequence, currentvalue + left, max);
    currentvalue += left;
  } else {
    sequence.Call([this] { ShowValue(1); });
  }
  sequence.Call([this] { Tell(false, true); });
}

void ProgressAniManager::KillSequence() {
  if (sequence_) sequence_->Kill();
}
