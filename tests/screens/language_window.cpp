// The player chooses a language, and everything that is open speaks it at once.
#include "screens/settings/language_window.h"

#include "core/player_prefs_mgr.h"
#include "engine/device.h"
#include "engine/scene.h"
#include "media/language_manager.h"
#include "tests/harness/game.h"

using namespace engine;

namespace {

// Opens the language list by way of the settings, touches a row and reads texts elsewhere to see
// that they changed without a new start. OpenList leads there, One finds a row by its code and
// Choose touches it. The choice must also reach the stored preferences.
struct LanguageTest : GameTest {
  static std::string TextOf(const char* path) { return Scene::Get().Find(path)->GetBelow<Text>()->GetText(); }
  // Needs the language panel in the scene; a code that has no row gives null, which OpenList uses
  // to see that the list is there.
  static LanguageOneCtrl* One(std::string_view code) {
    for (LanguageOneCtrl* one : Scene::Get().Find("LanguageUIPanel")->GetAllBelow<LanguageOneCtrl>()) {
      if (one->mLanguage == code) return one;
    }
    return nullptr;
  }
  void Choose(const char* code) {
    Vec2 at = One(code)->GetObject().GetRect()->WorldRect().Centre();
    // A slide that ends where it began is a touch on the middle of the row.
    play.Slide(at, at, 3);
    play.Frames(2);
  }
  void OpenList() {
    play.Frames(30);
    // The second visit in one test may find the settings still open, and then no button is
    // pressed.
    ASSERT_TRUE(Open(WindowID_Setting) || play.Tap("Button_Set"));
    play.Frames(40);
    ASSERT_TRUE(play.Tap("mLanguageCtrl/Button_Language"));
    play.Frames(30);
    ASSERT_TRUE(One("CN_t"));
  }
};

TEST_F(LanguageTest, AChoiceIsSeenAtOnceAndKept) {
  OpenList();
  EXPECT_TRUE(One("EN")->fg->ActiveSelf());
  EXPECT_EQ(One("CN_s")->Text_Language->GetText(), "简体中文");
  Choose("CN_s");
  EXPECT_TRUE(One("CN_s")->fg->ActiveSelf());
  EXPECT_FALSE(One("EN")->fg->ActiveSelf());
  EXPECT_EQ(TextOf("battleui/Play"), "开始");
  EXPECT_EQ(TextOf("LanguageUIPanel/offset/Panel/Text_Title"), "语言");
  EXPECT_EQ(PlayerPrefsEncrypt::GetInt("LocalLanguage"), 6);
  Choose("CN_t");
  EXPECT_EQ(TextOf("LanguageUIPanel/offset/Panel/Text_Title"), "語言");
  EXPECT_TRUE(play.Tap("LanguageUIPanel/offset/Panel/Button_Close"));
  play.Frames(30);
  EXPECT_FALSE(Open(WindowID_Language));
  // Opened again to try the other way of closing, by a touch outside the panel.
  OpenList();
  play.Slide({360, 100}, {360, 100}, 2);
  play.Frames(2);
  EXPECT_FALSE(Open(WindowID_Language)) << "a touch beside it closes it";
}

TEST_F(LanguageTest, ALanguageOfTheDeviceThatIsNotOfferedHasNoMark) {
  LanguageManager::Get().ChangeLanguage("JP");
  OpenList();
  for (auto& choice : LanguageManager::languagedic) EXPECT_FALSE(One(choice.code)->fg->ActiveSelf()) << choice.code;
  // The menu speaks Japanese all the same; only the mark is missing.
  EXPECT_EQ(TextOf("battleui/Play"), "プレイ");
}

}  // namespace
