// What stands between the start of the game and the main window, and the way on into a run.
#include "screens/start/start_windows.h"

#include <unistd.h>

#include <gmock/gmock.h>

#include <filesystem>

#include "battle/battle_module_data.h"
#include "battle/doors.h"
#include "battle/play_battle.h"
#include "core/ask.h"
#include "core/player_prefs_mgr.h"
#include "engine/device.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "media/language_manager.h"
#include "player/phone.h"
#include "save/doors.h"
#include "save/extra.h"
#include "save/local_save.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "screens/doors.h"
#include "screens/guide/guide_manager.h"
#include "screens/settings/store_page.h"
#include "tables/config.h"
#include "tables/registry.h"
#include "tables/tasks.h"
#include "tests/harness/game.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// Starts the game with its opening shown and follows what comes first: the film, the title, the
// tutorial or the main window. Which one it is depends on what earlier starts left in the
// preferences and the save, so some tests restart the game over the same directory, and one writes
// those entries itself before the first frame. The last tests leave the opening aside and look at
// the forced update and at what entering a run costs.
struct OpeningTest : GameTest {
  OpeningTest() : GameTest(Game::Opening::Shown) {}
};

TEST_F(OpeningTest, ANewPlayerSeesTheFilmOnceAndThenPlays) {
  play.Frames(2);
  ASSERT_TRUE(Open(WindowID_VideoPlay));
  // The key is there while the film has hardly begun, so a film broken off counts as seen.
  EXPECT_TRUE(PlayerPrefsEncrypt::HasKey("first_cg"));
  auto* film = Scene::Get().FindComponent<LoginVideoCtrl>();
  ASSERT_TRUE(film && film->CanPlay());
  EXPECT_TRUE(play.Until(60, [&] { return film->image->Picture() != nullptr; }));
  float length = film->mPlayer->Length();
  EXPECT_GT(length, 5);
  // At 60 frames a second this stops about two seconds before the end: a film of 10 seconds gets
  // 480 frames. The 240 that follow must then cover both the rest of it and the way into the
  // battle.
  play.Frames(int(length * 60) - 120);
  EXPECT_TRUE(Open(WindowID_VideoPlay)) << "to its end";
  EXPECT_TRUE(play.Until(240, [] { return Open(WindowID_Battle); }));
  EXPECT_FALSE(Open(WindowID_VideoPlay));
}

TEST(RestartTest, TheFilmIsNotShownAgain) {
  // The process id keeps test processes that run side by side out of each other's files, and the
  // directory is emptied first in case an earlier run broke off.
  std::string files = testing::TempDir() + "tolvane_restart" + std::to_string(getpid());
  std::filesystem::remove_all(files);
  for (WindowID first : {WindowID_VideoPlay, WindowID_Login, WindowID_Login}) {
    // Each pass builds a game over the same files and destroys it at the end of the pass, which
    // makes the next one a restart. The third pass shows that the title stays, and that film and
    // title do not take turns.
    Driver play({PACKED_CONTENT, files, false, 720, 1280}, Game::Opening::Shown);
    play.Frames(2);
    EXPECT_TRUE(Open(first)) << first;
    EXPECT_THAT(play.TakeFaults(), ElementsAre());
  }
  std::filesystem::remove_all(files);
}

// Who has lost the first run may play for a trophy, and still has to learn how.
TEST(RestartTest, ATutorialBeginsAfterWhatARunHadCostIsBack) {
  std::string files = testing::TempDir() + "tolvane_cut_off" + std::to_string(getpid());
  std::filesystem::remove_all(files);
  {
    // The inner block ends the phone's life before its directory is removed.
    TestPhone phone(PACKED_CONTENT, files, Game::Opening::Shown);
    phone.play->Frames(5);
    phone.Restart();
    ASSERT_TRUE(phone.play->Until(300, [] { return Open(WindowID_Battle); }));
    phone.play->Frames(60);
    WindowUI::ShowWindow(WindowID_Main);
    LocalSave::UserInfo_SetKey(40);
    GameLogic::PlayBattle_Achieve(Tables().Achieve_Achieve().GetStageList(1, false)[0]);
    // The price is gone at once, so the 40 expected after the restart can only come from a refund.
    ASSERT_EQ(LocalSave::GetKey(), 40 - GameConfig::GetModeLevelKey());
    phone.play->Frames(120);
    // Cuts the game off in the middle of the trophy run. The start after it must give the keys
    // back before it leads into the tutorial, and the number shown must agree with the save.
    phone.Kill();
    ASSERT_TRUE(phone.play->Until(300, [] { return Open(WindowID_Battle); }));
    EXPECT_TRUE(GuideManager::Get().GetNeedGuide());
    EXPECT_EQ(LocalSave::GetKey(), 40);
    EXPECT_EQ(LocalSave::GetUserInfo().Show_Key, 40);
    EXPECT_THAT(phone.play->TakeFaults(), ElementsAre());
  }
  std::filesystem::remove_all(files);
}

TEST_F(OpeningTest, TheFilmCanBeLeft) {
  play.Frames(30);
  EXPECT_FALSE(Open(WindowID_Main));
  EXPECT_TRUE(play.Tap("Button_Skip"));
  // The film lasts more than 5 seconds, which is over 300 frames, and only some 30 have passed.
  // Reaching the battle within 90 more therefore shows that the button ended it.
  EXPECT_TRUE(play.Until(90, [] { return Open(WindowID_Battle); }));
  EXPECT_FALSE(Open(WindowID_VideoPlay));
}

TEST_F(OpeningTest, LaterTheTitleFadesOverTheMainWindow) {
  // Set before the first frame, when the game chooses what to show. The value 0 is enough, as it
  // is the presence of the key that counts.
  PlayerPrefsEncrypt::SetInt("first_cg", 0);
  PlayerPrefsEncrypt::SetBool("guide_battle", true);
  play.Frames(2);
  EXPECT_FALSE(Open(WindowID_VideoPlay));
  ASSERT_TRUE(Open(WindowID_Login));
  auto* title = Scene::Get().FindComponent<LoginUICtrl>();
  EXPECT_TRUE(title->Image_Splash1->GetSprite());
  EXPECT_FALSE(Open(WindowID_Main));
  LocalSave::BattleIn_Init();
  LocalSave::BattleIn_UpdateTmxID("room");
  LocalSave::BattleIn_SetHaveBattle(true);
  // The save is written by a thread of its own. Waiting for it here makes sure the unfinished run
  // is stored before the main window opens.
  LocalSave::Player::Get().thread.Flush();
  play.Frames(13);
  EXPECT_TRUE(Open(WindowID_Main));
  EXPECT_FALSE(play.Tap("Play")) << "the title still covers it";
  play.Frames(28);
  EXPECT_NEAR(title->mCanvasGroup->alpha, 0.5f, 0.1f);
  // The offer must wait for the title to go, or it would open beneath it.
  EXPECT_FALSE(Open(WindowID_CheckBattleIn));
  play.Frames(20);
  EXPECT_FALSE(Open(WindowID_Login));
  EXPECT_TRUE(Open(WindowID_CheckBattleIn)) << "the run that was left is offered";
}

struct WindowsTest : GameTest {};

TEST_F(WindowsTest, TheForcedUpdateSpeaksTheLanguageAndLeadsToTheStore) {
  std::string opened;
  // Stands in for the browser: it notes the address and, by the comma, returns true as if the page
  // had opened.
  Device::Get().browser = [&](const std::string& address) { return opened = address, true; };
  Settings::Get().SetText(RateUrlManager::kAddress, "https://store.example/tolvane");
  play.Frames(2);
  EXPECT_TRUE(WindowUI::ShowWindow(WindowID_ForceUpdate));
  play.Frames(20);
  auto* window = Scene::Get().FindComponent<ForceUpdateUICtrl>();
  auto* title = window->GetObject().FindDeep("Text_Title")->Get<Text>();
  EXPECT_EQ(title->GetText(), "Notice");
  // The window stays open here, so its texts have to change in place.
  LanguageManager::Get().ChangeLanguage("FR");
  EXPECT_EQ(title->GetText(), "Attention");
  EXPECT_FALSE(play.Tap("Play"));
  EXPECT_TRUE(play.Tap("Button_Sure"));
  EXPECT_EQ(opened, "https://store.example/tolvane");
}

TEST_F(WindowsTest, AChapterCostsKeysAndAChallengeNothing) {
  // Answers in place of the real stage. It notes the mode at the moment the curtain is asked for
  // and calls none of the functions it is given, so no run begins and the purse can be compared.
  struct : core::Answers<battle::Stage> {
    std::vector<int> story;
    void ShowLoading(std::function<void()>, std::function<void()>, std::function<void()>) override {
      story.push_back(BattleModuleData::Get().GetMode());
    }
  } told;
  play.Frames(2);
  int cost = GameConfig::GetModeLevelKey();
  ASSERT_GT(cost, 0);
  LocalSave::UserInfo_SetKey(cost + 7);
  uint32_t packet = LocalSave::SaveExtra().mTransID;
  // Puts a task that counts spent keys into the first slot and keeps a reference to that slot, so
  // its progress can be read after the run is paid.
  auto& spent = LocalSave::mDailyTasks().tasks[0] = {LocalSave::DailyTasks::KeysSpent};
  GameLogic::PlayYarrik_Main();
  // The exchange empties the list as it reads it, so the next check sees only the call that
  // follows.
  EXPECT_THAT(std::exchange(told.story, {}), ElementsAre(1001)) << "the mode is known before the curtain falls";
  EXPECT_EQ(LocalSave::GetKey(), cost + 7);
  EXPECT_EQ(LocalSave::SaveExtra().mTransID, packet);
  GameLogic::PlayBattle_Main();
  EXPECT_THAT(told.story, ElementsAre(1001));
  EXPECT_EQ(spent.progress, cost) << "a task of the day";
  EXPECT_EQ(LocalSave::GetKey(), 7);
  // A paid run takes exactly one transaction number; the free one before it took none.
  EXPECT_EQ(LocalSave::SaveExtra().mTransID, packet + 1);
}

}  // namespace
