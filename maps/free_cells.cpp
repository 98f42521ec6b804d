// Free cells and places of a room.
#include "core/chance.h"
#include "maps/room_map.h"

namespace {

// Draws that may go on for ever in a full room stop after so many; then a scan decides.
constexpr int kDraws = 200;

constexpr Cell Square(int size) { return {size, size}; }

}  // namespace

template <class Fits>
RoomMap::List RoomMap::Collect(Cell from, Cell to, Fits&& fits) const {
  // list_ is shared: it is refilled here and returned by reference, so the next question
  // overwrites what a caller still holds. Copy the cells to keep them longer.
  list_.clear();
  tiledata_.ForEach(from, to, [&](Cell c) {
    if (fits(c)) list_.push_back(c);
  });
  return list_;
}

// Appends without clearing, so callers empty list_ first and may then gather several rings. rects
// decides what is free: walls alone block, or kept cells as well.
void RoomMap::AddRing(const CellGrid<int>& rects, Cell centre, int size) const {
  rects.ForEach(centre - Square(size), centre + Square(size), [&](Cell c) {
    if (Ring(c, centre) == size && rects[c] == 0) list_.push_back(c);
  });
}

engine::Vec3 RoomMap::OneOf(List cells, Vec3 otherwise) const {
  return cells.empty() ? otherwise : GetWorldPosition(cells[size_t(GameLogic::Random(0, int(cells.size())))]);
}

RoomMap::List RoomMap::GetCreatePositionList() const {
  return Collect({}, {Width(), Height()}, [&](Cell c) {
    if (tiledata_[c] <= 0) return false;
    MapGoodType kind = GetGoodType(GetGoodID(c));
    return kind == MapGoodType::Soldier || kind == MapGoodType::Boss || kind == MapGoodType::Tower;
  });
}

RoomMap::List RoomMap::GetRoundEmpty(Vec3 position, int size) const {
  Cell at = GetRoomXY(position);
  return Collect(at - Square(size), at + Square(size), [&](Cell c) { return Free(c); });
}
RoomMap::List RoomMap::GetRoundFly(Vec3 position, int size) const {
  Cell at = GetRoomXY(position);
  return Collect(at - Square(size), at + Square(size), [&](Cell c) { return !MapGoods::IsHigh(findpathRect_[c]); });
}
RoomMap::List RoomMap::GetRoundSideEmpty(Vec3 position, int size) const {
  list_.clear();
  AddRing(findpathRect_, GetRoomXY(position), size);
  return list_;
}
RoomMap::List RoomMap::GetHorizontalEmpty(Vec3 position) const {
  int row = GetRoomXY(position).y;
  return Collect({0, row}, {Width(), row}, [&](Cell c) { return Free(c); });
}
RoomMap::List RoomMap::GetVerticalEmpty(Vec3 position) const {
  int column = GetRoomXY(position).x;
  return Collect({column, 0}, {column, Height()}, [&](Cell c) { return Free(c); });
}

// found stays as it was when the answer is false, which GetNearEmptyList relies on. Of equally
// near cells the first visited wins, since a later one has to need fewer steps.
bool RoomMap::GetNearestEmpty(Cell centre, int size, Cell& found) const {
  int nearest = -1;
  tiledata_.ForEach(centre - Square(size), centre + Square(size), [&](Cell c) {
    if (Ring(c, centre) < size || !IsEmpty(c) || (nearest >= 0 && Steps(c, centre) >= nearest)) return;
    nearest = Steps(c, centre);
    found = c;
  });
  return nearest >= 0;
}

RoomMap::List RoomMap::GetNearEmptyList(Vec3 position, Cell& centre, int radius) const {
  Cell at = GetRoomXY(position);
  centre = at;
  // The condition does the work: the search moves outward until an empty cell turns up or size
  // passes 20. Failing that, centre remains the asker's own cell.
  for (int size = 0; size <= 20 && !GetNearestEmpty(at, size, centre); ++size) {
  }
  for (radius = std::max(radius, 0);; ++radius) {
    List cells = Collect(centre - Square(radius), centre + Square(radius), [&](Cell c) { return IsEmpty(c); });
    // A radius as long as the room's longer side covers every cell, so a list still empty then is
    // returned instead of looping for ever.
    if (!cells.empty() || radius >= std::max(Width(), Height())) return cells;
  }
}

engine::Vec3 RoomMap::GetFree(Vec3 position, float radius) const {
  if (!Width()) return position;
  Cell free{};
  GetNearEmptyList(position, free, 0);
  // Two opposite diagonals test all four walls, so the smaller result is the distance to the
  // nearest one, below 0 for who is behind it. At exactly 0.5 from a wall with radius 0.5, the
  // place is moved to a cell's middle.
  bool apart = std::min(ToOuterWall(position, {1, 0, 1}), ToOuterWall(position, {-1, 0, -1})) > radius;
  return apart && free == GetRoomXY(position) ? position : GetWorldPosition(free);
}

engine::Vec3 RoomMap::RandomItem(Vec3 position, int range) const {
  // A failed try leaves list_ empty and a hit leaves its cells there for the draw below. With
  // range 3 this tries 3 to 12, and then 13 follows; if that is empty too, position comes back
  // unchanged.
  for (int i = 0; i < 10 && GetRoundEmpty(position, range + i).empty(); ++i) {
  }
  return OneOf(list_.empty() ? GetRoundEmpty(position, range + 10) : list_, position);
}
engine::Vec3 RoomMap::RandomFly(Vec3 position, int range) const {
  for (int i = 0; i < 10 && GetRoundFly(position, range + i).empty(); ++i) {
  }
  return OneOf(list_.empty() ? GetRoundFly(position, range + 10) : list_, position);
}

engine::Vec3 RoomMap::RandomItemSide(Vec3 position, int range) const {
  return OneOf(GetRoundSideEmpty(position, range), position);
}
Cell RoomMap::RandomItemSide(Vec3 position) const {
  List cells = GetRoundSideEmpty(position, 1);
  return cells.empty() ? GetRoomXY(position) : cells[size_t(GameLogic::Random(0, int(cells.size())))];
}
engine::Vec3 RoomMap::RandomItemSides(Vec3 position, int rangemin, int rangemax) const {
  Cell at = GetRoomXY(position);
  list_.clear();
  for (int size = rangemin; size <= rangemax; ++size) AddRing(findpathRect_, at, size);
  // Widens ring by ring only while nothing is found: with rangemax 4 these are rings 5 to 14.
  // After that RandomPosition decides, which may answer from anywhere in the room.
  for (int more = 1; more <= 10 && list_.empty(); ++more) AddRing(findpathRect_, at, rangemax + more);
  return list_.empty() ? RandomPosition() : OneOf(list_, position);
}

bool RoomMap::RandomItemLine(Vec3 position, bool row, int rangemin, int rangemax, Vec3& place) const {
  Cell at = GetRoomXY(position);
  if (row) {
    GetHorizontalEmpty(position);
  } else {
    GetVerticalEmpty(position);
  }
  // Trims list_ itself, which the call above has just filled; within one row or column the steps
  // are the distance along it.
  std::erase_if(list_, [&](Cell c) { return Steps(c, at) < rangemin || Steps(c, at) > rangemax; });
  place = OneOf(list_, {});
  return !list_.empty();
}

Cell RoomMap::RandomRoomXY() const {
  int x = GameLogic::Random(0, Width()), y = GameLogic::Random(0, Height());
  return {x, y};
}
engine::Vec3 RoomMap::RandomPosition() const {
  // The width test skips the draws when there is no room. The middle is the answer only when the
  // scan finds no empty cell either.
  for (int i = 0; i < kDraws && Width(); ++i) {
    if (Cell c = RandomRoomXY(); IsEmpty(c)) return GetWorldPosition(c);
  }
  Cell middle{Width() / 2, Height() / 2};
  return OneOf(Collect({}, {Width(), Height()}, [&](Cell c) { return IsEmpty(c); }), GetWorldPosition(middle));
}
engine::Vec3 RoomMap::RandomPosition(int area) const {
  if (area < 0 || area > 3) return RandomPosition();
  int w = Width() / 2, h = Height() / 2;
  // An odd area means the right half, and 2 and 3 mean the lower one. With a width of 11, w is 5,
  // so the right half begins at column 5. Whether the cell is free is not checked.
  int x = area % 2 ? GameLogic::Random(w, Width()) : GameLogic::Random(0, w);
  int y = area / 2 ? GameLogic::Random(h, Height()) : GameLogic::Random(0, h);
  return GetWorldPosition({x, y});
}

engine::Vec3 RoomMap::RandomOutPosition() const {
  switch (GameLogic::Random(0, 4)) {
    case 0:
      return GetWorldPosition({0, GameLogic::Random(0, Height())});
    case 1:
      return GetWorldPosition({Width() - 1, GameLogic::Random(0, Height())});
    case 2:
      return GetWorldPosition({GameLogic::Random(0, Width()), 0});
    default:
      return GetWorldPosition({GameLogic::Random(0, Width()), Height() - 1});
  }
}

// `count` places that `draw` gives, none of them twice and none that is in `taken` before. When the draws do not find
// enough, the first others of `all` are taken, and at last some come twice.
template <class Draw>
static std::vector<engine::Vec3> Different(std::vector<engine::Vec3> taken, int count, Draw&& draw,
                                           const std::vector<engine::Vec3>& all) {
  // The taken places stay in the list while others are added, so one search finds both kinds of
  // duplicates: one taken and count 5 make wanted 6. They are cut off again at the end.
  size_t before = taken.size(), wanted = before + size_t(std::max(count, 0));
  auto add = [&](engine::Vec3 place) {
    if (taken.size() < wanted && std::find(taken.begin(), taken.end(), place) == taken.end()) taken.push_back(place);
  };
  for (int i = 0; i < kDraws && taken.size() < wanted; ++i) add(draw());
  if (taken.size() < wanted) std::for_each(all.begin(), all.end(), add);
  while (taken.size() < wanted) taken.push_back(draw());
  taken.erase(taken.begin(), taken.begin() + long(before));
  return taken;
}

std::vector<engine::Vec3> RoomMap::RandomOutPositions() const {
  std::vector<Vec3> edge;
  tiledata_.ForEach([&](Cell c) {
    if (c.x == 0 || c.y == 0 || c.x == Width() - 1 || c.y == Height() - 1) edge.push_back(GetWorldPosition(c));
  });
  // A room of 2 by 3 has only six edge cells, so there one of the seven comes twice.
  return Different(
      {}, 7, [&] { return RandomOutPosition(); }, edge);
}
std::vector<engine::Vec3> RoomMap::GetRoundNotSame(Vec3 position, int range, int count) const {
  std::vector<Vec3> all;
  // Copied out of list_, because each RandomItem drawn below fills it anew. Sorting then puts the
  // nearest first, so those fill up what the draws did not find.
  for (Cell c : GetRoundEmpty(position, range + 10)) all.push_back(GetWorldPosition(c));
  auto distance = [&](Vec3 place) { return (place - position).SquareLength(); };
  std::stable_sort(all.begin(), all.end(), [&](Vec3 a, Vec3 b) { return distance(a) < distance(b); });
  return Different(
      {GetWorldPosition(GetRoomXY(position))}, count, [&] { return RandomItem(position, range); }, all);
}

bool RoomMap::GetCanCall(Vec3 position, int radiusmin, int radiusmax) const {
  list_.clear();
  // Nothing is kept here: the rings are only looked at, and a cell is taken first by
  // RandomCallSide.
  for (int size = radiusmin; size <= radiusmax && list_.empty(); ++size) AddRing(mCallRect_, GetRoomXY(position), size);
  return !list_.empty();
}
bool RoomMap::RandomCallSide(Vec3 position, int range, Vec3& place) {
  list_.clear();
  AddRing(mCallRect_, GetRoomXY(position), range);
  // place is filled on failure too, but that cell is not marked, so others can be given the same
  // one.
  if (list_.empty()) return place = RandomItem(position, range), false;
  Cell cell = list_[size_t(GameLogic::Random(0, int(list_.size())))];
  // From now on AddRing passes over this cell in mCallRect_. Walkers can still cross it, as
  // findpathRect_ is not touched.
  mCallRect_[cell] = 1;
  place = GetWorldPosition(cell);
  return true;
}
// Whoever asks this way asked GetCanCall before; without a place it is the room's middle all the same.
bool RoomMap::RandomCallSide(Vec3 position, int radiusmin, int radiusmax, Vec3& place) {
  for (int size = radiusmin; size <= radiusmax; ++size) {
    if (RandomCallSide(position, size, place)) return true;
  }
  place = {};
  return true;
}
void RoomMap::CallPositionRecover(Vec3 position) {
  // Needs the place that was kept, not where the monster has gone since: whichever cell the
  // position falls in is opened for summoning, even one that a wall blocks.
  if (Cell c = GetRoomXY(position); mCallRect_.Has(c)) mCallRect_[c] = 0;
}
