// The rooms of a chapter: their maps from its tables, a shop that may stand behind a door, and in some chapters waves.
// Also the run of the wanted board: the entrance and one boss.
#pragma once

#include "modes/room_generate_base.h"

class RoomGenerateLevel : public RoomGenerateBase {
 protected:
  const char* Name() const override { return "RoomGenerateLevel"; }
  void OnStartGame() override;
  void OnStartGameEnd() override;
  std::string OnGetTmxID(int roomid) override;
  void OnEnterDoorAfter() override { room_update(); }
  void OnOpenDoor() override;
  bool IsLastRoom() override { return GetCurrentRoomID() >= maxRoomID_; }

 private:
  void room_update();

  bool bShowMysticShop_ = false;  // it has stood in a room of this run
  int bossdeadecentid_ = -1;      // the room whose shop has been drawn
};
