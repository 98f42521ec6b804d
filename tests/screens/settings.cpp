// The settings and the windows that they lead to, by touches.
#include "engine/settings.h"
#include "battle/game_logic.h"
#include "battle/resolution.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/input.h"
#include "engine/scene.h"
#include "engine/ui/controls.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "screens/mail/gift_reward.h"
#include "screens/settings/store_page.h"
#include "sdk/local_publisher.h"
#include "tests/harness/game.h"
#include "tests/harness/phone.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

// Gives the first text below the named object, so a button can be asked for its label. The object
// has to exist, since nothing here checks for null.
std::string Says(const char* name) { return Scene::Get().Find("4")->FindDeep(name)->GetBelow<Text>()->GetText(); }

// Switches once said one thing and did another after the next start.
TEST(SettingsKept, WhatIsSwitchedHoldsAtOnceAndAfterARestart) {
  // The phone outlives the game that runs on it: Kill() ends the game and starts it again with
  // what had been stored.
  Phone phone;
  auto open = [&] {
    phone.Pass(30);
    ASSERT_TRUE(phone.play->Tap("Button_Set"));
    phone.Pass(40);
  };
  auto tap = [&](const char* name) {
    EXPECT_TRUE(phone.play->Tap(name)) << name;
    phone.Pass(20);
  };
  open();
  const std::string quality = Says("mQualityCtrl/Button_Quality");
  // Language comes last, because it opens a window of its own over the settings.
  for (const char* name : {"Button_Music", "Button_Sound", "Button_Quality", "Button_Language"}) tap(name);
  EXPECT_FALSE(SoundManager::Get().GetMusic());
  EXPECT_FALSE(SoundManager::Get().GetSound());
  EXPECT_EQ(GameLogic::QualityID(), 2);
  EXPECT_NE(Says("mQualityCtrl/Button_Quality"), quality);
  ASSERT_TRUE(Open(WindowID_Language));
  LanguageManager::Get().ChangeLanguage("CN_s");
  // The settings behind the language window change their words at once, without being opened
  // again.
  EXPECT_EQ(Says("Text_Title"), "设置");
  EXPECT_EQ(Says("mLanguageCtrl/Button_Language"), "简体中文");
  Device::Get().SetPaused(true);  // the player puts the phone away

  phone.Kill();
  EXPECT_FALSE(SoundManager::Get().GetMusic());
  EXPECT_FALSE(SoundManager::Get().GetSound());
  EXPECT_EQ(GameLogic::QualityID(), 2);
  open();
  EXPECT_EQ(Says("Text_Title"), "设置");
  EXPECT_EQ(Says("mQualityCtrl/Button_Quality"), "清晰");
  // Music is tapped twice and ends off as before, sound once and is on again, quality once and
  // goes from 2 to 1.
  for (const char* twice : {"Button_Music", "Button_Music", "Button_Sound", "Button_Quality"}) tap(twice);
  EXPECT_FALSE(SoundManager::Get().GetMusic()) << "on and off again";
  EXPECT_TRUE(SoundManager::Get().GetSound());
  EXPECT_EQ(GameLogic::QualityID(), 1);
}

// Opens the settings before each test. The tests share Redeem(), which types a code and confirms
// it in the report window.
struct Settings6 : GameTest {
  Settings6() {
    Device::Get().reachability = [] { return Reachability::Local; };
    play.Frames(30);
    play.Tap("Button_Set");
    play.Frames(40);
  }
  static std::string Field() { return Scene::Get().FindComponent<InputField>()->GetText(); }
  static bool Tip() { return Scene::Get().Find("FrontTips/TipsUIOne"); }
  // Typing goes into whatever the field holds, so a test has to empty it after a code that was
  // refused.
  void Redeem(const std::string& code) {
    play.Frames(30);
    Input::Get().Type(code);
    play.Frames(2);
    EXPECT_TRUE(play.Tap("ReportUIPanel/offset/Panel/Button_Change"));
    play.Frames(40);
  }
};

TEST_F(Settings6, ThePlayersNumberIsThereOnceTheServerHasNamedIt) {
  EXPECT_EQ(Says("Text_Version"), "Version: 1.0.3");
  EXPECT_EQ(Says("Text_UserID"), "");
  LocalSave::GetUserInfo().ServerUserID = 123;
  // Changing the language writes the texts anew, and by then the number is known.
  LanguageManager::Get().ChangeLanguage("CN_s");
  EXPECT_EQ(Says("Text_UserID"), "玩家：123");
  LanguageManager::Get().ChangeLanguage("JP");
  EXPECT_EQ(Says("mLanguageCtrl/Button_Language"), "English") << "not among those to choose from";
}

// From nine things on they lay on the title.
TEST_F(Settings6, AllOfALargeGiftHasRoom) {
  std::string many = R"({"MANY": ["1_50001_500")";
  // Each id is completed to seven digits, 10101 to 1010101. With the gold this makes fifteen
  // gifts, while nine were already too many.
  for (int id : {10101, 10201, 10301, 10401, 20101, 20201, 20301, 20401, 50101, 50201, 50301, 50401, 60101, 60201}) {
    many += ", \"1_" + std::to_string(1000000 + id) + "_1\"";
  }
  ASSERT_FALSE(WriteFile(Files::Get().Path(LocalPublisher::kGiftCodes), many + "]}"));
  ASSERT_TRUE(play.Tap("Button_Report"));
  Redeem("MANY");
  auto* window = Scene::Get().FindComponent<GiftRewardUICtrl>();
  ASSERT_TRUE(window);
  ASSERT_GE(window->items->Cells().size(), 14u);
  const Rect title = window->GetObject().Find("Title")->GetRect()->WorldRect();
  const Rect button = window->Button_Sure->GetObject().GetRect()->WorldRect();
  for (auto& cell : window->items->Cells()) {
    const Rect place = cell->GetObject().GetRect()->WorldRect();
    // Each cell has to lie with its top under the middle of the title and with its lower edge
    // above the button.
    EXPECT_LT(place.Top(), title.Centre().y);
    EXPECT_GT(place.y, button.Top());
  }
}

// What held nothing to show once opened an empty window.
TEST_F(Settings6, AGiftCodePaysOnceAndShowsWhatItBrought) {
  // Three kinds of gift: one with gold and things to show, one that raises the level, and one that
  // brings nothing the window could show.
  ASSERT_FALSE(WriteFile(Files::Get().Path(LocalPublisher::kGiftCodes),
                         R"({"HELLO": ["1_50001_500", "1_30101_2"], "GROW": ["2_50004_1"], "AIR": ["1_50003_1"]})"));
  ASSERT_TRUE(play.Tap("Button_Report"));
  const int64_t gold = LocalSave::GetGold();
  Redeem("NO");
  EXPECT_TRUE(Tip());
  EXPECT_EQ(Field(), "NO") << "to be mended";
  Scene::Get().FindComponent<InputField>()->SetText("");
  // The spaces around the code must not matter.
  Redeem(" HELLO ");
  EXPECT_TRUE(Open(WindowID_GiftReward));
  EXPECT_EQ(LocalSave::GetGold(), gold + 500);
  EXPECT_TRUE(play.Tap("Button_Sure"));
  play.Frames(150);
  // The same code again opens no window, and the gold stays at the 500 that came the first time.
  Redeem("HELLO");
  EXPECT_FALSE(Open(WindowID_GiftReward));
  EXPECT_EQ(LocalSave::GetGold(), gold + 500);
  Scene::Get().FindComponent<InputField>()->SetText("");
  Redeem("AIR");
  EXPECT_FALSE(Open(WindowID_GiftReward)) << "there is nothing in it";
  EXPECT_TRUE(Open(WindowID_Report));
  const int level = LocalSave::GetLevel();
  Redeem("GROW");
  EXPECT_EQ(LocalSave::GetLevel(), level + 1);
  EXPECT_TRUE(Open(WindowID_LevelUp));
  // The level-up window has to be the one on top, so the report window closes too, though it
  // stayed open after AIR.
  EXPECT_FALSE(Open(WindowID_GiftReward) || Open(WindowID_Report)) << "they would cover it";
}

TEST_F(Settings6, CreditsAndTheWayOut) {
  ASSERT_TRUE(play.Tap("Button_producter"));
  play.Frames(30);
  // A set, so a line that appears in several texts counts once.
  std::set<std::string> lines;
  for (auto* text : Scene::Get().Find("ProducterUIPanel")->GetAllBelow<Text>()) lines.insert(text->GetText());
  EXPECT_EQ(lines.size(), 4u) << "a title and three lines";
  EXPECT_TRUE(play.Tap("ProducterUIPanel/offset/Panel/Button_Close"));
  play.Frames(30);
  EXPECT_FALSE(Device::Get().QuitAsked());
  EXPECT_TRUE(play.Tap("Button_Exit"));
  EXPECT_TRUE(Device::Get().QuitAsked());
  play.Slide({360, 20}, {360, 20}, 2);
  play.Frames(30);
  EXPECT_FALSE(Open(WindowID_Setting)) << "a touch beside it closes it";
}

// Goes through all four pairs of store or no store and yes or no, each in a game of its own. The
// browser is replaced by a function that notes the address, so nothing is really opened.
TEST(Rating, IsAskedOverARunWhereThereIsAStore) {
  for (bool store : {true, false}) {
    for (const char* answer : {"Button_ok", "Button_Cancel"}) {
      Driver play({PACKED_CONTENT, {}, false, 720, 1280});
      std::string opened;
      Device::Get().browser = [&](const std::string& address) { return opened = address, true; };
      if (store) Settings::Get().SetText(RateUrlManager::kAddress, "https://store.example/tolvane");
      play.Frames(30);
      WindowUI::GameBegin();
      ASSERT_TRUE(WindowUI::ShowWindow(WindowID_Rate));
      play.Frames(2);
      WindowUI::CloseWindow(WindowID_Rate);
      // Closing the question brings up the result window, as the end of the test shows. Both have
      // to be gone before the question is asked again.
      WindowUI::CloseWindow(WindowID_GameOver);
      ASSERT_TRUE(WindowUI::ShowWindow(WindowID_Rate)) << "a second time";
      EXPECT_TRUE(GameLogic::Paused());
      play.Frames(40);
      // Without a store address there is no button to tap: the question goes away by itself and
      // the result follows.
      EXPECT_EQ(play.Tap(answer), store);
      play.Frames(20);
      EXPECT_FALSE(Open(WindowID_Rate));
      EXPECT_TRUE(Open(WindowID_GameOver));
      // An address is opened in just one case, with a store and the answer Button_ok.
      EXPECT_EQ(opened.empty(), !store || answer == std::string("Button_Cancel"));
    }
  }
}

}  // namespace
