// A day of tasks, as a player goes through it: handed in, four boxes opened, some of them twice.
#include "tables/tasks.h"
#include "ads/ad_film.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/scene.h"
#include "save/daily_tasks.h"
#include "save/stage.h"
#include "save/timed_boxes.h"
#include "save/user_info.h"
#include "screens/tasks/box_window.h"
#include "screens/tasks/task_window.h"
#include "tests/harness/game.h"
#include "tests/harness/phone.h"
#include "tests/harness/slow_video.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::DailyTasks;

namespace {

// Plays through a day of tasks: progress is counted, a task is handed in, that fills the bar which
// unlocks four boxes, and each box pays once for itself and, in some, once more for a video. The
// save is marked at the press, while the screen follows with a running hero and flying coins, so
// the tests wait between the two or break in there. They let a video end after its window,
// midnight pass or the game die in that gap. Tasks and boxes are numbered from 1 on the screen and
// from 0 in the save.
struct Tasks : GameTest {
  Tasks() {
    play.Frames(30);
    LocalSave::UserInfo_SetGold(0);
    LocalSave::UserInfo_SetDiamond(0);
    Day().tasks = {{{1}, {2}, {8}}};
  }
  static DailyTasks& Day() { return LocalSave::mDailyTasks(); }
  void Show() {
    ASSERT_TRUE(WindowUI::ShowWindow(WindowID_DailyTask));
    play.Frames(60);
  }
  // The number is the task's place in the window, not its id: the fixture puts ids 1, 2 and 8
  // there, so HandIn(3) hands in task 8. Tells whether the button took the tap.
  bool HandIn(int task) {
    const bool could = play.Tap("Task" + std::to_string(task) + "/Submit/Submit_button");
    play.Frames(2);
    return could;
  }
  // A failed ASSERT leaves only this helper, not the test that called it.
  void OpenBox(int box) {
    ASSERT_TRUE(play.Tap("Box" + std::to_string(box) + "/Button_Box"));
    play.Frames(40);
    ASSERT_TRUE(Open(WindowID_DailyBox));
  }
  // What flies must have landed, and whatever was shown with it is closed.
  void Rest() {
    play.Frames(200);
    if (Open(WindowID_RewardSimple)) WindowUI::CloseWindow(WindowID_RewardSimple);
    play.Frames(40);
  }
  void Close() {
    EXPECT_TRUE(play.Tap("DailyBoxUIPanel/offset/Panel/Button_Close"));
    play.Frames(40);
  }
};

TEST_F(Tasks, LeadToFourBoxesThatPayOnce) {
  Show();
  // The tap's result is left open. What matters is that an unfinished task does not count.
  HandIn(1);
  EXPECT_EQ(Day().completeTaskCount, 0) << "not done";
  OpenBox(2);
  EXPECT_FALSE(play.Tap("singleGetButton")) << "not reached: it only shows what it holds";
  Close();

  // This takes ids, and 1000 is more than enough for each of the three.
  for (int task : {1, 2, 8}) DailyTasks::UpdateTaskProgress(task, 1000);
  play.Frames(2);
  EXPECT_EQ(Day().JredCount(), 3);
  // Handed in twice without a pause, the task must count once.
  HandIn(2), HandIn(2);
  EXPECT_EQ(Day().completeTaskCount, 1);
  HandIn(1), HandIn(3);  // while the hero still runs
  play.Frames(90);
  EXPECT_EQ(Day().boxes, (std::array{1, 1, 1, 1}));
  // Two gifts wait in the last box, the plain one and the one for a video.
  EXPECT_EQ(Scene::Get().FindComponent<DailyTaskUICtr>()->boxes[3]->mRedCtrl->Value(), 2);

  OpenBox(1);
  EXPECT_TRUE(play.Tap("singleGetButton"));
  // The second press comes before the window has closed. 400 gold and 5 diamonds are one payment,
  // not two.
  play.Tap("singleGetButton");
  Rest();
  EXPECT_FALSE(Open(WindowID_DailyBox)) << "nothing is left in it";
  EXPECT_EQ(LocalSave::GetGold(), 400);
  EXPECT_EQ(LocalSave::GetDiamond(), 5);
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, 400);
  play.Tap("Box1/Button_Box");
  play.Frames(30);
  EXPECT_FALSE(Open(WindowID_DailyBox));
  EXPECT_EQ(Scene::Get().FindComponent<TipsUICtrl>()->Text1->GetText(), "Taken already");

  OpenBox(4);
  EXPECT_FALSE(play.Tap("doubleGetButton")) << "the video comes second";
  EXPECT_TRUE(play.Tap("singleGetButton"));
  Rest();
  // The plain gift of box 4 is 800, which brings 400 to 1200. The window stays open because the
  // video's gift is still in it.
  EXPECT_EQ(LocalSave::GetGold(), 1200);
  ASSERT_TRUE(Open(WindowID_DailyBox));
  EXPECT_TRUE(play.Tap("doubleGetButton"));
  ASSERT_TRUE(AdFilm::Shown());
  EXPECT_TRUE(play.Tap(AdFilm::Shown()->Close->GetObject()));
  play.Frames(60);
  EXPECT_EQ(LocalSave::GetGold(), 1200) << "left too early";
  // Taps the button again on each try until a film is shown. The comma makes the lambda false
  // after a tap, so only a film that is really there ends the wait.
  ASSERT_TRUE(play.Until(900, [&] { return AdFilm::Shown() || (play.Tap("doubleGetButton"), false); }));
  EXPECT_TRUE(play.Until(900, [] { return !AdFilm::Shown(); }));
  Rest();
  // The video pays 1600, twice the plain gift of 800.
  EXPECT_EQ(LocalSave::GetGold(), 2800);
  EXPECT_FALSE(Open(WindowID_DailyBox));
  // Boxes 1 and 4 are empty, so the 4 comes from boxes 2 and 3, which nobody has opened.
  EXPECT_EQ(Day().JredCount(), 4);
}

TEST_F(Tasks, PayForAVideoThatEndsAfterItsWindow) {
  SlowVideo video;
  // A 2 means that the plain gift is taken and the video still offered, and a 4 that the box is
  // empty.
  Day().boxes = {4, 2, 2, 2};
  // Leaves both windows closed while the video still plays, so the reward has to find its way
  // without them.
  auto watch = [&](int box) {
    Show();
    OpenBox(box);
    EXPECT_TRUE(play.Tap("doubleGetButton"));
    ASSERT_TRUE(video.Plays());
    WindowUI::CloseWindow(WindowID_DailyBox);
    WindowUI::CloseWindow(WindowID_DailyTask);
    play.Frames(30);
  };
  watch(2);
  video.End(true);
  play.Frames(10);
  // The gold is in the save at once, while the number on the screen waits for coins that fly
  // without the window.
  EXPECT_EQ(LocalSave::GetGold(), 1000);
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, 0) << "it still flies";
  play.Frames(150);
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, 1000);
  EXPECT_EQ(Day().boxes, (std::array{4, 4, 2, 2}));

  watch(4);
  ASSERT_TRUE(play.BeginRun());
  ASSERT_TRUE(play.Until(900, [] { return Open(WindowID_Battle); }));
  video.End(true);
  play.Frames(10);
  // During a fight the gift goes into the save quietly, as chests that can be opened later.
  EXPECT_EQ(LocalSave::GetDiamondExtraCount(LocalSave::BoxChoose_DiamondLarge), 2);
  EXPECT_FALSE(Open(WindowID_RewardSimple)) << "it covered the fight";
}

// A phone keeps the game open for days, and the old tasks and empty boxes with it.
TEST_F(Tasks, AreNewOnesForWhoComesBackOnAnotherDay) {
  // A day is 864'000'000'000 ticks of 100 nanoseconds. The start is captured once, so days(4)
  // means four days after the test began and not after the last call.
  auto days = [now = Clock::Get().UtcTicks()](int64_t days) {
    Clock::Get().utcTicks = [=] { return now + days * 864'000'000'000; };
  };
  // The game looks at the date when it returns from a pause, so moving the clock alone would not
  // be enough.
  auto comeBack = [&] {
    Device::Get().SetPaused(true);
    Device::Get().SetPaused(false);
    play.Frames(5);
  };
  auto finish = [&] {
    Day().tasks = {{{1, DailyTasks::Finished}, {2, DailyTasks::Claimed}, {8, DailyTasks::Claimed}}};
    Day().boxes = {4, 2, 0, 0};
    Day().completeTaskCount = 2;
  };
  SlowVideo video;
  // Settles today's date before finish() writes its tasks, or the next return could take them for
  // old ones and replace them.
  comeBack();
  finish();
  const auto before = Day().tasks;
  comeBack();
  EXPECT_EQ(Day().tasks, before) << "the same day";

  Show();
  // The new day thus begins with a task being handed in and a video playing, both from the day
  // before.
  EXPECT_TRUE(play.Tap("Task1/Submit/Submit_button"));  // the hero still runs
  OpenBox(2);
  EXPECT_TRUE(play.Tap("doubleGetButton"));
  ASSERT_TRUE(video.Plays());
  days(1);
  comeBack();
  EXPECT_NE(Day().tasks, before);
  EXPECT_EQ(Day().boxes, (std::array{0, 0, 0, 0}));
  EXPECT_FALSE(play.Tap("doubleGetButton")) << "it is shut again";
  const int64_t gold = LocalSave::GetGold();
  video.End(true);
  play.Frames(10);
  EXPECT_EQ(LocalSave::GetGold(), gold + 1000) << "what was promised before midnight";
  // The late reward must not mark anything in the new day, or a box would be used up before it was
  // reached.
  EXPECT_EQ(Day().boxes, (std::array{0, 0, 0, 0}));
  Rest();
  Close();
  auto& window = *Scene::Get().FindComponent<DailyTaskUICtr>();
  EXPECT_EQ(window.boxProgressImage->FillAmount(), 0);
  for (auto& box : window.boxes) EXPECT_EQ(box->mRedCtrl->Value(), 0);
  WindowUI::CloseWindow(WindowID_DailyTask);

  ASSERT_TRUE(play.BeginRun());
  ASSERT_TRUE(play.Until(900, [] { return Open(WindowID_Battle); }));
  // The same change of day in the middle of a run: the tasks are replaced and the fight goes on.
  finish();
  days(4);
  comeBack();
  EXPECT_EQ(Day().completeTaskCount, 0);
  EXPECT_TRUE(Open(WindowID_Battle));
}

// Who taps at a video while it ends pressed what lay below it.
TEST_F(Tasks, ATapAtAVideoThatEndsPressesNothing) {
  bool seen = false;
  ShowAdFilm([&](bool) { seen = true; });
  const Vec2 button = Scene::Get().Find("Play")->GetRect()->WorldRect().Centre();
  // Presses the spot of the Play button on every frame, so one press falls on the very frame in
  // which the film ends.
  for (int taps = 0; taps < 900 && !seen; ++taps) play.Slide(button, button, 1);
  ASSERT_TRUE(seen);
  // One more press right after the end, when the film no longer covers the button.
  play.Slide(button, button, 1);
  play.Frames(30);
  EXPECT_FALSE(Open(WindowID_Hero));
}

// In the middle of a claim: paid and marked, or neither.
TEST(TasksOfAPhone, AreKeptWhenItDies) {
  Phone phone;
  // Asks for the data on every use, as a reference kept across Kill could belong to the game that
  // died.
  auto day = []() -> DailyTasks& { return LocalSave::mDailyTasks(); };
  int paid = 0, again = 0;
  // The phone dies this many frames after the claim, close together at first, so that some deaths
  // fall before the claim is saved and some after.
  for (int frames : {0, 1, 2, 3, 5, 8, 13, 40}) {
    phone.Pass(30);
    day().tasks[0] = {1, DailyTasks::Finished, 15};
    day().boxes = {DailyTasks::Reached};
    day().Refresh();
    phone.Pass(130);
    const int64_t gold = LocalSave::GetGold();
    ASSERT_TRUE(WindowUI::Show<DailyBoxProxy>(WindowID_DailyBox, {0}));
    phone.Pass(40);
    EXPECT_TRUE(phone.play->Tap("singleGetButton"));
    phone.Pass(frames);
    phone.Kill();
    const bool empty = day().boxes[0] == DailyTasks::Empty;
    // The box and the purse must agree after the restart: empty with 400 gold more, or still
    // reached with none.
    EXPECT_EQ(LocalSave::GetGold(), gold + (empty ? 400 : 0)) << frames;
    EXPECT_TRUE(empty || day().boxes[0] == DailyTasks::Reached) << frames;
    // Chooses which of the two counters goes up.
    ++(empty ? paid : again);
  }
  // Both outcomes must have occurred. If all deaths fell on one side of the saving, the loop would
  // have proved nothing about the moment itself.
  EXPECT_GT(paid, 0);
  EXPECT_GT(again, 0) << "never in the middle";
}

// As runs do.
TEST_F(Tasks, AreWorthMoreFurtherOn) {
  auto gold = [] {
    // The plain gift of the first box, the same 400 gold that the day above pays. At stage 4 it
    // has to grow to 1350.
    for (auto& one : Day().GetDrops(0, false)) {
      if (one.id == TableTool::Gold) return one.count;
    }
    return 0;
  };
  EXPECT_EQ(gold(), 400);
  LocalSave::mStage().CurrentStage = 4;
  EXPECT_EQ(gold(), 1350);
}

}  // namespace
