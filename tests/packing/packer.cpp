/*
 * Packs small content folders and checks both the faults that are reported and what the engine, or
 * a plain file read, finds in the result. A test writes its sources, packs them, and then often
 * opens an Engine on the packed folder to load things by name. Many tests change a source and pack
 * again, comparing the number of jobs to see what was reused. The fixture holds the target folder,
 * the cache folder and the last job count, which the helpers share.
 */
#include "tools/pack/packer.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <thread>

#include "engine/assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/engine.h"
#include "engine/files.h"
#include "engine/packed_index.h"
#include "engine/resources.h"
#include "engine/template.h"

using namespace engine;
using testing::ElementsAre;

namespace {

// A content folder of its own, and where it is packed to.
class PackerTest : public ::testing::Test {
 protected:
  // Both file helpers return something false on success. A failed ASSERT leaves only this helper,
  // so the test itself goes on and fails later for want of the file.
  void Write(const std::string& name, const std::string& text) {
    std::string path = files.Path("content/" + name);
    ASSERT_FALSE(MakeFolders(path.substr(0, path.rfind('/'))));
    ASSERT_FALSE(WriteFile(path, text));
  }
  // Each call builds a new packer, so whatever it knows of an earlier pack comes from the disk.
  // Faults come back as "source:line: text", and an empty list means that all went well. The
  // packer is set up from `packed` and `cache` as they are at the time of the call.
  std::vector<std::string> Pack() {
    pack::Packer packer(files.Path("content"), files.Path(packed), cache);
    AddAll(packer, files.Path("content"));
    std::vector<std::string> faults;
    for (const pack::Fault& fault : packer.Run()) {
      faults.push_back(fault.source + ":" + std::to_string(fault.line) + ": " + fault.text);
    }
    jobsRun = packer.JobsRun();
    return faults;
  }
  // This is always the folder "packed", whatever the member `packed` says. A test that packs
  // elsewhere has to read the files itself.
  EngineOptions Packed() {
    EngineOptions options;
    options.content = files.Path("packed");
    return options;
  }

  Files files{""};
  std::string packed = "packed", cache;
  // Jobs of the latest Pack() only: each call overwrites it.
  int jobsRun = 0;
};

// `more` lands among the attributes of the <svg> itself, as a border or a viewBox. The gradient
// has the id "fill" in every picture, so two pictures in one atlas must each keep to their own for
// the colours to come out right.
std::string Square(const char* colour, const char* more = "") {
  return std::string("<svg xmlns='http://www.w3.org/2000/svg' width='40' height='20' ") + more +
         "><defs><linearGradient id='fill'><stop stop-color='" + colour +
         "'/></linearGradient></defs><rect width='40' height='20' fill='url(#fill)'/></svg>";
}

const char* kRoom =
    "<map width='2' height='2'><layer name='a'><data encoding='csv'>\n1,0,\n10002,0\n</data></layer></map>";

TEST_F(PackerTest, OneEntryStandsForManyNames) {
  // The braces hold a range and a single number: 7..8 gives Node7 and Node8, 12 gives Node12.
  // Node9 lies between them and must not exist.
  Write("templates/a.xml", "<templates><object name='Node{7..8|12}'><object name='In'/></object></templates>");
  ASSERT_THAT(Pack(), ElementsAre());
  {
    // The inner block ends the engine before the folder is packed again.
    Engine engine(Packed());
    for (const char* name : {"Node7", "Node8", "Node12"}) {
      auto made = Resources::Get().Load<Template>(name);
      ASSERT_TRUE(made) << name;
      // Each one made bears its own full name, not the pattern it came from.
      EXPECT_EQ(made->Original().name, name);
      EXPECT_TRUE(made->Original().Find("In"));
    }
    EXPECT_FALSE(Resources::Get().Load<Template>("Node9"));
  }
  // A range that runs backwards is a fault, not an empty range.
  Write("templates/a.xml", "<templates><object name='Node{8..7}'/></templates>");
  EXPECT_THAT(Pack(), ElementsAre("templates/a.xml:1: \"Node{8..7}\" counts wrongly"));
}

// The game then ran without most of its content, and showed a black window.
TEST_F(PackerTest, AnIndexThatIsCutShortIsNoticedWhereverItEnds) {
  Write("templates/a.xml", "<templates><object name='One'/><object name='Two'/></templates>");
  ASSERT_THAT(Pack(), ElementsAre());
  const std::string folder = files.Path("packed");
  std::string whole, read;
  ASSERT_FALSE(ReadFile(folder + "/index", whole));
  // The reader returns an empty text when all is well. The whole index has to pass first, or the
  // refusals below would prove nothing about the cutting.
  EXPECT_EQ(ReadPackedIndex(folder, read), "");
  // Tries each length from 0, an empty file, up to one byte less than the whole.
  for (size_t length = 0; length < whole.size(); ++length) {
    ASSERT_FALSE(WriteFile(folder + "/index", whole.substr(0, length)));
    EXPECT_NE(ReadPackedIndex(folder, read), "") << "after " << length << " bytes of " << whole.size();
  }
}

TEST_F(PackerTest, WhatTookAWhileIsMadeOnceForAllWorkTrees) {
  Write("art/ui/red.svg", Square("#ff0000"));
  // Points the fixture at another folder and returns the atlas packed there. As each call gets a
  // fresh folder, nothing can be reused from the target, and a count of 0 jobs must come from the
  // cache.
  auto packInto = [&](const char* folder) {
    packed = folder;
    EXPECT_THAT(Pack(), ElementsAre());
    std::string atlas;
    EXPECT_FALSE(ReadFile(files.Path(packed + "/art/ui.atlas"), atlas));
    return atlas;
  };
  cache = files.Path("cache");
  std::string first = packInto("first");
  EXPECT_EQ(jobsRun, 1);
  EXPECT_EQ(packInto("second"), first);
  EXPECT_EQ(jobsRun, 0);
  // Spoils every entry in the cache. The third pack has to notice this and do its one job again,
  // with the same bytes as the first.
  for (auto& entry : std::filesystem::directory_iterator(cache)) {
    ASSERT_FALSE(WriteFile(entry.path(), "half of i"));
  }
  EXPECT_EQ(packInto("third"), first) << "a damaged one is made anew";
  EXPECT_EQ(jobsRun, 1);
  Write("art/ui/red.svg", Square("#0000ff"));
  EXPECT_NE(packInto("fourth"), first);
  // No folder can be made under /proc, so nothing can be kept here. Packing must still succeed, at
  // the price of doing the job itself.
  cache = "/proc/nobody/writes/here";
  EXPECT_NE(packInto("fifth"), first);
  EXPECT_EQ(jobsRun, 1);
}

TEST_F(PackerTest, TheCacheKeepsWhatWasAskedForLast) {
  // Each entry has 1000 bytes and a few more, so three fit into 3500 and four do not.
  pack::Cache shared(files.Path("cache"), 3500);
  const pack::Cache::Entry entry{"lines\n", std::string(1000, 'x')};
  // Makes an entry look older by setting back the write time of the files whose names start with
  // the job.
  auto day = [&](const char* job, int ago) {
    for (auto& file : std::filesystem::directory_iterator(files.Path("cache"))) {
      if (!file.path().filename().string().starts_with(job)) continue;
      std::filesystem::last_write_time(file,
                                       std::filesystem::file_time_type::clock::now() - std::chrono::hours(24 * ago));
    }
  };
  for (const char* job : {"a", "b", "c"}) shared.Keep(job, "1", entry), day(job, 9);
  // Now c is the oldest with 30 days, while a and b are equally old with 9.
  day("c", 30);
  // This Find is what sets a apart from b: being asked for counts as use, so a outlives Tidy() and
  // b does not. The next line shows that the second argument has to match as well.
  EXPECT_TRUE(shared.Find("a", "1"));
  EXPECT_FALSE(shared.Find("a", "2"));
  shared.Keep("d", "1", entry);
  shared.Tidy();
  EXPECT_TRUE(shared.Find("a", "1") && shared.Find("d", "1"));
  EXPECT_FALSE(shared.Find("b", "1") || shared.Find("c", "1"));
  EXPECT_EQ(shared.Find("a", "1")->bytes, entry.bytes);
}

TEST_F(PackerTest, PicturesOfAFolderBecomeOneAtlas) {
  Write("art/ui/Red.svg", Square("#ff0000", "data-border='4 5 6 7'"));
  Write("art/ui/blue.svg", Square("#0000ff"));
  Write("art/textures/wall.svg", Square("#00ff00"));
  ASSERT_THAT(Pack(), ElementsAre());
  Engine engine(Packed());
  // Names are found whatever their case: the file is Red.svg, and the folder is asked for as both
  // UI and ui.
  auto red = Resources::Get().Load<Sprite>("atlas/UI/red"), blue = Resources::Get().Load<Sprite>("Atlas/ui/blue");
  ASSERT_TRUE(red && blue);
  EXPECT_EQ(red->texture, blue->texture);
  EXPECT_EQ(red->size, (Vec2{40, 20}));
  EXPECT_EQ(red->border, (Vec4{4, 5, 6, 7}));
  // Red comes first in the atlas; in byte order a capital R stands before a small b.
  EXPECT_EQ(Resources::Get().Load<SpriteAtlas>("Atlas/ui")->sprites[0], red);
  // Reads the pixel in the middle of a sprite. The uv counts upwards while the rows of pixels
  // count downwards, hence 1 - at.y: in a texture 64 high, a y of 0.75 is row 16. NeedPixels() has
  // to come before `pixels` is read.
  auto pixel = [](const Sprite& sprite) {
    Texture& t = *sprite.texture;
    t.NeedPixels();
    Vec2 at = sprite.uv.Centre();
    return t.pixels[size_t(float(t.height) * (1 - at.y)) * size_t(t.width) + size_t(float(t.width) * at.x)];
  };
  // Red sits in the lowest byte and alpha in the highest, so #ff0000 reads as 0xff0000ff and
  // #0000ff as 0xffff0000.
  EXPECT_EQ(pixel(*red), 0xff0000ffu);
  EXPECT_EQ(pixel(*blue), 0xffff0000u);
  auto wall = Resources::Get().Load<Texture>("Texture/wall");
  ASSERT_TRUE(wall);
  EXPECT_TRUE(wall->repeats);
  // The picture is 40 wide but its texture 60, one and a half pixels to the unit. The size of a
  // sprite, checked above, stays in the units of the picture.
  EXPECT_EQ(wall->width, 60);
}

TEST_F(PackerTest, OnlyWhatChangedIsPackedAgain) {
  Write("templates/a.xml", "<templates>\n<!-- first -->\n<object name='A/One'/>\n<object name='A/Two'/></templates>");
  Write("maps/eLevel/first.tmx", kRoom);
  Write("art/ui/red.svg", Square("#ff0000"));
  ASSERT_THAT(Pack(), ElementsAre());
  // One job each for the templates, the map and the atlas.
  EXPECT_EQ(jobsRun, 3);
  // A/One is gone and A/Two has changed, so the old entry must vanish from the index and the new
  // one take its place. The class Unwritten stands here twice, yet is to be named once.
  Write("templates/a.xml",
        "<templates><object name='A/Two' tag='new'>\n<Unwritten/><MeshRenderer/><object name='a'>"
        "<Unwritten/></object></object></templates>");
  ASSERT_THAT(Pack(), ElementsAre());
  EXPECT_EQ(jobsRun, 1);
  Engine engine(Packed());
  EXPECT_FALSE(Resources::Get().Load<Template>("A/One"));
  EXPECT_EQ(Resources::Get().Load<Template>("a/two")->Original().tag, "new");
  EXPECT_EQ(Resources::Get().Load<TextAsset>("Game/Map/Tiled/eLevel/first")->text, kRoom);
  // Only the outer object counts as a template; the "a" inside it is not listed.
  EXPECT_THAT(Resources::Get().PathsOf<Template>(), ElementsAre("A/Two"));
  EXPECT_THAT(UnknownClasses(), ElementsAre("content/templates/a.xml:2: Unwritten"));
}

// Builds that ran side by side took away each other's files.
TEST_F(PackerTest, TwoPackersInOneFolderTakeTurns) {
  for (char name = 'a'; name < 'g'; ++name) Write("art/textures/" + std::string(1, name) + ".svg", Square("#00ff00"));
  std::vector<std::string> others;
  // This thread has a packer of its own instead of calling Pack(), which would set jobsRun from
  // two threads at once.
  std::thread second([&] {
    pack::Packer packer(files.Path("content"), files.Path("packed"));
    AddAll(packer, files.Path("content"));
    for (const pack::Fault& fault : packer.Run()) others.push_back(fault.text);
  });
  // An ASSERT here could return before the join, and destroying a thread that is still joinable
  // ends the program.
  EXPECT_THAT(Pack(), ElementsAre());
  // Only after the join may `others` be read, as the thread fills it.
  second.join();
  EXPECT_THAT(others, ElementsAre());
}

TEST_F(PackerTest, AllMistakesAreNamedAtOnceAndAgainUntilTheyAreMended) {
  // Its drawing reaches far beyond its one unit of viewBox, which is no mistake: the list below
  // does not name it.
  Write("art/ui/huge.svg", Square("#ff0000", "viewBox='0 0 1 1'"));
  Write("art/ui/sizeless.svg", "<svg xmlns='http://www.w3.org/2000/svg'/>");
  Write("art/ui/torn.svg", "<svg>\n<g>\n</svg>");
  Write("maps/a.tmx", "<map>\n");
  Write("templates/a.xml", "<templates>\n<object name='A'/>\n<object/>\n</templates>");
  Write("templates/b.xml", "<templates>\n\n<object name='a'/></templates>");
  // Nothing changes between the rounds. The second must name the same five again, so a file with a
  // fault may not pass as already done.
  for (int round = 0; round < 2; ++round) {
    EXPECT_THAT(Pack(), testing::UnorderedElementsAre(
                            "art/ui/sizeless.svg:1: a picture is an <svg> with a width and a height in plain numbers",
                            testing::HasSubstr("art/ui/torn.svg:3: "), testing::HasSubstr("maps/a.tmx:"),
                            "templates/a.xml:3: <object> needs a name",
                            "templates/b.xml:3: \"a\" is also made by templates/a.xml"));
  }
  // b.xml is left alone: its "a" clashed with the "A" of a.xml, as case does not count, and
  // emptying a.xml frees the name.
  Write("art/ui/sizeless.svg", Square("#ffffff"));
  Write("art/ui/torn.svg", Square("#ffffff"));
  Write("maps/a.tmx", kRoom);
  Write("templates/a.xml", "<templates/>");
  EXPECT_THAT(Pack(), ElementsAre());
}

TEST_F(PackerTest, RoomsHaveARowForEveryLineAndACellForEveryColumn) {
  // A comma at the end of a row adds no cell: "1,2,3," passes as 3, while "1,2," has 2. Faults in
  // a row are named at that row, but a wrong number of rows at the line where the layer opens,
  // here 7.
  Write("maps/a.tmx",
        "<map width='3' height='3'>\n<layer><data encoding='csv'>\n1,2,3,\n1,2,\n1,x,3\n</data></layer>\n"
        "<layer><data encoding='csv'>\n0,0,0\n</data></layer>\n<layer/></map>");
  EXPECT_THAT(Pack(), ElementsAre("maps/a.tmx:4: 2 cells in a room 3 wide", "maps/a.tmx:5: a cell is no number",
                                  "maps/a.tmx:7: 1 rows in a room 3 high",
                                  "maps/a.tmx:10: a layer needs its cells as <data encoding=\"csv\">"));
}

// Rows of a room 15 high: `rows` from the far edge on, free below them.
std::string Drawn(std::vector<std::string> rows) {
  while (rows.size() < 15) rows.push_back("...........");
  std::string text;
  for (const std::string& row : rows) text += row + "\n";
  return text;
}

TEST_F(PackerTest, RoomsAreDrawnAndCast) {
  // The signs in a drawing stand for things from these tables, and the sizes matter: 1011 takes up
  // 2 by 2 cells.
  Write("tables/Goods_goods.csv", "GoodID,GoodsType,SizeX,SizeY\n1001,1,1,1\n1006,101,1,1\n1011,1,2,2\n");
  Write("tables/Character_Char.csv", "CharID\n3002\n3003\n");
  Write("maps/a.rooms", "# Two.\nfolder A/B\ncast 1=3002 2=0\nroom one\n" +
                            Drawn({"12#........", ".@.", "r..R......."}) + "cast 1=3003\nroom two like one\n");
  std::vector<std::string> faults = Pack();
  EXPECT_THAT(faults, testing::Contains("maps/a.rooms:6: 3 cells in a room 11 wide"));
  // A cast holds until the next one: room one has 3002 as its 1, and room two, with the same
  // drawing, has 3003. The 2=0 leaves that place empty. Room three replaces its cast by two waves.
  Write("maps/a.rooms", "# Two.\nfolder A/B\ncast 1=3002 2=0\nroom one\n" +
                            Drawn({"12.#.......", "...........", "...........", "@..........", "r..R......."}) +
                            "cast 1=3003\nroom two like one\nwave 1=3002 2=0\nwave 2=3003\nroom three like one\n");
  ASSERT_THAT(Pack(), ElementsAre());
  Engine engine(Packed());
  auto text = [](const char* path) { return Resources::Get().Load<TextAsset>(path)->text; };
  const std::string kNothing = "0,0,0,0,0,0,0,0,0,0,0\n";
  std::string one = text("Game/Map/Tiled/A/B/one"), two = text("Game/Map/Tiled/A/B/two");
  // Cells hold the number plus one, as 0 is an empty cell: 3002 becomes 3003, and 1001 becomes
  // 1002.
  EXPECT_THAT(one, testing::HasSubstr("\n3003,0,0,1002,0,0,0,0,0,0,0\n" + kNothing + kNothing + "1012,0,0"));
  // In the mirrored room column c becomes 10 - c, so the 1 goes from 0 to 10 and the rock from 3
  // to 7. The goods 2 cells wide go from 0 to 9, not 10, or they would stick out of the room.
  EXPECT_THAT(one, testing::HasSubstr("\n0,0,0,0,0,0,0,1002,0,0,3003\n" + kNothing + kNothing +
                                      "0,0,0,0,0,0,0,0,0,1012,0\n0,0,0,0,0,0,0,2007,0,0,2006\n"))
      << "mirrored too: the rock keeps its place, the blade goes the other way";
  EXPECT_THAT(two, testing::HasSubstr("\n3004,0,0,1002,"));
  std::string three = text("Game/Map/Tiled/A/B/three");
  EXPECT_THAT(three, testing::HasSubstr("\"layer1\"><data encoding=\"csv\">\n0,0,0,1002,"))
      << "the room is empty at first";
  EXPECT_THAT(three, testing::HasSubstr("\"wave\"><data encoding=\"csv\">\n3003,0,0,"));
  // The second wave casts only the 2. The place of the 1 stays empty, although the cast before
  // gave it 3003.
  EXPECT_THAT(three, testing::HasSubstr("\"wave\"><data encoding=\"csv\">\n0,3004,0,"));
  // The list of monsters has the plain number, without the one that is added in the cells.
  EXPECT_THAT(text("Game/Map/Tiled/map_monster"), testing::HasSubstr("<terrain name=\"3002\" tile=\"3002\"/>"));
}

TEST_F(PackerTest, UnfairRoomsAreNamed) {
  Write("tables/Goods_goods.csv", "GoodID,GoodsType,SizeX,SizeY\n1001,1,1,1\n1004,201,1,1\n1011,1,2,2\n");
  Write("tables/Character_Char.csv", "CharID\n3002\n");
  auto fault = [&](std::string cast, std::vector<std::string> rows) {
    Write("maps/a.rooms", cast + "\nroom one\n" + Drawn(rows));
    auto faults = Pack();
    return faults.empty() ? "" : faults[0];
  };
  std::vector<std::string> late(11, "...........");
  EXPECT_EQ(fault("cast 1=3002", {"1.........."}), "");
  EXPECT_EQ(fault("cast 1=3002", {"###########"}),
            "maps/a.rooms:3: one: nobody can walk from the near edge to the door");
  // The rock shuts the 1 into its corner, though the way to the door stays free.
  EXPECT_EQ(fault("cast 1=3002", {"1#.........", "##........."}),
            "maps/a.rooms:3: one: 3002 stands where nobody can walk to it");
  // Here the 1 can be reached, but only through a lane one cell wide.
  EXPECT_EQ(fault("cast 1=3002", {"#1#........", "#.#........", "#.#........", "#.#........"}),
            "maps/a.rooms:3: one: 3002 can be hit from only 4 places");
  EXPECT_EQ(fault("cast 1=3009", {}), "maps/a.rooms:1: neither a body nor goods: 3009");
  EXPECT_EQ(fault("cast 1", {}), "maps/a.rooms:1: 1 should be as 1=3002");
  EXPECT_EQ(fault("# none", {"1.........."}), "maps/a.rooms:3: nobody plays 1");
  EXPECT_EQ(fault("# none", {"r.........."}), "maps/a.rooms:3: one: a blade has no end");
  // The same goods fit in the fourth row of the test above, but not in the farthest one.
  EXPECT_EQ(fault("# none", {"@.........."}), "maps/a.rooms:3: one: 1011 does not fit");
  late.push_back("..^........");
  EXPECT_EQ(fault("# none", late), "maps/a.rooms:14: one: 1004 begins beside the hero");
  late.back() = "r.........R";
  EXPECT_EQ(fault("# none", late), "maps/a.rooms:14: one: a blade comes beside the hero");
}

TEST_F(PackerTest, WhatCampaignsCannotGiveIsNamed) {
  // Prizes are checked against these: one thing, one hero and one picture exist, and any other Id
  // or Image is a fault.
  Write("tables/Equip_equip.csv", "Id\n30101\n");
  Write("tables/Hero_hero.csv", "HeroID\n1003\n");
  Write("art/ui/coin.svg", Square("#f00"));
  const std::string coin = "<one Type='Coin' Count='5' Image='ui/coin'/>";
  // Puts each part on a line of its own: the download on 2, the rooms on 3 and the offers on 4.
  // The name of the file is cut off the fault, so the line comes first.
  auto fault = [&](const std::string& room, const std::string& download, const std::string& offer) {
    Write("data/campaigns.xml", "<records><campaigns name='Campaigns'><LoginRewards/>\n<DownloadRewards>" + download +
                                    "</DownloadRewards>\n<ChanllengeRewards>" + room +
                                    "</ChanllengeRewards>\n<ExchangeItems>" + offer +
                                    "</ExchangeItems></campaigns></records>");
    auto faults = Pack();
    return faults.empty() ? "" : faults[0].substr(faults[0].find(':') + 1);
  };
  // All but the prize is in order here, with Params and two downloads, so that a fault can only
  // come from the prize.
  auto room = [&](const std::string& prize) { return fault("<one " + prize + " Params='2,10'/>", coin + coin, ""); };
  EXPECT_EQ(room("Type='Equip' Id='30101' Image='ui/coin'"), "");
  EXPECT_EQ(room("Type='Equip' Id='30109' Image='ui/coin'"), "3: there is no thing 30109");
  EXPECT_EQ(room("Type='Role' Id='1009' Image='ui/coin'"), "3: there is no hero 1009");
  EXPECT_EQ(room("Type='EnergyStone' Image='ui/coin'"), "3: EnergyStone gives nothing: take Equip with the Id 30105");
  EXPECT_EQ(room("Type='Gold' Image='ui/coin'"), "3: the Type is Coin, Gem, Key, Equip or Role, not \"Gold\"");
  // The Count may be left out, as the good prize above does, but it may not be 0.
  EXPECT_EQ(room("Type='Gem' Count='0' Image='ui/coin'"), "3: the Count is a number from 1 on");
  EXPECT_EQ(room("Type='Gem' Image='ui/heap'"), "3: there is no picture art/ui/heap.svg");
  EXPECT_EQ(fault(coin, coin + coin, ""), "3: Params are a chapter and a room, as \"2,10\"");
  EXPECT_EQ(fault("", coin, ""), "2: the download has two prizes: the first counts as received, the second is taken");
  EXPECT_EQ(fault("", coin + coin, "<offer/>"), "4: an offer has two costs, <item1> and <item2>, and brings <item3>");
  const std::string hero = "Type='Role' Id='1003' Image='ui/coin'/>", gold = "Type='Coin' Image='ui/coin'/>";
  // The hero is both a cost and what the offer brings. Only the cost is a fault.
  EXPECT_EQ(fault("", coin + coin, "<offer><item1 " + hero + "<item2 " + gold + "<item3 " + hero + "</offer>"),
            "4: nobody pays with a hero");
}

TEST_F(PackerTest, TextsAreCompletedInAllLanguages) {
  Write("text/a.csv", "TID,EN,CN_s,RU\nHello,\"Hi, \nyou\",软件,Да\nBye,Bye,\"网络\n里面\",\n");
  ASSERT_THAT(Pack(), ElementsAre());
  Engine engine(Packed());
  std::string texts = Resources::Get().Load<TextAsset>("JsonCfg/jsonFromXlsx")->text;
  // The traditional text is made from the simplified one by words, not by single signs: 软件 becomes
  // 軟體, where sign by sign would give 軟件. The line break inside the quotes survives as \n.
  EXPECT_THAT(texts, testing::HasSubstr("\"CN_t\":\"軟體\",\"EN\":\"Hi, \\nyou\""));
  EXPECT_THAT(texts, testing::HasSubstr("\"RU\":\"Да\""));
  // ALB has no column in the table and gets the English text.
  EXPECT_THAT(texts, testing::HasSubstr("\"CN_t\":\"網路\\n裡面\",\"EN\":\"Bye\",\"ALB\":\"Bye\""));
  Write("text/a.csv", "TID,EN,CN_s\nHello,Hi,软件\nBye,,网络\n");
  // English fills in for other languages, so a row without it is a fault.
  EXPECT_THAT(Pack(), ElementsAre("text/a.csv:3: Bye has no English text"));
}

TEST_F(PackerTest, TunesNameTheirWrongNotes) {
  Write("sound/a.xml",
        "<tunes><tune name='Song' beat='0.1' bar='4' chords='C F#m7'><voice sound='harp'>C4 E4:2 | - 3+5</voice>\n"
        "<voice sound='drums'>k h\ns</voice></tune>\n<tune name='Noise' beat='0.1' chords='C Hm'>"
        "<voice sound='harp'>C4 H4\nk C:0</voice><voice sound='drums'>C4</voice><voice sound='kazoo'/></tune></tunes>");
  // Which notes are good depends on the voice: k is a drum stroke and fails on the harp, while C4
  // is a harp note and fails on the drums. "C:0" is named twice, for its length and for the note.
  EXPECT_THAT(Pack(), ElementsAre("sound/a.xml:4: \"Hm\" is no chord", "sound/a.xml:5: \"C:0\" has no length",
                                  "sound/a.xml:5: nobody plays the \"kazoo\"", "sound/a.xml:4: \"H4\" is no note here",
                                  "sound/a.xml:5: \"k\" is no note here", "sound/a.xml:5: \"C\" is no note here",
                                  "sound/a.xml:5: \"C4\" is no note here"));
  // Song is packed although Noise beside it is full of faults.
  Engine engine(Packed());
  auto song = Resources::Get().Load<AudioClip>("Song");
  ASSERT_TRUE(song);
  // Two bars of 4 beats at 0.1 seconds make 0.8. The drums, with their three strokes, do not
  // shorten it.
  EXPECT_NEAR(song->Length(), 0.8f, 1e-4f) << "two bars, to the sample: it is repeated without a gap";
}

TEST_F(PackerTest, SoundsAreMadeOneByOne) {
  Write("sound/a.xml",
        "<sounds>\n<sound name='Click'><layer>synth 0.1 sine 440</layer></sound>\n"
        "<sound name='Odd'>\n<layer>synth 0.1 $(true)</layer></sound><sound name='Mute'/></sounds>");
  EXPECT_THAT(Pack(),
              ElementsAre("sound/a.xml:4: a layer consists of words and numbers", "sound/a.xml:4: Mute has no layer"));
  // Each sound is a job, the two faulty ones too.
  EXPECT_EQ(jobsRun, 3);
  Write("sound/a.xml",
        "<sounds>\n<sound name='Click'><layer>synth 0.1 sine 440</layer></sound>\n"
        "<sound name='Odd'><layer>synth 0.1 sine 300</layer><layer after='0.1'>synth 0.1 sine "
        "500</layer></sound></sounds>");
  EXPECT_THAT(Pack(), ElementsAre());
  // Click stands unchanged in the changed file and is not made again; only Odd is.
  EXPECT_EQ(jobsRun, 1);
}

}  // namespace
