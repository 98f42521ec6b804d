#include "save/gifts.h"

#include "tests/save/player.h"

namespace LocalSave {
namespace {

struct GiftsTest : PlayerTest {
  GiftsTest()
      : PlayerTest(Csv({{"Equip_equip", "Id,PropType,Overlying\n1010201,0,0\n{10005..10008},2,1\n20000,2,1\n"},
                        {"Hero_hero", "HeroID\n1001\n1003\n"}})) {
    Start();
  }
};

// Without lists and cards: it stayed shut, and nobody heard why.
TEST_F(GiftsTest, WhatHoldsNothingStaysAndIsReported) {
  for (int id : {10005, 10008}) {
    Give({Thing(id, 1)});
    EXPECT_TRUE(OpenThing(id).empty());
    EXPECT_EQ(Owned(Thing(id, 1)), 1);
    EXPECT_EQ(reports.Take().size(), 1u) << id;
  }
}

// Also by a second one, though its hero is there: that is how it is meant to be.
TEST_F(GiftsTest, ASealIsUsedUpEachTime) {
  constexpr int kSeal = 20000, kHero = 1003;
  Give({Thing(kSeal, 2)});
  for (int left : {1, 0}) {
    EXPECT_TRUE(CanOpen(kSeal));
    EXPECT_EQ(OpenThing(kSeal).size(), 1u);
    EXPECT_TRUE(mHeroData().IsUnlock(kHero));
    EXPECT_EQ(Owned(Thing(kSeal, 1)), left);
  }
  EXPECT_TRUE(OpenThing(kSeal).empty());
}

}  // namespace
}  // namespace LocalSave
