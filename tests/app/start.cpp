// The start of the game, and what the phone does to it.
#include <gmock/gmock.h>
#include <sys/resource.h>

#include <csignal>

#include "app/application_event.h"
#include "app/game_launcher.h"
#include "battle/doors.h"
#include "battle/game_logic.h"
#include "core/player_prefs_mgr.h"
#include "core/run_doors.h"
#include "engine/bridge.h"
#include "engine/clock.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "engine/ui/text.h"
#include "save/add_log.h"
#include "save/doors.h"
#include "save/local_save.h"
#include "screens/guide/guide_manager.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

using namespace engine;
using testing::ElementsAre;

namespace {

struct StartTest : GameTest {
  void PressBack() {
    Input::Get().KeyDown(Key::Back);
    play.Frames(1);
  }
  static Object* Tip() { return Scene::Get().Find("FrontTips/TipsUIOne"); }
};

TEST_F(StartTest, TheGameStartsIntoTheMainWindowWithTheSaveRead) {
  play.Frames(2);
  EXPECT_TRUE(Open(WindowID_Main));
  EXPECT_GT(LocalSave::GetKey(), 0) << "a new player has got what it begins with";
  EXPECT_TRUE(PlayerPrefsEncrypt::HasKey("set_first_setup_time"));
  EXPECT_FALSE(GameLogic::InGame());
  auto& chapters = Tables().Stage_Level_stagechapter();
  // Index 0 holds chapter 1. The comparison covers the length too, so it fails if the start fills
  // levelCount twice.
  std::vector<int> rooms;
  for (int chapter = 1; chapter <= chapters.GetMaxChapter(); ++chapter)
    rooms.push_back(chapters.GetCurrentMaxLevel(chapter));
  EXPECT_EQ(AddLog::Instance()->levelCount, rooms) << "the start scene says it again";
  EXPECT_EQ(DailyTaskManager::Instance()->boxRewardsList.size(), LocalSave::mDailyTasks().boxes.size());
  EXPECT_TRUE(play.BeginRun());
  EXPECT_TRUE(play.Until(300, [] { return GameLogic::Self() && GameLogic::InGame(); }));
  EXPECT_FALSE(Open(WindowID_Main));
}

TEST_F(StartTest, TheBackKeyEndsTheGameWhenItIsPressedTwice) {
  play.Frames(150);
  PressBack();
  ASSERT_TRUE(Tip());
  // Game time stands still while held lives, to the end of the test. 150 frames are two and a half
  // seconds, so the first press runs out although the game is paused.
  const auto held = GameLogic::HoldTime();  // the two seconds are real ones
  play.Frames(150);
  EXPECT_FALSE(Tip());
  PressBack();
  EXPECT_TRUE(Tip());
  EXPECT_FALSE(Device::Get().QuitAsked()) << "too late for the first press";
  play.Frames(60);
  PressBack();
  EXPECT_TRUE(Device::Get().QuitAsked());
}

TEST_F(StartTest, PausingAndResumingReachesEverybody) {
  play.Frames(2);
  std::vector<bool> told;
  ApplicationEvent::Instance()->OnAppPause.Add([&](bool paused) { told.push_back(paused); });
  int opened = 0;
  WindowUI::Get().OnInGameWindowOpen.Add([&](int id, std::span<const int>) { opened += id == WindowID_Pause; });
  // Away and back with no frame between: what is checked afterwards has to happen within these
  // calls.
  auto putAway = [] {
    Device::Get().SetPaused(true);
    Device::Get().SetPaused(false);
  };
  putAway();
  EXPECT_THAT(told, ElementsAre(true, false));
  EXPECT_EQ(opened, 0) << "nothing to pause in the menus";

  ASSERT_TRUE(play.BeginRun());
  ASSERT_TRUE(play.Until(300, [] { return GameLogic::Self() && GameLogic::InGame() && !GameLogic::Paused(); }));
  putAway();
  EXPECT_TRUE(Open(WindowID_Pause));
  putAway();
  EXPECT_EQ(opened, 1) << "it stands already";
  WindowUI::CloseWindow(WindowID_Pause);
  const auto held = GameLogic::HoldTime();
  putAway();
  EXPECT_EQ(opened, 1) << "somebody else has paused the game";
}

TEST_F(StartTest, PlayedSecondsAreCountedAndKept) {
  play.Frames(60);
  int before = PlayerPrefsMgr::Instance().gametime.value;
  GameLogic::SetInGame(true);
  // Five seconds in a run, with one second outside it before and after. Only the five may count;
  // the tolerance of 1 is for whole seconds cut at the edges.
  play.Frames(5 * 60);
  GameLogic::SetInGame(false);
  play.Frames(60);
  EXPECT_NEAR(PlayerPrefsMgr::Instance().gametime.value, before + 5, 1);
  Device::Get().SetPaused(true);
  EXPECT_EQ(PlayerPrefsEncrypt::GetInt("PlayerPrefsMgr_gametime"), PlayerPrefsMgr::Instance().gametime.value);
}

TEST_F(StartTest, TheMainWindowAloneCallsItsListenersUnlessAGuideSpeaks) {
  play.Frames(2);
  auto& events = *ApplicationEvent::Instance();
  int alone = 0;
  events.OnOnlyMain.Add([&] { ++alone; });
  // Lists of the windows that are open, as the events hand them on. The test calls the events
  // itself, so windows 48 and 49 need not be there.
  const int main[] = {WindowID_Main}, both[] = {WindowID_Main, 48};
  events.OnWindowClose(48, both);
  play.Frames(1);
  EXPECT_EQ(alone, 0);
  // The close leaves the main window alone, but window 48 opens before the frame is over.
  // Listeners must therefore be called in a later step, not from within OnWindowClose.
  events.OnWindowClose(49, main);
  events.OnWindowOpen(48, both);
  play.Frames(1);
  EXPECT_EQ(alone, 0) << "another one has opened in the same frame";
  events.OnWindowClose(48, main);
  play.Frames(2);
  EXPECT_EQ(alone, 1);
  GuideManager::Get().leads = true;
  LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1020101, 1));
  play.Frames(60);
  EXPECT_TRUE(GuideManager::Get().mEquip.IsGuiding());
  EXPECT_EQ(alone, 1);
}

TEST_F(StartTest, AWordFromTheGateComesOnceAfterTwoDays) {
  play.Frames(2);
  auto& events = *ApplicationEvent::Instance();
  // now is taken once, when the lambda is made, so days count from here and do not add up over the
  // calls. A tick is 100 nanoseconds: 864'000'000'000 of them are 24 hours.
  auto comes = [&, now = Clock::Get().UtcTicks()](int64_t days) {
    Clock::Get().utcTicks = [=] { return now + days * 864'000'000'000; };
    return events.check_app_start();
  };
  EXPECT_FALSE(comes(1));
  EXPECT_TRUE(comes(2));
  EXPECT_TRUE(Open(WindowID_TestNotice));
  play.Frames(40);
  EXPECT_TRUE(play.Tap("TestNoticeUIPanel/offset/Panel/Button_Sure"));
  play.Frames(40);
  EXPECT_FALSE(comes(9));
}

TEST_F(StartTest, AnUnfinishedRunIsOfferedButNotBeforeTheFirstBattleWasExplained) {
  bool& needed = GuideManager::Get().bBattleNeedGuide;
  play.Frames(2);
  auto& events = *ApplicationEvent::Instance();
  EXPECT_FALSE(events.check_app_start());
  auto leaveRun = [] {
    LocalSave::BattleIn_Init();
    LocalSave::BattleIn_UpdateTmxID("room");
    LocalSave::BattleIn_SetHaveBattle(true);
    // Waits for the thread that writes the save, so the run is stored before it is asked for.
    LocalSave::Player::Get().thread.Flush();
  };
  leaveRun();
  EXPECT_TRUE(events.check_app_start());
  EXPECT_TRUE(Open(WindowID_CheckBattleIn));
  needed = true;
  EXPECT_FALSE(events.check_app_start());
  // The answer stays false with the flag cleared: the guide did not just come before the offer,
  // the stored run is gone.
  needed = false;
  EXPECT_FALSE(events.check_app_start()) << "it was given up";
}

// One line on a console said so, and the player lost what was played.
TEST_F(StartTest, WhoPlaysOnAFullDiskIsToldOnce) {
  play.Frames(200);
  auto fill = [](bool full) {
    // A file size limit of 0 makes writing fail much as on a full disk. Going over it also sends
    // SIGXFSZ, which would end the process unless it is ignored. Only the soft limit is moved, so
    // it can be raised to the hard one again.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit size{};
    getrlimit(RLIMIT_FSIZE, &size);
    size.rlim_cur = full ? 0 : size.rlim_max;
    setrlimit(RLIMIT_FSIZE, &size);
  };
  auto told = [&] {
    // A change of gold gives the save something to write. The flush waits for the attempt, and the
    // frames let the trouble come up as a window.
    LocalSave::Modify_Gold(1);
    LocalSave::Player::Get().thread.Flush();
    play.Frames(2);
    return Open(WindowID_PopWindowOne);
  };
  EXPECT_FALSE(told());
  fill(true);
  EXPECT_TRUE(told());
  play.Frames(60);
  EXPECT_TRUE(play.Tap("PopWindowOneUIPanel/offset/Panel/Button_Sure"));
  play.Frames(60);
  EXPECT_FALSE(told());
  fill(false);
  EXPECT_FALSE(told());
  EXPECT_EQ(FileUtils::Get().GetTrouble(), FileUtils::Trouble::None);
  play.TakeFaults();  // the settings had no room, either
}

// It looked like a new game.
TEST(Start, WhoseSaveCannotBeReadIsToldInTheMenu) {
  Files files("");
  for (const std::string& name : {std::string("settings.xml"), std::string("Save/localsave.txt")}) {
    // Folders stand where the two files belong, so the names exist but reading them fails. They
    // have to be there before the Driver is built, since the save is read at the start.
    ASSERT_FALSE(MakeFolders(files.Path(name)));  // what cannot be read
  }
  Driver play({PACKED_CONTENT, files.Folder(), false, 720, 1280}, Game::Opening::Shown);
  EXPECT_TRUE(play.Until(120, [] { return Open(WindowID_PopWindowOne); }));
  EXPECT_TRUE(Open(WindowID_Main));
  play.TakeFaults();
}

TEST_F(StartTest, ANewSignInAtThePhoneIsFollowed) {
  struct : core::Answers<LocalSave::SignIn> {
    int tries = 0;
    void TryLogin(std::function<void(std::string_view, std::string_view)>) override { ++tries; }
  } phone;
  play.Frames(2);
  auto tell = [&](const char* message) {
    Bridge::Send("System", "on_gamecenter_change", message);
    play.Frames(1);
    return std::exchange(phone.tries, 0);
  };
  EXPECT_EQ(tell("false"), 1) << "the first refusal";
  // With a count of 1 a further refusal makes it 2 and asks for no sign-in; "true" asks for one
  // even after that.
  PlayerPrefsEncrypt::SetInt("gamecenter_login_count", 1);
  EXPECT_EQ(tell("false"), 0);
  EXPECT_EQ(PlayerPrefsEncrypt::GetInt("gamecenter_login_count"), 2);
  EXPECT_EQ(tell("true"), 1);
}

}  // namespace
