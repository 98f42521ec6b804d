// The lucky wheel (save/treasure.h): a light runs round its prizes and stops at what was won, which is the player's
// from the press on. Then it lies in a window of its own, from which it can be turned once more.
#pragma once

#include <vector>

#include "engine/clip_player.h"
#include "engine/state_machine.h"
#include "save/treasure.h"
#include "screens/mail/gift_reward.h"
#include "ui/label.h"
#include "ui/red_node.h"

class TreasureUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> Panel;
  engine::Ref<EquipMentManager> items;
  engine::Ref<engine::Image> Disc, frame, bar;
  engine::Ref<engine::Object> copylamp, beam, Glass;
  engine::Ref<engine::StateMachine> Sparks;
  engine::Ref<engine::Text> currentLuckyValueText, adTime, adTimeDownText;
  engine::Ref<ButtonCtrl> adGet_Button, daimoGetOne_Button, daimoGetFive_Button, jumpAnimToggle;
  engine::Ref<GoldTextCtrl> onePrice, fivePrice;
  engine::Ref<engine::Object> jumpAnim, Next, adFilm, adClock;  // the toggle's tick; when the next free one comes
  engine::Ref<RedNodeCtrl> adRed;
  engine::Ref<engine::Object> maskPanel, Foot;

  void OnInit() override;
  void OnOpen() override;
  void OnClose() override;
  void FrameStep() override;
  // Shows the video, then turns. It is the player's prize, whatever has become of the window by then.
  static void SpinForVideo(std::string_view page, std::function<void()> seen = {});
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(Panel, items, Disc, frame, bar, copylamp, beam, Glass, Sparks, currentLuckyValueText, adTime,
                 adTimeDownText, adGet_Button, daimoGetOne_Button, daimoGetFive_Button, jumpAnimToggle, onePrice,
                 fivePrice, jumpAnim, Next, adFilm, adClock, adRed, maskPanel, Foot));
  }

 private:
  void OnClickGetTreasureButton(int times, bool free);
  void ShowPrizes();
  void ShowDraws();
  void ShowLuck(float seconds);
  void Rest();
  void Turn(const LocalSave::Spun& won);
  void Light(int cell);
  void Land(engine::Sequence& sequence, int cell, bool last);
  void Blocks(bool turning);

  std::vector<engine::Ref<engine::Object>> lamps_;
  engine::Ref<engine::Sequence> blinks_;  // while it rests
  int draws_ = -1, wait_ = -1;
  bool turning_ = false;
  LocalSave::Spun won_;  // what it turns for: who closes it sees that all the same
};

// What it has brought.
class TreasureRewardUICtrl : public GiftRewardUICtrl {
 public:
  engine::Ref<ButtonCtrl> Button_Again;
  engine::Ref<engine::Text> Text_Left;

  void OnInit() override;
  void FrameStep() override;
  static void Show(const LocalSave::Spun& won);
  void Fields(engine::Fields& f) { GiftRewardUICtrl::Fields(f), f(FIELDS(Button_Again, Text_Left)); }
};
