/*
 * Shows a heap of coins that grows with the hours, and a hero beside it or on top. Created lays
 * out coins for the largest size once; Show then decides which are visible and sets height_, half_
 * and feet_. The animations build on that: EachCoin divides by height_, and Rain brings the hero
 * to feet_. Coins move relative to their resting place, and each animation is returned as a
 * sequence.
 */
#include "screens/harvest/coin_heap.h"

#include <algorithm>
#include <cmath>

#include "engine/random.h"
#include "media/sound_manager.h"

using namespace engine;

namespace {

struct Size {
  float hours, height, half;
  float sunk;  // so deep stands who is on top
};
// Rows must stay in rising order of hours, as SizeAfter takes the first later one and the row
// before it.
constexpr Size kSizes[] = {{0, 30, 60, 74},   {1 / 6.f, 56, 84, 74}, {0.5f, 112, 128, 74}, {1, 176, 190, 74},
                           {2, 262, 262, 74}, {8, 296, 284, 84},     {24, 330, 296, 126}};
constexpr Size kLargest = kSizes[std::size(kSizes) - 1];

// Interpolates between two rows: 5 hours lies halfway from 2 to 8, which gives height 279, half
// 273 and sunk 79.
Size SizeAfter(float hours) {
  const Size* next = std::find_if(std::begin(kSizes), std::end(kSizes), [&](auto& size) { return size.hours > hours; });
  if (next == std::end(kSizes)) return kLargest;
  // Only negative hours get here; the first row has none before it to start from.
  if (next == kSizes) return *next;
  const Size& from = next[-1];
  const float part = (hours - from.hours) / (next->hours - from.hours);
  return {hours, from.height + (next->height - from.height) * part, from.half + (next->half - from.half) * part,
          from.sunk + (next->sunk - from.sunk) * part};
}

// Steep at its foot, round at its top.
bool Holds(float height, float half, Vec2 at) {
  // The foot row may lie slightly below 0, and a negative base with this exponent would give NaN,
  // hence the max. At half the height about 66 percent of the width is left, plus 6.
  return at.y <= height && std::abs(at.x) <= half * (1 - std::pow(std::max(at.y, 0.f) / height, 1.55f)) + 6;
}

constexpr int kClink = 1000008;
void Clink() { SoundManager::Get().PlayUI(kClink); }

}  // namespace

void CoinHeap::Created() {
  constexpr Vec2 kStep{41, 26};
  Generator looks(8);  // every heap is the same one
  // From the top row down, so lower coins are drawn over higher ones. Show and Add rely on this
  // order in coins_, too.
  for (int row = int(kLargest.height / kStep.y); row >= 0; --row) {
    for (int column = -8; column <= 8; ++column) {
      Vec2 at{kStep.x * (float(column) + (row % 2 ? 0.5f : 0.f)) + looks.Float(-4, 4),
              kStep.y * float(row) + looks.Float(-3, 3)};
      const float turn = looks.Float(-24, 24), flat = looks.Int(0, 3) ? 1 : looks.Float(0.75f, 0.9f);
      // Skipped only after the position and turn were drawn, so changing the shape or the draws
      // above alters the look of all later coins.
      if (!Holds(kLargest.height, kLargest.half, at)) continue;
      Object& coin = Clone(*copycoin, &GetObject());
      coin.SetLocalEuler({0, 0, turn});
      coins_.push_back({&coin, at, {1, flat, 1}, looks.Float(0, 1)});
    }
  }
  copycoin->SetActive(false);
}

// Starts from rest each time, so repeated calls do not add up.
void CoinHeap::Place(const Coin& coin, Vec2 away, float size) {
  coin.object->GetRect()->SetAnchoredPosition(coin.rest + away);
  coin.object->SetLocalScale(coin.scale * size);
}

void CoinHeap::Show(double hours) {
  constexpr float kCovered = 26, kBeside = 58, kEdge = 196;  // no farther: there the picture ends
  const Size size = SizeAfter(float(std::min<double>(hours, kLargest.hours)));
  // Beyond 24 hours the height stays at 330, and further calls end here.
  if (size.height == height_) return;
  height_ = size.height, half_ = size.half;
  const bool onTop = hours >= 1;
  // From one hour on he stands on top: 176 - 74 puts his feet at 102. Before that he is beside it,
  // at 118 for an empty time, and at 196 at most.
  feet_ = onTop ? Vec2{0, height_ - size.sunk} : Vec2{std::min(half_ + kBeside, kEdge), -4};
  size_t behind = 0;
  for (const Coin& coin : coins_) {
    coin.object->SetActive(Holds(height_, half_, coin.rest));
    const bool shaded = coin.rest.x > half_ * 0.45f && coin.rest.y < height_ * 0.6f;
    coin.object->Get<Image>()->SetColour(shaded ? Colour{0.97f, 0.86f, 0.68f, 1} : Colour{1, 1, 1, 1});
    Place(coin, {}, 1);
    // Counts the coins to be drawn before him, hidden ones included, since they keep their place
    // among the siblings. Beside the heap that is every coin; on top, those near or below his feet
    // cover him.
    behind += !onTop || coin.rest.y > feet_.y + kCovered;
  }
  Hero->GetObject().GetRect()->SetAnchoredPosition(feet_);
  Hero->GetObject().SetFirst();
  Hero->GetObject().SetOrder(behind + 1);  // the coin that is copied comes first
}

Tween CoinHeap::EachCoin(float seconds, bool fromTop, std::function<void(const Coin&, float done)> move) {
  constexpr float kMoves = 0.36f;  // of the time, each
  auto all = [this, fromTop, move = std::move(move)](float part) {
    for (const Coin& coin : coins_) {
      const float high = std::clamp(coin.rest.y / height_, 0.f, 1.f);
      // A start lies between 0 and 0.64, and each move takes 0.36, so the last coin arrives just
      // at the end. Height decides 70 percent of the delay, the coin's own lateness the rest.
      const float begins = (0.7f * (fromTop ? 1 - high : high) + 0.3f * coin.late) * (1 - kMoves);
      move(coin, std::clamp((part - begins) / kMoves, 0.f, 1.f));
    }
  };
  // Puts the coins in their first pose at once, as a sequence may wait before this tween begins.
  all(0);
  return Tween(seconds, all).Of(GetObject()).Ease(Ease::Linear);
}

Sequence& CoinHeap::Rain() {
  constexpr float kHigh = 460, kRains = 0.6f, kClimbs = 0.22f, kHidden = 150, kAway = 600;
  RectTransform& hero = *Hero->GetObject().GetRect();
  const Vec2 home = feet_;  // the last rain may have ended before it was there
  hero.SetAnchoredPosition(home - Vec2{0, kAway});
  Sequence& all = Sequence::Make(this).Wait(0.1f).Append(EachCoin(kRains, false, [this](const Coin& coin, float done) {
    // Size 0 hides a coin until its turn. The square makes it fall faster and faster: halfway
    // through its time it is still 345 up.
    Place(coin, {0, kHigh * (1 - done * done)}, done > 0 ? 1 : 0);
  }));
  for (float at : {0.3f, 0.45f, 0.6f}) all.Insert(at, Callback<void()>(Clink));
  return all.Call([&hero, home] {
              // From far below he jumps to just under his place, then climbs the rest.
              hero.SetAnchoredPosition(home - Vec2{0, kHidden});
            })
      .Append(AnchoredMoveTo(hero.GetObject(), home, kClimbs).Ease(Ease::OutBack))
      .Call({Hero.get(), [hero = Hero.get()] { hero->Cheer(); }})
      .Unscaled();
}

Sequence& CoinHeap::Add() {
  constexpr float kHigh = 420;
  // The first active coin is in the highest visible row. Without one, an empty sequence is
  // returned.
  auto top = std::find_if(coins_.begin(), coins_.end(), [](const Coin& coin) { return coin.object->ActiveSelf(); });
  if (top == coins_.end()) return Sequence::Make(this);
  return Sequence::Make(this)
      .Append(Tween(0.3f,
                    [this, coin = *top](float part) {
                      Place(coin, {0, kHigh * (1 - part)}, 1);
                    })
                  .Of(*top->object)
                  .Ease(Ease::InQuad))
      .Call(Clink)
      .Unscaled();
}

Sequence& CoinHeap::Burst() {
  constexpr float kSeconds = 0.8f, kJumps = 130;
  return Sequence::Make(this)
      .Append(EachCoin(kSeconds, true,
                       [this](const Coin& coin, float done) {
                         // Each coin drifts outwards by up to 30 percent, rises to 130 at about
                         // 0.79 of its move and sinks a little while it shrinks to nothing.
                         Place(coin, {coin.rest.x * 0.3f * done, kJumps * std::sin(done * 2)}, 1 - done * done);
                       }))
      .Join(AnchoredMoveTo(Hero->GetObject(), Axis::Y, 0, kSeconds).Ease(Ease::InQuad))
      .Unscaled();
}
