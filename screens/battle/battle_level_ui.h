// The heads-up display of a run: the hero's level and experience or the boss's health, gold, the pause, the hero's
// other form with its strongest skill, and a bonus for a video. Level-ups wait in a queue: each opens one choice of
// skills.
#pragma once

#include "core/run_doors.h"
#include "engine/state_machine.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "screens/battle/achieve_panel.h"
#include "screens/battle/battle_pieces.h"
#include "screens/battle/battle_talk.h"
#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"

class BattleLevelUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<BattleExpCtrl> mExpCtrl;
  engine::Ref<BattleBossHPCtrl> mHPCtrl;
  engine::Ref<BattleLevelWaveCtrl> mLevelWaveCtrl;
  engine::Ref<BattleLevelAchieveCtrl> mAchieveCtrl;
  engine::Ref<BossInfo> bossInfo;
  engine::Ref<BattleTalkCtrl> mTalkCtrl;
  engine::Ref<Label> Text_Gold;
  engine::Ref<engine::Object> Image_Gold;
  engine::Ref<engine::CanvasGroup> Top;  // gives way to what the player owns, when an offer asks for it
  engine::Ref<ButtonCtrl> Button_Pause, Button_Change, Button_SuperSkill, Button_BuffAd;
  engine::Ref<engine::Image> Image_ChangeEnergy, Image_SuperSkill, Image_SuperSkillMask, Image_BuffAd;
  engine::Ref<engine::Image> ImageChange, Sprite_Icon;  // the hero's other self, and its skill
  engine::Ref<engine::Object> fire;                     // burns while the energy is full
  engine::Ref<Label> Text_SuperSkillTime;
  engine::Ref<engine::StateMachine> ChangeAni;  // the hero's face flies by as it becomes another
  engine::Ref<engine::Image> ImageButtonChange;
  int BuffadCount = 5;  // kinds of bonuses

  static inline engine::Callback<void()> OnDoubleClick;  // the hero's super skill

  void OnInit() override;
  void OnOpen() override;
  void OnClose() override;
  void OnHandleNotification(const Notification& notification) override;
  std::any OnGetEvent(std::string_view eventName) override;
  void FrameStep() override;
  void WhenChosen(std::function<void()> then);  // at once, unless a level-up waits for its skill
  bool LevelWaits() const;
  void Fields(engine::Fields& f);

 protected:
  virtual bool CanPause() const { return !GameLogic::Paused(); }  // no other window waits for an answer

 private:
  static constexpr int kNone = -1;
  void OpenLevelUpUI();
  void ChooseSoon();
  void ShowBoss();
  void StartBoss();
  void BossRises();
  bool ChoosesSkill() const;
  void ShowButtons();
  void ChangeForm();
  void FlyBy(const char* way, std::shared_ptr<engine::Sprite> picture);
  void UseSuperSkill();
  void UpdateSlider();
  void DrawBonus();
  void TakeBonus();

  std::function<void()> afterChoice_;
  int levelupCount_ = 0, bonus_ = kNone;
  bool bossWaits_ = false;  // to be introduced
  engine::Ref<engine::Sequence> seq_levelup_;
};
