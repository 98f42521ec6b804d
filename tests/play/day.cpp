// A new player's first day, lived by touches alone (player/week.h): the film, the first run, the menu, one run more.
// Nothing of it may astonish anybody.
#include <gtest/gtest.h>

#include "engine/clock.h"
#include "engine/files.h"
#include "player/week.h"

namespace {

TEST(Day, IsLivedWithoutAnythingOdd) {
  engine::Files folder{""};
  Life life(PACKED_CONTENT, folder.Path("phone"), 5);
  life.calm = true;
  life.sittings = life.runs = 1;
  std::string deeds;
  life.onDeed = [&](const std::string& deed) { deeds += deed + "\n"; };
  life.onOdd = [](const Life::Odd& odd) { ADD_FAILURE() << odd.what; };
  const int64_t morning = engine::Clock::Get().UtcTicks();
  const std::string day = life.LiveDay();
  EXPECT_EQ(life.day, 2);
  EXPECT_NE(deeds.find("run in mode"), deeds.npos);
  EXPECT_NE(deeds.find("press 1Char"), deeds.npos) << "it has looked at its gear";

  // The next one begins a day later, though the game is started anew then: sixty days were thirty-eight.
  constexpr double kDay = 864e9;  // in the clock's ticks
  int64_t wakes = 0;
  life.onFrame = [&](Driver&) { wakes = wakes ? wakes : engine::Clock::Get().UtcTicks(); };
  life.runs = 0;
  life.LiveDay();
  EXPECT_NEAR(double(wakes - morning) / kDay, 1, 0.01);
  if (HasFailure()) std::printf("%s\n%s", day.c_str(), deeds.c_str());
}

}  // namespace
