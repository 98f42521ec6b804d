// Figures of rooms: reading a map with everything that is made of it, and the longest way through one.
#include "figures/figures.h"
#include "maps/room_map.h"
#include "tables/goods.h"
#include "tables/pack.h"
#include "tables/registry.h"

void MapFigures() {
  TableTool::LocalModelManager tables(
      TableTool::TableFiles::InMemory(TableTool::PackTables("content/tables", "content/text").files));
  // Walls that leave a gap now on the left, now on the right.
  std::string text = "<map width=\"11\" height=\"21\"><layer name=\"layer1\"><data encoding=\"csv\">\n";
  for (int y = 0; y < 21; ++y) {
    for (int x = 0; x < 11; ++x) text += y % 2 && x != (y % 4 == 1 ? 0 : 10) ? "1002," : "0,";
    text += "\n";
  }
  text += "</data></layer></map>";
  RoomMap map;
  map.TileMap2Goods.Add(1001, 1001);
  Print("map_read_ms", BestMs(20, [&] { map.Read(ReadMapText(text)->layers[0].cells, tables.Goods_goods()); }), "ms");
  size_t steps = 0;
  double took = BestMs(20, [&] {
    for (int i = 0; i < 100; ++i)
      steps += map.FindingPath(map.GetWorldPosition({0, 0}), map.GetWorldPosition({10, 20})).size();
  });
  if (steps) Print("path_us", took * 10, "us");
}
