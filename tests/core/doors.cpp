/*
 * Checks that a question reaches the newest living answerer and falls back to a default when none
 * is left, that error reports reach a catcher, and that random integers keep their bounds.
 * Answerers join when constructed and leave when destroyed, so the scopes and resets below decide
 * who replies.
 */
#include "core/chance.h"
#include "core/error_reports.h"
#include "core/run_doors.h"

#include "engine/random.h"

namespace core {
namespace {

TEST(Doors, AnswerFromConstructionToEnd) {
  EXPECT_EQ(Ask<RunState>().GetMode(), 1001);
  {
    struct : Answers<RunState>, Answers<BattleState> {
      int GetMode() const override { return 3001; }
      bool Paused() const override { return true; }
    } run;
    EXPECT_EQ(Ask<RunState>().GetMode(), 3001);
    EXPECT_TRUE(GameLogic::Paused());
  }
  EXPECT_EQ(Ask<RunState>().GetMode(), 1001);
  EXPECT_FALSE(GameLogic::Paused());
}

// The first answerer was forgotten for good.
TEST(Doors, WhoWasReplacedAnswersAgain) {
  struct Room : Answers<RunState> {
    explicit Room(int room) : room(room) {}
    int GetCurrentRoomID() const override { return room; }
    int room;
  };
  Room first(1);
  auto second = std::make_unique<Room>(2), third = std::make_unique<Room>(3);
  // Ends the middle one, so the third must still answer; ending that as well must reach back past
  // the gap to the first.
  second.reset();
  EXPECT_EQ(Ask<RunState>().GetCurrentRoomID(), 3);
  third.reset();
  EXPECT_EQ(Ask<RunState>().GetCurrentRoomID(), 1);
}

TEST(Doors, ReportsAreKept) {
  SdkManager::Bugly_Report("Early", "nobody listens");
  CaughtReports reports;
  SdkManager::Bugly_Report("Drop", "no row");
  auto taken = reports.Take();
  ASSERT_EQ(taken.size(), 1u);
  EXPECT_EQ(taken[0].title, "Drop");
  EXPECT_TRUE(reports.Take().empty());
}

TEST(GameLogicRandom, KeepsItsBounds) {
  engine::Random random;
  std::set<int> straight, crossed;
  for (int i = 0; i < 200; ++i) {
    straight.insert(GameLogic::Random(1, 4));
    crossed.insert(GameLogic::Random(4, 1));
  }
  EXPECT_EQ(straight, (std::set<int>{1, 2, 3}));
  // The first bound is included and the second excluded, whichever is larger: (4, 1) yields 4, 3
  // or 2.
  EXPECT_EQ(crossed, (std::set<int>{2, 3, 4}));
  EXPECT_EQ(GameLogic::Random(5, 5), 5);
}

}  // namespace
}  // namespace core
