// What the battle's hub does for everybody.
#include "battle/battle_drop_data.h"
#include "battle/pause_object.h"
#include "battle/resolution.h"
#include "core/run_doors.h"
#include "engine/graphics/graphics.h"
#include "engine/screen.h"
#include "tests/battle/fight.h"

namespace {

// Checks services that the whole battle shares: holding time, the drawn resolution, the split of
// experience into drops and the health a room adds to monsters. The tests ask GameLogic directly
// and make no entities.
TEST_F(Fight, TimeStandsStillAsLongAsAnybodyHoldsIt) {
  struct Counter : PauseObject {
    int steps = 0;
    void UpdateProcess() override { ++steps; }
  };
  auto& counter = engine::Object::Make("counter").Add<Counter>();
  auto steps = [&] {
    counter.steps = 0;
    Frames(2);
    return counter.steps;
  };
  EXPECT_EQ(steps(), 2);
  // copy shares the hold of one, so time stands still until the copy is reset too.
  auto one = GameLogic::HoldTime(), other = GameLogic::HoldTime(), copy = one;
  EXPECT_EQ(steps(), 0);
  one.reset();
  other.reset();
  EXPECT_EQ(steps(), 0);
  copy.reset();
  EXPECT_FALSE(GameLogic::Paused());
  Frames(1);
  EXPECT_EQ(steps(), 2);
  engine::Clock::Get().SetTimeScale(0);
  EXPECT_EQ(steps(), 0);
}

TEST_F(Fight, ThePictureIsNeverFinerThanTheScreen) {
  int& drawn = engine::Graphics::Get().mostWidth;
  EXPECT_FALSE(GameLogic::SetResolution(1080));
  EXPECT_EQ(drawn, 720);
  engine::Screen::Get().Resize(1440, 2560);
  EXPECT_TRUE(GameLogic::SetResolution(1080));
  EXPECT_EQ(drawn, 1080);
  for (auto [quality, width] : {std::pair(2, 720), {3, 1080}, {7, 480}}) {
    GameLogic::SetQualityID(quality);
    GameLogic::UpdateResolution();
    EXPECT_EQ(drawn, width) << quality;
  }
}

TEST_F(Fight, ExperienceFallsInTwoSizes) {
  auto count = [](int exp) {
    int large = 0, small = 0;
    for (auto& drop : GameLogic::GetExpList(exp)) ++(drop.childtype == FoodOneType::eExp02 ? large : small);
    return std::pair(large, small);
  };
  // 25 makes two large drops of 10 and five small ones of 1; a negative amount makes none.
  EXPECT_EQ(count(25), std::pair(2, 5));
  EXPECT_EQ(count(-5), std::pair(0, 0));
}

TEST_F(Fight, MonstersOfTheRunAreStronger) {
  BattleModuleData::Get().EnterRoom(1);
  // Row 3001 has 500 health and room 1 adds 50 percent, which makes 750.
  EXPECT_EQ(GameLogic::GetMaxHP(3001), 750);
}

}  // namespace
