// What the windows of the events in a run have in common: they are heard to open, the run stands still behind them, and
// hears how they ended.
//
//   class EventAngelUICtrl : public EventWindow {
//    public:
//     EventAngelUICtrl() : EventWindow({.reports = true}) {}
//     void Offer() override { … }                                  at each opening
#pragma once

#include <functional>

#include "engine/ui/text.h"
#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"

// Something has come of it, and is kept with the run: whoever has offered it does not wait when the run goes on.
void KeepGift();

class EventWindow : public MediatorCtrlBase {
 public:
  struct Ways {
    bool currency = false;   // shows what the player owns
    bool reports = false;    // tells the sequence of rooms that it has closed
    bool missAngel = false;  // skills wait for that, too
  };
  EventWindow(Ways ways) : ways_(ways) {}

  void OnOpen() final;
  void OnClose() final;
  void OnLanguageChange() override;  // all cards

 protected:
  virtual void Offer() = 0;
  virtual void Left() {}
  int result_ = 0;  // what is reported

  // A video for a prize, after which the window closes. The prize is the player's even if the window has gone
  // meanwhile; only a run that has ended has no use for it.
  void Film(int placement, std::string_view page, std::function<void()> prize);
  void CloseSoon();  // there is nothing to offer
  // Counts the seconds; then these buttons appear.
  void CloseIn(int seconds, engine::Text& left, std::vector<engine::Ref<ButtonCtrl>> buttons);

 private:
  void ShowLeft(engine::Text& text);
  Ways ways_;
  int opened_ = 0, second_ = 0;
};

// A skill as it is offered.
class EventSkillCard : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<engine::Text> Text_Name, Text_Info;
  engine::Ref<ButtonCtrl> Button;
  engine::Ref<engine::Object> Ad;  // the sign of a video on the button

  int skill = 0;
  void Show();
  void SetTaken(bool taken) { Button->GetObject().SetActive(!taken); }
  void SetAd(bool ad);  // it costs a video
  void Fields(engine::Fields& f) {
    f(FIELDS(Image_Icon, Text_Name, Text_Info, Button))("Ad", Ad, engine::Need::Optional);
  }
};
