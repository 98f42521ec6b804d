// The hand that leads a new player through the menu, as fingers meet it.
#include <gmock/gmock.h>

#include "engine/device.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "engine/screen.h"
#include "engine/ui/event_system.h"
#include "save/cards.h"
#include "save/equips.h"
#include "save/guide.h"
#include "save/purse.h"
#include "screens/guide/guide_manager.h"
#include "screens/main/main_window.h"
#include "screens/main/menu_queue.h"
#include "tests/harness/game.h"
#include "ui/button_ctrl.h"
#include "ui/window_ui.h"

using namespace engine;
using LocalSave::Tours;

namespace {

// Plays the menu tours by simulated taps and checks where the guiding hand points, what else can
// be pressed meanwhile, and when the hand gives way. The fixture switches leading on and lets the
// menu settle; Hand() waits and names the target, Follow() checks and taps a series of targets,
// and Others() lists the buttons a finger could still reach. The tests change the save, the
// windows or the device between such steps and then ask for the hand again. They share the
// GuideManager singleton, so a change made through GuideManager::Get() is seen through the guide
// member as well.
struct ToursTest : GameTest {
  ToursTest() {
    guide.leads = true;
    play.Frames(60);
  }
  static void Find(int gear) { LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(gear, 1)); }
  static int Page() { return Scene::Get().FindComponent<MainModuleCtrl>()->CurrentPage(); }
  // What the hand points at, once all has come to rest.
  std::string Hand() {
    play.Frames(100);
    const Object* at = guide.PointsAt();
    // Dragging has to be off exactly while there is a target, so each call of Hand() checks this
    // rule too, also where a test is about something else.
    EXPECT_EQ(EventSystem::Get().drags, !at);
    // A target that is just called "Button" would not tell one step from another, so it goes by
    // the name of the object three levels above it. An empty string means that there is no hand.
    return !at ? "" : at->name == "Button" ? at->Parent()->Parent()->Parent()->name : at->name;
  }
  void Follow(std::initializer_list<const char*> steps) {
    for (const char* name : steps) {
      // A failed ASSERT leaves Follow() but not the test that called it. Hand() waits before each
      // tap, while nothing waits after the last one, so the caller sees the moment right after the
      // press.
      ASSERT_EQ(Hand(), name);
      ASSERT_TRUE(play.Tap(*guide.PointsAt()));
    }
  }
  // Buttons that a finger would press, without the one that the hand points at.
  std::vector<std::string> Others() {
    std::vector<std::string> names;
    const Object* target = guide.PointsAt();
    for (ButtonCtrl* one : Scene::Get().FindComponents<ButtonCtrl>()) {
      const Object& button = one->GetObject();
      // Buttons inside the target count as the target, since a finger on them still lands where
      // the hand points.
      if (!button.Active() || (target && (&button == target || button.IsBelow(*target)))) continue;
      // The rectangle is in world units and the hit test works in pixels, hence the division.
      Vec2 at = button.GetRect()->WorldRect().Centre() / Screen::Get().UnitsPerPixel();
      // Active buttons may lie outside the screen; no finger gets there, so they are not asked for
      // a hit.
      bool seen = Rect{0, 0, float(Screen::Get().Width()), float(Screen::Get().Height())}.Contains(at);
      Graphic* hit = seen ? EventSystem::Get().Topmost(at) : nullptr;
      // A button counts if the topmost graphic at its centre is its own or lies below it in the
      // tree. Whatever covers the centre, such as a dark layer, therefore takes it off the list.
      if (hit && (&hit->GetObject() == &button || hit->GetObject().IsBelow(button))) names.push_back(button.name);
    }
    return names;
  }
  GuideManager& guide = GuideManager::Get();
};

TEST_F(ToursTest, LeadsToTheFirstPieceAndTheFirstTalentPastEverythingElse) {
  EXPECT_FALSE(MainModuleCtrl::CanGoto(1)) << "nothing to wear yet";
  // Gold for exactly one random talent, so the second half of the way can be paid for.
  LocalSave::Modify_Gold(LocalSave::Card_GetRandomGold());
  Find(1020101);
  for (const char* name : {"Button_1", "Item_(0)", "Button_Wear", "Button_Card", "Button_Upgrade"}) {
    ASSERT_EQ(Hand(), name);
    EXPECT_EQ(Others(), std::vector<std::string>()) << "beside " << name;
    int page = Page();
    // Others() covers presses alone; the two swipes, one each way, see to it that the page cannot
    // be dragged from under the hand.
    play.Slide({600, 700}, {100, 700}, 6);
    play.Slide({100, 700}, {600, 700}, 6);
    EXPECT_EQ(Page(), page);
    EXPECT_TRUE(play.Tap(*guide.PointsAt()));
    // After the piece is put on, the hand stays away for at least 60 frames. The next round's
    // Hand() waits 100 more, so by frame 160 it has to be at Button_Card.
    if (name != std::string_view("Button_Wear")) continue;
    play.Frames(60);
    EXPECT_FALSE(guide.PointsAt()) << "first it is seen what that has brought";
  }
  EXPECT_TRUE(LocalSave::GetHaveEquips(false).empty()) << "it is worn";
  EXPECT_FALSE(LocalSave::GetNoCard());
  EXPECT_EQ(Hand(), "");
  EXPECT_FALSE(Open(WindowID_Guide));
  guide.Init();
  // There is plenty of gold again and Init() has run anew, so what keeps the hand away now is that
  // the tours are done.
  LocalSave::Modify_Gold(50'000);
  EXPECT_EQ(Hand(), "") << "once is enough";
}

// The hand stayed, and what it pointed at had gone: only killing the game helped.
struct Way {
  const char* when;
  std::vector<const char*> before;  // steps that were done
  // A plain function pointer, so the lambdas below can capture nothing and reach the game through
  // its singletons.
  void (*happens)();
  const char* then;  // where the hand is afterwards
};
// GoogleTest finds this by the type of its argument and prints the words instead of the raw bytes
// of a Way.
void PrintTo(const Way& way, std::ostream* out) { *out << way.when; }

struct LeftWay : ToursTest, testing::WithParamInterface<Way> {};

TEST_P(LeftWay, LocksNobodyIn) {
  Find(1020101);
  // Follow() takes an initializer_list, which a vector does not turn into, so the steps go in one
  // by one.
  for (const char* step : GetParam().before) Follow({step});
  // Without a hand at this point the event would have nothing to disturb.
  ASSERT_NE(Hand(), "");
  GetParam().happens();
  EXPECT_EQ(Hand(), GetParam().then);
  // The first character of then tells whether a hand is expected. With "Button_1" no other button
  // may be reachable; with "" at least one has to be, or the player would be locked in.
  EXPECT_EQ(Others().empty(), *GetParam().then != 0);
}

// The ways end in three manners: the hand goes for good, it stays at its step, or it steps back.
// With the piece's window shut it returns to "Item_(0)", and from another page to "Button_1".
INSTANTIATE_TEST_SUITE_P(
    , LeftWay,
    testing::Values(
        Way{"the server answers again", {}, [] { GuideManager::Get().Init(); }, ""},
        Way{"it does at the cell", {"Button_1"}, [] { GuideManager::Get().Init(); }, ""},
        Way{"it does at the piece", {"Button_1", "Item_(0)"}, [] { GuideManager::Get().Init(); }, ""},
        Way{"all tours end", {}, [] { GuideManager::Get().DeInit(); }, ""},
        Way{"the piece has gone",
            {"Button_1"},
            [] { LocalSave::Equip_Remove(LocalSave::GetHaveEquips(false)[0]->UniqueID); },
            ""},
        Way{"its window shuts",
            {"Button_1", "Item_(0)"},
            [] { WindowUI::CloseWindow(WindowID_EquipInfo); },
            "Item_(0)"},
        Way{"another page comes", {"Button_1"}, [] { MainModuleCtrl::GotoMainPage(4); }, "Button_1"},
        Way{"a question comes", {"Button_1"}, [] { WindowUI::ShowPopWindowOneUI("?", "?", "!", false, {}); }, ""},
        Way{"the phone is put away",
            {"Button_1"},
            [] { Device::Get().SetPaused(true), Device::Get().SetPaused(false); },
            "Item_(0)"},
        Way{"the screen changes", {}, [] { Screen::Get().Resize(1536, 2048); }, "Button_1"},
        Way{"a run begins", {}, [] { WindowUI::ShowWindow(WindowID_Battle); }, ""}));

TEST_F(ToursTest, AQuestionOnTheWayIsAnsweredFirst) {
  Find(1020101);
  Follow({"Button_1"});
  ASSERT_EQ(Hand(), "Item_(0)");
  // Queued, not shown: it may open when the menu is free, and a menu with the hand in it is not.
  WhenMenuIsFree([] { WindowUI::ShowPopWindowUI("?", "?", {}); });
  EXPECT_EQ(Hand(), "Item_(0)") << "it waits until the hand has gone";
  // This one is opened directly, past the queue, so the hand has to make way at once and leave its
  // button free to press.
  WindowUI::ShowPopWindowOneUI("?", "?", "!", false, {});
  EXPECT_EQ(Hand(), "");
  EXPECT_THAT(Others(), testing::ElementsAre("Button_Sure"));
  EXPECT_TRUE(play.Tap("PopWindowOneUIPanel/offset/Panel/Button_Sure"));
  Follow({"Item_(0)", "Button_Wear"});
  // The hand pauses after Button_Wear, and in that gap the question queued above gets its turn.
  play.Frames(60);
  EXPECT_TRUE(Open(WindowID_PopWindow));
}

// The one button that could be pressed offered gold, below the dark.
TEST_F(ToursTest, WhoHasSpentTheGoldIsNotLedToATalent) {
  const int price = LocalSave::Card_GetRandomGold();
  Find(1020101);
  Follow({"Button_1", "Item_(0)", "Button_Wear"});
  LocalSave::Modify_Gold(price);
  Follow({"Button_Card"});
  ASSERT_EQ(Hand(), "Button_Upgrade");
  // One coin short while the hand is already at the button: the tour has to let go in the middle
  // of a step.
  LocalSave::Modify_Gold(-1);
  EXPECT_EQ(Hand(), "");
  EXPECT_FALSE(Others().empty());
  WindowUI::CloseWindow(WindowID_Card);
  EXPECT_EQ(Hand(), "");
  LocalSave::Modify_Gold(1);
  // The mask goes up and down with no frame between, and afterwards the hand has to be back, since
  // the price is there again.
  WindowUI::ShowMask(true), WindowUI::ShowMask(false);  // something flew
  Follow({"Button_Card", "Button_Upgrade"});
  EXPECT_FALSE(LocalSave::GetNoCard());
}

// Whoever closed the talents was led back to them, for ever.
TEST_F(ToursTest, WhoTurnsAwayThreeTimesIsLeftAlone) {
  // Far more than a talent costs, so a lack of gold cannot be what ends the leading after the
  // third time.
  LocalSave::Modify_Gold(50'000);
  Find(1020101);
  Follow({"Button_1", "Item_(0)", "Button_Wear"});
  for (int time = 0; time < 3; ++time) {
    Follow({"Button_Card"});
    WindowUI::CloseWindow(WindowID_Card);
  }
  EXPECT_EQ(Hand(), "");
  EXPECT_FALSE(Open(WindowID_Guide));
  EXPECT_FALSE(Others().empty());
}

// Each start and each answer of the server shut the explore page again, for who had spent the gold meanwhile.
TEST_F(ToursTest, APageThatWasOpenOnceStaysOpen) {
  auto& opened = LocalSave::mGuideData();
  EXPECT_FALSE(opened.IsOpen(Tours::Card));
  Find(1020101);
  LocalSave::Modify_Gold(50'000);
  play.Frames(90);
  EXPECT_TRUE(opened.IsOpen(Tours::Card));
  LocalSave::Modify_Gold(-50'000);
  guide.Init();
  // The tour itself is back to waiting, because the gold has gone, yet the page stays open: the
  // two are kept apart.
  EXPECT_EQ(guide.mCard.process(), Tours::Idle);
  EXPECT_TRUE(opened.IsOpen(Tours::Card));
}

TEST_F(ToursTest, WhoDrawsATalentWithoutBeingLedKnowsHow) {
  // No piece is given and no hand is followed here. The draw itself has to end the talent tour.
  LocalSave::UserInfo_SetGold(50'000);
  WindowUI::ShowWindow(WindowID_Card);
  play.Frames(90);
  EXPECT_TRUE(play.Tap("Button_Upgrade"));
  EXPECT_TRUE(guide.mCard.IsGuideOver());
  EXPECT_EQ(guide.mCard.process(), Tours::Over);
}

}  // namespace
