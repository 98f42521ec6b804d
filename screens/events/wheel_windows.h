// The events that are a wheel: of the chapter's gold, of what the run's end is worth, for a video, of a chest room, and
// the one that gives skills and then has a second wheel.
#pragma once

#include "ads/ads_request_helper.h"
#include "screens/events/event_window.h"
#include "screens/events/wheel.h"

// A wheel, and the button that starts it. Its window closes when it has stopped.
class WheelWindow : public EventWindow {
 public:
  using EventWindow::EventWindow;
  engine::Ref<GameTurnTableCtrl> mTurnCtrl;
  engine::Ref<ButtonCtrl> Button_Start;

  void OnInit() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(mTurnCtrl, Button_Start)); }

 protected:
  void Offer() override;
  virtual std::vector<TurnTableData> Slots() = 0;
  virtual void Press() { Spin(); }
  virtual void ShowButtons(bool show) { Button_Start->GetObject().SetActive(show); }
  virtual void End(const TurnTableData& won);
  void Spin();
};

class EventFirstGoldUICtrl : public WheelWindow {
 public:
  EventFirstGoldUICtrl() : WheelWindow(Ways()) {}

 private:
  void Offer() override;
  std::vector<TurnTableData> Slots() override;
};

// Can be left; but not while it turns, or the prize would be lost.
class LeavableWheel : public WheelWindow {
 public:
  using WheelWindow::WheelWindow;
  engine::Ref<ButtonCtrl> Button_Close;
  void Fields(engine::Fields& f) { WheelWindow::Fields(f), f(FIELDS(Button_Close)); }

 protected:
  void ShowButtons(bool show) override;
};

class EventRewardTurnUICtrl : public LeavableWheel {
 public:
  EventRewardTurnUICtrl() : LeavableWheel(Ways()) {}

 private:
  std::vector<TurnTableData> Slots() override;
};

class EventAdTurnTableUICtrl : public LeavableWheel, private AdsRequestHelper::AdsCallback {
 public:
  EventAdTurnTableUICtrl() : LeavableWheel(Ways()) {}

 private:
  std::vector<TurnTableData> Slots() override;
  void Press() override;
  void onReward(AdsRequestHelper::AdsAdapter&, const std::string&) override;
  void onClose(AdsRequestHelper::AdsAdapter&, const std::string&) override { Again(); }
  void onFail(AdsRequestHelper::AdsAdapter&, const std::string&) override { Again(); }
  void Again();        // it may be tried once more
  bool owes_ = false;  // a video was shown, and its prize may still come, even after its end
};

class EventChest1UICtrl : public WheelWindow {
 public:
  EventChest1UICtrl() : WheelWindow({.reports = true}) {}

 private:
  std::vector<TurnTableData> Slots() override;
};

// Skills, experience or health first. Then the wheel of the chapter's prizes, for a video.
class GameTurnTableUICtrl : public WheelWindow {
 public:
  GameTurnTableUICtrl() : WheelWindow({.reports = true}) {}
  engine::Ref<engine::Object> gameturnparent, Second;
  engine::Ref<GameTurnTableCtrl> mAdTurnCtrl;
  engine::Ref<ButtonCtrl> Button_Ad, Button_TenAd, Button_Cancel;
  engine::Ref<engine::Text> Text_Last;

  void OnInit() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) {
    WheelWindow::Fields(f),
        f(FIELDS(gameturnparent, Second, mAdTurnCtrl, Button_Ad, Button_TenAd, Button_Cancel, Text_Last));
  }

 private:
  void Offer() override;
  void Left() override;
  std::vector<TurnTableData> Slots() override;
  void End(const TurnTableData& won) override;
  void ShowSecond(bool buttons);
  void AdEnd(const TurnTableData& won);
  bool showcurrency_ = false;
};
