#include "save/gifts.h"

#include "tests/save/player.h"

namespace LocalSave {
namespace {

struct GiftsTest : PlayerTest {
  GiftsTest() : PlayerTest(Csv({{"Equip_equip", "Id,PropType,Overlying\n1010201,0,0\n{10005..10008},2,1\n"}})) { Start(); }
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

}  // namespace
}  // namespace LocalSave
