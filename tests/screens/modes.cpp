// Every kind of run, from its window to every way out of it.
#include "core/game_node.h"
#include "core/run_doors.h"
#include "engine/scene.h"
#include "engine/settings.h"
#include "save/battle_in.h"
#include "tests/harness/battle.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

namespace {

// Starts each kind of run, ends it in each of several ways and checks that nothing of it remains.
// Begin chooses the mode and waits for the room to run, a way brings the end about through Die,
// GoHome or a window, and Home closes the result until the main window is back. All combinations
// share one game, so whatever one leaves behind would reach the next.
struct Modes : GameTest {
  Modes() { play.Frames(3); }
  void Begin(int activity) {
    if (activity > 0) {
      // The mode is set before the battle window is shown; 0 stands for the ordinary level,
      // anything above it for a challenge.
      State().Challenge_UpdateMode(activity);
    } else {
      State().SetMode(GameMode::eLevel, BattleSource::eWorld);
    }
    ASSERT_TRUE(WindowUI::ShowWindow(WindowID_Battle));
    ASSERT_TRUE(play.Until(300, [] { return GameLogic::Release()->Game().roomState == RoomState::Runing; }));
    WindowUI::CloseWindow(WindowID_ChooseSkill);
  }
  void Die() {
    // Revival and recovery are taken away before the blow, so that the hit is final.
    State().SetRebornCount(0);
    Hero().m_EntityData->mDeadRecover = 0;
    GameLogic::SendHit_Skill(&Hero(), -1'000'000'000);
  }
  void GoHome() {
    WindowUI::ShowWindow(WindowID_Pause);
    play.Frames(20);
    EXPECT_TRUE(play.Tap("Button_Home"));
    play.Frames(20);
    EXPECT_TRUE(play.Tap("Button_Sure"));
  }
  // The result, where there is one, is closed like any other window.
  bool Home() {
    // Allows 6000 frames. The buttons are tried again on each check, and GameOver is tested before
    // each tap because the first one may already have closed it.
    return play.Until(100 * 60, [&] {
      for (const char* button : {"GameOverLevel/Button_Close", "mCloseCtrl/child/Button_Close"}) {
        if (Open(WindowID_GameOver)) play.Tap(button);
      }
      return Open(WindowID_Main) && !Open(WindowID_BattleLoad);
    });
  }
};

TEST_F(Modes, EachCanBeLeftInEveryWay) {
  struct Way {
    const char* name;
    std::function<void()> go;
  } ways[] = {
      {"left while walking",
       [&] {
         play.Slide({360, 1000}, {360, 900}, 10, false);
         // The finger is still down when the pause opens and is lifted only afterwards.
         WindowUI::ShowWindow(WindowID_Pause);
         play.LetGo();
         GoHome();
       }},
      {"left on the second touch, put away in between",
       [&] {
         play.Frames(90);
         WindowUI::ShowWindow(WindowID_Pause);
         GoHome();
       }},
      {"died",
       [&] {
         Die();
         play.Frames(100);
       }},
      {"died, and left before the end",
       [&] {
         Die();
         play.Frames(30);
         GoHome();
       }},
      {"over in the moment of death",
       [&] {
         Die();
         // No frame passes after the blow, so the result arrives before the death has played out,
         // and it is asked for twice.
         WindowUI::ShowWindow(WindowID_GameOver);
         WindowUI::ShowWindow(WindowID_GameOver);
       }},
      {"won while the next room comes",
       [&] {
         GameLogic::Release()->Mode().EnterDoor();
         play.Frames(2);
         WindowUI::ShowWindow(WindowID_GameOver);
       }},
  };
  for (int activity : {0, 1001, 1101, 2101, 2102, 2103, 2104, 2106, 2107, 3001, 3002, 3003, 13101}) {
    for (Way& way : ways) {
      SCOPED_TRACE(std::to_string(activity) + " " + way.name);
      Begin(activity);
      // A failed ASSERT in Begin leaves only Begin, so the test has to stop itself here.
      if (HasFatalFailure()) return;
      way.go();
      ASSERT_TRUE(Home()) << "shut in";
      play.Frames(60);
      for (WindowID id : {WindowID_RewardSimple, WindowID_LevelUp, WindowID_UnlockStage}) WindowUI::CloseWindow(id);
      // The result is ignored, since not every run leads back to this window.
      play.Tap("ChallengeUIPanel/offset/Panel/Button_Close");  // the next step of the ladder
      play.Frames(2);
      EXPECT_EQ(GameLogic::Self(), nullptr);
      EXPECT_FALSE(GameLogic::Paused());
      EXPECT_FALSE(GameLogic::InGame());
      EXPECT_FALSE(Open(WindowID_Mask));
      EXPECT_EQ(State().GetChallenge(), nullptr);
      EXPECT_EQ(State().ActiveID(), 0);
      EXPECT_EQ(State().GetMode(), GameMode::eLevel);
      EXPECT_FALSE(LocalSave::BattleIn_GetIn());
    }
  }
}

}  // namespace
