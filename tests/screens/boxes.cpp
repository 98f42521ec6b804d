// The boxes that the shop sells: pressed in their cells, opened in their windows.
#include <map>

#include "ads/ad_film.h"
#include "ads/local_ads.h"
#include "core/game_time.h"
#include "engine/bridge.h"
#include "save/equips.h"
#include "save/guide.h"
#include "screens/boxes/box_result.h"
#include "screens/main/main_window.h"
#include "screens/shop/box_item.h"
#include "tests/harness/slow_video.h"
#include "tests/screens/run.h"

using namespace engine;

namespace {

constexpr int kWeapon = 1;
constexpr auto kChest = LocalSave::BoxChoose_DiamondNormal, kCards = LocalSave::BoxChoose_FicheLarge;

struct Boxes : GameTest {
  // Set by Find, which has to come before PressOne, PressMany and a look at its faces.
  ShopItemBoxCtrl* cell = nullptr;
  Boxes() {
    play.Frames(30);
    LocalSave::mGuideData().system_open(LocalSave::GAME_SYSTEM_DIAMONDBOX);  // they are sold
  }
  // On the menu's first page.
  void Find(const char* name) {
    MainModuleCtrl::GotoMainPage(0);
    play.Frames(60);
    cell = Scene::Get().Find(name)->Get<ShopItemBoxCtrl>();
  }
  static int Count() { return int(LocalSave::GetHaveEquips(true).size()); }
  bool PressOne() { return play.Tap(cell->Button_Get->GetObject()); }
  bool PressMany() { return play.Tap(cell->Button_TenGet->GetObject()); }
  static bool Face(const BoxOfferCtrl& button, const char* name) { return button.GetObject().Find(name)->Active(); }
};

TEST_F(Boxes, OpenForAVideoThenForATicketThenForDiamonds) {
  LocalSave::UsserInfo_SetTimeBoxCount(kChest, 1);
  LocalSave::UserInfo_SetDiamond(250);
  Find("ShopOneDiamondBox/Small");
  const int owned = Count();
  EXPECT_TRUE(Face(*cell->Button_Get, "freeparent"));
  EXPECT_TRUE(PressOne());
  ASSERT_TRUE(AdFilm::Shown());
  ASSERT_TRUE(play.Until(900, [] { return Open(WindowID_BoxOpenSingle); }));
  EXPECT_EQ(Count(), owned + 1) << "before its lid moves";
  EXPECT_NE(LocalSave::GetHaveEquips(true).back()->Position(), kWeapon) << "the first one has something to wear";
  EXPECT_EQ(LocalSave::GetDiamond(), 250);

  EXPECT_FALSE(play.Tap("BoxOpenSingleUIPanel/offset/Buttons/mRetryCtrl")) << "nothing is paid while it shakes";
  play.Tap("BoxOpenSingleUIPanel/offset/Button_Skip");
  play.Frames(30);
  LocalSave::Modify_DiamondExtraCount(kChest, 1);
  play.Frames(2);
  const char* kAgain = "BoxOpenSingleUIPanel/offset/Buttons/mRetryCtrl";
  EXPECT_TRUE(Scene::Get().Find("BoxOpenSingleUIPanel/offset/Buttons/mRetryCtrl/extraparent")->Active());
  EXPECT_TRUE(play.Tap(kAgain));
  // The second tap follows at once and may or may not land; one ticket must be spent and no
  // diamonds.
  play.Tap(kAgain);
  EXPECT_EQ(Count(), owned + 2) << "once";
  EXPECT_EQ(LocalSave::GetDiamondExtraCount(kChest), 0);
  EXPECT_EQ(LocalSave::GetDiamond(), 250);

  // 250 less 80 three times gives 170, 90 and 10; the fourth pass cannot pay and stays at 10. The
  // button is tapped twice in each pass, so a double charge would already show at the first.
  for (int left : {170, 90, 10, 10}) {
    // The buttons come back after the show, up to 400 frames later; before that a tap buys
    // nothing.
    ASSERT_TRUE(play.Until(400, [] { return Scene::Get().Find("BoxOpenSingleUIPanel/offset/Buttons")->Active(); }));
    play.Frames(30);
    EXPECT_TRUE(play.Tap(kAgain));
    play.Tap(kAgain);
    EXPECT_EQ(LocalSave::GetDiamond(), left);
  }
  EXPECT_TRUE(Open(WindowID_BoxOpenSingle)) << "pressed in vain";
  // One by video, one by ticket and three paid.
  EXPECT_EQ(Count(), owned + 5);
  play.Frames(30);
  EXPECT_TRUE(play.Tap("BoxOpenSingleUIPanel/offset/Buttons/Button_Close"));
  EXPECT_TRUE(play.Until(60, [] { return !Open(WindowID_BoxOpenSingle); }));
}

// The button changed from free to its price below the finger.
TEST_F(Boxes, NobodyPaysByPressingTwiceWhereNoVideoComes) {
  // These ads answer a request at once with false, so the free opening brings nothing.
  LocalAds none([](AdEnded tell) { tell(false); });
  Bridge::Get().Call(LocalAds::kClass, "setEventObjName", {"__dynamic_event__"});
  LocalSave::UsserInfo_SetTimeBoxCount(kChest, 1);
  LocalSave::UserInfo_SetDiamond(300);
  Find("ShopOneDiamondBox/Small");
  // The second press comes 8 frames after the first, when the button may be about to show its
  // price; it must not be taken as a purchase.
  for (int press = 0; press < 2; ++press) {
    EXPECT_TRUE(PressOne());
    play.Frames(8);
  }
  EXPECT_EQ(LocalSave::GetDiamond(), 300);
  play.Frames(60);
  EXPECT_TRUE(Face(*cell->Button_Get, "notfreeparent"));
}

// Once only a video opened a box while a free opening waited: without a connection, nothing did.
TEST_F(Boxes, HaveTheirPriceAgainAfterAVideoThatWasLeft) {
  LocalSave::UsserInfo_SetTimeBoxCount(kCards, 1);
  // 300 is exactly the price of one, so 0 is left after the purchase while the free opening stays
  // counted.
  LocalSave::UserInfo_SetDiamond(300);
  Find("ShopFicheBox/Large");
  EXPECT_TRUE(PressOne());
  ASSERT_TRUE(AdFilm::Shown());
  EXPECT_TRUE(play.Tap(AdFilm::Shown()->Close->GetObject()));
  play.Frames(180);
  EXPECT_FALSE(Open(WindowID_FicheOpenSingle));
  EXPECT_TRUE(Face(*cell->Button_Get, "notfreeparent"));
  EXPECT_TRUE(PressOne());
  EXPECT_TRUE(Open(WindowID_FicheOpenSingle));
  EXPECT_EQ(LocalSave::GetDiamond(), 0);
  EXPECT_EQ(LocalSave::GetTimeBoxCount(kCards), 1) << "the free one stays";
  play.Tap("FicheOpenSingleUIPanel/offset/Button_Skip");
  play.Frames(30);
  play.Tap("FicheOpenSingleUIPanel/offset/Buttons/Button_Close");
  play.Frames(60);
  MainModuleCtrl::GotoMainPage(2);
  play.Frames(60);
  MainModuleCtrl::GotoMainPage(0);
  play.Frames(60);
  EXPECT_TRUE(Face(*cell->Button_Get, "freeparent")) << "when the page opens again";
}

// Once nobody asked for the hint, and it never came.
TEST_F(Boxes, AHandLeadsToTheFirstFreeChestAndIsGoneForGood) {
  auto pointsAt = [](const char* button) {
    Object* on = Scene::Get().Find(button);
    // False when the button, or the hand on it, is not there at all, so it can be asked before
    // either has been made.
    return on && on->Find("guide_nomask") && on->Find("guide_nomask")->Active();
  };
  const char *kTab = "Button_0/child/child/Button", *kOne = "ShopOneDiamondBox/Small/Button_Get";
  const int64_t now = Vyx::Util::Utils::GetTimeStamp();
  // At 200 after the last opening nothing is free yet; at 300, set below, the chest is.
  LocalSave::SetTimeBoxTime(kChest, now - 200);
  play.Frames(70);
  EXPECT_FALSE(pointsAt(kTab)) << "nothing is free yet";
  LocalSave::SetTimeBoxTime(kChest, now - 300);
  play.Frames(70);
  EXPECT_TRUE(pointsAt(kTab)) << "while the menu was open";
  EXPECT_TRUE(play.Tap(kTab));
  play.Frames(60);
  EXPECT_FALSE(pointsAt(kTab));
  EXPECT_TRUE(pointsAt(kOne));
  EXPECT_TRUE(play.Tap(kOne));
  play.Frames(2);
  EXPECT_FALSE(pointsAt(kOne));
  // A further opening is free now, yet the hand was followed once and must not come back.
  LocalSave::Modify_DiamondExtraCount(kChest, 1);
  play.Frames(2);
  EXPECT_FALSE(pointsAt(kTab) || pointsAt(kOne));
}

TEST_F(Boxes, AreSoldAlthoughAVideoNeverEnds) {
  // Its video ends when End is called, which does not happen here. The first press starts it; back
  // on the page, one of the later presses has to buy the box for the 80 diamonds.
  SlowVideo video;
  LocalSave::UsserInfo_SetTimeBoxCount(kChest, 1);
  LocalSave::UserInfo_SetDiamond(80);
  Find("ShopOneDiamondBox/Small");
  EXPECT_TRUE(PressOne());
  MainModuleCtrl::GotoMainPage(2);
  play.Frames(60);
  Find("ShopOneDiamondBox/Small");
  EXPECT_TRUE(PressOne());
  play.Frames(60);
  EXPECT_TRUE(PressOne());
  EXPECT_EQ(LocalSave::GetDiamond(), 0);
}

TEST_F(Boxes, AreThePlayersWhateverEndsTheShow) {
  SlowVideo video;
  LocalSave::UsserInfo_SetTimeBoxCount(kChest, 1);
  // Ten at once cost 720 instead of 10 * 80 = 800, so the second press finds nothing left to pay
  // with.
  LocalSave::UserInfo_SetDiamond(720);
  Find("ShopOneDiamondBox/Small");
  const int owned = Count();
  EXPECT_TRUE(PressMany());
  PressMany();
  EXPECT_EQ(LocalSave::GetDiamond(), 0);
  EXPECT_EQ(Count(), owned + 10);
  play.Frames(70);
  // Pieces are saved when they are paid for and not when they are shown, so closing the window
  // halfway loses none, and the frames after it must add none.
  WindowUI::CloseWindow(WindowID_BoxOpenMore);  // in the middle
  play.Frames(400);
  EXPECT_EQ(Count(), owned + 10);

  // Enough to pay with, so a press that bought something while the video is on its way would show.
  LocalSave::UserInfo_SetDiamond(720);
  for (int press = 0; press < 4; ++press) {  // while it is on its way
    PressOne();
    play.Frames(20);
  }
  ASSERT_TRUE(video.Plays());
  EXPECT_EQ(LocalSave::GetDiamond(), 720) << "nobody pays for what a video is to bring";
  WindowUI::GameBegin();  // a run, while the video is still there
  play.Frames(5);
  // The video is told as seen once the run has begun. The box must be given and its free opening
  // used up, 1 to 0, but no window may open over the run.
  video.End(true);
  play.Frames(5);
  EXPECT_FALSE(Open(WindowID_BoxOpenSingle));
  EXPECT_EQ(Count(), owned + 11);
  EXPECT_EQ(LocalSave::GetTimeBoxCount(kChest), 0);
}

}  // namespace
