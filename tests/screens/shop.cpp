// The shop: what is free once in a while, packs of gold, and the way to each of its sections.
#include "tables/shop.h"
#include "ads/ad_film.h"
#include "core/notify_const.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "save/add_log.h"
#include "save/cards.h"
#include "save/equips.h"
#include "save/exchange.h"
#include "save/timed_boxes.h"
#include "save/user_info.h"
#include "screens/equip/equip_cell.h"
#include "screens/main/main_window.h"
#include "screens/shop/shop_one.h"
#include "tables/registry.h"
#include "tests/harness/game.h"
#include "tests/harness/slow_video.h"

using namespace engine;

namespace {

// Drives the shop and its gold window through a running game, by taps on named buttons and a set
// number of frames between them, and then reads the save to see what was paid and given. The
// fixture leaves the player with no gold and 100 diamonds, so the amounts expected below follow
// from that purse. Videos, cooldowns and the clock are set by hand, which lets waits of minutes
// pass at once. Most checks compare the save, which changes at once, with what the screen shows.
constexpr const char* kSure = "BuyGoldSureUIPanel/offset/Panel/Button_Sure";

struct Shop : GameTest {
  Shop() {
    play.Frames(30);
    LocalSave::UserInfo_SetGold(0);
    LocalSave::UserInfo_SetDiamond(100);
  }
  // Page 0 is the shop. The frames let the page arrive, since Section and List look below "0_shop"
  // without checking that it is there.
  void Enter() {
    MainModuleCtrl::GotoMainPage(0);
    play.Frames(60);
  }
  // Gives null for a section that has not been built, and one test relies on that.
  static Object* Section(const char* name) { return Scene::Get().Find("0_shop")->FindDeep(name); }
  static ScrollRectBase& List() { return *Scene::Get().Find("0_shop")->GetBelow<ScrollRectBase>(); }
};

TEST_F(Shop, SellsGoldFromTheBarOnceForTwoPresses) {
  ASSERT_TRUE(play.Tap("Bar/Gold"));
  play.Frames(60);
  ASSERT_TRUE(Open(WindowID_ShopGold));
  EXPECT_TRUE(play.Tap("ShopGoldUIPanel/offset/Panel/mPage/Pack1/Button_Get"));
  play.Frames(30);
  // Refusing must cost nothing, so the purse is still at 100 before the real purchase.
  EXPECT_TRUE(play.Tap("BuyGoldSureUIPanel/offset/Panel/Button_Refuse"));
  play.Frames(30);
  EXPECT_EQ(LocalSave::GetDiamond(), 100);

  EXPECT_TRUE(play.Tap("ShopGoldUIPanel/offset/Panel/mPage/Pack1/Button_Get"));
  play.Frames(30);
  EXPECT_TRUE(play.Tap(kSure));
  // The second press comes with no frame in between and may or may not land, so its result is
  // ignored. What counts is the purse: the pack takes 80, so 100 becomes 20, where paying twice
  // would need 160.
  play.Tap(kSure);
  EXPECT_EQ(LocalSave::GetDiamond(), 20);
  EXPECT_EQ(LocalSave::GetGold(), LocalSave::PackOfGold(1).gold) << "before a coin has landed";
  play.Frames(200);
  // Show_Gold is the number on the screen. It trails the save until the coins have flown, hence
  // the 200 frames.
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, LocalSave::GetGold());

  EXPECT_TRUE(play.Tap("ShopGoldUIPanel/offset/Panel/mPage/Pack0/Button_Get"));
  play.Frames(30);
  EXPECT_TRUE(play.Tap(kSure));
  EXPECT_EQ(LocalSave::GetDiamond(), 20) << "too few";
  play.Frames(60);
  EXPECT_TRUE(play.Tap("ShopGoldUIPanel/offset/Panel/Button_Close"));
  play.Frames(30);
  EXPECT_FALSE(Open(WindowID_ShopGold));
  EXPECT_TRUE(play.Tap("Bar/Gold")) << "the bar is the menu's again";
}

// Whoever has grown never pays more for the same gold.
TEST_F(Shop, AsksLessOfWhoHarvestsMore) {
  for (int64_t gold : {100, 700, 7400, 30000, 500000}) {
    int64_t last = gold / Tables().Shop_Gold().GetGold(1);
    auto& card = *LocalSave::GetCardByID(108);
    for (card.level = 0; card.level <= 60; ++card.level) {
      const int64_t price = LocalSave::PriceOfGold(gold)[0].count;
      // Each price is held against that of the level before. Only level 0 has no predecessor: it
      // is held against a plain division, which rounds down, so one more is allowed there.
      EXPECT_LE(price, last + (card.level == 0)) << gold << " gold at level " << card.level;
      last = price;
    }
  }
}

TEST_F(Shop, GivesForAVideoOnceAndThenItRests) {
  SlowVideo video;
  Enter();
  const char* watch = "ShopAdFree/Gold/mVideo/Button_Ad";
  EXPECT_TRUE(play.Tap(watch));
  // The film stays open until End is called, so this press falls while the first video plays. It
  // must not queue a second one, which the check after the reward would find.
  play.Tap(watch);
  ASSERT_TRUE(video.Plays());
  video.End(true);
  play.Frames(5);
  EXPECT_EQ(LocalSave::GetGold(), 3000);
  EXPECT_FALSE(video.Plays()) << "one at a time";
  play.Frames(200);
  // Either the tap is refused or it lands and starts nothing; both count as resting.
  EXPECT_FALSE(play.Tap(watch) && video.Plays()) << "it rests";
  EXPECT_EQ(AddLog::Instance()->FreeShopRed(), 2) << "the others do not";
  // The time left is in seconds: 61 must read as one minute and one second, "01:01".
  AddLog::Instance()->Adcointime = 61;
  play.Frames(2);
  EXPECT_EQ(Section("ShopAdFree")->FindDeep("Gold/mVideo/Button_Ad/Text_AdLast")->Get<Text>()->GetText(), "01:01");
  AddLog::Instance()->Adcointime = 0;
  play.Frames(5);
  EXPECT_TRUE(play.Tap(watch));
  EXPECT_TRUE(video.Plays());
}

// The number on its tab never went: they come back every five minutes, and free chests take one, too.
TEST_F(Shop, CountsItsVideosOnceASitting) {
  // Looks the badge up anew each time, after 70 frames in which it can catch up with the save.
  auto badge = [&] {
    play.Frames(70);
    return Scene::Get().Find("Button_0/child/child/Button/fg/RedNode")->Get<RedNodeCtrl>()->Value();
  };
  LocalSave::UsserInfo_SetTimeBoxCount(LocalSave::BoxChoose_DiamondNormal, 1);
  EXPECT_EQ(badge(), 4);
  Enter();
  EXPECT_EQ(badge(), 0);
  LocalSave::Give({LocalSave::Currency(TableTool::DiamondBoxLarge, 2)});
  EXPECT_EQ(badge(), 2) << "tickets wait until they are used";
  LocalSave::Pay({LocalSave::Currency(TableTool::DiamondBoxLarge, 2)});
  // One second is left, so the video's rest ends within the frames badge() waits. The number must
  // stay at 0 all the same, because the shop has been seen in this sitting.
  AddLog::Instance()->Adcointime = 1;
  MainModuleCtrl::GotoMainPage(2);
  EXPECT_EQ(badge(), 0) << "one has come back";
  auto& clock = Clock::Get();
  for (int minutes : {5, 40}) {
    Device::Get().SetPaused(true);
    // A minute is 600'000'000 ticks of 100 nanoseconds. Each pass wraps the clock of the pass
    // before, so the shifts add up to 45 minutes, but the second pause alone lasts 40. The clock
    // moves while the game is paused, so the time counts as spent away.
    clock.utcTicks = [usual = clock.utcTicks, minutes] { return usual() + int64_t(minutes) * 600'000'000; };
    Device::Get().SetPaused(false);
    EXPECT_EQ(badge(), minutes > 30 ? 4 : 0) << minutes;
  }
}

TEST_F(Shop, ShowsWhoeverIsSentThereWhatWasNamed) {
  Enter();
  EXPECT_FALSE(Section("ShopOneDiamondBox")) << "nobody begins with chests";
  LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1020101, 1));
  MainModuleCtrl::GotoMainPage(2);
  play.Frames(60);
  Facade::Instance().SendNotification(NotifyConst::MainUI::GotoShop, std::string("ShopOneGold"));
  play.Frames(60);
  ASSERT_TRUE(Section("ShopOneDiamondBox"));
  EXPECT_GT(List().content->AnchoredPosition().y, 100);
  const float gold = Section("ShopOneGold")->Position().y;
  EXPECT_GT(gold, 500) << "it has come up from below";
  // The finger goes from 900 down to 500, and the section has to follow it to a lower y. A list
  // still held at the named section would not move.
  play.Slide({360, 900}, {360, 500}, 5);
  play.Frames(60);
  EXPECT_LT(Section("ShopOneGold")->Position().y, gold) << "and a finger scrolls on";
  // A name that no section bears only has to be survived; nothing about the position is expected.
  Facade::Instance().SendNotification(NotifyConst::MainUI::GotoShop, std::string("nowhere"));
  play.Frames(30);
}

// No list has it, but it can be put anywhere.
TEST_F(Shop, HasASectionOfScrollsWithAClock) {
  Enter();
  Object* made = MakeFrom("UIPanel/ShopUI/ShopOneEquipExp", &List().content->GetObject());
  // The section is put into the list by hand, so it has to be initialised by hand too.
  made->Get<ShopOneBase>()->OnInit();
  play.Frames(2);
  const std::string before = made->Find("Text_Content")->Get<Text>()->GetText();
  play.Frames(61);
  EXPECT_NE(made->Find("Text_Content")->Get<Text>()->GetText(), before);
  EXPECT_EQ(made->GetAllBelow<EquipOneCtrl>().size(), 3u);
  // A second OnInit must fill the three cells again. Three more beside them would make six.
  made->Get<ShopOneBase>()->OnInit();
  EXPECT_EQ(made->GetAllBelow<EquipOneCtrl>().size(), 3u) << "others, in the same cells";
}

}  // namespace
