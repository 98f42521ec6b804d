// The rooms of the chapters, as they follow each other.
#include <set>

#include "engine/resources.h"
#include "maps/map_text.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "tests/harness/game.h"

namespace {

// What stands in it for good: the same drawing with another cast looks alike, and so does its mirrored one.
std::set<std::string> Looks(int chapter, const std::string& map) {
  auto text = engine::Resources::Get().Load<engine::TextAsset>("Game/Map/Tiled/eLevel/Main" + std::to_string(chapter) + "/" + map);
  auto read = text ? ReadMapText(text->text) : std::nullopt;
  EXPECT_TRUE(read) << map;
  std::set<std::string> looks;
  if (!read) return looks;
  constexpr int kFirstWhoOffers = 2999;
  for (bool mirrored : {false, true}) {
    std::string look;
    auto& cells = read->layers[0].cells;
    for (int y = 0; y < cells.Height(); ++y) {
      for (int x = 0; x < cells.Width(); ++x) {
        int tile = cells[{mirrored ? cells.Width() - 1 - x : x, y}];
        look += tile > kFirstWhoOffers ? '.' : char(' ' + tile % 89);
      }
    }
    looks.insert(look);
  }
  return looks;
}

TEST_F(GameTest, NeighbouringRoomsNeverLookAlike) {
  const auto& chapters = TableTool::LocalModelManager::Get().Stage_Level_chapter1();
  std::set<std::string> all;
  for (int chapter = 1; chapter <= 6; ++chapter) {
    std::map<std::string, std::set<std::string>> looks;
    auto mapsOf = [&](int room) {
      auto maps = chapters.GetStageLevel_RoomIds(chapter, room, 1);
      for (auto& map : maps) {
        if (!looks.contains(map)) looks[map] = Looks(chapter, map);
      }
      return maps;
    };
    for (int room = 1; room < 20; ++room) {
      for (auto& here : mapsOf(room)) {
        for (auto& next : mapsOf(room + 1)) {
          if (here == next) continue;
          EXPECT_NE(looks[here], looks[next]) << "chapter " << chapter << ", room " << room << ": " << here << ", " << next;
        }
      }
    }
    for (auto& [map, look] : looks) all.insert(*look.begin());
  }
  EXPECT_GE(all.size(), 60u) << "different drawings";
}

}  // namespace
