// The player's own level, which runs raise; and the gold that floats up where it was found.
#pragma once

#include "engine/sequence.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "save/purse.h"
#include "ui/progress_ctrl.h"

class MainUIBattleLevelCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> Text_Level;
  engine::Ref<ProgressCtrl> mProgress;
  float progresstime = 1;  // seconds of a whole level

  void UpdateLevel();  // as it is
  void Show(int level, int64_t exp);
  void SetLevel(int level);
  void SetExp(int64_t current, int64_t max);
  // From what the player had to what it has got, as a part of `parent`, which waits at each new level until its window
  // has closed. Answers how long the bar moves.
  float AddExpAnimation(const LocalSave::Got& got, engine::Sequence& parent);

  void Fields(engine::Fields& f) { f(FIELDS(Text_Level, mProgress, progresstime)); }
};

class MainUIGoldAddCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> text;
  engine::Ref<engine::Image> imageRect;
  engine::Ref<engine::Object> child;
  engine::Ref<engine::CanvasGroup> mCanvasGroup;
  engine::Callback<void(MainUIGoldAddCtrl&)> OnFinish;  // without one it destroys itself

  void SetGold(int64_t gold);
  void KillSequence();
  void Fields(engine::Fields& f) { f(FIELDS(text, imageRect, child))("child", mCanvasGroup); }

 private:
  engine::Ref<engine::Sequence> seq_;
};
