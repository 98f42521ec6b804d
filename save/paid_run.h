// What was paid for a run that cannot be taken up again: for an achievement, a wanted boss or an event. When the phone
// ends the game in the middle of it, the next start gives that back, and it was never spent. The mark is made in the
// step of the payment, and it goes in the step of the result, or when the player leaves.
//
//   mPaidRun().Begin({.keys = 5, .counted = 5});
//   mPaidRun().Over();
//   if (auto got = mPaidRun().GiveBack()) ShowGot(*got);
#pragma once

#include <optional>

#include "save/purse.h"
#include "save/store.h"

namespace LocalSave {

struct PaidRun : LocalSaveBase {
  struct Price {
    int keys = 0;
    int counted = 0;    // of them, for the task of the day
    bool hunt = false;  // a try of the wanted board
    int activity = -1;  // one of today's runs of this one

    bool operator==(const Price&) const = default;
    template <class C>
    void Columns(C& c) {
      c("keys", keys)("counted", counted)("hunt", hunt)("activity", activity);
    }
  } price;

  template <class C>
  void Columns(C& c) {
    c("price", price);
  }

  void Begin(const Price& paid);
  void Over();
  std::optional<Got> GiveBack();  // none: no run was cut off
};

PaidRun& mPaidRun();

}  // namespace LocalSave
