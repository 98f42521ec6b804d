// What the heads-up display is made of: the hero's experience, the run's gold, the bosses' health, the waves of a room.
#pragma once

#include "battle/progress_ani_manager.h"
#include "core/undo.h"
#include "engine/state_machine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "modes/wave_room.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"

class BattleExpCtrl : public engine::Component {
 public:
  engine::Ref<Label> Text_Level, Text_ReachLevel;
  engine::Ref<engine::RectTransform> Exp_FG;
  engine::Ref<engine::Object> Door;  // says that the numbers beside it are rooms

  void Created() override { width_ = Exp_FG->Size().x; }
  void Init();  // the bar unrolls
  void DeInit();
  void SetLevel(int level);
  void SetProgress(float part);  // of the level
  void ExpUP();                  // the hero's experience has changed: the bar follows it
  void Show(bool show) { GetObject().SetActive(show && drops_); }
  void SetDropExp(bool drop) { drops_ = drop; }
  int Level() const { return level_; }  // that it shows; the hero may be further
  void FrameStep() override;            // how far the run is
  void Fields(engine::Fields& f) { f(FIELDS(Text_Level, Text_ReachLevel, Exp_FG, Door)); }

 private:
  void Follow(const ProgressAniManager::ProgressTransfer& now);
  void Draw(const ProgressAniManager::ProgressTransfer& now);
  float width_ = 0;
  bool drops_ = true;
  int room_ = -1, level_ = 0;
  core::Undo running_;
};

// What the bosses of a room have left. The strip behind the bar shows what the last blows took, and follows.
class BattleBossHPCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child, Ani_BossWarning;
  engine::Ref<engine::RectTransform> BossHP_FG, BossHP_FGReduce;
  engine::Ref<Label> Text_BossHp, Text_BossName, Text_BossSkill;  // the last: what to expect of it
  engine::Ref<engine::CanvasGroup> Hint;                          // holds that

  void Created() override { width_ = BossHP_FG->Size().x; }
  void Show(bool show);
  bool IsShow() const { return child->ActiveSelf(); }
  void SetAlpha(float alpha);
  void ShowBossWarning();
  void HideBossWarning();
  void UpdateBossHP(float fraction);
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(child, Ani_BossWarning, BossHP_FG, BossHP_FGReduce, Text_BossHp, Text_BossName, Text_BossSkill, Hint));
  }

 private:
  float width_ = 0, wait_ = 0;  // seconds until the strip follows
  engine::Ref<engine::Sequence> warning_, hint_;
};

// Who waits in this room: its figure, its name, and what to expect of it. The fight begins when the player is ready.
class BossInfo : public engine::Component {
 public:
  engine::Ref<engine::Object> BossInfoPanel, figure, tipStartText;
  engine::Ref<Label> Text_Name, Text_Des;
  engine::Ref<ButtonCtrl> StartChallengeBoss;
  engine::Callback<void()> onStart;

  void Created() override;
  void Init(int bossid);
  void Show(int bossid);  // after a moment
  void Hide();
  bool IsShow() const { return bool(coming_) || BossInfoPanel->ActiveSelf(); }
  void Fields(engine::Fields& f) {
    f(FIELDS(BossInfoPanel, figure, tipStartText, Text_Name, Text_Des, StartChallengeBoss));
  }

 private:
  int showBossId_ = 0;
  engine::Ref<engine::Sequence> coming_;
  std::shared_ptr<void> time_;  // held while the card is there
};

// "Wave 1/3, the next one in 8 s".
class BattleLevelWaveCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> child;
  engine::Ref<Label> Text_Wave;

  void SetInfo(const BattleLevelWaveData& data);
  void FrameStep() override;
  void Fields(engine::Fields& f) { f(FIELDS(child, Text_Wave)); }

 private:
  BattleLevelWaveData mData;
  float starttime_ = 0;
  int shown_ = -1;  // seconds
};
