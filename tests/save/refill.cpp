/*
 * Checks a counter that refills with time, by moving the simulated `now` forward and asking what
 * is left and how long the next one takes. The rule is passed to each call, while the Refill holds
 * the changing state. The second test sends a half-spent Refill through JSON and then bends the
 * calendar and the stored number.
 */
#include "save/refill.h"

#include "tests/save/player.h"

namespace LocalSave {
namespace {

struct Store : LocalSaveBase {
  static constexpr Refill::Rule kTries{.most = 5, .seconds = 1800, .first = 300};
  Refill tries{5};
  template <class C>
  void Columns(C& c) {
    c("ChallengesMake", tries);
  }
};

struct RefillTest : PlayerTest {
  RefillTest() { Start(); }
};

TEST_F(RefillTest, ComesBackOneByOneAndWaitsWhileNothingIsMissing) {
  constexpr Refill::Rule draws{.most = 3, .seconds = 300};
  Refill left{1};
  EXPECT_EQ(left.Left(draws), 1);
  EXPECT_EQ(left.Wait(draws), 300);
  now += 299.5;
  EXPECT_EQ(left.Wait(draws), 1);
  now += 400;
  // 299.5 + 400 s hold two full waits of 300 s, so 1 becomes 3.
  EXPECT_EQ(left.Left(draws), 3);
  EXPECT_EQ(left.Wait(draws), 0);
  now += 5000;
  EXPECT_TRUE(left.Use(draws));
  EXPECT_EQ(left.Wait(draws), 300) << "the wait begins when something is missing";
  now += 100;
  left.Add(draws, 5);
  EXPECT_EQ(left.Left(draws), 3);
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(left.Use(draws));
  EXPECT_FALSE(left.Use(draws));
  // Add filled it up but did not restart the wait: 100 of the 300 s had passed.
  EXPECT_EQ(left.Wait(draws), 200);

  Refill forgotten{1};
  now += 400;
  EXPECT_EQ(forgotten.Left(draws), 2) << "it comes back while nobody looks";
}

TEST_F(RefillTest, WhatIsLeftIsKeptAndADateThatJumpsChangesNothing) {
  Store store, next;
  for (int i = 0; i < 4; ++i) store.tries.Use(store.kTries);
  engine::ReadJson(engine::JsonFrom(store), next);
  EXPECT_EQ(next.tries.Left(next.kTries), 1);
  for (int64_t years : {-30, 30}) {
    clock.utcTicks = [=] { return 637506720000000000 + years * 365 * 86400 * 10'000'000; };
    // After loading, the wait is `first`, not the full 1800 s.
    EXPECT_EQ(next.tries.Wait(next.kTries), 300);
  }
  now += 300;
  EXPECT_EQ(next.tries.Left(next.kTries), 2);
  EXPECT_EQ(next.tries.Wait(next.kTries), 1800);
  for (int damaged : {-7, 1'000'000}) {
    next.tries.left = damaged;
    EXPECT_EQ(next.tries.Left(next.kTries), damaged < 0 ? 0 : 5);
  }
}

}  // namespace
}  // namespace LocalSave
