// What stands in a cell, by its goods id: each kind has a range of numbers.
#pragma once

#include <string_view>

enum class MapGoodType { Empty, Goods, Soldier, Boss, Event, Tower };
MapGoodType GetGoodType(int goodid);

namespace MapGoods {
// Moving traps: where one starts and, in its direction, where it turns.
inline constexpr int TrapUpStart = 2001, TrapUpEnd = 2002, TrapDownStart = 2003, TrapDownEnd = 2004;
inline constexpr int TrapLeftStart = 2005, TrapLeftEnd = 2006, TrapRightStart = 2007, TrapRightEnd = 2008;
inline constexpr int Stone = 1001, Water = 1006, Grass = 1007, Fence = 1008, Wood = 1009;
inline constexpr int LongStone = 1010, Rock = 1011;
// What blocks those who walk.
constexpr bool Blocks(int goodid) { return goodid >= 1001 && goodid <= 1999; }
// What those who fly cross, but do not rest on: no shot would reach them.
constexpr bool IsHigh(int goodid) { return goodid == Stone || (goodid >= Grass && goodid <= Rock); }
}  // namespace MapGoods

// The record of goods that lie in a room; obstacles keep their cells from others.
struct TMXGoodsData {
  enum ParentTypes { None, Obstacle_GroundUp, Obstacle_GroundDown, Through_Trap, Food, Equip };
  int Type = 0;  // Goods_goods::GoodsType
  ParentTypes ParentType = None;
  int GoodsID = 0;

  void Init(int type);
  bool IsEmpty() const { return ParentType != Obstacle_GroundUp && ParentType != Obstacle_GroundDown; }
};

// What kind of room a map makes: its name's seventh letter says so.
enum class RoomType { eInvalid, eNormal, eEvent, eBoss };
constexpr const char* EnumNames(RoomType) { return "eInvalid|eNormal|eEvent|eBoss"; }
RoomType CheckTmxID(std::string_view tmxid);
