// The room that is being played as cells: what stands where, and free places for whoever needs one.
//
//   RoomMap& map = GameLogic::Map();
//   Vec3 place = map.RandomItem(entity.position(), 3);               // free, and near
//   auto way = map.FindingPath(position(), hero.position());         // cells to walk, one by one
//
// Three meanings of free: nobody who walks is blocked (path-free: stone, water and fences block); no obstacle lies
// there (empty: IsEmpty); path-free and not promised to a monster that is being summoned. Cells are visited column by
// column. Before the first room there are no cells: places answer where one asked from, lists are empty.
//
// The lists that are returned by reference last until the next question.
#pragma once

#include <limits>

#include "engine/math.h"
#include "maps/danger_grid.h"
#include "maps/find_path.h"
#include "maps/goods_kinds.h"
#include "maps/map_text.h"

namespace TableTool {
struct Goods_goods;
template <class T>
class LocalModel;
}  // namespace TableTool

class RoomMap {
 public:
  using Vec3 = engine::Vec3;
  using List = const std::vector<Cell>&;
  using GoodsRows = TableTool::LocalModel<TableTool::Goods_goods>;
  static constexpr float kDepth = 1.23f;  // of a cell; it is 1 wide

  RoomMap() = default;
  RoomMap(const RoomMap&) = delete;
  RoomMap& operator=(const RoomMap&) = delete;

  // --- reading a room ---
  TileSet TileMap2Goods;
  engine::Vec2 CombineOffset;                              // where cell (0, 0) lies, in cells
  float FarEdge = std::numeric_limits<float>::infinity();  // the depth at which the room ends, for the camera
  void Read(const CellGrid<int>& layer, const GoodsRows& rows);
  // Another wave: only what GetGoodID tells changes. One of another size is cut or filled up.
  void ReadWave(const CellGrid<int>& layer);
  void Clear();
  bool HasWayOut(Cell from) const;  // whoever stands there can walk to the door, in the middle of the far edge

  // --- cells and places ---
  int Width() const { return tiledata_.Width(); }
  int Height() const { return tiledata_.Height(); }
  Cell GetRoomXY(Vec3 position) const;        // the nearest one of the room
  Cell GetRoomXYInside(Vec3 position) const;  // the same, but never in column 0 or row 0
  Vec3 GetWorldPosition(Cell c) const {
    return {CombineOffset.x + float(c.x), 0, (CombineOffset.y - float(c.y)) * kDepth};
  }
  Vec3 GetWorldPositionUnscale(Cell c) const { return {CombineOffset.x + float(c.x), 0, CombineOffset.y - float(c.y)}; }
  Vec3 GetInside(Vec3 position) const;  // the middle of the cell inside
  // There, or in the middle of the nearest empty cell: nobody so large is to begin in a stone, in a wall or behind it.
  Vec3 GetFree(Vec3 position, float radius = 0) const;
  // So far can one go that way from there until the outer wall: below 0 for who is behind it.
  float ToOuterWall(Vec3 position, Vec3 way) const;

  // --- what is there ---
  const CellGrid<int>& GetRects() const { return tiledata_; }
  const CellGrid<int>& GetFindPathRect() const { return findpathRect_; }  // 0: free
  int GetGoodID(Cell c) const;
  int GetGoodID(int x, int y) const { return GetGoodID(Cell{x, y}); }
  bool IsValid(Cell c) const { return tiledata_.Has(c); }
  bool IsValid(int x, int y) const { return IsValid(Cell{x, y}); }
  bool IsEmpty(Cell c) const;
  bool IsEmpty(int x, int y) const { return IsEmpty(Cell{x, y}); }
  bool IsWater(Cell c) const { return GetGoodID(c) == MapGoods::Water; }
  bool GetStage3MiddleWater() const;   // in the three middle columns
  List GetCreatePositionList() const;  // cells of monsters, bosses and towers

  // --- free cells ---
  List GetRoundEmpty(Vec3 position, int size) const;               // path-free ones of a square, so many to each side
  List GetRoundFly(Vec3 position, int size) const;                 // water is free for those who fly
  List GetRoundSideEmpty(Vec3 position, int size) const;           // path-free, exactly so far away
  List GetHorizontalEmpty(Vec3 position) const;                    // path-free ones of its row,
  List GetVerticalEmpty(Vec3 position) const;                      // of its column
  bool GetNearestEmpty(Cell centre, int size, Cell& found) const;  // at least so far away in one direction
  List GetNearEmptyList(Vec3 position, Cell& centre, int radius) const;  // empty ones around the nearest empty one

  // --- free places, drawn ---
  Vec3 RandomItem(Vec3 position, int range) const;      // path-free; looks up to 10 cells further, then stays
  Vec3 RandomFly(Vec3 position, int range) const;       // the same for those who fly
  Vec3 RandomItemSide(Vec3 position, int range) const;  // exactly so far away, or stays
  Cell RandomItemSide(Vec3 position) const;             // beside it
  Vec3 RandomItemSides(Vec3 position, int rangemin, int rangemax) const;
  // In its row or its column, so many steps away. None: false, and no place.
  bool RandomItemLine(Vec3 position, bool row, int rangemin, int rangemax, Vec3& place) const;
  Cell RandomRoomXY() const;            // any cell
  Vec3 RandomPosition() const;          // an empty one
  Vec3 RandomPosition(int area) const;  // any one of a quarter: upper left, upper right, lower left, lower right
  Vec3 RandomOutPosition() const;       // at the edge
  std::vector<Vec3> RandomOutPositions() const;  // seven different ones
  Vec3 RandomPositionRange(Vec3 position, int range) const;
  std::vector<Vec3> GetRoundNotSame(Vec3 position, int range, int count) const;  // different ones, not its own

  // --- places for the summoned: kept for them until they are gone ---
  bool GetCanCall(Vec3 position, int radiusmin, int radiusmax) const;
  bool RandomCallSide(Vec3 position, int range, Vec3& place);  // false: none was kept
  bool RandomCallSide(Vec3 position, int radiusmin, int radiusmax, Vec3& place);
  void CallPositionRecover(Vec3 position);

  // --- ways ---
  std::vector<Cell> FindingPath(Vec3 start, Vec3 end) { return path_.FindingPath(GetRoomXY(start), GetRoomXY(end)); }
  // Who is broader than a cell does not fit between two obstacles with one cell between them: around those, if one can.
  void FindingPath(Vec3 start, Vec3 end, std::vector<Cell>& way, bool broad = false) {
    if (broad) broadPath_.FindingPath(GetRoomXY(start), GetRoomXY(end), way);
    if (!broad || way.empty()) path_.FindingPath(GetRoomXY(start), GetRoomXY(end), way);
  }
  // The way in x and z from one cell to another of its row or column; (0, 0) when there is none or something blocks it.
  Cell ExcuteRelativeDirection(Cell from, Cell to, bool fly) const;
  DangerGrid& BombRun() { return danger_; }

 private:
  template <class Fits>
  List Collect(Cell from, Cell to, Fits&& fits) const;
  void AddRing(const CellGrid<int>& rects, Cell centre, int size) const;  // to list_
  Vec3 OneOf(List cells, Vec3 otherwise) const;
  bool Free(Cell c) const { return findpathRect_[c] == 0; }

  CellGrid<int> tiledata_;      // of the layer that was read last
  CellGrid<int> findpathRect_;  // of the base layer, like all that follow
  CellGrid<int> mCallRect_;
  CellGrid<TMXGoodsData> goods_;
  FindPath path_, broadPath_;
  DangerGrid danger_{*this};
  mutable std::vector<Cell> list_;
};
