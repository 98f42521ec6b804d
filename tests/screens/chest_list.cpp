// A chest that holds a list, and the strip that can roll in front of it.
#include "screens/boxes/chest_list.h"

#include <gmock/gmock.h>

#include "core/error_reports.h"
#include "core/game_node.h"
#include "core/game_time.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "media/resource_manager.h"
#include "save/equips.h"
#include "save/purse.h"
#include "save/timed_boxes.h"
#include "screens/boxes/box_choose.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

struct ChestLists : GameTest {
  ChestLists() {
    play.Frames(30);
    // Enough for one opening at 500, with 200 left that do not pay for another.
    LocalSave::UserInfo_SetDiamond(700);
  }
  static bool Tap(Driver& play, const char* button) {
    return play.Tap(std::string("BoxOpenUIPanel/offset/Buttons/") + button);
  }
  // Each of its prizes, for as long as it stays.
  int Watch() {
    // A prize has 120 frames to appear and 300 to go. When none has come for 120 frames the chest
    // counts as empty. The 180 frames after that give the buttons time to come up, so callers can
    // tap them at once.
    int seen = 0;
    while (play.Until(120, [] { return Open(WindowID_BoxOpenOne); })) {
      ++seen;
      EXPECT_TRUE(play.Until(300, [] { return !Open(WindowID_BoxOpenOne); }));
    }
    play.Frames(180);
    return seen;
  }
  // Three prizes of different kinds, so Watch has to return 3. The second one also fills the strip
  // in a later test.
  const TableTool::Drops prizes{LocalSave::Coins(10), LocalSave::Thing(1020304, 1), LocalSave::Keys(1)};
};

TEST_F(ChestLists, OfARunGiveWhatTheyShow) {
  // Either pieces or gold may come out, so both are noted, and one of them must have grown before
  // a single frame has run.
  const auto before = LocalSave::GetHaveEquips(true).size();
  const int64_t gold = LocalSave::GetGold();
  LocalSave::ExcuteModeChest(1301);
  EXPECT_TRUE(LocalSave::GetHaveEquips(true).size() > before || LocalSave::GetGold() > gold) << "before it is shown";
  EXPECT_GT(Watch(), 0);
  // This chest offers no second opening, so its retry button must not take a tap.
  EXPECT_FALSE(Tap(play, "mButtonRetry"));
  EXPECT_TRUE(Tap(play, "mButtonClose"));
  play.Frames(30);
  EXPECT_FALSE(Open(WindowID_BoxOpen));
}

// The second price is 500, then the last one holds on.
TEST_F(ChestLists, OpenAgainForWhoCanPay) {
  BoxOpenProxy::Transfer chest{EquipSource::EMain_battle, prizes, {300, 500}};
  int again = 0;
  // The price is paid before AddCount moves on to the next one. Then the window is closed and
  // shown with the chest as it now stands.
  chest.retry_callback = [&] {
    ++again;
    EXPECT_TRUE(LocalSave::Pay({LocalSave::Diamonds(chest.GetCurrentDiamond())}));
    chest.AddCount();
    WindowUI::CloseWindow(WindowID_BoxOpen);
    WindowUI::Show<BoxOpenProxy>(WindowID_BoxOpen, chest);
  };
  WindowUI::Show<BoxOpenProxy>(WindowID_BoxOpen, chest);
  EXPECT_EQ(Watch(), 3);
  EXPECT_TRUE(Tap(play, "mButtonRetry"));
  play.Frames(30);
  // The prizes are still being shown, so the button must wait for them.
  EXPECT_FALSE(Tap(play, "mButtonRetry"));
  EXPECT_EQ(Watch(), 3);
  EXPECT_TRUE(Tap(play, "mButtonRetry")) << "200 diamonds are left";
  play.Frames(30);
  // The second tap lands, but 200 do not pay 500: the callback is not called again, the diamonds
  // stay and the window remains open.
  EXPECT_EQ(again, 1);
  EXPECT_EQ(LocalSave::GetDiamond(), 200);
  EXPECT_TRUE(Open(WindowID_BoxOpen));
}

TEST_F(ChestLists, EndWithTheirWindowAndNeverLockAnybodyIn) {
  WindowUI::Show<BoxOpenProxy>(WindowID_BoxOpen, {EquipSource::EMain_battle, prizes});
  // The window is closed in the middle of a prize, which is when the next one would still be on
  // its way.
  ASSERT_TRUE(play.Until(300, [] { return Open(WindowID_BoxOpenOne); }));
  WindowUI::CloseWindow(WindowID_BoxOpen);
  for (int i = 0; i < 300; ++i) {
    // One frame at a time, so that a prize which shows itself for a single frame is caught too.
    play.Frames(1);
    ASSERT_FALSE(Open(WindowID_BoxOpenOne));
  }
  // With an empty list no prize comes, and the button to leave must appear all the same.
  WindowUI::Show<BoxOpenProxy>(WindowID_BoxOpen, {EquipSource::EMain_battle, {}});
  EXPECT_EQ(Watch(), 0);
  EXPECT_TRUE(Tap(play, "mButtonClose"));
  play.Frames(30);

  // The press on a button without a chest has to file one report and open nothing. The reports are
  // caught here so that the test can count them.
  core::CaughtReports reports;
  Object& button = ResourceManager::Load<Template>("UIPanel/MainUI/ChestButton")->Instantiate(GameNode::m_Front.get());
  play.Frames(2);
  EXPECT_TRUE(play.Tap("ChestButton/Button_Box"));
  play.Frames(30);
  EXPECT_FALSE(Open(WindowID_BoxOpen)) << "nobody has filled it";
  EXPECT_EQ(reports.Take().size(), 1u);
  // The button was made by hand under the front node and not by a window, so it is taken away by
  // hand.
  Destroy(&button);
}

// It lands where it has always landed, whatever rolled past.
TEST_F(ChestLists, TheStripStopsAtTheResult) {
  WindowUI::Show<BoxOpenProxy>(WindowID_BoxOpen, {EquipSource::EMain_battle, TableTool::Drops(20, prizes[1])});
  play.Frames(5);
  auto& strip = *Scene::Get().FindComponent<BoxOpenUICtrl>()->mBoxCtrl->mScrollCtrl;
  bool ended = false;
  strip.OnScrollEnd = [&] { ended = true; };
  for (int result : {1010101, 1020304, 30102, 1060103}) {
    ended = false;
    strip.Init();
    // The strip rolls for a different time before it hears its result: 1010101 leaves 1 when
    // divided by 7, which gives 70 frames, and 1020304 leaves 5, which gives 110. Where it stops
    // must not depend on that.
    play.Frames(60 + result % 7 * 10);
    strip.ReceiveData(LocalSave::Thing(result, 1));
    ASSERT_TRUE(play.Until(900, [&] { return ended; }));
    // The winning cell rests two cell widths along the strip. Two units of slack allow for where
    // the movement ends.
    const float middle = 2 * strip.CellWidth();
    auto landed = std::ranges::find_if(
        strip.Cells(), [&](auto& cell) { return std::abs(cell->GetObject().LocalPosition().x - middle) < 2; });
    ASSERT_NE(landed, strip.Cells().end());
    EXPECT_EQ((*landed)->equip, result);
  }
}

// The large one comes free after 259,200 seconds.
TEST_F(ChestLists, TheChoiceSaysWhenTheNextIsFree) {
  // Sets the moment from which the wait counts, opens the choice and tells which of the labels is
  // shown. Free is asked first, then the countdown; with neither, it is the price.
  auto wait = [&](int64_t since) {
    LocalSave::SetTimeBoxTime(LocalSave::BoxChoose_DiamondLarge, since);
    WindowUI::ShowWindow(WindowID_BoxChoose);
    play.Frames(20);
    auto& large = *Scene::Get().Find("BoxChooseUIPanel")->Find("offset/Panel/Large")->Get<BoxChooseButtonCtrl>();
    std::string says = large.Text_FreeGet->GetObject().ActiveSelf()    ? "free"
                       : large.Text_FreeTime->GetObject().ActiveSelf() ? large.Text_FreeTime->GetText()
                                                                       : "price";
    // The price stays visible during the countdown, since the box can still be paid for; it goes
    // when the box is free.
    EXPECT_EQ(large.mGoldCtrl->GetObject().ActiveSelf(), says != "free");
    WindowUI::CloseWindow(WindowID_BoxChoose);
    play.Frames(20);
    return says;
  };
  const int64_t now = Vyx::Util::Utils::GetTimeStamp();
  // 3,665 seconds remain, which is 01:01:05. The last digit is left out because the clock runs on
  // while the window opens.
  EXPECT_THAT(wait(now - 259'200 + 3'665), testing::StartsWith("Free in 01:01:0"));
  // The wait is over at exactly 259,200 seconds, not one later.
  EXPECT_EQ(wait(now - 259'200), "free");
  EXPECT_EQ(wait(LocalSave::TimeBoxOne::kNotStarted), "price");
}

}  // namespace
