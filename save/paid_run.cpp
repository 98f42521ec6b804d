/*
 * Holds the price of one run at a time; a default price means that there is none to give back.
 */
#include "save/paid_run.h"

#include <utility>

#include "save/challenges.h"
#include "save/local_save.h"

namespace LocalSave {

PaidRun& mPaidRun() { return Data().mPaidRun; }

void PaidRun::Begin(const Price& paid) {
  price = paid;
  Refresh();
  Player::Get().thread.Soon();
}

void PaidRun::Over() {
  if (price != Price()) Begin({});
}

std::optional<Got> PaidRun::GiveBack() {
  if (price == Price()) return {};
  // A copy, because Over clears the price; clearing it first keeps a second call from giving it
  // again.
  const Price paid = price;
  Over();
  if (paid.hunt) mWanted().ChallengesMake.Add(WantedData::kTries, 1);
  if (paid.activity >= 0) GiveActiveBack(paid.activity);
  mActivity().PowerBack(paid.keys);
  DailyTasks::TakeProgressBack(DailyTasks::KeysSpent, paid.counted);
  return Give({Keys(paid.keys)});
}

}  // namespace LocalSave
