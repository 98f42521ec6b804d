// A run to try its windows in: the hero stands in the first room of a chapter.
#pragma once

#include "battle/entity_manager.h"
#include "engine/scene.h"
#include "screens/guide/guide_manager.h"
#include "tests/harness/battle.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

struct RunTest : GameTest {
  explicit RunTest(int activity = 0) {  // none: a chapter
    if (activity) {
      BattleModuleData::Get().SetActiveID(activity);
      BattleModuleData::Get().Challenge_UpdateMode(activity);
    }
    Begin();
  }
  void Begin() {
    play.Frames(2);
    WindowUI::GameBegin();
    EXPECT_TRUE(GameLogic::Release()->Mode().Init());
    EXPECT_TRUE(play.Until(300, [] { return GameLogic::Release()->Game().roomState == RoomState::Runing; }));
  }
  ~RunTest() override {
    if (GameLogic::Self()) GameLogic::Release()->Release();
  }
  // Taps twice, as fast as fingers do.
  void Taps(const char* name) {
    EXPECT_TRUE(play.Tap(name)) << name;
    play.Tap(name);
    play.Frames(4);
  }
};

// The same run begun as a player does, by its button.
struct PlayedRun : GameTest {
  PlayedRun() {
    play.Frames(5);
    GuideManager::Get().bBattleNeedGuide = false;
    EXPECT_TRUE(play.BeginRun());
    EXPECT_TRUE(
        play.Until(900, [] { return GameLogic::Self() && !Open(WindowID_BattleLoad) && !GameLogic::Paused(); }));
    play.Frames(100);
  }
};
