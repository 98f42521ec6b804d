// A tour through the menu: a few buttons, one after the other, that a hand leads the player to. Whoever shows such a
// button offers it, and says when it was pressed; whoever is locked or hidden before a tour asks how far it is.
//
//   GuideManager::Get().mCard.GoNext(1, *Button_Card->GetObject().GetRect());
//   GuideManager::Get().mCard.CurrentOver(1);
//
// The hand takes every other touch, so it is only there while what it points at can be pressed, and what it teaches can
// be done. Who leaves the way (another page, a window closed, the gold spent) goes free, and is led again the next time
// that the main window stands alone; but nobody is asked for ever.
#pragma once

#include <array>
#include <map>

#include "engine/ui/rect_transform.h"
#include "save/doors.h"

class GuideOneCtrl;

class GuideUIBase : public engine::Live {
 public:
  using State = LocalSave::Tours::State;
  struct Row {
    int steps;
    bool (*mayBegin)();         // what it teaches can be done now
    bool (*isOver)();           // found at a start: the player knows already
    const char* info;           // text of a step: this and its number
    std::array<int, 3> lights;  // by step: which hole of the hand fits
  };
  explicit GuideUIBase(LocalSave::Tours::Tour tour);

  State process() const { return process_; }
  bool IsGuiding() const { return process_ == State::Guiding; }
  bool IsGuideOver() const { return process_ == State::Over || process_ == State::Idle; }
  engine::RectTransform* PointsAt() const;  // or none

  void Init();                                              // the account has been read, at a start or from the server
  void Forget() { Leave(State::Idle), left_ = next_ = 0; }  // it is another player's
  void StartGuide();                                        // there is something to learn
  bool CheckGuide();                                        // the main window stands alone; true when it begins
  void DeInit();

  void GoNext(int index, engine::RectTransform& target);  // step `index` is offered there
  void Withdraw(int index) { mGuideList_.erase(index); }  // no longer
  void CurrentOver(int index);                            // it was pressed

 private:
  void Leave(State next, bool pressed = false);
  bool Lost() const { return IsGuiding() && !PointsAt(); }
  bool Offered() const;
  void Watch();
  bool BeginAgain();

  const Row& row_;
  State process_ = State::Idle;
  std::map<int, engine::Ref<engine::RectTransform>> mGuideList_;
  int next_ = 0;  // the first step that is not done yet
  int left_ = 0;  // how often the player has turned away
  engine::Ref<GuideOneCtrl> mGuideOneCtrl_;
};
