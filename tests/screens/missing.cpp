// Whoever runs out of something buys it and goes on with what was interrupted.
#include "ads/ad_film.h"
#include "battle/battle_hub.h"
#include "save/add_log.h"
#include "save/user_info.h"
#include "screens/shop/key_buy.h"
#include "tests/harness/slow_video.h"
#include "tests/screens/run.h"

using namespace engine;

namespace {

// Follows a player who is short of keys or gold through the buying window and back to what was
// being done. Tip recognises a message by its translated words. Keys starts with too few keys for
// a run, and RunOut leads from Play to the key window; the tests then pay, fail to pay or watch a
// video, and check both the balance and whether the run starts. Gold does the same at the
// merchant's, where the purchase itself is what was interrupted.
bool Tip(const char* id) {
  const std::string words = LanguageManager::Get().GetLanguageByTID(id);
  for (auto& child : Scene::Get().Find("FrontTips")->Children()) {
    if (auto* text = child->GetBelow<Text>(); text && child->Active() && text->GetText() == words) return true;
  }
  return false;
}

struct Keys : GameTest {
  Keys() {
    play.Frames(30);
    // A run takes 5 keys, as the later drop from 23 to 18 shows, so 3 are too few and Play leads
    // to the key window.
    LocalSave::UserInfo_SetKey(3);
    LocalSave::UserInfo_SetDiamond(100);
  }
  void RunOut() {
    ASSERT_TRUE(play.Tap("Play"));
    ASSERT_TRUE(play.Tap("Button_Go"));
    ASSERT_TRUE(Open(WindowID_KeyBuy));
    EXPECT_FALSE(play.Tap("KeyBuyUIPanel/offset/Panel/Button_Close")) << "not in the first second";
    // Waits out the time in which the window refuses to be closed, so that later taps on it count.
    play.Frames(90);
  }
  static bool Runs() { return Open(WindowID_Battle); }
};

TEST_F(Keys, AreBoughtAtPlayAndTheRunBegins) {
  RunOut();
  EXPECT_TRUE(play.Tap("KeyBuyUIPanel/offset/Panel/Button_Buy"));
  play.Tap("KeyBuyUIPanel/offset/Panel/Button_Buy");
  // The pack gives 20 keys for 60 diamonds: 3 + 20 = 23 and 100 - 60 = 40. The second tap must not
  // change either number, and the balance is right at once, before the run takes its 5.
  EXPECT_EQ(LocalSave::GetKey(), 23) << "before any of them has landed";
  EXPECT_EQ(LocalSave::GetDiamond(), 40);
  EXPECT_TRUE(play.Until(600, Runs));
  EXPECT_EQ(LocalSave::GetKey(), 18);
}

TEST_F(Keys, ThatAreTooDearAreNotSold) {
  // One diamond below the price, so the refusal is tested at its edge; further down exactly 60 is
  // enough.
  LocalSave::UserInfo_SetDiamond(59);
  RunOut();
  EXPECT_TRUE(play.Tap("KeyBuyUIPanel/offset/Panel/Button_Buy"));
  EXPECT_TRUE(Tip("Tips_DiamondNotEnough"));
  EXPECT_FALSE(play.Tap("Bar/Key")) << "the bar above it is only looked at";
  EXPECT_TRUE(Open(WindowID_KeyBuy));
  EXPECT_EQ(LocalSave::GetKey(), 3);
  EXPECT_EQ(LocalSave::GetDiamond(), 59);

  // Who has left it and later only wants more keys is not sent into a run.
  EXPECT_TRUE(play.Tap("KeyBuyUIPanel/offset/Panel/Button_Close"));
  play.Frames(30);
  LocalSave::UserInfo_SetDiamond(60);
  // Opened from the bar, the window has no interrupted run behind it, so the same purchase ends at
  // 23 keys and none are spent.
  EXPECT_TRUE(play.Tap("Bar/Key"));
  play.Frames(90);
  EXPECT_TRUE(play.Tap("KeyBuyUIPanel/offset/Panel/Button_Buy"));
  EXPECT_EQ(LocalSave::GetKey(), 23);
  EXPECT_FALSE(play.Until(400, Runs));
}

TEST_F(Keys, ForAVideoComeWhenItWasSeenAndThenItRests) {
  RunOut();
  EXPECT_TRUE(play.Tap("KeyBuyUIPanel/offset/Panel/mVideo/Button_Ad"));
  ASSERT_TRUE(AdFilm::Shown());
  EXPECT_TRUE(play.Tap(AdFilm::Shown()->Close->GetObject()));
  play.Frames(180);
  EXPECT_EQ(LocalSave::GetKey(), 3) << "left early";
  EXPECT_TRUE(Open(WindowID_KeyBuy));
  EXPECT_TRUE(play.Tap("KeyBuyUIPanel/offset/Panel/mVideo/Button_Ad")) << "it can be tried again";
  // The film seen to its end gives 15 keys, 3 + 15 = 18, and the run that follows takes 5 of them,
  // leaving 13.
  ASSERT_TRUE(play.Until(600, [] { return LocalSave::GetKey() == 18; }));
  EXPECT_TRUE(play.Until(600, Runs));
  EXPECT_EQ(LocalSave::GetKey(), 13);

  ASSERT_TRUE(WindowUI::ShowWindow(WindowID_Main));
  play.Frames(30);
  WindowUI::ShowWindow(WindowID_KeyBuy);
  play.Frames(90);
  EXPECT_GT(AddLog::Instance()->AdKeytime, 280);
  // The tap may be refused or may land without starting a film; either passes, as long as no film
  // is shown. The tip checked next proves that the player is told why.
  EXPECT_FALSE(play.Tap("KeyBuyUIPanel/offset/Panel/mVideo/Button_Ad") && AdFilm::Shown());
  EXPECT_TRUE(Tip("Tips_AdColl"));
  EXPECT_FALSE(Scene::Get().Find("mVideo/Image_Rim")->Active()) << "nothing waits here";
}

// The keys went with the window.
TEST_F(Keys, ForAVideoThatOutlivesItsWindowComeToo) {
  // Set up before the ad is tapped, so the test itself decides when the video ends and can close
  // the window first.
  SlowVideo video;
  RunOut();
  EXPECT_TRUE(play.Tap("KeyBuyUIPanel/offset/Panel/mVideo/Button_Ad"));
  EXPECT_TRUE(play.Tap("KeyBuyUIPanel/offset/Panel/Button_Close"));
  play.Frames(30);
  ASSERT_TRUE(video.Plays());
  video.End(true);
  play.Frames(5);
  // The 15 keys are still credited, 3 + 15, but closing the window has dropped the wish to start a
  // run.
  EXPECT_EQ(LocalSave::GetKey(), 18);
  EXPECT_FALSE(play.Until(400, Runs)) << "who has left does not want to go on";
}

struct Gold : RunTest {};

TEST_F(Gold, IsBoughtAtTheMerchantsAndThePotionIsDrunk) {
  constexpr const char* kPotion = "EventFirstShopUIPanel/offset/Panel/itemsparent/0/Button_Buy";
  constexpr const char* kFill = "GoldBuyUIPanel/offset/Panel/Button_Buy";
  // Less than the potion costs, so the tap on it has to open the gold window. With no diamonds the
  // first attempt to fill up fails and leaves the gold alone.
  LocalSave::UserInfo_SetGold(100);
  LocalSave::UserInfo_SetDiamond(0);
  ASSERT_TRUE(WindowUI::ShowWindow(WindowID_EventFirstShop));
  play.Frames(60);
  EXPECT_TRUE(play.Tap(kPotion));
  ASSERT_TRUE(Open(WindowID_GoldBuy));
  play.Frames(60);
  EXPECT_TRUE(play.Tap(kFill));
  EXPECT_TRUE(Tip("Tips_DiamondNotEnough"));
  EXPECT_EQ(LocalSave::GetGold(), 100);
  play.Frames(60);

  LocalSave::UserInfo_SetDiamond(1000);
  Taps(kFill);
  // For a price P, P - 100 gold is added to the 100 at hand and P is taken again for the potion,
  // which leaves 0.
  EXPECT_EQ(LocalSave::GetGold(), 0) << "exactly what was missing, and it is spent";
  const int64_t left = LocalSave::GetDiamond();
  EXPECT_LT(left, 1000);
  EXPECT_TRUE(BattleModuleData::Get().GetFirstShopBuy(0));
  EXPECT_TRUE(play.Until(60, [] { return !Open(WindowID_GoldBuy); }));
  play.Frames(120);
  EXPECT_FALSE(play.Tap(kPotion)) << "once";
  EXPECT_EQ(LocalSave::GetDiamond(), left);
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, 0);
}

}  // namespace
