// The rooms of all runs but the chapters: gold, chests, challenges, dodging, and the tutorial.
#pragma once

#include "modes/room_generate_base.h"

engine::Own<RoomGenerateBase> MakeActivityRooms(int mode);  // GameMode; none for another
engine::Own<RoomGenerateBase> MakeGuideRooms();
