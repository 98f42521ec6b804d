// Where a battle stands: the state of its room, and the stick that moves its hero.
#pragma once

#include <memory>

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
  // The hero hears no stick as long as anybody keeps this; one that a finger holds is let go.
  [[nodiscard]] std::shared_ptr<void> HoldStick();
  void UpdateStick();  // who is dead, or is still to meet its boss, hears none either
  void EndGame();

  engine::CallbackList<void()> OnGotoNextRoom;  // the hero has come into it

 private:
  int stickHolds_ = 0;
};

namespace GameNode {
void DestroyMonsterNode();  // the room is left; the next monsters hang on a new one
}
