// One room, into which one wave comes after the other: the same for both players of a match.
#pragma once

#include "modes/room_generate_base.h"

engine::Own<RoomGenerateBase> MakeMatchRooms();
