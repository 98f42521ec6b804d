// The explore page and its campaigns, as they are played.
#include "screens/activities/campaigns.h"
#include "battle/battle_module_data.h"
#include "engine/clock.h"
#include "engine/scene.h"
#include "save/activity.h"
#include "save/challenges.h"
#include "save/doors.h"
#include "save/equips.h"
#include "save/heroes.h"
#include "save/shop_boxes.h"
#include "save/stage.h"
#include "save/timed_boxes.h"
#include "save/user_info.h"
#include "screens/activities/activities.h"
#include "screens/activities/explore.h"
#include "screens/main/main_window.h"
#include "tests/harness/game.h"
#include "ui/tabs.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::mActivity;

namespace {

// Buttons and tabs are found by their path, and this is the part of it that the campaign window's
// own controls share.
const std::string kPanel = "ActivityUIPanel/offset/Panel/";
const std::string kTake = kPanel + "uiPanel/Foot/btn_draw_active";

// Process answers Over for each Tour it is asked about.
struct Explore : GameTest, core::Answers<LocalSave::Tours> {
  State Process(Tour) const override { return Over; }
  // Gold and diamonds start at zero, so that a later balance can be compared with a prize as it
  // is. The 100 keys leave enough for the tests that spend 20 or 5 of them. Level 5 is above the
  // third, below which the exchange cannot be entered.
  Explore() {
    play.Frames(30);
    LocalSave::SetLevel(5);
    LocalSave::UserInfo_SetGold(0);
    LocalSave::UserInfo_SetDiamond(0);
    LocalSave::UserInfo_SetKey(100);
    MainModuleCtrl::GotoMainPage(3);
    play.Frames(90);
  }
  // The result says whether the tap found its button, not what came of it. The 60 frames run
  // either way, so that a window has opened or closed before the caller looks.
  bool Press(const std::string& name) {
    bool pressed = play.Tap(name);
    play.Frames(60);
    return pressed;
  }
  // Places count from zero: Enter(2) presses the button of Item2.
  bool Enter(int place) { return Press("Item" + std::to_string(place) + "/ButtonCtrl_Enter"); }
  // The prize lies in its window, and goes to where it belongs. A new hero comes before that. True: there was one.
  bool Accept() {
    // This is read before the window is closed, since afterwards nothing would show that a hero
    // had come. Closing is asked for in both cases.
    const bool hero = Open(WindowID_NewHero);
    WindowUI::CloseWindow(WindowID_NewHero);
    play.Frames(40);
    // A test that calls Accept without a prize window fails here. After the button come 60 more
    // frames on top of those of Press, so that the shown gold has caught up with the saved gold
    // when Accept returns.
    EXPECT_TRUE(Open(WindowID_ActivityDrawItem));
    EXPECT_TRUE(Press("ActivityDrawItemUIPanel/offset/Button_Sure"));
    play.Frames(60);
    return hero;
  }
  // The campaign window must be open, and the index must lie within its rows, for neither is
  // checked. The row is searched for again at each call, so nothing is kept from before a claim.
  template <class T>
  static T& Row(size_t index) {
    return *Scene::Get().FindComponent<ActivityUICtrl>()->GetObject().GetAllBelow<T>()[index];
  }
};

TEST_F(Explore, AGiftToday_AnotherForTwentyKeys_AndTheNextDay) {
  // The count is taken before the gift, since what is checked later is that it falls by one.
  const int waits = ExploreWaits();
  ASSERT_TRUE(Enter(2));
  ASSERT_TRUE(Open(WindowID_ActivePanel));
  EXPECT_TRUE(Press(kTake));
  // What is expected comes from the table of rewards, so another amount there does not break the
  // test.
  const int64_t gold = LocalSave::Campaigns().LoginRewards[0].Count;
  EXPECT_EQ(LocalSave::GetGold(), gold) << "before anything flies";
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, 0) << "the bar waits for the coins";
  EXPECT_EQ(ExploreWaits(), waits - 1);
  Accept();
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, gold);
  // The result of this press does not matter; what counts is that no second prize window opens.
  Press(kTake);
  EXPECT_FALSE(Open(WindowID_ActivityDrawItem)) << "not twice a day";

  // Twenty keys are spent, 100 down to 80, which earns a second gift on the same day. The window
  // is closed and entered again before it is asked for.
  LocalSave::Pay({LocalSave::Keys(20)});
  EXPECT_TRUE(Press("ActivityUIPanel/offset/Panel/Button_Close"));
  ASSERT_TRUE(Enter(2));
  // No frame runs between these two taps, so the second comes before anything could be drawn anew.
  // The diamonds must still equal one reward, and loginCount must be 2, not 3.
  EXPECT_TRUE(play.Tap(kTake));
  play.Tap(kTake);
  play.Frames(60);
  EXPECT_EQ(LocalSave::GetDiamond(), LocalSave::Campaigns().LoginRewards[1].Count) << "one, for two touches";
  EXPECT_EQ(mActivity().loginCount, 2);
  Accept();

  // The phone is put away as it is, and taken up in the morning.
  Clock::Get().utcTicks = [before = Clock::Get().utcTicks] { return before() + 86'400 * int64_t(10'000'000); };
  // The clock now runs 86,400 x 10,000,000 = 864,000,000,000 ticks ahead, which is one day. The
  // window has stayed open, so these frames are its chance to notice the morning without being
  // entered again.
  play.Frames(60);
  EXPECT_TRUE(Press(kTake));
  EXPECT_EQ(mActivity().loginCount, 3);
  Accept();
}

TEST_F(Explore, TheLastGiftIsAHero_ThenTheButtonCloses) {
  const auto& gifts = LocalSave::Campaigns().LoginRewards;
  // loginCount is also the index of the next gift, so size - 1 makes the last one due.
  mActivity().loginCount = int(gifts.size()) - 1;
  EXPECT_FALSE(LocalSave::mHeroData().IsUnlock(1004));
  ASSERT_TRUE(Enter(2));
  EXPECT_TRUE(Press(kTake));
  EXPECT_TRUE(LocalSave::mHeroData().IsUnlock(1004));
  EXPECT_TRUE(Accept());
  // With no gift left the same button can still be tapped, but it closes the window.
  EXPECT_TRUE(Press(kTake));
  EXPECT_FALSE(Open(WindowID_ActivePanel));
}

// Sealed weapons and packs of cards were drawn, told and opened, and nobody ever got one.
TEST_F(Explore, ASealedWeaponIsOpenedOnTheHeroPage) {
  constexpr int kSealed = 10005;
  const auto& gifts = LocalSave::Campaigns().LoginRewards;
  // The distance from the start of the list is the index of the sealed weapon, and loginCount set
  // to it makes that the gift of today.
  mActivity().loginCount = int(std::ranges::find(gifts, kSealed, &ActivityItemData::Id) - gifts.begin());
  LocalSave::Give({LocalSave::Thing(1020101, 1)});  // opens the page
  ASSERT_TRUE(Enter(2));
  EXPECT_TRUE(Press(kTake));
  Accept();
  EXPECT_TRUE(Press(kPanel + "Button_Close"));
  MainModuleCtrl::GotoMainPage(1);
  play.Frames(90);
  // The tab is fetched before it is pressed, and the same one is asked again at the end: its red
  // mark counts 1 while the weapon is sealed and 0 once it is opened.
  const TabCtrl& tab = *Scene::Get().Find("mTabs/Chests")->Get<TabCtrl>();
  EXPECT_EQ(tab.mRedNode->Value(), 1);
  EXPECT_TRUE(Press("mTabs/Chests"));
  EXPECT_TRUE(Press("Content/infinity/Item_(0)/mButton"));
  // Counted just before the opening, so that neither the armour given above nor the sealed thing
  // itself can pass for the new weapon.
  const size_t owned = LocalSave::GetHaveEquips(true).size();
  EXPECT_TRUE(Press("EquipInfoUIPanel/offset/Panel/Button_Open"));
  EXPECT_EQ(LocalSave::GetHaveEquips(true).size(), owned + 1);
  EXPECT_EQ(tab.mRedNode->Value(), 0);
}

TEST_F(Explore, TicketsOfACardBoxOpenIt) {
  constexpr int kTickets = 10011;
  const auto& gifts = LocalSave::Campaigns().LoginRewards;
  const auto gift = std::ranges::find(gifts, kTickets, &ActivityItemData::Id);
  // The position becomes an index below, so a table without the tickets has to stop the test here.
  ASSERT_NE(gift, gifts.end());
  mActivity().loginCount = int(gift - gifts.begin());
  ASSERT_TRUE(Enter(2));
  EXPECT_TRUE(Press(kTake));
  Accept();
  // The tickets are not kept as a thing but added to the extra count of that box, which then makes
  // them the means of payment for the next one.
  EXPECT_EQ(LocalSave::GetDiamondExtraCount(LocalSave::BoxChoose_FicheNormal), gift->Count);
  EXPECT_EQ(LocalSave::NextBox(LocalSave::BoxChoose_FicheNormal, false, 0, false).pay, LocalSave::BoxPay::Tickets);
}

TEST_F(Explore, TheDownloadPaysItsSecondPrizeOnce) {
  ASSERT_TRUE(Enter(1));
  EXPECT_TRUE(Press(kTake));
  Accept();
  // The second entry holds the diamonds. The player began with none, so the balance must equal it
  // exactly, and must still do so after the second press, which closes the window and pays
  // nothing.
  const int64_t paid = LocalSave::Campaigns().DownloadRewards[1].Count;
  EXPECT_EQ(LocalSave::GetDiamond(), paid);
  const Object& stage = *Scene::Get().Find(kPanel + "uiPanel/Stage");
  EXPECT_TRUE(stage.Find("Last/Hero")->Active()) << "an empty meadow";
  EXPECT_FALSE(stage.Find("Last/Bubble")->Active()) << "no prize is left";
  EXPECT_TRUE(Press(kTake));
  EXPECT_FALSE(Open(WindowID_ActivePanel));
  EXPECT_EQ(LocalSave::GetDiamond(), paid);
}

TEST_F(Explore, ChaptersPayForTheirRooms_OneOfThemAHero) {
  LocalSave::mStage().MaxLevel = 40;  // the second chapter is won
  ASSERT_TRUE(Enter(3));
  const int waits = mActivity().Waits(ActivityType::Challenge);
  ASSERT_EQ(waits, 4);
  // The rows are claimed from the top, and each claim must bring its own prize window. The fourth,
  // with i at 3, is the one that brings a hero, so Accept has to return false, false, false, true.
  for (int i = 0; i < waits; ++i) {
    EXPECT_TRUE(play.Tap(Row<ActivityChapterBar>(size_t(i)).exchangeBtn->GetObject()));
    play.Frames(60);
    EXPECT_EQ(Accept(), i == 3);
  }
  EXPECT_TRUE(LocalSave::mHeroData().IsUnlock(1003));
  // The fifth row belongs to a chapter that was not reached. Whether the tap lands is left open;
  // no prize may come of it.
  play.Tap(Row<ActivityChapterBar>(4).exchangeBtn->GetObject());
  play.Frames(60);
  EXPECT_FALSE(Open(WindowID_ActivityDrawItem)) << "nobody has been there";
  EXPECT_EQ(mActivity().Waits(ActivityType::Challenge), 0);
}

TEST_F(Explore, TabsLeadToTheOtherCampaigns) {
  // This is enough for one chapter: a single claim below brings the number that waits to zero.
  LocalSave::mStage().MaxLevel = 10;
  ASSERT_TRUE(Enter(2));
  EXPECT_TRUE(Press(kTake));
  Accept();
  EXPECT_TRUE(Press(kPanel + "mTabs/Challenge"));
  // The challenge tab has its buttons in its rows, so the common one must not be within reach
  // there.
  EXPECT_FALSE(play.Tap(kTake));
  EXPECT_TRUE(play.Tap(Row<ActivityChapterBar>(0).exchangeBtn->GetObject()));
  play.Frames(60);
  Accept();
  EXPECT_EQ(mActivity().Waits(ActivityType::Challenge), 0);
  EXPECT_TRUE(Press(kPanel + "mTabs/Download"));
  EXPECT_TRUE(Press(kTake));
  Accept();
  EXPECT_EQ(mActivity().hasDrawDiamond, 1);
  EXPECT_TRUE(Press(kPanel + "mTabs/Login"));
  // Going through the other tabs and back must neither count another login nor make the button
  // give again.
  EXPECT_EQ(mActivity().loginCount, 1);
  play.Tap(kTake);
  EXPECT_EQ(mActivity().loginCount, 1) << "today's was taken";
  play.Frames(600);
}

// The first row takes 4,000 gold and 5 keys, as the balances show: 9,000 becomes 5,000 and 100
// becomes 95. It gives one opening of the large diamond box.
TEST_F(Explore, AnExchangeTakesBothAndGivesTheThird) {
  ASSERT_TRUE(Enter(5));
  auto press = [&] {
    play.Tap(Row<ActivityExchangeBar>(0).exchangeBtn->GetObject());
    play.Frames(60);
  };
  press();
  EXPECT_FALSE(Open(WindowID_ActivityDrawItem)) << "there is no gold";
  LocalSave::Give({LocalSave::Coins(9000)});
  EXPECT_TRUE(Press("ActivityUIPanel/offset/Panel/Button_Close"));
  ASSERT_TRUE(Enter(5));
  // The second tap follows three frames after the first, while the first exchange is still being
  // shown. Had both counted, 1,000 gold and 90 keys would be left.
  play.Tap(Row<ActivityExchangeBar>(0).exchangeBtn->GetObject());
  play.Frames(3);
  press();
  Accept();
  EXPECT_EQ(LocalSave::GetGold(), 5000) << "once for a double tap";
  EXPECT_EQ(LocalSave::GetKey(), 95);
  EXPECT_EQ(LocalSave::GetDiamondExtraCount(LocalSave::BoxChoose_DiamondLarge), 1);
  // The second exchange takes the gold from 5,000 to 1,000, too little for a third. One exchange
  // is still allowed at the end, so it is the price that refuses it and not the limit.
  press();
  Accept();
  press();
  EXPECT_FALSE(Open(WindowID_ActivityDrawItem)) << "1,000 are left";
  EXPECT_EQ(mActivity().GetSurplus(0), 1);
}

TEST_F(Explore, EveryPlaceLeadsSomewhere) {
  // The position in this list is the number of the place. Four of the six places open the same
  // window.
  constexpr WindowID kWindows[] = {WindowID_Wanted,      WindowID_ActivePanel, WindowID_ActivePanel,
                                   WindowID_ActivePanel, WindowID_Treasure,    WindowID_ActivePanel};
  for (int place = 0; place < 6; ++place) {
    SCOPED_TRACE(place);
    EXPECT_TRUE(Enter(place));
    EXPECT_TRUE(Open(kWindows[place]));
    // The window has to go before the next round, as the next place is pressed on the page behind
    // it.
    WindowUI::CloseWindow(kWindows[place]);
    play.Frames(40);
  }
}

TEST_F(Explore, NobodyTradesBeforeTheThirdLevel) {
  // Both sides of the limit are tried. The level is set before the window is shown, and at level 2
  // the button must not even take a tap.
  for (int level : {2, 3}) {
    LocalSave::SetLevel(level);
    WindowUI::ShowWindow(WindowID_ActiveMain);
    play.Frames(60);
    EXPECT_EQ(Press("ActivityMainUIPanel/offset/Panel/Exchange"), level == 3);
    EXPECT_EQ(Open(WindowID_ActivePanel), level == 3);
    WindowUI::CloseWindow(WindowID_ActiveMain);
    play.Frames(40);
  }
}

TEST_F(Explore, TheGoldRushTwiceThenNoMoreToday) {
  // One whole visit: open the window, press the first entry, wait for the battle and go back to
  // the main page. It returns false when no battle opens within 90 frames, which is what the third
  // visit expects.
  auto begin = [&] {
    WindowUI::ShowWindow(WindowID_Active);
    play.Frames(40);
    auto* window = Scene::Get().Find("ActiveUIPanel")->GetBelow<ActiveUICtrl>();
    play.Tap(window->diffparent->Children()[0]->Get<ActiveDiffCtrl>()->mButton->GetObject());
    play.Until(90, [] { return Open(WindowID_Battle); });
    if (!Open(WindowID_Battle)) return false;
    EXPECT_EQ(BattleModuleData::Get().ActiveID(), 1001);
    play.Frames(60);
    WindowUI::ReOpenMain();
    play.Until(300, [] { return Open(WindowID_Main); });
    play.Frames(60);
    return true;
  };
  EXPECT_TRUE(begin());
  EXPECT_TRUE(begin());
  EXPECT_FALSE(begin());
  // The count for the first entry is what is left of today: two visits have used it up.
  EXPECT_EQ(LocalSave::GetActiveCount(0), 0);
}

}  // namespace
