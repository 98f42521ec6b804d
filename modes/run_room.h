// One room of a run: which map it has, and how large it is.
#pragma once

#include <string>

#include "maps/goods_kinds.h"

struct RunRoom {
  int RoomID = 0;       // its number; 0 is the entrance
  int ResourcesID = 1;  // which room object fits it: 1 long, 2 middle, 3 short
  int RoomHeight = 21;  // rows
  std::string TMXID{};
  ::RoomType RoomType = ::RoomType::eNormal;

  bool IsBossRoom() const { return RoomType == ::RoomType::eBoss; }
  float playery() const { return float(-RoomHeight) * 0.5f - 1; }  // where the hero starts in depth
};
