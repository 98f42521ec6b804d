// A ball lies under one of three cups; they change places. Three guesses, for the fun of it.
#pragma once

#include <deque>
#include <functional>

#include "engine/sequence.h"
#include "screens/events/event_window.h"

class GameThreeUICtrl : public EventWindow {
 public:
  GameThreeUICtrl() : EventWindow({}) {}
  engine::Ref<engine::Object> three, sieve;  // the cups "0" to "2" with their shadows; the ball
  engine::Ref<engine::Text> Text_Content_Count;

  void OnInit() override;
  void Offer() override;
  void Left() override;
  void OnLanguageChange() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(three, sieve, Text_Content_Count)); }

 private:
  struct Cup {
    engine::Ref<engine::Object> object, shadow;
    engine::Ref<ButtonCtrl> button;
    engine::Vec3 place;
    engine::Ref<engine::Sequence> wobbles;  // it can be chosen
  };
  // What happens one after the other; each is asked once a frame with the frames before, until it has ended.
  using Step = std::function<bool(int frame)>;
  void Wait(float seconds);
  void Call(std::function<void()> call);
  void Lift(std::vector<int> cups, bool up);
  void Swap();

  void DoAction();
  void Guess(int cup);
  void Cheer();  // the ball has been found
  void SetButtons(bool on);
  void SetMask(bool on);

  Cup cups_[3];
  std::deque<Step> steps_;
  int frame_ = 0, count_ = 0;
  bool masked_ = false;
};
