// Prizes that are shown one by one, then together.
#include "screens/boxes/one_reward.h"
#include "engine/scene.h"
#include "save/purse.h"
#include "screens/main/reward_windows.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

using namespace engine;
using TableTool::DropData, TableTool::PropType;

namespace {

// Shows prizes in the single-prize window and checks how long each stays, what a touch does and
// how a list is played through. Stays opens one prize and counts frames until the window is gone,
// while closed counts the OnClose calls, so a test can tell that each prize reported its end once.
struct Rewards : GameTest {
  Rewards() { play.Frames(30); }
  static BoxOpenOneUICtrl& One() { return *Scene::Get().FindComponent<BoxOpenOneUICtrl>(); }
  // Frames until it has closed by itself, or after a touch.
  int Stays(const DropData& reward) {
    // The argument is const, so the callback is put on a copy.
    DropData shown = reward;
    shown.OnClose = [this] { ++closed; };
    EXPECT_TRUE(WindowUI::Show<BoxOpenOneProxy>(WindowID_BoxOpenOne, shown));
    int frames = 0;
    // A window that never closes gives 600, which fails the time checks instead of hanging the
    // test.
    for (; frames < 600 && Open(WindowID_BoxOpenOne); ++frames) play.Frames(1);
    return frames;
  }
  int closed = 0;
};

TEST_F(Rewards, StayForAMomentEach) {
  // At 60 frames a second 3.1 seconds are 186 frames, so 180 to 192 pass; for the coins, 72 to 84.
  EXPECT_NEAR(Stays(LocalSave::Thing(1020304, 1)), 3.1 * 60, 6);
  EXPECT_NEAR(Stays(LocalSave::Coins(500)), 1.3 * 60, 6);
  EXPECT_EQ(closed, 2);
  Stays({PropType::eCard, 101, 1});
  EXPECT_EQ(closed, 3) << "what it cannot show does not hold up the next one";
}

TEST_F(Rewards, AreSkippedByATouchAndLeftByTheNext) {
  DropData reward = LocalSave::Thing(30101, 11);
  reward.OnClose = [this] { ++closed; };
  WindowUI::Show<BoxOpenOneProxy>(WindowID_BoxOpenOne, reward);
  play.Frames(30);
  // The item is still hidden after half a second. The first touch only reveals it; the second
  // closes the window.
  EXPECT_FALSE(One().mEquipCtrl->equipparent->ActiveSelf());
  EXPECT_TRUE(play.Tap("BoxOpenOneUIPanel/offset/Button_Close"));
  EXPECT_TRUE(One().mEquipCtrl->equipparent->ActiveSelf());
  play.Frames(25);
  EXPECT_EQ(closed, 0);
  EXPECT_TRUE(play.Tap("BoxOpenOneUIPanel/offset/Button_Close"));
  play.Frames(2);
  EXPECT_FALSE(Open(WindowID_BoxOpenOne));
  EXPECT_EQ(closed, 1);
}

TEST_F(Rewards, ComeOneAfterTheOtherThenAllTogether) {
  WindowUI::ShowRewardUI({LocalSave::Coins(500), LocalSave::Thing(1020304, 1), LocalSave::Keys(2)});
  for (int i = 0; i < 3; ++i) {
    // Waiting for open and then for closed requires a gap between two prizes, so three rounds
    // prove three separate showings.
    ASSERT_TRUE(play.Until(60, [] { return Open(WindowID_BoxOpenOne); })) << i;
    ASSERT_TRUE(play.Until(300, [] { return !Open(WindowID_BoxOpenOne); })) << i;
  }
  play.Frames(120);
  EXPECT_FALSE(Open(WindowID_BoxOpenOne));
  EXPECT_TRUE(play.Tap("RewardShowUIPanel/offset/mButtonClose"));
  play.Frames(30);
  EXPECT_FALSE(Open(WindowID_RewardShow));
}

}  // namespace
