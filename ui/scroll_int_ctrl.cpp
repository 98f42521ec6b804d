/*
 * Scrolls a row of cards sideways, enlarges the one nearest the middle and comes to rest on it.
 * UpdateSize turns the scroll position into cards: those in reach are taken from spare_ or cloned,
 * the others go back there, and the largest becomes mCurrentIndex_. After a drag, FrameStep runs
 * Settle until the list has slowed down; GotoInt moves it from code. Both end in Rest, which
 * reports the card through Ended.
 */
#include "ui/scroll_int_ctrl.h"

#include <cmath>

#include "core/game_tools.h"
#include "engine/template.h"

using namespace engine;

namespace {
constexpr float kReach = 600;    // from the middle: whoever is further away has no card
constexpr float kSlow = 50;      // units a second that the speed changes by in a frame; below, the list has slowed down
constexpr float kBounce = 0.2f;  // seconds, there and back
constexpr float kBeyond = 10;
}  // namespace

void ScrollIntBase::Created() {
  ScrollRectBase::Created();
  BeginDrag = Bound(this, [this](const PointerEvent&) {
    OnBeginDragEvent();
    // A new touch ends the settling and any swing or travel that still runs.
    Stop();
  });
  Drag = {this, [this](const PointerEvent&) { UpdateSize(); }};
  EndDrag = Bound(this, [this](const PointerEvent&) {
    velocity = velocity * Speed;
    settling_ = true;
  });
}

// --- cards ---

Object* ScrollIntBase::CardOf(int entry) const {
  return entry >= 0 && entry < int(cards_.size()) ? cards_[size_t(entry)].get() : nullptr;
}

// Spare entries whose object is gone are passed over; a clone is made only when none is left.
Object& ScrollIntBase::Take(int entry) {
  Object* card = nullptr;
  while (!card && !spare_.empty()) {
    card = spare_.back().get();
    spare_.pop_back();
  }
  if (!card) card = &Clone(*copyItem, mScrollChild.get());
  cards_[size_t(entry)] = card;
  card->SetActive(true);
  card->GetRect()->SetAnchoredPosition({itemWidth_ * float(entry) + offsetx_, 0});
  Fill(entry, *card);
  return *card;
}
// The card comes by reference, usually a slot of cards_: emptying it makes CardOf return null for
// that entry.
void ScrollIntBase::PutBack(Ref<Object>& card) {
  if (!card) return;
  card->SetActive(false);
  spare_.push_back(card);
  card = nullptr;
}

void ScrollIntBase::Init(int count) {
  DeInit();
  copyItem->SetActive(false);
  itemWidth_ = copyItem->GetRect()->Width();
  // Half a list's width before the first card and after the last lets both reach the middle.
  offsetx_ = GetObject().GetRect()->Width() / 2;
  count_ = count;
  cards_.assign(size_t(std::max(count, 0)), {});
  mCurrentIndex_ = 0;
  // Differs from the position at the start, so that UpdateSize does not skip its work.
  lastscrollpos_ = -1;
  lastspeed_ = 0;
  velocity = {};
  content->SetSize({AllWidth() + 2 * offsetx_, content->Height()});
  content->SetAnchoredPosition({0, content->AnchoredPosition().y});
  UpdateSize();
  if (count > 0) Ended(mCurrentIndex_, CardOf(mCurrentIndex_));
}
void ScrollIntBase::Refresh() {
  for (int i = 0; i < int(cards_.size()); ++i) {
    if (Object* card = CardOf(i)) Fill(i, *card);
  }
}
// Cards are hidden and kept for the next Init, not destroyed.
void ScrollIntBase::DeInit() {
  for (auto& card : cards_) PutBack(card);
  Stop();
}

// --- sizes ---

void ScrollIntBase::UpdateSize() {
  float position = HorizontalPosition();
  if (position == lastscrollpos_ || cards_.empty()) return;
  lastscrollpos_ = position;
  // Pulled beyond an end, the list still sizes its cards as if it stood at that end.
  position = std::clamp(position, 0.f, 1.f);
  float largest = 0;
  for (int i = 0; i < count_; ++i) {
    float away = std::abs(position - PlaceOf(i)) * AllWidth();
    if (away > kReach) {
      PutBack(cards_[size_t(i)]);
      continue;
    }
    Object* card = CardOf(i);
    if (!card) card = &Take(i);
    // With cards 200 wide and scales from 0.8 to 1, a card 100 away gets 0.9, and one 200 or more
    // away gets 0.8.
    float scale = maxScale - std::min(away / itemWidth_, 1.f) * (maxScale - minScale);
    card->SetLocalScale({scale, scale, 1});
    if (scale > largest) largest = scale, mCurrentIndex_ = i;
  }
  // Last among its siblings, so that it is drawn over its neighbours.
  if (Object* card = CardOf(mCurrentIndex_)) card->SetLast();
  Sized(mCurrentIndex_, CardOf(mCurrentIndex_));
}

// --- how it comes to rest ---

void ScrollIntBase::FrameStep() {
  ScrollRectBase::FrameStep();
  if (settling_) Settle();
}

// The cards stay where they are seen, and swing into the middle.
void ScrollIntBase::Settle() {
  UpdateSize();
  // Compares the change of speed, not the speed: from 400 to 330 it still coasts, from 330 to 290
  // it settles.
  bool coasts = std::abs(velocity.x - std::exchange(lastspeed_, velocity.x)) >= kSlow;
  if (coasts || cards_.empty()) return;
  settling_ = false;
  // If the card lies 30 units further on, the scroll jumps there and the child moves 30 the other
  // way, so nothing seems to jump. The child then swings past the middle to -10 and back to 0.
  float from = HorizontalPosition(), to = PlaceOf(mCurrentIndex_), shift = (to - from) * AllWidth();
  SetHorizontalPosition(to);
  velocity = {};
  mScrollChild->GetRect()->SetAnchoredPosition({shift, 0});
  seq_ = &Sequence::Make(this)
              .Append(AnchoredMoveTo(*mScrollChild, {shift > 0 ? -kBeyond : kBeyond, 0}, kBounce))
              .Append(AnchoredMoveTo(*mScrollChild, {0, 0}, kBounce))
              .Unscaled();
  // Reported at once, while the swing still runs.
  Rest();
}
void ScrollIntBase::Rest() { Ended(mCurrentIndex_, CardOf(mCurrentIndex_)); }

void ScrollIntBase::Stop() {
  settling_ = false;
  if (seq_) seq_->Kill();
  // A swing that was cut short would leave the cards beside their places.
  if (mScrollChild) mScrollChild->GetRect()->SetAnchoredPosition({0, 0});
}

void ScrollIntBase::GotoInt(int index, bool playanimation) {
  if (index < 0 || index >= count_) return;
  Stop();
  velocity = {};
  if (!playanimation) {
    SetHorizontalPosition(PlaceOf(index));
    mCurrentIndex_ = index;
    // Makes UpdateSize run even if the list already stands there.
    lastscrollpos_ = -1;
    UpdateSize();
    return Rest();
  }
  auto move = [this](float place) {
    SetHorizontalPosition(place);
    lastscrollpos_ = -1;
    UpdateSize();
  };
  seq_ = &Sequence::Make(this)
              .Append(ValueTo(HorizontalPosition(), PlaceOf(index), Travel, move))
              .Call([this, index] {
                // On the way UpdateSize names each card that passes the middle; the one asked for
                // is set before Rest reports it.
                mCurrentIndex_ = index;
                Rest();
              })
              .Unscaled();
}
