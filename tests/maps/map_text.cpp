/*
 * Feeds short texts to the readers of maps and tile sets, and checks how numbers of goods and
 * names of rooms are sorted into kinds. The map tests build most of their texts through one
 * helper, so just the cells or the size differ from a good map. A map that cannot be read comes
 * back as nothing, with the reason in words.
 */
#include "maps/map_text.h"

#include "maps/goods_kinds.h"

namespace {

std::string Map(std::string cells, std::string size = "width=\"2\" height=\"2\"") {
  return "<map " + size + "><tileset/><layer name=\"layer1\"><data encoding=\"csv\">" + cells + "</data></layer></map>";
}

TEST(MapText, ReadsCells) {
  // The second text has blanks, two surplus columns and two surplus rows. They are dropped, as a 2
  // by 2 map takes the first two values of its first two rows.
  for (const char* cells : {"\n1,0,\n0,30012\n", "\n 1 , 0 \n0,30012,7,7\n1,1\n1,1\n", "\r\n1,0\r\n0,30012\r\n"}) {
    std::string error;
    auto map = ReadMapText(Map(cells), &error);
    ASSERT_TRUE(map) << cells << error;
    ASSERT_EQ(map->layers.size(), 1u);
    EXPECT_EQ(map->layers[0].name, "layer1");
    auto& read = map->layers[0].cells;
    EXPECT_EQ((std::vector{read[{0, 0}], read[{1, 0}], read[{0, 1}], read[{1, 1}]}), (std::vector{1, 0, 0, 30012}));
  }
  auto shorter = ReadMapText(Map("\n5\n"));
  ASSERT_TRUE(shorter);
  EXPECT_EQ((shorter->layers[0].cells[{1, 1}]), 0) << "what is missing is empty";
}

TEST(MapText, AnythingElseIsAnError) {
  // Missing cells are allowed, so the texts without cells can fail only for their size. 4294967298
  // is 2^32 + 2 and would pass as 2 if it were cut to 32 bits. The last text gives its length,
  // since it would otherwise end at its leading zero byte.
  const std::string bad[] = {"",
                             "no map at all",
                             "<map/>",
                             "<tileset width='2' height='2'/>",
                             "<map width='2' height='2'/>",
                             Map("\n1,x\n"),
                             Map("\n1;2\n"),
                             Map("\n3000000000,1\n"),
                             Map("\n-1,1\n"),
                             Map("", "width=\"0\" height=\"2\""),
                             Map("", "width=\"2\" height=\"-2\""),
                             Map("", "width=\"101\" height=\"2\""),
                             Map("", "width=\"2\" height=\"4294967298\""),
                             std::string("\0\xff<map", 6)};
  for (const std::string& text : bad) {
    std::string error;
    EXPECT_FALSE(ReadMapText(text, &error)) << text;
    EXPECT_NE(error, "") << text;
  }
}

TEST(TileSet, TheFirstOfATileCounts) {
  TileSet tiles;
  const char* text =
      "<tileset><terraintypes><terrain name='1001' tile='3'/><terrain name='1006' tile='3'/></terraintypes></tileset>";
  EXPECT_EQ(tiles.Add(text), "");
  // A cell holds the tile's number plus one, as 0 means empty: tile 3 is found under 4, while 3
  // would be tile 2, which the set does not name.
  EXPECT_EQ(tiles.Find(4), 1001);
  EXPECT_EQ(tiles.Find(20004), 1001) << "of whichever set of the map";
  EXPECT_EQ(tiles.Find(0), std::nullopt);
  EXPECT_EQ(tiles.Find(3), std::nullopt);
  EXPECT_NE(tiles.Add("<tileset><terraintypes><terrain name='a'/></terraintypes></tileset>"), "");
}

TEST(GoodsKinds, ByTheirRange) {
  // Many of the numbers stand at the edge of a range, such as 1999 and 2000 or 2008 and 2009,
  // where a wrong comparison shows first.
  const std::pair<int, MapGoodType> cases[] = {
      {0, MapGoodType::Empty},    {1, MapGoodType::Goods},      {1999, MapGoodType::Goods},
      {2000, MapGoodType::Empty}, {2008, MapGoodType::Empty},   {2009, MapGoodType::Goods},
      {2016, MapGoodType::Empty}, {3000, MapGoodType::Soldier}, {4999, MapGoodType::Soldier},
      {5000, MapGoodType::Boss},  {6000, MapGoodType::Empty},   {8000, MapGoodType::Tower},
      {9000, MapGoodType::Empty}, {9001, MapGoodType::Event}};
  for (auto [id, kind] : cases) EXPECT_EQ(GetGoodType(id), kind) << id;
  EXPECT_EQ(CheckTmxID("firstr"), RoomType::eNormal);
  EXPECT_EQ(CheckTmxID("c1r05_B1"), RoomType::eBoss);
  EXPECT_EQ(CheckTmxID("c1r05_E1"), RoomType::eEvent);
  EXPECT_EQ(CheckTmxID("Level_M_0_9901"), RoomType::eNormal);
}

}  // namespace
