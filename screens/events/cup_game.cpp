/*
 * Plays the cup game as a queue of steps: DoAction and Guess fill steps_, and FrameStep asks the
 * front one once a frame until it has ended. A game shows the ball, covers it, swaps the cups and
 * then turns the buttons on; a press leads to Guess, which queues either the next game or the
 * closing. Both set frame_ to 0 when they refill the queue, or a step would begin in its middle.
 */
#include "screens/events/cup_game.h"

#include "battle/game_logic.h"
#include "core/chance.h"
#include "core/debugger.h"
#include "engine/clock.h"
#include "engine/numbers.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {
constexpr int kGuesses = 3, kBall = 1;  // the cup that it lies under
}

void GameThreeUICtrl::OnInit() {
  for (int i = 0; i < 3; ++i) {
    Cup& cup = cups_[i];
    cup.object = three->Find(ToText(i));
    cup.shadow = three->Find("shadow" + ToText(i));
    cup.button = cup.object->Find("cup")->Get<ButtonCtrl>();
    cup.button->onClick = [this, i] { Guess(i); };
    cup.place = cup.object->LocalPosition();
  }
}

void GameThreeUICtrl::Offer() {
  count_ = kGuesses;
  DoAction();
}

void GameThreeUICtrl::Left() {
  // The window may close in the middle of a game; the step that would lower the mask is dropped
  // here, so it is lowered at once.
  steps_.clear();
  SetMask(false);
}

void GameThreeUICtrl::OnLanguageChange() {
  Text_Content_Count->SetText(LanguageManager::Get().GetLanguageByTID("剩余次数", count_));
}

void GameThreeUICtrl::SetButtons(bool on) {
  for (Cup& cup : cups_) {
    cup.button->SetEnabled(on);
    // The wobble loops for ever, so the old one has to end before the angle is set back or another
    // is made.
    if (cup.wobbles) cup.wobbles->Kill();
    cup.object->SetLocalEuler({});
    if (!on) continue;
    auto turn = [&cup](float degrees) { cup.object->SetLocalEuler({0, 0, degrees}); };
    cup.wobbles = &Sequence::Make(this)
                       .Append(ValueTo(-3, 3, 0.3f, turn))
                       .Loop(Sequence::kForever, Rounds::BackAndForth)
                       .Unscaled();
  }
}
void GameThreeUICtrl::SetMask(bool on) {
  if (std::exchange(masked_, on) != on) WindowUI::ShowMask(on);
}

// --- steps ---

void GameThreeUICtrl::FrameStep() {
  if (steps_.empty() || !IsOpen()) return;
  // Taken out before it runs: the last step of Guess calls DoAction, which clears steps_, and a
  // function still in the queue would be destroyed while it runs.
  Step now = std::move(steps_.front());
  steps_.pop_front();
  if (now(frame_)) {  // it may have begun another game
    frame_ = 0;
  } else {
    ++frame_;
    steps_.push_front(std::move(now));
  }
}

void GameThreeUICtrl::Wait(float seconds) {
  // Unscaled time, because the run's own time is held while the window is open.
  steps_.push_back([seconds, passed = std::make_shared<float>(0)](int) {
    return (*passed += Clock::Get().UnscaledDelta()) >= seconds;
  });
}
void GameThreeUICtrl::Call(std::function<void()> call) {
  steps_.push_back([call = std::move(call)](int) { return call(), true; });
}

void GameThreeUICtrl::Lift(std::vector<int> cups, bool up) {
  constexpr int kFrames = 10;
  constexpr float kSpeed = 50;
  steps_.push_back([this, cups = std::move(cups), up](int k) {
    // Going up, the ten frames add 45, 40 and so on down to 0, together 225; going down they take
    // 0, 5 and so on up to 45, the same 225. A cup lifted and lowered is back where it was.
    float by = (up ? 1 - float(k + 1) / kFrames : -float(k) / kFrames) * kSpeed;
    for (int i : cups) cups_[i].object->SetLocalPosition(cups_[i].object->LocalPosition() + Vec3{0, by, 0});
    return k + 1 == kFrames;
  });
}

// One dips, the other rises, and they have changed places.
void GameThreeUICtrl::Swap() {
  constexpr int kFrames = 12;
  struct Pair {
    int cup[2];
    float x[2];
  };
  steps_.push_back([this, pair = std::make_shared<Pair>()](int k) {
    // Twelve frames move the cups; this thirteenth brings the hidden ball after its cup, whether
    // or not that one was in the pair.
    if (k == kFrames) return sieve->SetLocalPosition(cups_[kBall].object->LocalPosition()), true;
    if (k == 0) {
      pair->cup[0] = pair->cup[1] = GameLogic::Random(0, 3);
      while (pair->cup[0] == pair->cup[1]) pair->cup[1] = GameLogic::Random(0, 3);
      for (int i : {0, 1}) pair->x[i] = cups_[pair->cup[i]].object->LocalPosition().x;
    }
    // 0 in the first frame, 25 in the two middle ones, 0 in the last, so both cups end level.
    float deep = 5 * float(k < kFrames / 2 ? k : kFrames - 1 - k);
    for (int i : {0, 1}) {
      Cup& cup = cups_[pair->cup[i]];
      float x = pair->x[i] + (pair->x[1 - i] - pair->x[i]) * float(k + 1) / kFrames;
      cup.object->SetLocalPosition({x, i ? deep : -deep, cup.object->LocalPosition().z});
      Vec3 shadow = cup.shadow->LocalPosition();
      cup.shadow->SetLocalPosition({x, shadow.y, shadow.z});
    }
    return false;
  });
}

// --- the game ---

void GameThreeUICtrl::DoAction() {
  constexpr int kSwaps = 8;
  steps_.clear();
  frame_ = 0;
  SetButtons(false);
  // Leaves the lifted cup in view and outlasts the hops of Cheer, 0.3 seconds together, before all
  // is put back.
  Wait(0.6f);
  Call([this] {
    for (Cup& cup : cups_) {
      cup.object->SetLocalPosition(cup.place);
      Vec3 shadow = cup.shadow->LocalPosition();
      cup.shadow->SetLocalPosition({cup.place.x, shadow.y, shadow.z});
    }
    sieve->SetLocalPosition({});
    SetMask(true);
    sieve->SetActive(true);
  });
  Wait(0.5f);
  Lift({0, 1, 2}, true);
  Wait(0.5f);
  Lift({0, 1, 2}, false);
  Call([this] { sieve->SetActive(false); });
  for (int i = 0; i < kSwaps; ++i) Swap();
  Call([this] {
    sieve->SetActive(true);
    SetMask(false);
    SetButtons(true);
  });
}

void GameThreeUICtrl::Cheer() {
  constexpr int kFound = 1000011;
  constexpr float kHop = 0.15f;
  SoundManager::Get().PlayUI(kFound);
  Sequence::Make(this).Append(ScaleTo(*sieve, 1.6f, kHop)).Append(ScaleTo(*sieve, 1, kHop)).Unscaled();
}

void GameThreeUICtrl::Guess(int cup) {
  SetButtons(false);
  steps_.clear();
  frame_ = 0;
  // Exact equality of floats holds here, because Swap copies the ball's position from its cup
  // instead of reckoning it anew.
  bool found = cups_[cup].object->LocalPosition().x == sieve->LocalPosition().x;
  Lift({cup}, true);
  if (found) Call([this] { Cheer(); });
  Call([this, found] {
    Debugger::Log(std::string("result ") + (found ? "True" : "False"));
    --count_;
    OnLanguageChange();
    count_ < 1 ? CloseWindow() : DoAction();
  });
}
