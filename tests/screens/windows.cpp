// How windows come and go, whatever fingers and battles do meanwhile. The windows here are made for the test.
#include "save/purse.h"
#include "ui/window_ui.h"

#include <gmock/gmock.h>

#include <set>

#include "core/game_node.h"
#include "core/notify_const.h"
#include "engine/clock.h"
#include "engine/input.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "engine/ui/event_system.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "player/sample_windows.h"
#include "save/user_info.h"
#include "screens/main/main_window.h"
#include "tests/harness/game.h"
#include "ui/button_ctrl.h"
#include "ui/prop_one.h"
#include "ui/ui_resource_creator.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Writes down what it is told.
class Diary : public MediatorCtrlBase {
 public:
  // Shared by all diaries, since the panels make their own and a test never holds one. It also
  // keeps the order between several windows, and it outlives a test, so the fixture empties it.
  static inline std::vector<std::string> told;
  // Hands over the entries and clears them, so each check sees just what happened since the one
  // before.
  static std::vector<std::string> Told() { return std::exchange(told, {}); }
  void OnInit() override { told.push_back("init"); }
  void OnOpen() override {
    told.push_back("open");
    // Added at each opening and run when the window closes, before OnClose. That is why "undone"
    // stands before "close" in the tests.
    whileOpen.Add([] { told.push_back("undone"); });
  }
  void OnLanguageChange() override { told.push_back("language"); }
  void OnHandleNotification(const Notification& note) override { told.push_back(std::string(note.Name)); }
  std::any OnGetEvent(std::string_view name) override { return name == "gold" ? std::any(7) : std::any(); }
  void OnClose() override {
    told.push_back("close");
    // Taken out before it is called, so a callback that opens the window again does not run a
    // second time at the next closing.
    auto next = std::exchange(then, {});
    next();
  }
  static inline Callback<void()> then;  // once, from OnClose
};

struct WindowTest : GameTest {
  WindowTest() {
    // The class has to be known by name before a panel that contains a Diary element is built.
    Classes::Get().Add<Diary>("Diary");
    AddPanel("MailUIPanel", "Kit/PopUp");
    AddPanel("PauseUIPanel", "Kit/PopUp");
    AddPanel("BattleUI", "Kit/Window");
    AddPanel("CurrencyUIPanel", "Kit/Window");
    play.Frames(2);
    WindowUI::CloseCurrency();  // the menu's
    // Openings are noted as the window's id and closings as its negative, so one list shows the
    // order of both.
    WindowUI::Get().OnInGameWindowOpen.Add([this](int id, std::span<const int>) { lists.push_back(id); });
    WindowUI::Get().OnInGameWindowClose.Add([this](int id, std::span<const int>) { lists.push_back(-id); });
    // Throws away what earlier tests and the menu's own currency bar have written.
    Diary::Told();
  }
  static void AddPanel(const std::string& name, const std::string& base) {
    // Puts a small panel under the name of a real one: the given base with a Diary inside its
    // offset object. The window code opens it as it would the real one.
    Resources::Get().AddFile({"UIPanel/" + name, "object",
                              "<object base=\"" + base + "\"><object name=\"offset\"><Diary/></object></object>",
                              "test", 1});
  }
  // Null while no mail window has been made, and again once an old one has been forgotten.
  static Object* Frame() { return Scene::Get().Find("FrontEvent/MailMediator"); }
  std::vector<int> Lists() { return std::exchange(lists, {}); }
  std::vector<int> lists;
};

TEST_F(WindowTest, ThePanelIsKeptAndToldEverythingInOrder) {
  EXPECT_TRUE(WindowUI::ShowWindow(WindowID_Mail));
  EXPECT_THAT(Diary::Told(), ElementsAre("init", "open", "language"));
  Facade::Instance().SendNotification(NotifyConst::MailUI::MailUpdate);
  Facade::Instance().SendNotification(NotifyConst::MainUI::MailUpdate);
  LanguageManager::Get().ChangeLanguage("FR");
  // The mail window hears its own MailUpdate but not the main page's notification of that name. A
  // change of language is told twice, first through OnLanguageChange and then as a notification.
  EXPECT_THAT(Diary::Told(), ElementsAre("MailUI_MailUpdate", "language", "PUB_LANGUAGE_UPDATE"));
  auto* mediator = Facade::Instance().RetrieveMediator("MailMediator");
  ASSERT_TRUE(mediator);
  EXPECT_EQ(std::any_cast<int>(mediator->GetEvent("gold")), 7);
  EXPECT_FALSE(mediator->GetEvent("diamonds").has_value());
  WindowUI::CloseWindow(WindowID_Mail);
  EXPECT_THAT(Diary::Told(), ElementsAre("undone", "close"));
  // Sent to a closed window, which must not hear it. The check after the next opening would show
  // the extra entry.
  Facade::Instance().SendNotification(NotifyConst::MailUI::MailUpdate);
  play.Frames(4);
  // Four frames are too few for the frame to finish shutting. The opening has to cancel that, or
  // the window would be switched off a moment later while it counts as open.
  EXPECT_TRUE(WindowUI::ShowWindow(WindowID_Mail)) << "while its frame still shuts";
  play.Frames(20);
  EXPECT_TRUE(Frame()->Active());
  // No "init" this time, because the panel was kept when the window closed.
  EXPECT_THAT(Diary::Told(), ElementsAre("open", "language"));
  WindowUI::CloseWindow(WindowID_Mail);
  play.Frames(20);
  EXPECT_FALSE(Frame()->Active());
  EXPECT_THAT(Lists(), ElementsAre(48, -48, 48, -48));
}

TEST_F(WindowTest, WhatIsAskedForAgainIsNotHidden) {
  AddPanel("DailyTaskUIPanel", "Kit/PopUp");
  for (WindowID id : {WindowID_Mail, WindowID_DailyTask, WindowID_Mail}) WindowUI::ShowWindow(id);
  // The last child is drawn on top, so asking again has brought the mail window to the front
  // without opening it a second time.
  EXPECT_EQ(Frame()->Parent()->Children().back().get(), Frame());
  EXPECT_THAT(Diary::Told(), ElementsAre("init", "open", "language", "init", "open", "language")) << "none twice";
  // The second half of a double tap fell on it and began a run.
  play.Frames(30);
  play.Slide({1, 1}, {1, 1}, 2);
  WindowUI::ShowWindow(WindowID_Mail);
  EXPECT_FALSE(EventSystem::Get().Resting());
  // This window is already open but lies below the mail. Bringing it up changes what is under the
  // finger, so touches rest for a while; asking for the mail, which was on top already, did not do
  // that.
  WindowUI::ShowWindow(WindowID_DailyTask);
  EXPECT_TRUE(EventSystem::Get().Resting()) << "another one lies under the finger";
  // Long enough for the last touch to be forgotten. Closing a window then changes what lies below
  // but begins no rest.
  play.Frames(60);
  WindowUI::CloseWindow(WindowID_DailyTask);
  EXPECT_FALSE(EventSystem::Get().Resting()) << "nobody had touched anything";
}

// One that was listed twice and closed once stood in the way for ever: the menu never noticed that it was alone.
TEST_F(WindowTest, WhateverOpensItTheMenuIsAloneOnceItHasClosed) {
  WindowUI::ShowWindow(WindowID_Mail);
  WindowUI::ShowWindow(WindowID_Mail);
  // Two requests need just one closing, since a window is listed once however often it is asked
  // for.
  WindowUI::CloseWindow(WindowID_Mail);
  EXPECT_TRUE(WindowUI::GetOnlyMain());
  EXPECT_THAT(Lists(), ElementsAre(48, -48));
  WindowUI::ShowWindow(WindowID_Mail);
  // The window is opened again from inside its own OnClose. The rest of the closing must not undo
  // that, so it has to end up open and listed.
  Diary::then = [] { WindowUI::ShowWindow(WindowID_Mail); };
  Diary::Told();
  WindowUI::CloseWindow(WindowID_Mail);
  EXPECT_THAT(Diary::Told(), ElementsAre("undone", "close", "open", "language")) << "what it begins anew goes on";
  EXPECT_TRUE(Open(WindowID_Mail));
  EXPECT_FALSE(WindowUI::GetOnlyMain());
  // The callback was used up the first time, so this closing is final.
  WindowUI::CloseWindow(WindowID_Mail);
  EXPECT_THAT(Diary::Told(), ElementsAre("undone", "close"));
  EXPECT_TRUE(WindowUI::GetOnlyMain());
}

TEST_F(WindowTest, OldPanelsAreForgottenButNeverOpenOnes) {
  WindowUI::ShowWindow(WindowID_Mail);
  // 13200 frames are far more than a closed panel is kept for, yet an open one stays.
  play.Frames(60 * 220);
  EXPECT_TRUE(Open(WindowID_Mail));
  ASSERT_TRUE(Frame()) << "it is open";
  WindowUI::CloseWindow(WindowID_Mail);
  // After 2160 frames closed, the panel and its frame are gone. The next opening has to build them
  // anew, which the "init" shows.
  play.Frames(60 * 36);
  EXPECT_FALSE(Frame());
  Diary::Told();
  WindowUI::ShowWindow(WindowID_Mail);
  EXPECT_THAT(Diary::Told(), ElementsAre("init", "open", "language"));
}

TEST_F(WindowTest, ABattleClosesTheMenuAndTheMenuTheBattle) {
  EXPECT_FALSE(WindowUI::ShowWindow(WindowID_Invaild));
  // A refused window must not be listed either, or the menu would no longer count as alone.
  EXPECT_FALSE(WindowUI::ShowWindow(WindowID_Pause)) << "no battle runs";
  EXPECT_TRUE(WindowUI::GetOnlyMain());
  WindowUI::ShowWindow(WindowID_Mail);
  EXPECT_FALSE(WindowUI::GetOnlyMain());
  Lists();
  EXPECT_TRUE(WindowUI::ShowWindow(WindowID_Battle));
  // The menu (1) and the mail (48) are closed before the battle (3) is announced, so no listener
  // sees both sides open at once.
  EXPECT_THAT(Lists(), ElementsAre(-1, -48, 3));
  EXPECT_TRUE(WindowUI::ShowWindow(WindowID_Pause));
  EXPECT_FALSE(WindowUI::ShowWindow(WindowID_Mail));
  EXPECT_TRUE(WindowUI::ShowWindow(WindowID_Main));
  // Pause (24) was opened and the mail was refused, so it left no entry. Going back to the menu
  // then closes the battle and its pause window first.
  EXPECT_THAT(Lists(), ElementsAre(24, -3, -24, 1));
}

TEST_F(WindowTest, MasksAndBarsAreCounted) {
  WindowUI::ShowMask(true);
  WindowUI::ShowMask(true);
  // Shown twice and hidden once leaves one mask, which still keeps the tap from PLAY. The second
  // hiding brings the count to zero and closes it.
  WindowUI::ShowMask(false);
  play.Frames(1);
  EXPECT_FALSE(play.Tap("Play"));
  WindowUI::ShowMask(false);
  EXPECT_FALSE(Open(WindowID_Mask));
  WindowUI::ShowCurrency(WindowID_Currency);
  WindowUI::ShowCurrency(WindowID_Currency);
  Diary::Told();
  // Requests for the bar are stacked. Taking one away closes the bar and opens it for the request
  // below, even when that is the same bar, hence both halves in the diary.
  WindowUI::CloseCurrency();
  EXPECT_THAT(Diary::Told(), ElementsAre("undone", "close", "open", "language")) << "the one before it was the same";
  // With two windows on top of each other the menu was left without its bar.
  for (int i = 0; i < 3; ++i) WindowUI::ShowCurrency(WindowID_Currency);
  // One request was left from before, so three more and three closings come back to one and the
  // bar stays.
  for (int i = 0; i < 3; ++i) WindowUI::CloseCurrency();
  EXPECT_TRUE(Open(WindowID_Currency));
  WindowUI::ShowCurrency(WindowID_Currency);  // and whoever showed it never closes
  // Two requests are open here and nobody will take them back. The start of a battle drops them
  // all at once.
  WindowUI::GameBegin();
  EXPECT_FALSE(Open(WindowID_Currency));
  WindowUI::ShowWindow(WindowID_Main);
  // Takes away the bar that the menu has just asked for. If an older request had survived the
  // battle, it would now come up again.
  WindowUI::CloseCurrency();
  EXPECT_FALSE(Open(WindowID_Currency)) << "nobody else has asked for it";
}

// --- fingers ---

struct ButtonTest : WindowTest {
  ButtonTest() {
    WindowUI::ShowWindow(WindowID_Mail);
    // Lets the window finish opening, as the button's place would be wrong if it were measured
    // while the frame still moves.
    play.Frames(20);
    close = Frame()->FindDeep("Button_Close")->Get<ButtonCtrl>();
    at = close->GetObject().GetRect()->WorldRect().Centre();
  }
  // Each call is followed by one frame, so every press and release is seen in a frame of its own.
  // Tests may move the point before they call it.
  void Finger(int finger, bool down) {
    down ? Input::Get().TouchDown(finger, at) : Input::Get().TouchUp(finger, at);
    play.Frames(1);
  }
  ButtonCtrl* close;
  Vec2 at;
};

TEST_F(ButtonTest, ADoubleTapIsOneClick) {
  int clicks = 0;
  // Otherwise the first click would close the window and there would be nothing left to count.
  close->closes = false;
  close->onClick = [&] { ++clicks; };
  // The second press comes before the first click has been delivered. It must neither swallow that
  // click nor add one before its own release.
  Finger(0, true), Finger(0, false), Finger(0, true);
  EXPECT_EQ(clicks, 0) << "it comes two frames later";
  play.Frames(1);
  EXPECT_EQ(clicks, 1);
  Finger(0, false);
  play.Frames(3);
  EXPECT_EQ(clicks, 2);
  play.Slide(at, at - Vec2{0, 200}, 5);
  play.Frames(3);
  EXPECT_EQ(clicks, 2) << "the finger left it";
  Finger(1, true), Finger(1, false);
  // The click of the last tap is still on its way here. It has to be dropped with its window and
  // not run afterwards.
  WindowUI::CloseWindow(WindowID_Mail);
  play.Frames(4);
  EXPECT_EQ(clicks, 2) << "its window has gone meanwhile";
  EXPECT_FALSE(play.Tap("Button_Close")) << "and takes no touches while it shuts";
}

// Twenty taps of two thumbs in turn raised a piece ten levels.
TEST_F(ButtonTest, EachFingerPressesForItself) {
  int clicks = 0;
  close->closes = false;
  close->onClick = [&] { ++clicks; };
  Finger(0, true);
  for (int tap = 1; tap < 20; ++tap) {
    // The next finger goes down before the other one is lifted, so the button is never free
    // between taps. Nineteen rounds release nineteen times, and the last finger makes it twenty.
    Finger(tap % 2, true), Finger((tap + 1) % 2, false);
    play.Frames(2);
  }
  Finger(1, false);
  play.Frames(3);
  EXPECT_EQ(clicks, 20);

  Finger(0, true), Finger(1, true);
  // Finger 0 slides off while finger 1 stays. Lifting finger 1 is a click, lifting finger 0
  // outside is none, so 20 becomes 21 and stays there.
  Input::Get().TouchMove(0, {1, 1});
  play.Frames(1);
  Finger(1, false);
  play.Frames(3);
  EXPECT_EQ(clicks, 21) << "the other one has only left it";
  Input::Get().TouchUp(0, {1, 1});
  play.Frames(3);
  EXPECT_EQ(clicks, 21);
}

// A touch beside the window closes it, and PLAY lies there: the second half of a double tap pressed it.
TEST_F(ButtonTest, ADoubleTapReachesNothingBehindTheWindow) {
  auto pressed = [] { return Open(WindowID_Hero); };
  // The fingers now aim at PLAY, which lies beside the window. The first tap closes the mail, and
  // the second falls where PLAY has become free.
  at = Scene::Get().Find("battleui/Play")->GetRect()->WorldRect().Centre();
  // Gaps of different length, so that the second tap lands at different moments after the window
  // was told to close.
  for (int between : {3, 8, 15}) {
    Finger(0, true), Finger(0, false);
    play.Frames(between);
    Finger(0, true), Finger(0, false);
    play.Frames(30);
    EXPECT_FALSE(Open(WindowID_Mail));
    EXPECT_FALSE(pressed()) << between << " frames between the taps";
    WindowUI::ShowWindow(WindowID_Mail);
    play.Frames(20);
  }
  // Two fingers: one closes the window while the other lies on PLAY's place.
  Finger(0, true), Finger(1, true), Finger(0, false);
  play.Frames(12);
  // This finger went down while the window was still there, so its release must not count as a
  // press of what lies behind.
  Finger(1, false);
  play.Frames(30);
  EXPECT_FALSE(pressed());
  EXPECT_TRUE(play.Tap("Play"));
  EXPECT_TRUE(pressed()) << "who means it is heard";
}

TEST_F(ButtonTest, AListThatIsDraggedByItClicksNothing) {
  // Does nothing with the drag; being a DragHandler above the button is enough to take the finger
  // over.
  struct List : Component, DragHandler {
    void OnDrag(const PointerEvent&) override {}
  };
  int clicks = 0;
  close->closes = false;
  close->onClick = [&] { ++clicks; };
  close->GetObject().Parent()->Add<List>();
  // The finger moves just 25 and ends on the button, so without the list this would be a click. It
  // is the drag that cancels it.
  play.Slide(at, at - Vec2{0, 25}, 5);
  play.Frames(3);
  EXPECT_EQ(clicks, 0) << "the finger is still on it";
}

TEST_F(ButtonTest, AGreyOneSaysWhyAndDoesNothing) {
  int refused = 0, clicks = 0;
  close->onClick = [&] { ++clicks; };
  close->onDisable = [&] { ++refused; };
  close->SetEnable(false);
  close->SetDisableTips("not yet");
  // A disabled button still takes the touch, so that it can refuse: one knock, one tip and one
  // onDisable, but no click and no closing.
  EXPECT_TRUE(play.Tap("Button_Close"));
  EXPECT_EQ(refused, 1);
  auto knocks = [](auto& sound) { return sound->name == "Sound/UI/knock"; };
  EXPECT_EQ(std::ranges::count_if(GameNode::SoundNode->Children(), knocks), 1);
  EXPECT_EQ(clicks, 0);
  EXPECT_TRUE(Open(WindowID_Mail));
  auto* tip = Scene::Get().FindComponent<TipsUICtrl>();
  ASSERT_TRUE(tip);
  EXPECT_EQ(tip->Text1->GetText(), "not yet");
  play.Frames(100);
  EXPECT_FALSE(tip->Active()) << "it has floated away";
  close->SetEnable(true);
  EXPECT_TRUE(play.Tap("Button_Close"));
  EXPECT_EQ(clicks, 1);
  EXPECT_FALSE(Open(WindowID_Mail));
}

// Windows prepare what they show before it is seen.
TEST_F(ButtonTest, WhatIsPreparedBeforeItIsShownLooksAsItShould) {
  Object& hidden = Object::Make("Hidden", close->GetObject().Parent());
  // The parent is inactive while the button and the cell are filled in. What is set then must
  // still be there when they are first shown.
  hidden.SetActive(false);
  auto& button = *MakeFrom("Kit/Button", &hidden)->Get<ButtonCtrl>();
  button.SetEnable(false);
  auto& cell = *UIResourceCreator::GetPropOneEquip(&hidden);
  cell.InitEquip(1010101, 1);
  hidden.SetActive(true);
  EXPECT_TRUE(button.Get<Image>()->GetMaterial()) << "refused ones are grey";
  EXPECT_EQ(cell.Image_Icon->GetRect().Size(), (Vec2{110, 110}));
}

// However its letters are painted.
TEST_F(ButtonTest, APriceThatIsTooHighIsRed) {
  // The letters get a gradient from a component of their own. The price has to paint that one red,
  // and give both of its colours back afterwards.
  Resources::Get().AddFile({"Priced", "object",
                            "<object use=\"Kit/Gold\"><object name=\"Text\"><TextColorVyx topColor=\"#ffffff\" "
                            "bottomColor=\"#ffdf9e\"/></object></object>",
                            "test", 1});
  auto& price = *MakeFrom("Priced")->Get<GoldTextCtrl>();
  const auto& paint = *price.text->Get<TextColorVyx>();
  price.SetCurrencyType(TableTool::Gold);
  price.UseTextRed();
  // Adds the difference, so exactly 500 diamonds are owned whatever there was before.
  LocalSave::Modify_Diamond(500 - LocalSave::GetDiamond());
  // With 499 gold a price of 500 is too high, and both ends of the gradient take the same colour.
  // With 500 it is just affordable and the gradient returns.
  for (int owned : {499, 500}) {
    LocalSave::Modify_Gold(owned - LocalSave::GetGold());
    price.SetValue(500);
    EXPECT_EQ(paint.topColor == Colour::White(), owned == 500);
    EXPECT_EQ(paint.topColor == paint.bottomColor, owned < 500);
    // The same text now compares with diamonds, where 500 can be paid and 501 cannot, whichever
    // round this is.
    price.SetCurrencyType(TableTool::Diamond);
    price.SetValue(500);
    EXPECT_TRUE(paint.topColor == Colour::White()) << "whatever gold there is";
    price.SetValue(501);
    EXPECT_FALSE(paint.topColor == Colour::White());
    price.SetCurrencyType(TableTool::Gold);
  }
  // Gold comes in without another SetValue. The price still stands at 501, so it has to notice by
  // itself within a frame that 1000 is enough.
  LocalSave::Modify_Gold(1000);
  play.Frames(1);
  EXPECT_TRUE(paint.topColor == Colour::White()) << "nobody told it";
}

// Each finger presses for itself, but a run begins once.
TEST_F(GameTest, TwoThumbsPayForOneRun) {
  play.Frames(30);
  LocalSave::UserInfo_SetKey(20);
  for (const char* name : {"Play", "Button_Go"}) {
    const Vec2 at = Scene::Get().Find(name)->GetRect()->WorldRect().Centre();
    Input::Get().TouchDown(0, at);
    // The thumbs overlap as they take turns, which gives ten presses of each button. Only one run
    // may be paid for, and it costs 5 of the 20 keys.
    for (int tap = 1; tap < 10; ++tap) {
      play.Frames(2);
      Input::Get().TouchDown(tap % 2, at);
      play.Frames(2);
      Input::Get().TouchUp((tap + 1) % 2, at);
    }
    Input::Get().TouchUp(1, at);
    play.Frames(40);
  }
  EXPECT_EQ(LocalSave::GetKey(), 15);
}

// "New chapter!" and both merchants came without a sound.
TEST(Windows, AreHeardToOpen) {
  // Windows that the test passes over, with the reason beside each group. One that is not listed
  // here has to make a sound within 40 frames.
  const std::set<int> silent = {
      WindowID_Char,           WindowID_Explore,
      WindowID_Shop,           WindowID_Fiche,  // pages: their tab is
      WindowID_CurrencyEquip,  WindowID_CurrencyBattleKey,
      WindowID_Guide,          WindowID_SettingDebug,  // nobody opens them
      WindowID_Loading,        WindowID_Mask,
      WindowID_BattleLoad,     WindowID_Login,
      WindowID_NetDoing,  // curtains
      WindowID_EquipCombineUp, WindowID_ChooseSkill,
      WindowID_VideoPlay,      WindowID_AdInside,  // heard a moment later
  };
  for (bool battle : {false, true}) {
    Driver play({PACKED_CONTENT, {}, false, 720, 1280});
    play.Frames(30);
    if (battle) BeginSampleRun(play);
    for (const auto& row : UIResourceDefine::All()) {
      // Leaves out rows that belong to the other half of the game, and those that the window code
      // would refuse now.
      bool other = (row.State == UIResourceDefine::InBattle) != battle || !WindowUI::CanShow(row.id);
      if (other || silent.contains(row.id) || Open(row.id)) continue;
      // Stops what still sounds, so that anything heard afterwards comes from the window opened
      // next.
      SoundManager::Get().DeInit();
      play.Frames(1);
      OpenSample(row.id);
      play.Frames(40);
      EXPECT_FALSE(GameNode::SoundNode->Children().empty()) << row.id << " " << row.panel;
      WindowUI::CloseWindow(row.id);
      play.Frames(20);
    }
  }
}

// What a window listens to may be gone before it is.
TEST(Windows, MayAllBeOpenWhenTheGameEnds) {
  // The windows are left open on purpose. The driver goes at the end of each round and takes the
  // game down with all of them.
  for (bool battle : {false, true}) {
    Driver play({PACKED_CONTENT, {}, false, 720, 1280});
    play.Frames(30);
    if (battle) BeginSampleRun(play);
    int open = 0;
    for (const auto& row : UIResourceDefine::All()) {
      bool other = (row.State == UIResourceDefine::InBattle) != battle || !WindowUI::CanShow(row.id);
      // Opening the menu or the battle would close the windows collected so far.
      if (other || row.id == WindowID_Main || row.id == WindowID_Battle || row.id == WindowID_BattleLoad) continue;
      OpenSample(row.id);
      open += Open(row.id);
    }
    // Guards against a loop that skips nearly everything and so proves nothing.
    EXPECT_GT(open, battle ? 10 : 30);
    // The menu's pages listen too, so each is visited once before the end. In a battle there are
    // none to visit.
    for (int page = 0; page < 5 && !battle; ++page) {
      MainModuleCtrl::GotoMainPage(page);
      play.Frames(10);
    }
  }
}

}  // namespace
