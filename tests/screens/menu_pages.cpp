// Pages for panels of the menu: the settings with their rows, and the one that promises.
#include "battle/resolution.h"
#include "engine/device.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "media/language_manager.h"
#include "media/sound_manager.h"
#include "save/local_save.h"
#include "save/user_info.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

// Builds the settings window from two templates kept as text, opens it anew for each test and
// works it by taps. The fixture registers both templates before it asks for the window, because
// the panel is made from them. Row and Says then find a part of the window and read its caption.
// One test changes rows in place and compares captions with the game's state; the other changes
// the language from outside and reads the captions again.
constexpr const char* kSettings = R"(<object base="Kit/Window"><object name="offset"><MainUIPage4Ctrl/>
  <object name="window"><RectTransform/>
    <object name="titleparent"><RectTransform/><object name="Text_Setting" use="Kit/Text"/></object>
    <object name="ButtonCtrl_Close" use="Kit/Cross"><RectTransform position="280 500"/><ButtonCtrl closes="false"/></object>
    <object name="Music"><RectTransform/><SettingMusicCtrl/><object name="Button_Music" use="Test/Switch"><RectTransform position="0 400"/></object></object>
    <object name="Sound"><RectTransform/><SettingSoundCtrl/><object name="Button_Sound" use="Test/Switch"><RectTransform position="0 300"/></object></object>
    <object name="Language"><RectTransform/><SettingLanguageCtrl Text_Language="Button_Language/Text"/><object name="Button_Language" use="Kit/Button"><RectTransform position="0 150"/></object></object>
    <object name="Quality"><RectTransform/><SettingQualityCtrl Text_Quality="Button_Quality/Text"/><object name="Button_Quality" use="Kit/Button"/></object>
    <object name="Credits"><RectTransform/><SettingProducterCtrl/><object name="Button_producter" use="Kit/Button"/></object>
    <object name="Code"><RectTransform/><SettingReportCtrl/><object name="Button_Report" use="Kit/Button"/></object>
    <object name="Exit"><RectTransform/><SettingExitUICtrl/><object name="Button_Exit" use="Kit/Button"><RectTransform position="0 -200"/></object></object>
    <object name="Text_UserID" use="Kit/Text"/><object name="Text_Version" use="Kit/Text"/>
  </object>
</object></object>)";
// Music and Sound share this template, so their captions are equal whenever both are in the same
// state. The first test relies on that and compares the two captions instead of spelling out
// words.
constexpr const char* kSwitch = R"(<object layer="UI"><RectTransform size="200 80"/><Image/>
  <ButtonSwitchCtrl Sprite_Open="Atlas/uicommon/Setting_On1" Sprite_Close="Atlas/uicommon/Setting_Off1" LanguageTID_Open="音效开启" LanguageTID_Close="音效关闭" Text_Value="Text"/>
  <object name="Image_Icon"><RectTransform/><Image touches="false"/></object><object name="Text" use="Kit/Text"/></object>)";

struct MenuPages : GameTest {
  MenuPages() {
    // The panel's text refers to Test/Switch by name, so the inner template has to be registered
    // along with the panel.
    Resources::Get().AddFile({"Test/Switch", "object", kSwitch, "test", 1});
    Resources::Get().AddFile({"UIPanel/4", "object", kSettings, "test", 1});
    play.Frames(3);
    WindowUI::ShowWindow(WindowID_Setting);
    play.Frames(30);
  }
  // The search starts at the object called window, which keeps equal names elsewhere in the scene
  // out of it. The result is dereferenced unchecked, so the name must exist in the layout.
  static Object& Row(std::string_view name) { return *Scene::Get().Find("window")->FindDeep(name); }
  static std::string Says(std::string_view name) { return Row(name).GetBelow<Text>()->GetText(); }
};

TEST_F(MenuPages, SettingsAreChangedWhereTheyStand) {
  EXPECT_EQ(Says("Music"), Says("Sound"));
  EXPECT_TRUE(play.Tap("Button_Music"));
  EXPECT_FALSE(SoundManager::Get().GetMusic());
  EXPECT_TRUE(SoundManager::Get().GetSound());
  // Both switches began on, so the captions matched; now only Music is off and they must differ.
  EXPECT_NE(Says("Music"), Says("Sound"));
  EXPECT_TRUE(play.Tap("Button_Sound"));
  EXPECT_FALSE(SoundManager::Get().GetSound());
  std::string before = Says("Quality");
  EXPECT_TRUE(play.Tap("Button_Quality"));
  EXPECT_EQ(GameLogic::QualityID(), 2);
  EXPECT_NE(Says("Quality"), before);
  // The second tap has to restore the first caption, so the row goes back and forth.
  EXPECT_TRUE(play.Tap("Button_Quality"));
  EXPECT_EQ(Says("Quality"), before);
  for (const char* without : {"Credits", "Code"}) EXPECT_FALSE(Row(without).ActiveSelf()) << "its window is not there";
  EXPECT_TRUE(play.Tap("ButtonCtrl_Close"));
  EXPECT_FALSE(WindowUI::IsWindowOpened(WindowID_Setting));
}

TEST_F(MenuPages, ALanguageThatIsChosenElsewhereIsSeenAtOnce) {
  EXPECT_EQ(Says("Text_Version"), "Version: 1.0.3");
  EXPECT_EQ(Says("Text_UserID"), "") << "the game server has not named the player yet";
  // This only sets the saved number. The caption is read after ChangeLanguage, which must rewrite
  // the ID line along with the translated words.
  LocalSave::GetUserInfo().ServerUserID = 123;
  EXPECT_TRUE(play.Tap("Language/Button_Language"));
  EXPECT_TRUE(WindowUI::IsWindowOpened(WindowID_Language));
  LanguageManager::Get().ChangeLanguage("CN_s");
  EXPECT_EQ(Says("titleparent"), "设置");
  EXPECT_EQ(Says("Language"), "简体中文");
  EXPECT_EQ(Says("Quality"), "流畅");
  EXPECT_EQ(Says("Text_UserID"), "用户编号: 123");
  // Coming from Chinese, the row must not keep its old caption: a language outside the choices is
  // shown as English.
  LanguageManager::Get().ChangeLanguage("JP");
  EXPECT_EQ(Says("Language"), "English") << "not among those to choose from";
}

}  // namespace
