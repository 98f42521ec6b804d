// The rooms of all runs but the chapters: gold, chests, challenges, dodging, and the tutorial.
#pragma once

#include "modes/room_generate_base.h"

// What the turntable of a chest room holds.
struct EventChest1Proxy {
  static constexpr const char* NAME = "EventChest1Proxy";
  using Transfer = std::vector<std::string>;  // two drops: the small prize's, the large one's
};

engine::Own<RoomGenerateBase> MakeActivityRooms(int mode);  // GameMode; none for another
engine::Own<RoomGenerateBase> MakeGuideRooms();
