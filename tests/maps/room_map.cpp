// Free places, ways and danger in a room that is drawn here: # stone, ~ water, M monster, R a rock of 2 x 2 cells (at
// its lower left), ? a tile that nobody knows.
#include "maps/room_map.h"

#include <sstream>

#include "core/error_reports.h"
#include "engine/random.h"
#include "tables/csv.h"
#include "tables/goods.h"

// Lets a failed check print the cell as its two numbers.
static std::ostream& operator<<(std::ostream& out, Cell c) { return out << "(" << c.x << ", " << c.y << ")"; }

namespace {

using engine::Vec3;
using Cells = std::vector<Cell>;

// Each test starts with an undrawn map, a table of four goods and a random source with a fixed
// seed, so that a failure by chance can be repeated. The map is declared after the goods it reads
// and so is destroyed before them.
struct Room : testing::Test {
  engine::Random random;
  core::CaughtReports reports;
  TableTool::LocalModel<TableTool::Goods_goods> goods;
  RoomMap map;

  Room() {
    random.Seed(1);
    EXPECT_TRUE(TableTool::ReadCsv(
                    {{"goods", "GoodID,GoodsType,SizeX,SizeY\n1001,1,1,1\n1006,101,1,1\n1007,1,1,1\n1011,1,2,2\n"}},
                    nullptr, goods)
                    .empty());
    goods.ArrangeBeans();
    // Tiles and goods share their numbers here. 3001 has no row in the goods table: it is the
    // monster.
    for (int id : {1001, 1006, 1007, 1011, 3001}) map.TileMap2Goods.Add(id, id);
  }
  // Takes the width from the first row, so there must be one, and no later row may be shorter.
  // Rows are split at white space.
  void Draw(const std::string& text) {
    std::istringstream lines(text);
    std::vector<std::string> rows;
    for (std::string row; lines >> row;) rows.push_back(row);
    CellGrid<int> cells(int(rows[0].size()), int(rows.size()));
    cells.ForEach([&](Cell c) {
      char letter = rows[size_t(c.y)][size_t(c.x)];
      // Each number is one more than the tile it means: 1012 is read as 1011, the rock, and 778 as
      // 777, which has no goods. Any other letter, such as the dot, leaves the cell empty.
      cells[c] = letter == '#'   ? 1002
                 : letter == '~' ? 1007
                 : letter == 'Y' ? 1008
                 : letter == 'R' ? 1012
                 : letter == 'M' ? 3002
                 : letter == '?' ? 778
                                 : 0;
    });
    map.CombineOffset = {};
    map.Read(cells, goods);
  }
  Vec3 At(int x, int y) { return map.GetWorldPosition({x, y}); }
  Cell CellOf(Vec3 place) { return map.GetRoomXY(place); }
};

TEST_F(Room, GoodsBlockWhatTheyCover) {
  Draw(
      ".....\n"
      "..R..\n"
      "~M..?\n");
  EXPECT_EQ(map.GetGoodID(2, 1), 1011);
  EXPECT_EQ(map.GetGoodID(4, 2), 777) << "a tile of no set is its own id";
  // The rock at (2, 1) reaches one cell to the right and one up, and up is the smaller y.
  for (Cell c : {Cell{2, 1}, {3, 1}, {2, 0}, {3, 0}}) EXPECT_FALSE(map.IsEmpty(c)) << c;
  EXPECT_TRUE(map.IsEmpty(1, 1));
  EXPECT_TRUE(map.IsEmpty(1, 2)) << "monsters do not block";
  EXPECT_FALSE(map.IsEmpty(9, 9));
  EXPECT_NE((map.GetFindPathRect()[{4, 2}]), 0) << "but what nobody knows does";
  // Of the nine cells from (0, 0) to (2, 2), two are rock and one is water. The other six come
  // column by column, the middle included.
  EXPECT_EQ(map.GetRoundEmpty(At(1, 1), 1), (Cells{{0, 0}, {0, 1}, {1, 0}, {1, 1}, {1, 2}, {2, 2}}));
  EXPECT_EQ(map.GetCreatePositionList(), Cells({{1, 2}}));
  Draw("#~Y.");
  EXPECT_EQ(map.GetRoundFly(At(1, 0), 2), Cells({{1, 0}, {3, 0}})) << "over water, not over stones and grass";
}

TEST_F(Room, CellsAndPlaces) {
  Draw("...\n...\n...\n...\n");
  // Set after Draw, which puts the offset back to zero. A cell is 1 wide and 1.23 deep around its
  // place, so column 0 runs from -5.5 to -4.5. z falls as y grows: row 0 lies at 7 * 1.23 = 8.61
  // and row 3 at 4 * 1.23 = 4.92.
  map.CombineOffset = {-5, 7};
  EXPECT_EQ(map.GetWorldPosition({0, 0}), (Vec3{-5, 0, 7 * 1.23f}));
  EXPECT_EQ(CellOf({-4.55f, 0, 8.61f}).x, 0);
  EXPECT_EQ(CellOf({-4.5f, 0, 8.61f}).x, 1);
  // A place far outside falls to the nearest cell at the edge, and one that is no number to the
  // first cell, so the answer is still a cell of the room.
  EXPECT_EQ(CellOf({-1e9f, 0, -1e9f}), (Cell{0, 3}));
  EXPECT_EQ(CellOf({NAN, 0, INFINITY}), (Cell{0, 0}));
  EXPECT_EQ(map.GetRoomXYInside({-50, 0, 50}), (Cell{1, 1}));
  // The cells lie between -5.5 and -2.5, and between 4.305 and 9.225.
  EXPECT_FLOAT_EQ(map.ToOuterWall({-4.5f, 0, 6}, {2, 0, 1}), 1);
  // 5.305 - 4.305 = 1. The answer counts lengths of the given direction, not world units: in the
  // check above, the right wall is 2 away and one step of (2, 0, 1) gets there.
  EXPECT_NEAR(map.ToOuterWall({-4.5f, 0, 5.305f}, {0, 0, -1}), 1, 1e-5);
  // -7 lies 1.5 outside the wall at -5.5, and the minus sign tells that it is outside.
  EXPECT_FLOAT_EQ(map.ToOuterWall({-7, 0, 6}, {1, 0, 0}), -1.5f);
  for (Vec3 fits : {Vec3{-5, 0, 6}, Vec3{-2.9f, 0, 5}}) EXPECT_EQ(map.GetFree(fits, 0.3f), fits);
  // The first is only 0.2 from the wall at -5.5, less than the radius of 0.3; the second lies
  // beyond 9.225. Both are put in the middle of the cell, not just moved far enough to fit.
  for (Vec3 behind : {Vec3{-5.3f, 0, 8.5f}, Vec3{-5, 0, 11}}) {
    EXPECT_EQ(map.GetFree(behind, 0.3f), map.GetWorldPosition({0, 0}));
  }
  Draw("..#\n");
  EXPECT_EQ(map.GetFree(At(2, 0)), At(1, 0)) << "nor in a stone";
}

TEST_F(Room, TheNearestEmptyCell) {
  Draw(
      "#########\n#########\n#########\n#########\n"
      "###.#####\n#########\n#########\n######.##\n");
  Cell found;
  ASSERT_TRUE(map.GetNearestEmpty({5, 5}, 2, found));
  // From (5, 5) it is 2 + 1 steps to (3, 4) and 1 + 2 to (6, 7), and the tie goes to the upper
  // one.
  EXPECT_EQ(found, (Cell{3, 4})) << "both are 3 steps away";
  EXPECT_FALSE(map.GetNearestEmpty({5, 5}, 3, found));
  EXPECT_EQ(map.GetNearEmptyList(At(5, 5), found, 1), Cells({{3, 4}}));
  Draw("##\n##\n");
  EXPECT_TRUE(map.GetNearEmptyList(At(0, 0), found, 1).empty()) << "and it ends";
}

TEST_F(Room, DrawnPlacesKeepTheirRules) {
  Draw(".......\n.......\n..##...\n..#M...\n...#...\n.......\n.......\n");
  // Chance picks the places, so the rules are checked over many draws.
  for (int i = 0; i < 100; ++i) {
    Vec3 place;
    ASSERT_TRUE(map.RandomItemLine(At(3, 3), true, 2, 3, place));
    EXPECT_EQ(CellOf(place).y, 3);
    EXPECT_GE(Steps(CellOf(place), {3, 3}), 2);
    EXPECT_EQ(Ring(CellOf(map.RandomItemSides(At(3, 3), 3, 3)), {3, 3}), 3);
    EXPECT_TRUE(map.IsEmpty(CellOf(map.RandomPosition())));
    // Asked around the corner, it still keeps x and y between 2 and 5, away from the edge of the
    // room.
    Cell inside = CellOf(map.RandomPositionRange(At(0, 0), 3));
    EXPECT_TRUE(inside.x >= 2 && inside.x <= 5 && inside.y >= 2 && inside.y <= 5) << inside;
    auto out = map.RandomOutPositions();
    ASSERT_EQ(out.size(), 7u);
    for (Vec3 one : out) EXPECT_EQ(std::count(out.begin(), out.end(), one), 1);
    auto near = map.GetRoundNotSame(At(3, 3), 1, 5);
    ASSERT_EQ(near.size(), 5u) << "four cells are free; the fifth is further away";
    for (Vec3 one : near) EXPECT_EQ(std::count(near.begin(), near.end(), one), 1);
  }
  Vec3 place;
  // No cell in a row of 7 is 20 steps away, so the call has to give up and say so.
  EXPECT_FALSE(map.RandomItemLine(At(3, 3), true, 20, 30, place));
}

// A room without a free cell once kept the game drawing for ever.
TEST_F(Room, FullRoomsAnswerToo) {
  Draw("##\n##\n");
  EXPECT_TRUE(map.IsValid(CellOf(map.RandomPosition())));
  EXPECT_EQ(map.RandomItem(At(1, 1), 1), At(1, 1));
  EXPECT_EQ(map.GetRoundNotSame(At(1, 1), 1, 3).size(), 3u);
  EXPECT_EQ(map.RandomOutPositions().size(), 7u);
  // After Clear there is not even a blocked cell to fall back on. Places must still be numbers,
  // and searches must come back empty.
  map.Clear();
  for (Vec3 place :
       {map.RandomPosition(), map.RandomItem({1, 0, 1}, 3), map.RandomPosition(2), map.RandomOutPosition()})
    EXPECT_FALSE(std::isnan(place.x));
  EXPECT_TRUE(map.GetHorizontalEmpty({}).empty());
  EXPECT_TRUE(map.FindingPath({}, {3, 0, 3}).empty());
  EXPECT_FALSE(map.HasWayOut({}));
}

TEST_F(Room, PlacesOfTheSummonedAreTheirs) {
  Draw("###\n#M.\n##.\n");
  Vec3 first, second, none;
  EXPECT_TRUE(map.GetCanCall(At(1, 1), 1, 2));
  // A place that was given out stays taken until it is returned. Only (2, 1) and (2, 2) are free
  // next to the monster, so two calls use up both.
  ASSERT_TRUE(map.RandomCallSide(At(1, 1), 1, first));
  ASSERT_TRUE(map.RandomCallSide(At(1, 1), 1, second));
  EXPECT_NE(first, second);
  EXPECT_FALSE(map.GetCanCall(At(1, 1), 1, 2));
  EXPECT_FALSE(map.RandomCallSide(At(1, 1), 1, none));
  EXPECT_TRUE(map.RandomCallSide(At(1, 1), 1, 2, none));
  EXPECT_EQ(none, Vec3{}) << "so it has always been";
  map.CallPositionRecover(first);
  // With one place returned, chance has a single choice, which makes the result certain.
  ASSERT_TRUE(map.RandomCallSide(At(1, 1), 1, second));
  EXPECT_EQ(first, second);
}

TEST_F(Room, WaysGoAroundWhatBlocks) {
  Draw(
      "..#..\n"
      "..#.~\n"
      "....~\n"
      ".##~.\n");
  EXPECT_EQ(map.FindingPath(At(0, 0), At(1, 0)), Cells({{1, 0}}));
  EXPECT_TRUE(map.FindingPath(At(0, 0), At(0, 0)).empty());
  // (3, 2) is free and touches (4, 3) at a corner, but a way takes no diagonal steps, and both
  // straight neighbours are water.
  EXPECT_TRUE(map.FindingPath(At(0, 0), At(4, 3)).empty()) << "closed in";
  EXPECT_TRUE(map.FindingPath(At(0, 0), At(2, 0)).empty()) << "a wall";
  Cells way = map.FindingPath(At(1, 1), At(3, 1));
  EXPECT_EQ(way, Cells({{1, 2}, {2, 2}, {3, 2}, {3, 1}}));
  EXPECT_EQ(map.ExcuteRelativeDirection({1, 0}, {3, 0}, false), Cell{});
  EXPECT_EQ(map.ExcuteRelativeDirection({1, 0}, {3, 0}, true), (Cell{1, 0}));
  EXPECT_EQ(map.ExcuteRelativeDirection({0, 0}, {0, 3}, false), (Cell{0, -1})) << "down is nearer, in the world";
  Draw("...\n...\n");
  // (2, 0) was a wall in the room before, so the finder must have taken over the new cells.
  EXPECT_EQ(map.FindingPath(At(0, 0), At(2, 0)), Cells({{1, 0}, {2, 0}})) << "the next room";
}

// Bosses walked into gaps of one cell, and stayed there for the rest of the fight.
TEST_F(Room, BroadOnesTakeTheBroadWay) {
  Draw(
      ".....\n"
      ".....\n"
      ".##..\n"
      ".....\n"
      ".....\n");
  Cells way;
  auto gap = [&] { return std::count(way.begin(), way.end(), Cell{0, 2}); };
  // Straight down through the gap is the shortest way; broad walkers must go round by the two free
  // columns on the right. The list is filled anew by each call, or the gap from the first would
  // still be counted in the second.
  map.FindingPath(At(0, 1), At(0, 3), way);
  EXPECT_EQ(gap(), 1);
  map.FindingPath(At(0, 1), At(0, 3), way, true);
  EXPECT_EQ(gap(), 0);
  ASSERT_FALSE(way.empty());
  EXPECT_EQ(way.back(), (Cell{0, 3}));
  map.FindingPath(At(0, 1), At(0, 2), way, true);
  EXPECT_EQ(gap(), 1) << "as near as it gets to whoever hides there";
}

// The pick looks at the estimate first: what it finds is a way, not always the shortest. Monsters have always walked
// so.
TEST(FindPath, PrefersTheLowerEstimate) {
  // The walls form a hook around the start: heading straight for the goal ends at (3, 2), and the
  // only passage is (4, 4) in the last row. The length is left open; the loop below only asks that
  // each cell is free and one step from the one before.
  CellGrid<int> room(7, 5);
  for (Cell c : {Cell{4, 0}, {4, 1}, {4, 2}, {4, 3}, {3, 3}, {2, 3}}) room[c] = 1;
  FindPath finder;
  finder.Init(room);
  auto way = finder.FindingPath({2, 2}, {6, 2});
  ASSERT_FALSE(way.empty());
  EXPECT_EQ(way.back(), (Cell{6, 2}));
  Cell at{2, 2};
  for (Cell next : way) {
    EXPECT_EQ(Steps(at, next), 1);
    EXPECT_EQ(room[next], 0);
    at = next;
  }
}

TEST_F(Room, BombsMakeCrossesOfDanger) {
  std::string row(11, '.');
  std::string room;
  for (int i = 0; i < 21; ++i) room += row + "\n";
  Draw(room);
  DangerGrid& bombs = map.BombRun();
  // The blast reaches 5 cells: columns 0 to 10, which is the whole row, and up to row 10 - 5 = 5,
  // so (5, 4) is just out of it.
  bombs.BombRun_Use(At(5, 10), 5);
  EXPECT_FALSE(bombs.BombRun_is_empty(At(5, 10)));
  for (int x = 0; x < 11; ++x) EXPECT_TRUE(bombs.BombRun_is_danger(x, 10));
  EXPECT_TRUE(bombs.BombRun_is_danger(5, 5));
  EXPECT_FALSE(bombs.BombRun_is_danger(5, 4));
  for (int i = 0; i < 20; ++i) {
    Cell safe = bombs.BombRun_get_safe_near(At(5, 10));
    // All four neighbours of the bomb lie in the cross, so the nearest cells out of danger are the
    // diagonal ones, two steps away.
    EXPECT_LE(Steps(safe, {5, 10}), 2);
    EXPECT_FALSE(bombs.BombRun_is_danger(safe));
  }
  EXPECT_TRUE(bombs.BombRun_find_path(At(0, 0), At(0, 20)).empty()) << "the blast cuts the room in two";
  // This takes the bomb's danger away again, and the way through row 10 is open.
  bombs.BombRun_Cache(At(5, 10));
  EXPECT_FALSE(bombs.BombRun_is_danger(5, 10));
  EXPECT_FALSE(bombs.BombRun_find_path(At(0, 0), At(0, 20)).empty());

  Draw("M..\n...\n..#\n");
  // The reference was taken before this Draw and must show the new room, so reading a room refills
  // the same grid.
  EXPECT_TRUE(bombs.BombRun_is_empty(At(0, 0))) << "whoever stood there first walks away";
  EXPECT_FALSE(bombs.BombRun_is_empty(At(2, 2)));
}

}  // namespace
