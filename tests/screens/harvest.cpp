// What grows while nobody plays: it waits, is taken once, and begins anew.
#include <gtest/gtest.h>

#include "app/application_event.h"
#include "core/game_time.h"
#include "engine/clock.h"
#include "engine/scene.h"
#include "player/menu_player.h"
#include "save/cards.h"
#include "save/harvest.h"
#include "save/local_save.h"
#include "screens/harvest/harvest_window.h"
#include "tests/harness/game.h"
#include "tests/harness/phone.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

// Checks the reward that grows with time, from the first minutes to its payment and the new
// beginning. Time is moved by shifting the clock or the saved time stamps, then the window is
// tapped and the gold in the save compared. Further tests reopen the window during its animation,
// let an automatic player lose a tap, and kill the game around the payment. Coins counts the heap
// by each coin's own active flag.
int Coins() {
  int seen = 0;
  for (auto& one : Scene::Get().FindComponent<CoinHeap>()->GetObject().Children()) seen += one->ActiveSelf();
  return seen;
}

struct HarvestTest : GameTest {
  HarvestTest() {
    // Wraps the clock that was there and adds the offset in ticks of 100 nanoseconds, ten million
    // to a second. The offset is read at each call, so raising it moves the time at once.
    Clock::Get().utcTicks = [this, before = Clock::Get().utcTicks] { return before() + later * 10'000'000; };
    play.Frames(30);
    // The tests need the harvest card, so it is given before any of them runs.
    LocalSave::AddCard(LocalSave::Card_GetHarvestID(), 1);
  }
  int64_t later = 0;  // seconds
};

TEST_F(HarvestTest, WaitsAfterTwoHoursWithoutAnyServer) {
  later += 35 * 60;
  EXPECT_FALSE(ApplicationEvent::Instance()->check_app_start());
  ASSERT_TRUE(play.Tap("Button_Harvest"));
  play.Frames(120);
  auto& window = *Scene::Get().FindComponent<AdHarvestUICtrl>();
  EXPECT_FALSE(window.Button_Harvest->Enabled());
  // After 35 minutes 25 are left of the hour, less the few seconds the frames took. The last digit
  // is left open for that reason.
  EXPECT_TRUE(window.Text_Wait->GetText().starts_with("00:24:5")) << window.Text_Wait->GetText();
  const int64_t gold = LocalSave::GetGold();
  const int few = Coins();
  // The button is disabled, so the result of the tap is ignored; what counts is that the gold
  // stays as it is.
  play.Tap("AdHarvestUIPanel/offset/Panel/Button_Harvest");
  play.Frames(60);
  EXPECT_EQ(LocalSave::GetGold(), gold);
  EXPECT_TRUE(play.Tap("AdHarvestUIPanel/offset/Panel/Button_Close"));
  play.Frames(30);

  // Makes 35 + 85 = 120 minutes in all, and the gold is expected for each of them.
  later += 85 * 60;
  EXPECT_TRUE(ApplicationEvent::Instance()->check_app_start()) << "it is offered at the start";
  play.Frames(120);
  EXPECT_GT(Coins(), 2 * few);
  const int waits = LocalSave::mHarvest().gold;
  EXPECT_EQ(waits, 120 * LocalSave::Card_GetHarvestGold());
  // Three taps without a pause. The gold has to be in the save directly after them, and only once;
  // the coins are still flying then.
  for (int i = 0; i < 3; ++i) play.Tap("AdHarvestUIPanel/offset/Panel/Button_Harvest");
  EXPECT_EQ(LocalSave::GetGold(), gold + waits);
  play.Frames(200);
  EXPECT_FALSE(Open(WindowID_AdHarvest));
  EXPECT_EQ(LocalSave::GetGold(), gold + waits) << "a double tap";
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, gold + waits) << "all coins have landed";
  ASSERT_TRUE(play.Tap("Button_Harvest"));
  play.Frames(60);
  EXPECT_EQ(LocalSave::mHarvest().GetList().size(), 0u);
  // One more minute must bring the gold of one minute, which also shows that the count began again
  // from nothing.
  later += 60;
  play.Frames(30);
  EXPECT_EQ(LocalSave::mHarvest().gold, LocalSave::Card_GetHarvestGold()) << "it grows while it is looked at";
}

// Closed before the hero had climbed up, it had none at the next opening.
TEST_F(HarvestTest, TheHeroComesHoweverSoonItOpensAgain) {
  later += 7200;
  // Takes the driver as a parameter because a lambda without captures cannot reach the member of
  // the fixture.
  auto height = [](int frames, Driver& play) {
    WindowUI::ShowWindow(WindowID_AdHarvest);
    play.Frames(frames);
    const float y = Scene::Get().FindComponent<CoinHeap>()->Hero->GetObject().GetRect()->AnchoredPosition().y;
    WindowUI::CloseWindow(WindowID_AdHarvest);
    play.Frames(30);
    return y;
  };
  const float top = height(120, play);
  // At 20 frames the hero is still on its way up when the window closes. The full opening after it
  // must reach exactly the old height, so nothing of the broken climb may remain.
  EXPECT_LT(height(20, play), top);
  EXPECT_EQ(height(120, play), top);
}

// A window that opened in that very moment had swallowed the tap, and the badge stayed all day: the test player took
// the button for one that brings nothing.
TEST_F(HarvestTest, ALostTapIsTriedAgain) {
  later += 7200;
  MenuPlayer::Memory memory;
  MenuPlayer player(play, memory, 1);
  int taps = 0, frames = 0;
  player.onPress = [&](const Eyes::Button& one) {
    // Only presses in the harvest window raise the count, as the name is tested first. The first
    // of them sets up the disturbance, and later ones pass undisturbed.
    if (!one.name.starts_with("AdHarvestUIPanel:") || ++taps > 1) return;
    play.onFrame = [&] {
      // The equality lets the other window open a single time, though the hook goes on being
      // called.
      if (++frames == 5) WindowUI::ShowWindow(WindowID_Setting);
    };
  };
  player.stop = [] { return !LocalSave::mHarvest().can_reward(); };
  player.LookAround();
  EXPECT_FALSE(LocalSave::mHarvest().can_reward());
  // One press that was lost and one that worked. More would mean that the player keeps pressing
  // without need.
  EXPECT_EQ(taps, 2);
}

TEST(HarvestKilled, IsPaidAndBegunAnewOrNeither) {
  Phone phone;
  phone.Pass(30);
  LocalSave::AddCard(LocalSave::Card_GetHarvestID(), 1);
  // The frames between the tap and the kill, so that it strikes before, during and after the
  // saving.
  for (int frames : {0, 1, 2, 3, 5, 30}) {
    auto& harvest = LocalSave::mHarvest();
    harvest.gold = 0;
    // Both time stamps go back two hours, so the refresh below fills the harvest again in each
    // round.
    harvest.startservertime = harvest.beforeexcutetime = Vyx::Util::Utils::GetTimeStamp() - 7200;
    harvest.refresh_rewards();
    // Brings the prepared state to rest before the tap, so that the kill can only cut into what
    // the tap itself sets off.
    LocalSave::Player::Get().thread.Flush();
    const int64_t gold = LocalSave::GetGold(), waits = harvest.gold;
    ASSERT_TRUE(WindowUI::ShowWindow(WindowID_AdHarvest));
    phone.Pass(60);
    ASSERT_TRUE(phone.play->Tap("AdHarvestUIPanel/offset/Panel/Button_Harvest"));
    phone.Pass(frames);
    phone.Kill();
    const bool paid = LocalSave::GetGold() != gold;
    EXPECT_EQ(LocalSave::GetGold(), paid ? gold + waits : gold) << frames;
    // Read from the save anew after the kill. Gold paid with the harvest still waiting would pay
    // twice, and neither of the two would lose it.
    EXPECT_EQ(LocalSave::mHarvest().can_reward(), !paid) << frames;
    // A kill within the first frames may undo the payment, but from five frames on it has to be
    // kept.
    EXPECT_TRUE(paid || frames < 5);
  }
}

}  // namespace
