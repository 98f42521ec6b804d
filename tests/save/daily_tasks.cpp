/*
 * Follows the three tasks of a day from the draw through their progress and claims to the prizes.
 * Tasks are drawn from the table rows and kept in the save until the clock reaches another day.
 * UpdateTaskProgress finishes a task, Claim turns a finished one into an opened box, and OpenBox
 * pays the box out, first without a video and then with one. JredCount tells how much still waits
 * to be taken, whether a task or a prize. The tests move the clock and restart to see what lasts.
 */
#include "save/daily_tasks.h"

#include <set>

#include "engine/scene.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

using TableTool::PropType;

constexpr const char* kRows = "ID,Type,Amount,Desp\n";

struct DailyTasksTest : PlayerTest {
  engine::Scene scene;
  explicit DailyTasksTest(std::string rows = "1,1,15,a\n2,2,3,b\n3,3,300,c\n4,4,20,d\n9,9,1,e\n10,10,1,f\n",
                          const char* boxes = "ID,Chapter\n1,5\n")
      : PlayerTest(Csv({{"Daily_Task", kRows + rows}, {"Box_ChapterBox", boxes}})) {
    auto& manager = engine::Object::Make("Game").Add<DailyTaskManager>();
    // Boxes 0 to 2 pay gold and the fourth is of another kind. Box 0 has one prize and the others
    // have two, which the counts of JredCount rely on.
    manager.boxRewardsList = {{5, 0, 100}, {6, 0, 200}, {7, 0, 300}, {8, 1, 400}};
    Start();
  }
  static std::set<int> Ids() {
    std::set<int> ids;
    for (auto& one : mDailyTasks().tasks) ids.insert(one.id);
    return ids;
  }
  void NextDay() {
    now += 86400;
    Restart();
  }
};

TEST_F(DailyTasksTest, ADayHasThreeThatStayUntilTheNext) {
  std::set<int> drawn;
  for (int day = 0; day < 40; ++day) {
    std::set<int> ids = Ids();
    EXPECT_EQ(ids.size(), 3u);
    drawn.insert(ids.begin(), ids.end());
    // One step of progress has to outlast a restart a minute later and be gone on the next day,
    // even if the same task is drawn again.
    DailyTasks::UpdateTaskProgress(mDailyTasks().tasks[1].id, 1);
    now += 60;
    Restart();
    EXPECT_EQ(Ids(), ids);
    EXPECT_EQ(mDailyTasks().tasks[1].progress, 1);
    NextDay();
    EXPECT_EQ(mDailyTasks().tasks[1].progress, 0);
  }
  EXPECT_EQ(drawn, (std::set{1, 2, 3, 4, 9})) << "nobody rises above the highest level: the last is never drawn";
  // Chapter 5 holds the one box in the table. Once that is passed no further box can be reached,
  // so task 9 must not be drawn.
  Stage_GetNextEnd();
  for (int day = 0; day < 20; ++day) {
    NextDay();
    EXPECT_FALSE(Ids().contains(9)) << "no box is left along the road";
  }
}

// Of four rows the first three are drawn, in any order.
struct OneDayTest : DailyTasksTest {
  OneDayTest() : DailyTasksTest("2,2,3,b\n3,3,300,c\n4,4,20,d\n10,10,1,f\n") {}
  static DailyTasks& Today() { return mDailyTasks(); }
  // Returns the size of the list when the task is not there, so it may be used as an index just
  // for 2, 3 and 4, which are drawn each day here.
  size_t Place(int id) {
    return size_t(std::find_if(Today().tasks.begin(), Today().tasks.end(), [&](auto& one) { return one.id == id; }) -
                  Today().tasks.begin());
  }
};

TEST_F(OneDayTest, ProgressStopsAtWhatIsAskedFor) {
  struct {
    int task;
    int64_t amount;
    // A negative amount changes nothing, and progress stops at the row's amount. 299 + INT64_MAX
    // would overflow if it were added before it is limited; it has to end at 300.
    int progress, state;
  } const steps[] = {{2, -5, 0, DailyTasks::Open},
                     {2, 2, 2, DailyTasks::Open},
                     {2, 1, 3, DailyTasks::Finished},
                     {2, 1, 3, DailyTasks::Finished},
                     {3, 299, 299, DailyTasks::Open},
                     {3, INT64_MAX, 300, DailyTasks::Finished},
                     {4, INT32_MAX, 20, DailyTasks::Finished}};
  for (auto& step : steps) {
    DailyTasks::UpdateTaskProgress(step.task, step.amount);
    EXPECT_EQ(Today().tasks[Place(step.task)].progress, step.progress) << step.task << " " << step.amount;
    EXPECT_EQ(Today().tasks[Place(step.task)].state, step.state) << step.task << " " << step.amount;
  }
  // Neither task belongs to this day. The 3 below are the finished tasks, still unclaimed.
  DailyTasks::UpdateTaskProgress(10, 1);
  DailyTasks::UpdateTaskProgress(77, 1);
  EXPECT_EQ(Today().JredCount(), 3);
}

TEST_F(OneDayTest, GoldCountsWhenItComesAndWhenItGoes) {
  Modify_Gold(100);
  Modify_Gold(-30);
  Modify_Gold(0);
  // The two tasks count apart: 100 came in and stays 100 although 30 went out, and those 30 finish
  // the task that asks for 20.
  EXPECT_EQ(Today().tasks[Place(DailyTasks::GoldGained)].progress, 100);
  EXPECT_EQ(Today().tasks[Place(DailyTasks::GoldSpent)].state, DailyTasks::Finished);
}

TEST_F(OneDayTest, EachClaimOpensABoxAndEachPrizeIsTakenOnce) {
  EXPECT_FALSE(Today().Claim(0)) << "not finished";
  EXPECT_TRUE(Today().OpenBox(0, false).list.empty()) << "not reached";
  // 1000 is more than any row asks for, so the task is finished at once. The second Claim must
  // fail, or one task could open two boxes.
  auto claim = [&](size_t place) {
    DailyTasks::UpdateTaskProgress(Today().tasks[place].id, 1000);
    return Today().Claim(place) && !Today().Claim(place);
  };
  EXPECT_TRUE(claim(2));
  EXPECT_EQ(Today().boxes, (std::array{1, 0, 0, 0}));
  EXPECT_EQ(Today().JredCount(), 1);
  EXPECT_TRUE(claim(0));
  Restart();
  EXPECT_TRUE(claim(1));
  EXPECT_EQ(Today().boxes, (std::array{1, 1, 1, 1})) << "the last two together";
  EXPECT_EQ(Today().JredCount(), 1 + 2 + 2 + 2);

  auto count = [](const TableTool::Drops& drops, int id) {
    for (auto& drop : drops) {
      if (drop.type == PropType::eCurrency && drop.id == id) return drop.count;
    }
    return 0;
  };
  EXPECT_TRUE(Today().OpenBox(0, true).list.empty()) << "the first is opened once, without a video";
  int64_t gold = GetGold();
  EXPECT_EQ(count(Today().OpenBox(0, false).list, TableTool::Gold), 100);
  EXPECT_EQ(GetGold(), gold + 100);
  EXPECT_TRUE(Today().OpenBox(0, false).list.empty());
  EXPECT_TRUE(Today().OpenBox(3, true).list.empty()) << "the video comes second";
  EXPECT_EQ(count(Today().OpenBox(3, false).list, TableTool::DiamondBoxLarge), 1);
  EXPECT_TRUE(Today().OpenBox(3, false).list.empty());
  // Box 0 is done and box 3 has its video prize left, while boxes 1 and 2 still have both.
  EXPECT_EQ(Today().JredCount(), 2 + 2 + 1);
  EXPECT_EQ(count(Today().OpenBox(3, true).list, TableTool::Diamond), 16);
  EXPECT_TRUE(Today().OpenBox(3, true).list.empty());
  EXPECT_EQ(Today().boxes, (std::array{4, 1, 1, 4}));
}

TEST_F(OneDayTest, ATaskThatIsGoneMakesItANewDay) {
  // 55 has no row any more. After the restart all three tasks are drawn anew, not just this one.
  Today().tasks[1] = {55, DailyTasks::Claimed, 9};
  Today().Refresh();
  Restart();
  EXPECT_EQ(Ids(), (std::set{2, 3, 4}));
}

// The draw looked for three different rows, for ever.
TEST(DailyTasksTable, MayBeSmallerThanADay) {
  // The row with the highest level is never drawn, so one row gives no task and three rows give
  // two. Places without a task hold id 0, which the set shows once however many there are.
  for (auto& [rows, tasks] : std::map<std::string, std::set<int>>{
           {"", {0}}, {"1,1,1,a\n", {0}}, {"1,1,1,a\n2,2,2,b\n3,3,3,c\n", {0, 1, 2}}}) {
    // A fixture cannot be built without a TestBody; this empty one allows a fresh player for each
    // table within one test.
    struct Small : DailyTasksTest {
      using DailyTasksTest::DailyTasksTest;
      void TestBody() override {}
    } small(rows);
    EXPECT_EQ(small.Ids(), tasks);
    EXPECT_FALSE(mDailyTasks().GetTask(2));
  }
}

}  // namespace
}  // namespace LocalSave
