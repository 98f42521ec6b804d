/*
 * Runs the shop's endless eye-catchers, a shake for things that are free and a turning glint, on
 * unscaled sequences.
 */
#include "screens/shop/shop_one.h"

#include <algorithm>
#include <utility>

#include "core/chance.h"

using namespace engine;

Sequence& Beckon(Component& owner, Object& what, std::function<bool()> free) {
  return Sequence::Make(&owner)
      .Wait(2.5f)
      .Call([&what, free = std::move(free)] {
        // Asked anew every round, so the shaking pauses and resumes by itself as the answer
        // changes.
        if (free()) Play(ShakeTurn(what, 0.5f, 5, 6, 0)).Unscaled();
      })
      .Loop()
      .Unscaled();
}

void ShopUI_Discount_StarCtrl::FirstRun() {
  GetObject().SetLocalScale({});
  // Keeps the range in order: a minimum of 3 with a maximum of 1 waits exactly 3 seconds.
  const float least = std::max(delaytime_min, 0.f);
  Sequence::Make(this)
      .Wait(GameLogic::Random(least, std::max(delaytime_max, least)))
      .Call({this, &ShopUI_Discount_StarCtrl::Glint})
      .Unscaled();
}
void ShopUI_Discount_StarCtrl::Glint() {
  constexpr float kGrows = 1;
  Object& star = GetObject();
  // Growing turns from 0 to 180 and shrinking from 180 to 360, so the next round starts without a
  // jump.
  auto turn = [&star](float from) {
    return ValueTo(from, from + 180, kGrows,
                   [&star](float angle) {
                     star.SetLocalEuler({0, 0, angle});
                   })
        .Ease(Ease::Linear);
  };
  Sequence::Make(this)
      .Append(ScaleTo(star, 1, kGrows).Ease(Ease::Linear))
      .Join(turn(0))
      .Append(ScaleTo(star, 0, kGrows).Ease(Ease::Linear))
      .Join(turn(180))
      .Wait(0.33f)
      .Loop()
      .Unscaled();
}
