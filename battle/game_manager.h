// Where a battle stands: the state of its room, and the stick that moves its hero.
#pragma once

#include "engine/callback.h"
#include "engine/object.h"

// Where the room stands.
enum class RoomState { Invalid, Wait, Runing, Throughing, Boss, Over };

class GameManager : public engine::Live {
 public:
  RoomState roomState = RoomState::Invalid;
  void SetRunning() { roomState = RoomState::Runing; }

  engine::Object* MoveJoy() const;  // none in a mode without one
  void ShowJoy(bool show);
  void RemoveJoy();
  void JoyEnable(bool enable);  // whether the hero hears its sticks; one that is held is let go
  void EndGame();

  engine::CallbackList<void()> OnGotoNextRoom;  // the hero has come into it
};

namespace GameNode {
void DestroyMonsterNode();  // the room is left; the next monsters hang on a new one
}
