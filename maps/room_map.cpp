/*
 * Builds the grids of a room from one layer and answers questions about its cells and distances.
 * Read spreads goods over the cells they cover, turns tiles into walls, and derives from those the
 * grid for summoning and both path searches; the danger grid comes from the tiles. The grids share
 * one size, which lets Free index without a check. ReadWave replaces only tile values, so walls
 * and goods remain those of the last Read.
 */
#include "maps/room_map.h"

#include <limits>

#include "core/chance.h"
#include "core/error_reports.h"
#include "engine/numbers.h"
#include "tables/goods.h"
#include "tables/model.h"

void RoomMap::Clear() { Read({}, GoodsRows()); }

void RoomMap::Read(const CellGrid<int>& layer, const GoodsRows& rows) {
  int width = layer.Width(), height = layer.Height();
  tiledata_ = layer;
  CellGrid<int> real = layer;  // with what covers several cells spread over them
  goods_ = CellGrid<TMXGoodsData>(width, height);
  // Goods reach to the right and up from their cell: in this order nothing that was spread is visited again.
  for (int y = 0; y < height; ++y) {
    for (int x = width - 1; x >= 0; --x) {
      Cell at{x, y};
      int value = real[at];
      auto id = TileMap2Goods.Find(value);
      if (!id) continue;
      goods_[at] = {};
      goods_[at].GoodsID = *id;
      MapGoodType kind = GetGoodType(*id);
      if (kind != MapGoodType::Goods && kind != MapGoodType::Event) continue;
      const TableTool::Goods_goods* row = rows.GetBeanById(*id);
      if (!row) {
        SdkManager::Bugly_Report("MapCreator_Rect.initRoomRealRectGoods", "goods is null " + std::to_string(*id));
        continue;
      }
      goods_[at].Init(row->GoodsType);
      // Goods of 2 by 2 at (3, 5) cover columns 3 to 4 and rows 4 to 5, none of which is still to
      // be visited.
      real.ForEach({x, y - row->SizeY + 1}, {x + row->SizeX - 1, y}, [&](Cell c) {
        real[c] = value;
        goods_[c].Init(row->GoodsType);
      });
    }
  }
  // A tile that no set has blocks: nobody knows what it is.
  real.ForEach([&](Cell c) {
    // Until here real holds tile values; known tiles now become their goods id, or 0 where they do
    // not block.
    if (auto id = TileMap2Goods.Find(real[c])) real[c] = MapGoods::Blocks(*id) ? *id : 0;
  });
  mCallRect_ = findpathRect_ = std::move(real);
  path_.Init(findpathRect_);
  CellGrid<int> narrow = findpathRect_;
  auto stops = [&](Cell c) {
    return !findpathRect_.Has(c) || findpathRect_[c] == MapGoods::Water || MapGoods::IsHigh(findpathRect_[c]);
  };
  // Reads findpathRect_ but marks narrow, so a closed gap does not close its neighbours in turn.
  // The room's edge counts as an obstacle here.
  narrow.ForEach([&](Cell c) {
    if ((stops(c - Cell{1, 0}) && stops(c + Cell{1, 0})) || (stops(c - Cell{0, 1}) && stops(c + Cell{0, 1})))
      narrow[c] = 1;
  });
  broadPath_.Init(narrow);
  CellGrid<int> lies = tiledata_;  // monsters walk away from where they stand first
  for (Cell c : GetCreatePositionList()) lies[c] = 0;
  danger_.BombRun_Init(lies);
}

void RoomMap::ReadWave(const CellGrid<int>& layer) {
  tiledata_.ForEach([&](Cell c) { tiledata_[c] = layer.At(c, 0); });
}

bool RoomMap::HasWayOut(Cell from) const {
  Cell door{Width() / 2, 0};
  if (!IsValid(from) || !Free(from) || !Free(door)) return false;
  // Searching writes to the nodes, so this const method works on a copy. The way from the door to
  // itself is empty, hence the separate test.
  return from == door || !FindPath(path_).FindingPath(from, door).empty();
}

// Rounds to the nearest cell by its first decimal; never away from zero below it.
static int ToCell(float value, int count) {
  // The clamp keeps ten times the value within int. 2.5 gives 2 plus 1, since 25 % 10 is above 4,
  // while 2.4 gives 2. With a count of 0 the result is 0.
  value = std::clamp(value, -1e6f, 1e6f);
  int cell = engine::ToInt(value) + (engine::ToInt(value * 10) % 10 > 4);
  return std::max(std::min(cell, count - 1), 0);
}

Cell RoomMap::GetRoomXY(Vec3 position) const {
  // The reverse of GetWorldPosition: rows grow as z falls, so with an offset of 5 a z of -2.46
  // means row 7. Positions outside the room land on its edge cells.
  return {ToCell(position.x - CombineOffset.x, Width()), ToCell(CombineOffset.y + position.z / -kDepth, Height())};
}
Cell RoomMap::GetRoomXYInside(Vec3 position) const {
  Cell at = GetRoomXY(position);
  return {std::max(std::min(at.x, Width() - 1), 1), std::max(std::min(at.y, Height() - 1), 1)};
}
engine::Vec3 RoomMap::GetInside(Vec3 position) const {
  return Width() ? GetWorldPosition(GetRoomXYInside(position)) : position;
}

float RoomMap::ToOuterWall(Vec3 position, Vec3 way) const {
  if (!Width()) return std::numeric_limits<float>::infinity();
  Vec3 half{0.5f, 0, kDepth / 2}, far = GetWorldPosition({Width() - 1, 0}) + half;
  Vec3 near = GetWorldPosition({0, Height() - 1}) - half;
  auto along = [](float at, float least, float most, float step) {
    if (at < least || at > most) return -std::max(least - at, at - most);
    // Counts multiples of the step, not plain length: from 3 to a wall at 10.5 it is 7.5 for step
    // 1 and 3.75 for step 2. Without a step on this axis the other one decides.
    return step > 0 ? (most - at) / step : step < 0 ? (least - at) / step : std::numeric_limits<float>::infinity();
  };
  return std::min(along(position.x, near.x, far.x, way.x), along(position.z, near.z, far.z, way.z));
}

int RoomMap::GetGoodID(Cell c) const {
  int value = tiledata_.At(c, 0), tile = TileSet::TileOf(value);
  int id = TileMap2Goods.Find(value).value_or(0);
  // A tile that no set has answers with its own number, 6 for value 7; empty cells and those
  // outside give -1.
  return id >= 1 ? id : tile;
}

bool RoomMap::IsEmpty(Cell c) const { return goods_.Has(c) && goods_[c].IsEmpty(); }

bool RoomMap::GetStage3MiddleWater() const {
  bool water = false;
  findpathRect_.ForEach({Width() / 2 - 1, 0}, {Width() / 2 + 1, Height() - 1},
                        [&](Cell c) { water |= findpathRect_[c] == MapGoods::Water; });
  return water;
}

engine::Vec3 RoomMap::RandomPositionRange(Vec3 position, int range) const {
  Cell at = GetRoomXY(position);
  int x = GameLogic::Random(at.x - range, at.x + range), y = GameLogic::Random(at.y - range, at.y + range);
  // The draw may fall outside the room and is pulled back: with a width of 11, column 0 becomes 2
  // and column 10 becomes 9.
  return GetWorldPosition({std::max(std::min(x, Width() - 2), 2), std::max(std::min(y, Height() - 2), 2)});
}

Cell RoomMap::ExcuteRelativeDirection(Cell from, Cell to, bool fly) const {
  if (from.x != to.x && from.y != to.y) return {};
  // Only cells between the two ends can block. For fliers, or when an end lies outside the room,
  // nothing is tested.
  if (IsValid(from) && IsValid(to) && !fly) {
    bool blocked = false;
    findpathRect_.ForEach({std::min(from.x, to.x), std::min(from.y, to.y)},
                          {std::max(from.x, to.x), std::max(from.y, to.y)},
                          [&](Cell c) { blocked |= c != from && c != to && !Free(c); });
    if (blocked) return {};
  }
  if (from.x == to.x) return {0, from.y < to.y ? -1 : 1};  // further down is nearer
  return {from.x < to.x ? 1 : -1, 0};
}
