// The menu: its pages, its bar, and the way into a run.
#include <gmock/gmock.h>

#include "ads/ad_film.h"
#include "battle/battle_module_data.h"
#include "core/ask.h"
#include "core/game_node.h"
#include "core/game_time.h"
#include "core/notify_const.h"
#include "core/player_prefs.h"
#include "engine/random.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "engine/template.h"
#include "save/battle_in.h"
#include "save/doors.h"
#include "save/guide.h"
#include "save/local_save.h"
#include "save/stage.h"
#include "save/user_info.h"
#include "screens/main/battle_page.h"
#include "screens/main/currency_bar.h"
#include "screens/main/level_up_window.h"
#include "screens/main/main_window.h"
#include "screens/main/menu_widgets.h"
#include "screens/main/purse.h"
#include "screens/main/stage_windows.h"
#include "tables/config.h"
#include "tables/drops.h"
#include "tables/registry.h"
#include "tests/harness/game.h"
#include "ui/tips_ui_manager.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

// Walks through the main menu as a finger would: pages, chapters, keys, prizes, boxes and the
// start of a run. Tests set the save first, press buttons by name or slide, let frames pass and
// compare windows, texts and the save. What is owned and what the bar shows are separate numbers,
// and several tests wait for the second to reach the first. The fixtures below add boxes or pages
// of their own.
struct MenuTest : GameTest {
  MenuTest() { play.Frames(30); }
  // Searched for at each call, as several tests close and reopen the main window and an old
  // reference would not follow.
  static MainModuleCtrl& Menu() { return *Scene::Get().FindComponent<MainModuleCtrl>(); }
  static MainUIPageBattleCtrl& Page() { return *Scene::Get().FindComponent<MainUIPageBattleCtrl>(); }
  static std::string TextOf(const char* name) { return Scene::Get().Find(name)->GetBelow<Text>()->GetText(); }
};

// One is not there, one has nothing to show to who owns a single bow.
TEST_F(MenuTest, PagesThatCannotBeUsedStayLocked) {
  EXPECT_EQ(Menu().CurrentPage(), 2);
  // Tried both ways, by the button and by the call that other windows use; neither may leave page
  // 2.
  for (int page : {1, 3}) {
    EXPECT_TRUE(Menu().mDownCtrl->GetLock(page)) << page;
    play.Tap("Button_" + std::to_string(page));
    MainModuleCtrl::GotoMainPage(page);
  }
  EXPECT_EQ(Menu().CurrentPage(), 2);
  // One slide from page 2 lands on 0, because page 1 between them is locked.
  play.Slide({80, 700}, {600, 700}, 4);
  play.Frames(60);
  EXPECT_EQ(Menu().CurrentPage(), 0) << "a finger passes it by";
  EXPECT_NEAR(Menu().mScrollRect->HorizontalPosition(), 0, 0.001f);
}

// The meadow of the explore page lay over its neighbour, with the buttons that stand there.
TEST_F(MenuTest, APageThatWasVisitedDoesNotReachIntoTheNextOne) {
  // With this value, and the notice that makes the menu look again, the locked pages 1 and 3 can
  // be visited below.
  LocalSave::mGuideData().mTours = -1;
  WindowUI::SendNotification(NotifyConst::MainUI::UpdatePage);
  // Takes the outermost columns of the picture, where a neighbour would reach in: 60 heights on
  // two sides, 120 colours. The 90 frames before let everything come to rest.
  auto edges = [&] {
    std::vector<uint32_t> colours;
    play.Frames(90);
    const Picture picture = play.TakePicture();
    for (int y = 300; y < 900; y += 10) colours.push_back(picture.At(2, y)), colours.push_back(picture.At(717, y));
    return colours;
  };
  const auto before = edges();
  // Visits the other pages and ends on 2, where the first picture was taken, so the two can be
  // compared.
  for (int page : {4, 3, 1, 0, 2}) {
    MainModuleCtrl::GotoMainPage(page);
    play.Frames(60);
    EXPECT_EQ(Menu().CurrentPage(), page);
  }
  EXPECT_EQ(edges(), before);
}

TEST_F(MenuTest, ChaptersCanBeLookedAtButOnlyOpenOnesPlayed) {
  LocalSave::mStage().CurrentStage = 2;
  EXPECT_FALSE(TextOf("Text_ChapterIndex").empty());
  ASSERT_TRUE(play.Tap("ButtonCtrl_Right"));
  EXPECT_EQ(BattleModuleData::Get().Level_CurrentStage(), 2);
  // More presses than there are chapters. The title follows to the sixth, but the chapter to be
  // played stays at 2, the last open one.
  for (int i = 0; i < 6; ++i) play.Tap("ButtonCtrl_Right");
  EXPECT_EQ(BattleModuleData::Get().Level_CurrentStage(), 2);
  EXPECT_EQ(TextOf("Text_ChapterIndex"), "6. The Last Tower");
  int keys = LocalSave::GetKey();
  // Pressed at a closed chapter: no run begins and no key is spent.
  ASSERT_TRUE(play.Tap("Play"));
  play.Frames(90);
  EXPECT_TRUE(Open(WindowID_Main));
  EXPECT_EQ(LocalSave::GetKey(), keys);
  // Again more presses than needed, to end at the first chapter for certain.
  for (int i = 0; i < 7; ++i) play.Tap("ButtonCtrl_Left");
  EXPECT_EQ(BattleModuleData::Get().Level_CurrentStage(), 1);
  EXPECT_EQ(TextOf("Text_BestStage"), "Cleared!");
}

TEST_F(MenuTest, TheArrowBehindTheLastChapterSaysWhyNothingComes) {
  // Presses until the tip appears, so the number of chapters is not written down here.
  while (Page().ButtonCtrl_Right && !GameNode::m_TipsUI->GetBelow<TipsUICtrl>()) {
    ASSERT_TRUE(play.Tap("ButtonCtrl_Right"));
    play.Frames(20);
  }
  EXPECT_EQ(GameNode::m_TipsUI->GetBelow<TipsUICtrl>()->Text1->GetText(), "Coming soon");
  EXPECT_TRUE(TextOf("Text_ChapterIndex").starts_with("6.")) << TextOf("Text_ChapterIndex");
}

TEST_F(MenuTest, GoNeedsKeysAndBeginsOneRunHoweverOftenItIsPressed) {
  // Left over from another kind of run; Play has to clear it.
  Settings::Get().SetInt("challenge", 1);
  // One too few: four are refused here, while at least 7 of 12 remain below, so a run costs 5.
  LocalSave::UserInfo_SetKey(4);
  ASSERT_TRUE(play.Tap("Play"));
  EXPECT_EQ(Settings::Get().GetInt("challenge"), 0) << "a chapter, not the wanted board";
  ASSERT_TRUE(play.Tap("Button_Go"));
  play.Frames(90);
  EXPECT_TRUE(Open(WindowID_Main));
  EXPECT_FALSE(Open(WindowID_Mask));
  EXPECT_EQ(LocalSave::GetKey(), 4);
  // The refusal may leave these open, and they would lie over Play.
  for (WindowID id : {WindowID_KeyBuy, WindowID_Hero}) WindowUI::CloseWindow(id);
  LocalSave::UserInfo_SetKey(12);
  play.Frames(30);
  ASSERT_TRUE(play.Tap("Play"));
  ASSERT_TRUE(play.Tap("Button_Go"));
  // The results do not matter, as the button may be gone already; the keys tell whether a press
  // counted twice.
  for (int i = 0; i < 5; ++i) play.Tap("Button_Go");
  play.Frames(90);
  EXPECT_FALSE(Open(WindowID_Main));
  EXPECT_FALSE(Open(WindowID_Hero));
  EXPECT_FALSE(Open(WindowID_Mask));
  // One price of 5 leaves 7 of 12, a second would leave 2.
  EXPECT_GE(LocalSave::GetKey(), 7);
}

// Whoever pressed while a curtain still lifted began nothing, and could press nothing any more.
TEST_F(MenuTest, ButtonsBehindACurtainDoNothingAndWorkAfterwards) {
  LocalSave::UserInfo_SetKey(12);
  for (const char* name : {"Button_ModeTest", "Play"}) {
    WindowUI::ShowLoading([] {}, {}, {}, BattleLoadProxy::LoadingType::eMiss);
    ASSERT_TRUE(play.Until(120, [] { return Open(WindowID_BattleLoad); }));
    // Called directly, since a tap at that place would meet the curtain and not the button.
    Page().GetObject().FindDeep(name)->Get<ButtonCtrl>()->onClick();
    play.Frames(120);
    EXPECT_TRUE(Open(WindowID_Main)) << name;
    EXPECT_EQ(LocalSave::GetKey(), 12) << name;
  }
  // The same menu must still be able to begin a run, so no press from behind the curtain has left
  // it blocked.
  ASSERT_TRUE(play.BeginRun());
  EXPECT_TRUE(play.Until(120, [] { return Open(WindowID_Battle); }));
}

// The old account's run went on with the new one's belongings.
TEST_F(MenuTest, AnotherAccountsMenuComesAlsoWhenACurtainIsUp) {
  // Enough for the three runs that are begun below at 5 keys each.
  LocalSave::UserInfo_SetKey(20);
  // Cuts in at three moments after the curtain has appeared.
  for (int frames : {1, 20, 45}) {
    ASSERT_TRUE(play.BeginRun());
    ASSERT_TRUE(play.Until(120, [] { return Open(WindowID_BattleLoad); }));
    play.Frames(frames);
    // Were the curtain already gone, this round would test nothing.
    ASSERT_TRUE(Open(WindowID_BattleLoad));
    WindowUI::ReOpenMain();
    // Both are awaited together: the menu has to be there and the curtain gone.
    EXPECT_TRUE(play.Until(300, [] { return Open(WindowID_Main) && !Open(WindowID_BattleLoad); })) << frames;
    EXPECT_FALSE(Open(WindowID_Battle));
    play.Frames(60);
  }
}

TEST_F(MenuTest, KeysComeBackWhileTheBarIsShown) {
  auto& user = LocalSave::GetUserInfo();
  const int period = GameConfig::GetKeyRecoverTime(), most = GameConfig::GetMaxKeyCount();
  // Times are in recovery periods, so the cases hold whatever the table says. From 0 keys, 2.25
  // periods give 2 keys and leave 0.75 on the clock.
  struct Case {
    int keys;
    double waited;  // periods
    int after;
    double left;  // of a period, on the clock; none when the keys are full
  };
  // With one key missing, 3.5 periods still give only one; a full purse stays full. A start that
  // lies half a period ahead takes nothing away, but the next key is 1.5 periods off.
  for (Case c : {Case{0, 2.25, 2, 0.75}, {most - 1, 3.5, most, 0}, {most, 9, most, 0}, {3, -0.5, 3, 1.5}}) {
    user.Key = c.keys;
    user.CurrencyKeyTime = Vyx::Util::Utils::CurrentTime() - int64_t(c.waited * period);
    // Opened anew, so that the bar reckons with the values just written.
    WindowUI::CloseCurrency();
    WindowUI::ShowCurrency(WindowID_Currency);
    play.Frames(2);
    EXPECT_EQ(user.Key, c.after);
    std::string clock = c.left > 0 ? Vyx::Util::Utils::GetSecond2String(int(c.left * period)) : "";
    EXPECT_EQ(Scene::Get().FindComponent<CurrencyUICtrl>()->Text_Time->GetText(), clock);
  }
}

// A run closes the bar before its price has faded: it stood there for the rest of the game.
TEST_F(MenuTest, ThePriceOfARunDoesNotStayOnTheBar) {
  // Held across closing and reopening, so this looks at the very object that was fading.
  auto& price = Scene::Get().FindComponent<CurrencyUICtrl>()->mUseKey->GetObject();
  WindowUI::SendNotification(NotifyConst::UI_Currency::UseCurrencyKey);
  EXPECT_TRUE(price.Active());
  // Breaks off while the price is still fading.
  play.Frames(30);
  WindowUI::CloseCurrency();
  WindowUI::ShowCurrency(WindowID_Currency);
  play.Frames(60);
  EXPECT_FALSE(price.Active());
}

TEST_F(MenuTest, WhateverHappensToAFlightTheBarShowsWhatIsOwned) {
  // Three currencies at once, so that each counter of the bar is tried.
  const TableTool::Drops prize{LocalSave::Coins(300), LocalSave::Diamonds(90), LocalSave::Keys(7)};
  auto& user = LocalSave::GetUserInfo();
  // Each is something that can happen while the coins are in the air.
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"nothing", [] {}},
      {"a purchase", [&] { EXPECT_TRUE(LocalSave::Pay(prize)); }},
      {"another prize", [&] { ShowGot(LocalSave::Give(prize)); }},
      {"the bar closes", [] { WindowUI::CloseCurrency(), WindowUI::ShowCurrency(WindowID_Currency); }},
      {"the bar is gone while more is won",
       [&] {
         WindowUI::CloseCurrency();
         ShowGot(LocalSave::Give(prize));
         WindowUI::ShowCurrency(WindowID_Currency);
       }},
      {"another account's menu", [] { WindowUI::ReOpenMain(); }},
      {"a run", [] { WindowUI::ShowWindow(WindowID_Battle), WindowUI::ShowWindow(WindowID_Main); }},
      {"the clock moves on", [&] { user.Key = 3, user.Show_Key = -4, user.CurrencyKeyTime -= 100'000; }}};
  // Nothing is reset between the cases, so what is shown is compared with what is owned and not
  // with fixed sums.
  for (auto& [what, happens] : cases) {
    ShowGot(LocalSave::Give(prize));
    // Give raises what is owned at once; the shown number follows only as the prize lands.
    EXPECT_LT(user.Show_Gold, user.Gold) << what;
    // Long enough for the flight to be under way, and then the case breaks in.
    play.Frames(45);
    happens();
    play.Frames(300);
    EXPECT_EQ(user.Show_Gold, user.Gold) << what;
    EXPECT_EQ(user.Show_Diamond, user.Diamond) << what;
    EXPECT_EQ(user.Show_Key, user.Key) << what;
    EXPECT_FALSE(Open(WindowID_Mask)) << what;
    EXPECT_TRUE(WindowUI::GetOnlyMain()) << what;
  }
}

TEST_F(MenuTest, AChapterIsChosenFromTheList) {
  LocalSave::mStage().CurrentStage = 3;
  ASSERT_TRUE(WindowUI::ShowWindow(WindowID_StageList));
  play.Frames(30);
  auto* list = Scene::Get().FindComponent<StageListUICtrl>();
  // A swipe to the left goes one card on, one to the right goes one back.
  auto swipe = [&](float by) { play.Slide({360, 700}, {360 + by, 700}, 12), play.Frames(60); };
  swipe(-200);
  EXPECT_EQ(list->Text_Title->GetText(), "2. The Sunken Halls");
  // Three more from card 2 lead to 5, which is closed as only 3 chapters are open.
  for (int i = 0; i < 3; ++i) swipe(-200);
  EXPECT_EQ(list->Text_Lock->GetText(), "Clear chapter 4 to open it");
  EXPECT_FALSE(play.Tap("Info/Button_Change"));
  // Goes past the end and stops at the card behind chapter 6.
  for (int i = 0; i < 4; ++i) swipe(-200);
  EXPECT_FALSE(list->lockparent->ActiveSelf()) << "the last card promises more";
  // Four back from the seventh card is chapter 3, the one that can be chosen.
  for (int i = 0; i < 4; ++i) swipe(200);
  EXPECT_TRUE(play.Tap("Info/Button_Change"));
  EXPECT_FALSE(Open(WindowID_StageList));
  EXPECT_EQ(BattleModuleData::Get().Level_CurrentStage(), 3);
  EXPECT_EQ(TextOf("Text_ChapterIndex"), "3. The Ember Caves");
}

TEST_F(MenuTest, ANewChapterIsShownOnce) {
  LocalSave::mStage().CurrentStage = 2;
  LocalSave::mStage().FirstIn = true;
  // The menu is opened twice with nothing set in between, so the first opening itself must use up
  // FirstIn.
  for (bool shown : {true, false}) {
    WindowUI::CloseWindow(WindowID_Main);
    WindowUI::ShowWindow(WindowID_Main);
    EXPECT_EQ(BattleModuleData::Get().Level_CurrentStage(), 2);
    play.Frames(60);
    EXPECT_EQ(Open(WindowID_UnlockStage), shown);
    play.Frames(240);
    // The tap closes the window in the first round; in the second it must find nothing to press.
    EXPECT_EQ(play.Tap("UnlockStageUIPanel/offset/mCloseCtrl/child/Button_Close"), shown);
  }
}

// Opens the box window with two boxes ready. What they hold is read from the table, and the first
// drop of each has to be gold, since the tests compare it with the purse.
struct BoxTest : MenuTest {
  BoxTest() {
    LocalSave::mStage().MaxLevel = 7;  // two boxes
    WindowUI::ShowWindow(WindowID_LayerBox);
    play.Frames(30);
  }
  static int64_t Gold() { return LocalSave::GetGold(); }
  static int Taken() { return LocalSave::mStage().BoxLayerID; }
  const int64_t first = Tables().Box_ChapterBox().GetDrops(1)[0].count;
  const int64_t second = Tables().Box_ChapterBox().GetDrops(2)[0].count;
};

TEST_F(BoxTest, EachIsTakenOnceHoweverOftenTheButtonIsPressed) {
  int64_t before = Gold();
  EXPECT_TRUE(play.Tap("Button_Get"));
  // Pressed while the first coins still fly. Had one of these counted, the second box would be
  // taken as well.
  for (int i = 0; i < 3; ++i) play.Tap("Button_Get");
  EXPECT_EQ(Taken(), 1);
  EXPECT_EQ(Gold(), before + first);
  // Only after the coins have landed does the button give the next box.
  play.Frames(200);
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, Gold()) << "all coins have landed";
  EXPECT_TRUE(play.Tap("Button_Get"));
  play.Frames(200);
  EXPECT_EQ(Gold(), before + first + second);
  EXPECT_FALSE(play.Tap("Button_Get")) << "the third is still closed";
  EXPECT_FALSE(Open(WindowID_Mask));
}

TEST_F(BoxTest, AVideoDoublesTheBoxThatItWasWatchedFor) {
  int64_t before = Gold();
  EXPECT_TRUE(play.Tap("adButton_Get"));
  auto* film = AdFilm::Shown();
  ASSERT_TRUE(film);
  // Stands for the end of the film, upon which the prize is paid.
  film->Film->onEnd();
  play.Frames(200);
  EXPECT_EQ(Gold(), before + 2 * first);
  EXPECT_TRUE(play.Tap("adButton_Get"));
  film = AdFilm::Shown();
  ASSERT_TRUE(film);
  // Takes the second box while its film is running. When the film ends it must pay nothing and not
  // move on to the third, so Taken stays at 2.
  LocalSave::Stage_GetNextEnd();  // taken meanwhile
  film->Film->onEnd();
  play.Frames(200);
  EXPECT_EQ(Gold(), before + 2 * first) << "neither this box nor the next";
  EXPECT_EQ(Taken(), 2);
}

// It was given, but never shown, and its keys were lost.
TEST_F(BoxTest, AVideoThatOutlivesTheMenuPaysAllTheSame) {
  const auto& table = Tables().Box_ChapterBox();
  LocalSave::mStage().MaxLevel = 1000;
  int keys = 0;
  // Takes boxes until the next one holds keys, adding up its key drops. It relies on the table
  // having such a box.
  while (!keys) {
    for (const auto& drop : table.GetDrops(LocalSave::Stage_GetNextID()))
      keys += drop.id == TableTool::Key ? drop.count : 0;
    if (!keys) LocalSave::Stage_GetNextEnd();
  }
  // The window was opened before boxes were skipped; it is opened again to offer the one found.
  WindowUI::CloseWindow(WindowID_LayerBox);
  WindowUI::ShowWindow(WindowID_LayerBox);
  play.Frames(20);
  int before = LocalSave::GetKey();
  EXPECT_TRUE(play.Tap("adButton_Get"));
  auto* film = AdFilm::Shown();
  ASSERT_TRUE(film);
  // The menu goes away while the film is still running, so there is no box window left to receive
  // the prize.
  WindowUI::GameBegin();
  film->Film->onEnd();
  play.Frames(5);
  EXPECT_EQ(LocalSave::GetKey(), before + 2 * keys);
  // With no flight to wait for, the shown numbers must already agree after five frames.
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, Gold());
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Diamond, LocalSave::GetDiamond());
}

TEST_F(MenuTest, ALevelPromisesOnlyWhatTheMenuHas) {
  // Level 2 opens one thing that this menu has, level 3 none.
  for (auto [level, promises] : {std::pair(2, 1u), {3, 0u}}) {
    WindowUI::Show<LevelUpProxy>(WindowID_LevelUp, {{level, {}}, {}});
    play.Frames(3);
    auto* window = Scene::Get().FindComponent<LevelUpUICtrl>();
    EXPECT_EQ(window->Text_UnlockModudle->Active(), promises > 0);
    // The row that serves as a pattern stays among the children, so one promise makes two and none
    // makes one.
    EXPECT_EQ(window->unlockModuleOne->Parent()->Children().size(), 1 + promises);
    WindowUI::CloseWindow(WindowID_LevelUp);
    play.Frames(20);
  }
}

// Their cards are turned by a finger; who is too young for a difficulty cannot press it.
TEST_F(MenuTest, ActivitiesBeginFromTheirDifficulties) {
  LocalSave::SetLevel(10);
  ASSERT_TRUE(WindowUI::ShowWindow(WindowID_Active));
  play.Frames(30);
  auto* window = Scene::Get().Find("ActiveUIPanel")->GetBelow<ActiveUICtrl>();
  // The place is worked out for each press and touched directly, so it also tries a button that
  // may refuse.
  auto press = [&](int button) {
    Vec2 at = window->diffparent->Children()[size_t(button)]->GetRect()->WorldRect().Centre();
    play.Slide(at, at, 3);
    play.Frames(2);
  };
  // The player is at level 10 and this difficulty asks for 15.
  press(2);
  EXPECT_TRUE(Open(WindowID_Active)) << "from level 15";
  // Turns to the next card, whose first difficulty is open.
  play.Slide({360, 700}, {100, 700}, 12);
  play.Frames(90);
  press(0);
  EXPECT_TRUE(play.Until(60, [] { return Open(WindowID_Battle); }));
  EXPECT_EQ(BattleModuleData::Get().ActiveID(), 1101);
  EXPECT_EQ(BattleModuleData::Get().GetSource(), BattleSource::eActivity);
}

TEST_F(MenuTest, AStoredSettingTurnsTheBattlePage) {
  // Written before the window is opened again, because the menu has to find it on opening.
  PlayerPrefsEncrypt::SetInt("mainui_battle_state", 1);
  WindowUI::CloseWindow(WindowID_Main);
  WindowUI::ShowWindow(WindowID_Main);
  play.Frames(30);
  EXPECT_FALSE(Page().battleui->Active());
  EXPECT_TRUE(Page().mActiveCtrl->diffparent->Active());
  EXPECT_EQ(Page().mActiveCtrl->diffparent->Children().size(), 3u);
}

TEST_F(MenuTest, ARunThatIsGivenUpIsNotOfferedAgain) {
  // Makes a save that holds an unfinished run, which is what the question is about.
  LocalSave::BattleIn_Init();
  LocalSave::BattleIn_SetHaveBattle(true);
  WindowUI::ShowWindow(WindowID_CheckBattleIn);
  play.Frames(5);
  EXPECT_TRUE(play.Tap("Button_Refuse"));
  EXPECT_FALSE(Open(WindowID_CheckBattleIn));
  // Waits for the writing thread, so that the check below reads what the refusal left behind.
  LocalSave::Player::Get().thread.Flush();
  LocalSave::BattleIn_CheckInit();
  EXPECT_FALSE(LocalSave::BattleIn_GetIn());
}

TEST_F(MenuTest, ChaptersMayStandOnPages) {
  LocalSave::mStage().CurrentStage = 3;
  // A view as wide as one card, 532, so that each chapter is a page. The names in it are those
  // that MainChapterCtrl is given or looks for.
  Resources::Get().AddFile({"Test/Chapters", "object", R"(<object base="Kit/Window"><object name="offset">
      <RectTransform size="532 700"/><MainChapterCtrl mScrollRect="View" mLayoutGroup="Content"/>
      <object name="copychapter"><RectTransform size="532 542"/><MainUILevelItem/><object name="stageparent"><RectTransform/></object></object>
      <object name="View"><RectTransform size="532 542"/><Graphic/><ScrollRectBase content="Content" vertical="false" inertia="false"/>
        <object name="Content"><RectTransform anchorMin="0 0" anchorMax="1 1" pivot="0 0.5"/><GridLayout rows="1" cellSize="532 542"/></object></object>
      <object name="Button_Left" use="Kit/Cross"/><object name="Button_Right" use="Kit/Cross"/></object></object>)",
                            "test", 1});
  Object* made = MakeFrom("Test/Chapters", GameNode::m_Front3);
  auto* chapters = made->GetBelow<MainChapterCtrl>();
  // No window opens this object, so the test starts it itself.
  chapters->Init();
  // At the first chapter there is no way back, and at the third, the last open one, no way on.
  EXPECT_FALSE(chapters->Button_Left->Active());
  for (int chapter : {2, 3}) {
    chapters->Button_Right->onClick();
    EXPECT_EQ(BattleModuleData::Get().Level_CurrentStage(), chapter);
  }
  EXPECT_FALSE(chapters->Button_Right->Active());
  play.Frames(60);
  // 1 is the right end of the row.
  EXPECT_NEAR(chapters->mScrollRect->HorizontalPosition(), 1, 0.01f);
}

// Pages of other rooms stand in here, and write down what they are told.
class PageDiary : public MediatorCtrlBase {
 public:
  // Shared by all diaries, so that the order between pages is kept. Told empties it, and each
  // check sees only what happened since the last.
  static inline std::string told;
  static std::string Told() { return std::exchange(told, {}); }
  void OnOpen() override { told += Page() + " opens. "; }
  void OnClose() override { told += Page() + " closes. "; }
  // Only one name gets an answer; for others the empty value says that this page does not know it.
  std::any OnGetEvent(std::string_view name) override { return name == "card" ? std::any(Page()) : std::any(); }

 private:
  // The diary sits on the offset object, whose parent is the panel; the object above that is the
  // menu's page, such as 0_shop.
  std::string Page() const { return GetObject().Parent()->Parent()->name; }
};

// Puts diaries in place of four panels and answers that every tour is over; the tests here reach
// pages 1 and 3, which MenuTest finds locked. The panels are stored before the 30 frames in which
// the menu comes up, and what was written until then is thrown away.
struct PagesTest : GameTest, core::Answers<LocalSave::Tours> {
  State Process(Tour) const override { return Over; }
  PagesTest() {
    Classes::Get().Add<PageDiary>("PageDiary");
    for (const char* panel : {"MainUI/0Shop", "MainUI/1Char", "ExploreUIPanel", "FicheUIPanel"}) {
      Resources::Get().AddFile({std::string("UIPanel/") + panel, "object",
                                "<object base=\"Kit/Window\"><object name=\"offset\"><PageDiary/></object></object>",
                                "test", 1});
    }
    play.Frames(30);
    PageDiary::Told();
  }
  static MainModuleCtrl& Menu() { return *Scene::Get().FindComponent<MainModuleCtrl>(); }
};

TEST_F(PagesTest, ButtonsAndFingersTurnThem) {
  EXPECT_TRUE(play.Tap("Button_0/child/child/Button"));
  EXPECT_TRUE(play.Tap("Button_4/child/child/Button"));
  play.Frames(60);
  // The second tap came before the first page had finished moving, yet each page is opened and
  // closed once. Page 2 keeps no diary and so is not mentioned.
  EXPECT_EQ(PageDiary::Told(), "0_shop opens. 0_shop closes. 4_setting opens. ");
  // Buttons stand 120 apart around the middle one: button 4 is two from 2, so 240.
  EXPECT_NEAR(Menu().mButtonFront->GetRect()->AnchoredPosition().x, 240, 1);
  play.Slide({100, 700}, {620, 700}, 5);
  play.Frames(60);
  EXPECT_EQ(PageDiary::Told(), "4_setting closes. 3_card opens. ");
  auto* menu = Facade::Instance().RetrieveMediator("MainModuleMediator");
  // The menu passes the question on to its pages. Both 0_shop and 3_card could answer by now, and
  // the shop's answer is the one returned.
  EXPECT_EQ(std::any_cast<std::string>(menu->GetEvent("card")), "0_shop");
  EXPECT_FALSE(menu->GetEvent("nobody knows").has_value());
  Facade::Instance().SendNotification(NotifyConst::MainUI::GotoShop, std::string());
  // Sent twice: going to the page that is already open must not open it again.
  Facade::Instance().SendNotification(NotifyConst::MainUI::GotoShop, std::string());
  EXPECT_EQ(PageDiary::Told(), "3_card closes. 0_shop opens. ");
  WindowUI::CloseWindow(WindowID_Main);
  EXPECT_EQ(PageDiary::Told(), "0_shop closes. ");
  WindowUI::ShowWindow(WindowID_Main);
  play.Frames(10);
  // The menu forgets the page it was left on and begins at 2 once more.
  EXPECT_EQ(Menu().CurrentPage(), 2);
  EXPECT_NEAR(Menu().mButtonFront->GetRect()->AnchoredPosition().x, 0, 1);
  EXPECT_EQ(PageDiary::Told(), "");
}

// As every page does that has a list of its own.
class ListPage : public MediatorCtrlBase {
 public:
  Ref<ScrollRectBase> List;
  // The menu hands over its own scroller, which the list keeps as the outer one for drags that are
  // not its own. An argument of another type would throw here.
  void OnSetArgs(const std::any& pages) override { List->outer = std::any_cast<Ref<ScrollRectBase>>(pages).get(); }
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(List)); }
};

TEST_F(PagesTest, AListInsideScrollsUpAndDownAndLeavesTheRestToThePages) {
  Classes::Get().Add<ListPage>("ListPage");
  // Replaces the diary on page 1. This works because the page's panel is made when it is first
  // visited, which is the tap below.
  Resources::Get().AddFile({"UIPanel/MainUI/1Char", "object",
                            R"(<object base="Kit/Window"><object name="offset"><ListPage/>
      <object name="List"><RectTransform size="700 800"/><Graphic/><ScrollRectBase content="Content" horizontal="false"/>
        <object name="Content"><RectTransform size="700 3000"/></object></object></object></object>)",
                            "test", 1});
  EXPECT_TRUE(play.Tap("Button_1/child/child/Button"));
  play.Frames(60);
  auto* list = Scene::Get().Find("1_char")->GetBelow<ScrollRectBase>();
  ASSERT_TRUE(list);
  float before = list->VerticalPosition();
  // 300 up and only 20 sideways: the list takes it and the page stays.
  play.Slide({360, 500}, {380, 800}, 5);
  play.Frames(60);
  EXPECT_NE(list->VerticalPosition(), before);
  EXPECT_EQ(Menu().CurrentPage(), 1);
  before = list->VerticalPosition();
  // 500 sideways and 20 up: the pages take it, and the list must not move even by that little.
  play.Slide({600, 600}, {100, 620}, 5);
  play.Frames(60);
  EXPECT_EQ(Menu().CurrentPage(), 2);
  EXPECT_NEAR(list->VerticalPosition(), before, 0.01f);
}

TEST_F(PagesTest, WhoPressesAtRandomIsNeverLockedIn) {
  // A fixed seed, so a failure can be repeated.
  Generator chance(5);
  LocalSave::mStage().MaxLevel = 45;
  auto opened = [] { return LocalSave::mStage().BoxLayerID > 1; };
  // At least 3,000 steps, then up to 60,000 until a box has been opened, as the last checks need
  // one.
  for (int i = 0; i < 3000 || (i < 60000 && !opened()); ++i) {
    // Set anew at each step, because keys come back with time and from prizes; 4 is one short of a
    // run.
    LocalSave::GetUserInfo().Key = 4;  // no run begins
    std::vector<ButtonCtrl*> buttons;
    for (ButtonCtrl* button : Scene::Get().FindComponents<ButtonCtrl>()) {
      std::string_view name = button->Name();
      // These lead out of the menu, which this test means to stay in.
      bool leaves = name == "Button_ModeTest" || name == "Button_Change" || name == "Button_Challenge";
      if (button->Active() && !leaves) buttons.push_back(button);
    }
    ASSERT_FALSE(buttons.empty());
    Vec2 at = buttons[size_t(chance.Int(0, int(buttons.size())))]->GetObject().GetRect()->WorldRect().Centre();
    // The upper bound is left out, so one press in eight becomes a sideways slide of up to 400.
    play.Slide(at, chance.Int(0, 8) ? at : at + Vec2{float(chance.Int(-400, 400)), 0}, chance.Int(0, 4));
    play.Frames(chance.Int(0, 5));
    // A film would cover the buttons, so it is watched to its end or closed, with equal chance.
    if (AdFilm* film = AdFilm::Shown()) chance.Int(0, 2) ? film->Film->onEnd() : film->Close->onClick();
  }
  // Lets the last prizes land before shown and owned gold are compared.
  play.Frames(200);
  EXPECT_FALSE(Open(WindowID_Mask));
  EXPECT_TRUE(Open(WindowID_Main));
  EXPECT_TRUE(opened()) << "boxes were opened on the way";
  EXPECT_EQ(LocalSave::GetUserInfo().Show_Gold, LocalSave::GetGold()) << "all that was won is shown";
}

}  // namespace
