// Runs in the real game, without their windows: a test does what the battle window would.
#pragma once

#include "actors/camera_control.h"
#include "battle/entity_manager.h"
#include "core/ask.h"
#include "tests/harness/battle.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"

inline int Monsters() { return GameLogic::Release()->Entity().GetActiveEntityCount(); }

struct Runs : GameTest, core::Answers<battle::Stage> {
  Runs() {
    play.Frames(2);
    WindowUI::CloseWindow(WindowID_Main);
  }
  void Begin() {
    ASSERT_TRUE(GameLogic::Release()->Mode().Init());
    if (CameraControlM* camera = CameraControlM::Instance()) camera->PlayStartAnimate();
    ASSERT_TRUE(play.Until(200, [] { return GameLogic::Release()->Game().roomState == RoomState::Runing; }));
  }
  // The mode goes into the state first, because Begin() goes straight on to Init and then waits
  // for the room to run.
  void Begin(int mode, BattleSource source = BattleSource::eWorld) {
    State().SetMode(mode, source);
    Begin();
  }
  void Leave() {
    GameLogic::SetGameState(GameLogic::EGameState::Over);
    GameLogic::Release()->Release();
    State().PutBack();
    play.Frames(2);
  }

  // The list is copied, so the loop keeps to its own even if a hit changes what the manager holds.
  // Empty places in it are skipped.
  void Kill() {
    auto all = GameLogic::Release()->Entity().GetEntities();
    for (auto& one : all) {
      if (one) GameLogic::SendHit_Body(one.get(), &Hero(), -1'000'000'000);
    }
  }
  // What is left of those that split, too.
  void KillAll() {
    // Ten frames between the rounds let new ones appear before the next count. After 20 rounds,
    // 200 frames, it gives up and the check below fails.
    for (int i = 0; i < 20 && Monsters() > 0; ++i) {
      Kill();
      play.Frames(10);
    }
    EXPECT_EQ(Monsters(), 0);
  }
  // Walks into the far wall, where the door is.
  void GoOn() {
    const RunRoom room = *Rooms().GetRoom(Rooms().GetCurrentRoomID());
    int layer = State().GetLayer();
    // With playery() at 10, z goes from -13 to -4 in steps of 0.1, one frame each.
    for (float z = -room.playery() - 3; z < -room.playery() + 6; z += 0.1f) {
      Hero().SetPosition({0, 0, z});
      play.Frames(1);
      // The layer is compared too, so a next layer whose room has the same id also ends the walk.
      if (Rooms().GetCurrentRoomID() != room.RoomID || State().GetLayer() != layer) break;
    }
    play.Frames(10);
  }
};
