// The rooms of the chapters, as they follow each other: who is met, how many, in what kind of room, and what it takes
// to run into them.
//
//   TOLVANE_ROOMS=1 build/check/tests/test_play --gtest_filter=*Neighbour*:*Role*:*Touch*     prints them
#include <array>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <map>
#include <set>

#include "ai/ai_base.h"
#include "battle/entity_call_base.h"
#include "engine/resources.h"
#include "maps/goods_kinds.h"
#include "maps/map_text.h"
#include "modes/map_creator.h"
#include "player/empty_room.h"
#include "save/stage.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "tests/harness/battle.h"
#include "tests/harness/game.h"

namespace {

// What there is to learn about a monster. Who does the same has the same role, whatever it looks like.
const std::string& RoleOf(int monster) {
  // Built once and kept, so the reference returned stays valid. A number listed under two roles
  // would get the one that comes first in the alphabet.
  static const std::map<std::string, std::set<int>> kRoles{
      {"walker", {3002, 3011, 3074, 3075, 3086, 3104}},
      {"charger", {3001, 3014, 3018, 3023, 3025, 3027, 3030, 3039, 3046, 3055, 3076, 3079, 3101, 3118}},
      {"aims", {3003, 3005, 3006, 3007, 3012, 3017, 3021, 3026, 3031, 3032, 3034, 3037, 3038, 3054,
                3063, 3066, 3077, 3078, 3092, 3095, 3096, 3097, 3111, 3112, 3113, 3119, 3120}},
      {"fan or ring", {3004, 3035, 3036, 3040, 3042, 3043, 3047, 3048, 3050, 3051, 3053, 3062,
                       3064, 3065, 3067, 3069, 3072, 3087, 3088, 3090, 3091, 3094, 3114}},
      {"lobber", {3015, 3024, 3070, 3081, 3083, 3085, 3102}},
      {"burrower", {3028, 3029, 3044, 3045}},
      {"jumper", {3013, 3022, 3071, 3084, 3121, 3122}},
      {"splitter", {3008, 3009, 3019, 3020, 3058, 3061, 3073, 3089}},
      {"summoner", {3057, 3100, 3108, 3110}},
      {"bomber", {3056}},
      {"turret", {3041, 3049, 3052, 3098, 3099}},
  };
  for (auto& [role, monsters] : kRoles) {
    if (monsters.contains(monster)) return role;
  }
  // Static so that it can be returned by reference, too. RolesComeInOneByOne fails for a monster
  // that gets this empty name.
  static const std::string none;
  return none;
}

struct Drawing {
  std::string look, mirrored;  // what stands there for good
  std::string shape;
  std::set<int> monsters;
  int count = 0;  // of them, in all waves

  // A drawing equals its mirror image. Shape and monsters do not count, so the same stones with
  // other foes are still the same drawing.
  bool operator==(const Drawing& other) const { return look == other.look || look == other.mirrored; }
};

// Stones that touch each other, from largest to smallest.
std::vector<int> Blocks(CellGrid<int> cells) {
  std::vector<int> sizes;
  // Flood fill over the four neighbours, on a copy of the grid. A cell is cleared before its
  // neighbours are tried; otherwise two stones would call each other forever. Cells off the grid
  // read as 0 and end the walk.
  std::function<int(Cell)> take = [&](Cell c) {
    int good = cells.At(c, 0);
    if (good != MapGoods::Stone && (good < 1007 || good > 1011)) return 0;
    cells[c] = 0;
    return 1 + take(c + Cell{1, 0}) + take(c + Cell{-1, 0}) + take(c + Cell{0, 1}) + take(c + Cell{0, -1});
  };
  cells.ForEach([&](Cell c) {
    if (int size = take(c)) sizes.push_back(size);
  });
  std::sort(sizes.rbegin(), sizes.rend());
  return sizes;
}

// What a player would call it.
std::string ShapeOf(const CellGrid<int>& goods) {
  // The first rule that fits decides, so a map with traps and a river is "traps". mostWater and
  // mostStone are the fullest single rows: six water cells in one row make a river, four spread
  // over several rows make lakes.
  int traps = 0, water = 0, mostWater = 0, mostStone = 0, stone = 0;
  for (int y = 0; y < goods.Height(); ++y) {
    int waterHere = 0, stoneHere = 0;
    for (int x = 0; x < goods.Width(); ++x) {
      int good = goods[{x, y}];
      // One good from TrapUpStart on counts 3 and is enough for "traps"; of 1002 to 1005 it takes
      // three.
      traps += good >= MapGoods::TrapUpStart ? 3 : good >= 1002 && good <= 1005;
      waterHere += good == MapGoods::Water;
      stoneHere += good == MapGoods::Stone || (good >= 1007 && good <= 1011);
    }
    water += waterHere, stone += stoneHere;
    mostWater = std::max(mostWater, waterHere), mostStone = std::max(mostStone, stoneHere);
  }
  if (traps >= 3) return "traps";
  if (mostWater >= 6) return "river";
  if (water >= 4) return "lakes";
  if (mostStone >= 6) return "walls";
  if (goods.Height() > 15) return "corridor";
  std::vector<int> blocks = Blocks(goods);
  // Blocks come largest first, so blocks[0] bounds them all. Blocks of 2, 1, 1 and 1 are five
  // stones and make pillars; a single block of 3 rules that out.
  if (blocks.size() >= 4 && blocks[0] <= 2 && stone >= 5) return "pillars";
  return stone >= 8 ? "islands" : "open";
}

// Takes who fights from every layer but "mirrored", and what stands there from the first layer
// alone. A map that cannot be read fails the test and comes back empty.
Drawing Read(int chapter, const std::string& map) {
  auto text = engine::Resources::Get().Load<engine::TextAsset>("Game/Map/Tiled/eLevel/Main" + std::to_string(chapter) +
                                                               "/" + map);
  auto read = text ? ReadMapText(text->text) : std::nullopt;
  EXPECT_TRUE(read) << map;
  if (!read) return {};
  Drawing drawing;
  CellGrid<int> goods(read->width, read->height);
  for (auto& layer : read->layers) {
    layer.cells.ForEach([&](Cell c) {
      int id = TileSet::TileOf(layer.cells[c]);
      MapGoodType kind = GetGoodType(id);
      bool fights = kind == MapGoodType::Soldier || kind == MapGoodType::Boss;
      if (fights && layer.name != "mirrored") drawing.monsters.insert(id), ++drawing.count;
      // Events and fighters leave their cell at 0, so a map with only other monsters still has the
      // same look.
      if (&layer == &read->layers[0] && kind != MapGoodType::Event && !fights) goods[c] = std::max(id, 0);
    });
  }
  drawing.shape = ShapeOf(goods);
  for (int y = 0; y < goods.Height(); ++y) {
    for (int x = 0; x < goods.Width(); ++x) {
      // Folds each good into one printable character: 1002 % 89 is 23, which gives '7'. Goods that
      // lie a multiple of 89 apart look the same. The remainder cannot be negative, because ids
      // below 0 were stored as 0.
      drawing.look += char(' ' + goods[{x, y}] % 89);
      drawing.mirrored += char(' ' + goods[{goods.Width() - 1 - x, y}] % 89);
    }
  }
  return drawing;
}

using Maps = std::map<std::string, Drawing>;
Maps MapsOf(int chapter, int room) {
  Maps maps;
  const auto& chapters = Tables().Stage_Level_chapter1();
  for (auto& map : chapters.GetStageLevel_RoomIds(chapter, room, 1)) maps[map] = Read(chapter, map);
  return maps;
}

constexpr int kRooms = 20, kBegins = 4;  // rooms of a chapter; the first of them are its own, as its bosses' are
bool IsBoss(int room) { return room % 5 == 0; }

TEST_F(GameTest, NeighbouringRoomsHaveAnotherShape) {
  std::map<std::string, int> all;  // and the chapter that had it first
  for (int chapter = 1; chapter <= 6; ++chapter) {
    // Starts empty in each chapter, so the last room of one is not compared with the first of the
    // next.
    Maps before;
    std::set<std::string> here;
    for (int room = 1; room <= kRooms; ++room) {
      Maps now = MapsOf(chapter, room);
      for (auto& [map, drawing] : now) {
        for (auto& [other, last] : before) {
          EXPECT_FALSE(drawing == last) << map << " and " << other;
          // In a boss room or right after one the shape may repeat, but the drawing itself still
          // may not.
          bool boss = IsBoss(room) || IsBoss(room - 1);
          EXPECT_TRUE(boss || drawing.shape != last.shape) << map << " and " << other << ": " << last.shape;
        }
        // One key for a drawing and its mirror image, to agree with operator==.
        std::string look = std::min(drawing.look, drawing.mirrored);
        const int first = all.emplace(look, chapter).first->second;
        // Room 7 may borrow a drawing from an earlier chapter; room 3 and the boss room 10 may
        // not.
        EXPECT_TRUE(first == chapter || (room > kBegins && !IsBoss(room))) << map << " is known from chapter " << first;
        EXPECT_TRUE(IsBoss(room) || here.insert(look).second) << map << " comes twice in its chapter";
      }
      before = std::move(now);
    }
  }
  EXPECT_GE(all.size(), 100u) << "different drawings";
}

// A new role comes alone, then with one other, then in a crowd.
TEST_F(GameTest, RolesComeInOneByOne) {
  bool print = std::getenv("TOLVANE_ROOMS") != nullptr;
  for (int chapter = 1; chapter <= 6; ++chapter) {
    std::map<std::string, int> met;  // in how many rooms
    for (int room = 1; room <= kRooms; ++room) {
      if (IsBoss(room)) continue;
      std::set<std::string> seen;
      for (auto& [map, drawing] : MapsOf(chapter, room)) {
        std::set<std::string> roles;
        std::string text;
        for (int monster : drawing.monsters) {
          roles.insert(RoleOf(monster));
          text += " " + std::to_string(monster) + " " + RoleOf(monster);
          EXPECT_NE(RoleOf(monster), "") << map << ": what does " << monster << " do?";
        }
        if (print) std::printf("%s %-8s %d:%s\n", map.c_str(), drawing.shape.c_str(), drawing.count, text.c_str());
        EXPECT_TRUE(drawing.count >= 3 && drawing.count <= 9) << map << " has " << drawing.count;
        EXPECT_LE(roles.size(), 3u) << map;
        // met counts the earlier rooms with this role: at 0 it must be alone, at 1 it may have one
        // other beside it, from 2 on only the limit of three holds.
        for (auto& role : roles) EXPECT_LE(roles.size(), size_t(met[role] + 1)) << map << ": " << role;
        seen.insert(roles.begin(), roles.end());
      }
      // Counted after all maps of the room, and once per role, so that alternatives for one room
      // are not taken for earlier meetings.
      for (auto& role : seen) ++met[role];
    }
  }
}

// What running into somebody takes of a hero who has just arrived in the chapter. Slimes of the second one killed at
// once, and no career showed it: the test player touches nobody. Who comes out of others, or is called, counts, too.
TEST_F(GameTest, NoTouchKillsANewcomer) {
  // Of the middle one of many careers.
  constexpr std::array kHealth{600, 2950, 8900, 37500, 128000, 450000};
  bool print = std::getenv("TOLVANE_ROOMS") != nullptr;
  play.Frames(2);
  ASSERT_TRUE(BeginRun(play));
  EnterEmptyRoom(play);
  LocalSave::mStage().CurrentStage = 6;
  EntityData& hero = *Hero().m_EntityData;
  hero.HittedInterval = 0;
  EntityManager& there = GameLogic::Release()->Entity();
  for (int chapter = 1; chapter <= 6; ++chapter) {
    State().SetLevel_CurrentStage(chapter);
    for (int room = 1; room <= kRooms; ++room) {
      State().EnterRoom(room);
      std::set<int> coming;
      for (auto& [map, drawing] : MapsOf(chapter, room)) {
        coming.insert(drawing.monsters.begin(), drawing.monsters.end());
      }
      std::map<int, double> takes;
      for (int id : coming) {
        GameLogic::Release()->MapCreatorCtrl().CreateEntity({.entityid = id, .x = 0, .y = 3});
        // Goes on until nobody is left, so that whoever is called or comes out of a dead one is
        // measured, too.
        while (!there.GetEntities().empty()) {
          // A copy, because calling and removing change the list during the loop.
          auto all = there.GetEntities();
          for (auto& one : all) {
            auto& monster = dynamic_cast<EntityCallBase&>(*one);
            int touch = monster.m_EntityData->GetBodyHit();
            // Refilled before each hit, with so much that a touch does not kill, so the loss is
            // that of this hit alone.
            hero.MaxHP = hero.CurrentHP = 1'000'000'000;
            GameLogic::SendHit_Body(&Hero(), &monster, -touch);
            EXPECT_EQ(hero.CurrentHP<hero.MaxHP, touch> 0);
            // The loss as a share of the chapter's health: 590 of 2950 is 0.2. A later one of the
            // same ClassID overwrites the earlier.
            takes[monster.ClassID] = double(hero.MaxHP - hero.CurrentHP) / kHealth[size_t(chapter - 1)];
            auto& mind = dynamic_cast<AIBase&>(*monster.GetAI());
            for (int called = 3001; called <= 3122; ++called) {
              if (mind.HasCallData(called)) mind.CallOneInternal(called, {0, 0, 3}, false);
            }
            mind.DeadBefore();  // some fall apart
            there.Remove(monster);
          }
          play.Frames(1);
        }
        RemoveMonsters();
      }
      // A quarter of the health in room 1 and 2.25 points more with each room: 0.475 in room 11,
      // 0.6775 in room 20. Chapter 1 is printed but not held to it.
      double most = 0.25 + 0.0225 * (room - 1);
      std::string text;
      for (auto [id, share] : takes) {
        text += " " + std::to_string(id) + " " + std::to_string(std::lround(100 * share)) + "%";
        EXPECT_TRUE(chapter == 1 || share < most + 0.01) << id << " in chapter " << chapter << ", room " << room;
      }
      if (print) std::printf("chapter %d, room %2d:%s\n", chapter, room, text.c_str());
    }
  }
}

}  // namespace
