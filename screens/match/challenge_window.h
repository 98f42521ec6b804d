// The ladder of challenges: a row of steps, and a card that says what the player's next one asks for and gives.
#pragma once

#include "engine/ui/image.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/scroll_rect_base.h"

class ChallengeInfoCtrl : public engine::Component {
 public:
  engine::Ref<Label> Text_Title, Text_Success, Text_RewardCount, Text_Condition;
  engine::Ref<engine::Image> Image_RewardIcon;
  engine::Ref<engine::Object> Conditions;  // only where there are some
  engine::Ref<engine::Object> Prize;       // until all are climbed
  void Init(int id);
  void Fields(engine::Fields& f) {
    f(FIELDS(Text_Title, Text_Success, Text_RewardCount, Text_Condition, Image_RewardIcon, Conditions, Prize));
  }

 private:
  void ShowReward(const std::vector<int>& reward);
};

// Looks for another player.
class MatchDefenceTimeUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ButtonCtrl> Button_Match;
  engine::Ref<Label> Text_Match;
  engine::Ref<engine::Object> match_obj;  // while it looks
  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override;
  void AppPaused(bool paused) override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Button_Match, Text_Match, match_obj)); }

 private:
  void Press();
  void Show(bool searching);
};

class ChallengeUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ButtonCtrl> Button_Close, Button_Shadow, Button_Challenge;
  engine::Ref<ChallengeInfoCtrl> mInfoCtrl;
  engine::Ref<ScrollRectBase> mScrollRect;
  engine::Ref<MatchDefenceTimeUICtrl> mMatchCtrl;
  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override { mMatchCtrl->Close(); }
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(Button_Close, Button_Shadow, Button_Challenge, mInfoCtrl, mScrollRect, mMatchCtrl));
  }

 private:
  void Leave();
  void Begin();
  void PlayInfo(bool show);
  void MoveToNext();
  void Fill(int id);
  int shown_ = 0;  // the challenge on the card
};
