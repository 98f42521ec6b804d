/*
 * Sorts goods ids and goods types into kinds by ranges of numbers, and map names by a single
 * letter.
 */
#include "maps/goods_kinds.h"

MapGoodType GetGoodType(int id) {
  if (id >= 1 && id <= 1999) return MapGoodType::Goods;
  if (id >= 2009 && id <= 2015) return MapGoodType::Goods;
  if (id >= 3000 && id <= 4999) return MapGoodType::Soldier;
  if (id >= 5000 && id <= 5999) return MapGoodType::Boss;
  if (id >= 8000 && id <= 8999) return MapGoodType::Tower;
  // Ids in the gaps are Empty, among them the moving traps 2001 to 2008 and 9000 itself, since
  // events begin at 9001.
  return id > 9000 ? MapGoodType::Event : MapGoodType::Empty;
}

void TMXGoodsData::Init(int type) {
  Type = type;
  // From 900 on, ParentType keeps the value it had.
  if (type < 900) {
    ParentType = type < 100   ? Obstacle_GroundUp
                 : type < 200 ? Obstacle_GroundDown
                 : type < 300 ? Through_Trap
                 : type < 400 ? Food
                              : Equip;
  }
}

RoomType CheckTmxID(std::string_view tmxid) {
  // Shorter names have no seventh letter and make a normal room.
  char kind = tmxid.size() < 7 ? ' ' : tmxid[6];
  return kind == 'B' ? RoomType::eBoss : kind == 'E' ? RoomType::eEvent : RoomType::eNormal;
}
