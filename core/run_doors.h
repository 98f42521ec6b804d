// What the rules ask of the run. How doors work: ask.h.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "core/ask.h"

namespace core {

class BattleState {
 public:
  virtual bool InGame() const { return false; }  // a battle is shown
  virtual bool Paused() const { return false; }
  virtual std::shared_ptr<void> HoldTime() { return {}; }
  virtual bool Challenge() const { return false; }  // a run from the wanted board
};

// The run that is being played or chosen, and its current map.
class RunState {
 public:
  virtual bool Challenge_ismainchallenge() const { return false; }  // a challenge entered from the main screen
  virtual int GetMode() const { return 1001; }                      // GameMode; 1001 is a chapter run
  virtual int Level_CurrentStage() const { return 1; }              // the chapter chosen for chapter runs
  virtual void SetLevel_CurrentStage(int) {}
  virtual void InitState() {}                         // chooses the player's highest chapter when none was ever chosen
  virtual int ActiveID() const { return 0; }          // activity table row; 0 outside activities
  virtual int GetLayer() const { return 0; }          // the room the hero has reached
  virtual bool HasRooms() const { return false; }     // a battle has begun to make its rooms
  virtual int GetCurrentRoomID() const { return 0; }  // 0 in the start room
  virtual std::vector<std::string> GetMapAttributes() const { return {}; }  // "HPAdd% + 20"
  virtual int64_t GetMapStandardDefence() const { return 0; }
};

// Lists of things that are given as one.
class GiftLists {
 public:
  struct Gift {
    int EquipID = 0, Count = 0;
  };
  virtual std::vector<Gift> giftX() const { return {}; }  // one of them lies beside what a wanted boss drops
};

}  // namespace core

namespace GameLogic {
inline bool InGame() { return core::Ask<core::BattleState>().InGame(); }
inline bool Paused() { return core::Ask<core::BattleState>().Paused(); }
// The fight is paused until everybody who holds time has let it go. Windows keep this in their `whileOpen`.
[[nodiscard]] inline std::shared_ptr<void> HoldTime() { return core::Ask<core::BattleState>().HoldTime(); }
inline bool Challenge() { return core::Ask<core::BattleState>().Challenge(); }
}  // namespace GameLogic
