// Talents are drawn by the buttons alone, whatever happens while the light runs.
#include <gmock/gmock.h>

#include "core/error_reports.h"
#include "core/notify_const.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "save/cards.h"
#include "save/purse.h"
#include "screens/cards/card_window.h"
#include "tests/harness/game.h"
#include "ui/red_node.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

// Draws talents through their window and checks that the save and the light keep apart: the price
// is paid and the card raised at the press, while the window tells of it only when the light has
// ended. A mask holds the buttons in between, and the tests break in on it by pressing, going back
// or closing the window. Since the card is left to chance, they compare the sum of all levels,
// which one draw raises by 1. The last tests take the cases where no draw is possible or the card
// has no place.
struct Talents : GameTest {
  Talents() {
    play.Frames(30);
    LocalSave::UserInfo_SetGold(50'000);
  }
  static Object& Part(const std::string& path) { return *Scene::Get().Find("3Card/offset/" + path); }
  static std::string Text(const std::string& path) { return Part(path).Get<engine::Text>()->GetText(); }
  static int Levels() {
    int levels = 0;
    for (auto* card : LocalSave::GetCardsList()) levels += card->level;
    return levels;
  }
  void Show() {
    ASSERT_TRUE(WindowUI::ShowWindow(WindowID_Card));
    play.Frames(60);
  }
  // Waits until the button is active, as it appears only when the window has finished its show.
  // The place must already exist, because the path is looked up without a check.
  void Close(const std::string& place) {
    EXPECT_TRUE(play.Until(400, [&] { return Scene::Get().Find(place + "/Button_Close")->Active(); }));
    EXPECT_TRUE(play.Tap(place + "/Button_Close"));
    play.Frames(30);
  }
};

TEST_F(Talents, ANewPlayerDrawsTheFirstByTheButtonsAlone) {
  LocalSave::Give({LocalSave::Thing(1020101, 1)});  // found on the first run
  // Exactly the price of one draw, so the badge must go from 1 to 0 and the purse end empty.
  LocalSave::UserInfo_SetGold(LocalSave::Card_GetRandomGold());
  play.Frames(40);  // it opens the hero page
  Object* badge = nullptr;
  auto press = [&](const char* name) {
    EXPECT_TRUE(play.Tap(name)) << name;
    play.Frames(60);
    // The badge does not exist before the hero page is open, so it is looked up again after each
    // press and stays null until then.
    badge = Scene::Get().Find("Button_Card/cardUpNode");
  };
  press("Button_1/child/child/Button");
  ASSERT_TRUE(badge);
  EXPECT_EQ(badge->Get<RedNodeCtrl>()->Value(), 1);
  press("Button_Card");
  press("Button_Upgrade");
  ASSERT_TRUE(play.Until(400, [] { return Open(WindowID_CardLevelUp); }));
  Close("CardLevelUpUIPanel/offset/mCloseCtrl/child");
  Close("Title");
  EXPECT_TRUE(WindowUI::GetOnlyMain());
  EXPECT_EQ(Levels(), 1);
  EXPECT_EQ(LocalSave::GetGold(), 0);
  EXPECT_EQ(badge->Get<RedNodeCtrl>()->Value(), 0) << "nothing is left for another";
}

TEST_F(Talents, ADrawIsPaidOnceAndRaisesOneCard) {
  Show();
  int price = LocalSave::Card_GetRandomGold();
  ASSERT_TRUE(play.Tap("Button_Upgrade"));
  // No frame has passed since the tap. A game that ended now would already have both the card and
  // the payment.
  EXPECT_EQ(Levels(), 1) << "the player's before the light has begun";
  EXPECT_EQ(LocalSave::GetGold(), 50'000 - price);
  EXPECT_EQ(Text("Sheet/Text_UpgradeCount"), "Drawn: 0") << "once all is over";
  Input::Get().KeyDown(Key::Back);  // a second press within moments would end the game
  // For 200 frames neither button may answer, or a second draw could be paid for or the window
  // left behind its mask.
  for (int i = 0; i < 10; ++i) {
    play.Frames(20);
    EXPECT_FALSE(play.Tap("Button_Upgrade"));
    EXPECT_FALSE(play.Tap("Title/Button_Close"));
  }
  ASSERT_TRUE(play.Until(200, [] { return Open(WindowID_CardLevelUp); }));
  EXPECT_FALSE(Open(WindowID_Mask));
  Close("CardLevelUpUIPanel/offset/mCloseCtrl/child");
  EXPECT_FALSE(Open(WindowID_CardLevelUp));
  // The counter catches up only after the card's own window is closed.
  EXPECT_EQ(Text("Sheet/Text_UpgradeCount"), "Drawn: 1");
  EXPECT_EQ(Levels(), 1);
  EXPECT_EQ(LocalSave::GetGold(), 50'000 - price);
  Close("Title");
  EXPECT_TRUE(WindowUI::GetOnlyMain());
}

// The mask stayed up for ever.
TEST_F(Talents, ClosedWhileTheLightRunsTheCardIsThereAndNobodyLockedIn) {
  // Each level allows only so many draws, and this test needs four of them.
  LocalSave::SetLevel(9);
  LocalSave::UserInfo_SetGold(500'000);
  // Closes the window at four moments, from the first frame of the light to late in its course.
  for (int after : {1, 100, 180, 225}) {
    Show();
    // Read anew in each pass, because the price may change from one draw to the next.
    int64_t gold = LocalSave::GetGold(), price = LocalSave::Card_GetRandomGold();
    int levels = Levels();
    ASSERT_TRUE(play.Tap("Button_Upgrade"));
    play.Frames(after);
    EXPECT_TRUE(Open(WindowID_Mask)) << after;
    WindowUI::CloseWindow(WindowID_Card);
    // No frame lies in between, so closing the window must itself take the mask away.
    EXPECT_FALSE(Open(WindowID_Mask)) << after;
    play.Frames(400);
    // After 400 frames the light would long be over. The card's window must not open on its own
    // over the main window.
    EXPECT_FALSE(Open(WindowID_CardLevelUp));
    EXPECT_EQ(Levels(), levels + 1);
    EXPECT_EQ(LocalSave::GetGold(), gold - price);
  }
  EXPECT_TRUE(play.Tap("Play"));
}

TEST_F(Talents, WhoFillsUpWithDiamondsHasDrawn) {
  LocalSave::UserInfo_SetGold(0);
  Show();
  ASSERT_TRUE(play.Tap("Button_Upgrade"));
  ASSERT_TRUE(Open(WindowID_GoldBuy));
  EXPECT_EQ(Levels(), 0);
  LocalSave::UserInfo_SetDiamond(1000);
  play.Frames(30);
  // This one press buys the missing gold and carries out the draw that was asked for; the upgrade
  // button is not pressed again.
  ASSERT_TRUE(play.Tap("GoldBuyUIPanel/offset/Panel/Button_Buy"));
  ASSERT_TRUE(play.Until(600, [] { return Open(WindowID_CardLevelUp); }));
  EXPECT_EQ(Levels(), 1);
  EXPECT_LT(LocalSave::GetDiamond(), 1000);
}

TEST_F(Talents, TheCounterSaysWhatADrawTakes) {
  while (LocalSave::Card_GetNeedLevel() == LocalSave::GetLevel()) LocalSave::Card_GetRandom();
  // The draws before this were made in the save, until the next one asked for a higher level than
  // the player has. The window therefore opens with its button hidden.
  Show();
  EXPECT_FALSE(Part("Sheet/Button_Upgrade").Active());
  EXPECT_EQ(Text("Sheet/Text_Notice"), "From level 2");
  LocalSave::SetLevel(2);
  // The window looks at the level and the cards again when it hears this.
  WindowUI::SendNotification("PUB_UI_UPDATE_CURRENCY");
  EXPECT_TRUE(Part("Sheet/Button_Upgrade").Active());
  // With every card raised this far nothing is left to draw, whatever the player's level.
  for (auto* card : LocalSave::GetCardsList()) card->level = 1000;
  WindowUI::SendNotification("PUB_UI_UPDATE_CURRENCY");
  EXPECT_FALSE(Part("Sheet/Button_Upgrade").Active());
}

// Sixteen have room. A save from elsewhere may hold more, and some that nobody knows.
TEST_F(Talents, ACardWithoutAPlaceLeavesTheLightWhereItIs) {
  for (int id = 1; id <= 16; ++id) LocalSave::GetCards()[id] = {id, 3, 0};
  Show();
  // Collects what is reported from here on, so the report that a place is missing can be expected.
  // It has to exist before the tap.
  core::CaughtReports reports;
  ASSERT_TRUE(play.Tap("Button_Upgrade"));
  ASSERT_TRUE(play.Until(600, [] { return Open(WindowID_CardLevelUp); }));
  EXPECT_THAT(reports.Take(), testing::Not(testing::IsEmpty()));
  Close("CardLevelUpUIPanel/offset/mCloseCtrl/child");
  EXPECT_FALSE(Open(WindowID_Mask));
  // Sixteen cards at level 3 make 48, and the draw adds 1 even though its card could not be shown.
  EXPECT_EQ(Levels(), 16 * 3 + 1);
}

}  // namespace
