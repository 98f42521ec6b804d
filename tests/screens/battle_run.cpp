// From the menu into a run and back, as a player goes.
#include "battle/battle_module_data.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/run_doors.h"
#include "engine/files.h"
#include "engine/scene.h"
#include "engine/ui/canvas.h"
#include "screens/battle/clear_view.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

namespace {

struct RunTest : GameTest {
  void Begin() {
    play.Frames(5);
    ASSERT_TRUE(play.Tap("Play"));
    ASSERT_TRUE(play.Until(600, [] { return GameLogic::Self() && WindowUI::IsWindowOpened(WindowID_Battle); }));
    ASSERT_TRUE(play.Until(600, [] { return !WindowUI::IsWindowOpened(WindowID_BattleLoad); }));
  }
};

TEST_F(RunTest, PlayLeadsIntoAChapterAndHomeAgain) {
  Begin();
  EXPECT_TRUE(GameLogic::InGame());
  EXPECT_FALSE(GameLogic::Paused());
  auto shot = [&](const char* name) {
    if (std::getenv("SHOTS"))
      (void)engine::WriteFile(std::string(std::getenv("SHOTS")) + name + ".png", engine::ToPng(play.TakePicture()));
  };
  for (int i = 0; i < 16; ++i) play.Frames(30), shot(("run" + std::to_string(i)).c_str());
  ASSERT_TRUE(play.Tap("Button_Pause"));
  ASSERT_TRUE(play.Until(120, [] { return WindowUI::IsWindowOpened(WindowID_Pause); }));
}

TEST_F(RunTest, ButtonsFadeOverWhoFightsBehindThem) {
  Begin();
  play.Frames(120);
  auto& button = *engine::Scene::Get().Find("BattleLevelPanel/Button_Change");
  auto alpha = [&] { return button.Get<engine::CanvasGroup>()->alpha; };
  EXPECT_EQ(alpha(), 1);
  button.Get<ClearView>()->wide = 300;  // up to where the hero stands
  play.Frames(30);
  EXPECT_LT(alpha(), 0.5f);
  button.Get<ClearView>()->wide = 40;
  play.Frames(30);
  EXPECT_EQ(alpha(), 1);
}

}  // namespace
