// Rooms as the game builds them, with its own content.
#include "actors/entity_hero.h"
#include "battle/battle_module_data.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/layer_manager.h"
#include "battle/release_manager.h"
#include "battle/self_attribute_data.h"
#include "core/error_reports.h"
#include "core/game_node.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/physics.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "modes/map_creator.h"
#include "save/local_save.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "tests/harness/game.h"

using namespace engine;

namespace {

// Builds single rooms straight through the MapCreator and checks what stands in them. Build picks
// the template that fits a map, instantiates and initialises the room, and then lets the creator
// fill it; tests can register map texts of their own beforehand with AddMap. `doorAsked` counts
// the calls of the creator's callback, and `reports` catches the errors that bad content raises.
// WaveRooms adds a hero whose steps are announced by hand, because crossing the middle of the room
// sets off the waves. Build does not clear away what an earlier one has left.
struct Rooms : GameTest {
  BattleModuleData& run = BattleModuleData::Get();
  core::CaughtReports reports;
  Ref<RoomControlBase> room;
  int doorAsked = 0;

  Rooms() {
    play.Frames(2);
    GameLogic::SetInGame(true);
    run.EnterRoom(1);
  }
  // The members outlive this body, so `reports` still exists while the battle is torn down.
  ~Rooms() { GameLogic::Release()->Release(); }

  MapCreator& Creator() { return GameLogic::Release()->MapCreatorCtrl(); }
  RoomMap& Map() { return GameLogic::Map(); }

  void Build(const std::string& id, bool delay = false) {
    int size = Creator().GetRoomResourceID(id);
    // The creator's number for the map is the end of the template's name: 3 would load
    // Game/Map/Map010103.
    auto original = Resources::Get().Load<Template>("Game/Map/Map01010" + std::to_string(size));
    // A failed assertion leaves this helper only. The calling test goes on with whatever `room`
    // held before.
    ASSERT_TRUE(original);
    room = original->Instantiate(GameNode::m_Room).Get<RoomControlBase>();
    room->Init(
        {RunRoom{.RoomID = run.GetCurrentRoomID(), .RoomHeight = Creator().GetRoomHeight("test", id), .TMXID = id},
         {}});
    Creator().CreateMap({.roomctrl = room,
                         .roomid = run.GetCurrentRoomID(),
                         .resourcesid = size,
                         .tmxid = id,
                         .delay = delay,
                         .created = [this] { ++doorAsked; }});
  }
  void AddMap(const std::string& id, const std::string& text) {
    // The text goes to the place where maps of the first stage are looked up, so Build finds it by
    // its id.
    Resources::Get().AddFile({"Game/Map/Tiled/eLevel/Main1/" + id, "tmx", text, "test", 1});
  }
  static std::string Map(std::vector<std::string> layers, int height = 11) {
    std::string text = "<map width=\"11\" height=\"" + std::to_string(height) + "\">";
    for (const std::string& layer : layers) text += layer;
    return text + "</map>";
  }
  // `cells` are the first rows.
  static std::string Layer(const std::string& name, const std::string& cells) {
    return "<layer name=\"" + name + "\"><data encoding=\"csv\">\n" + cells + "\n</data></layer>";
  }
  size_t Monsters() { return GameLogic::Release()->Entity().GetEntities().size(); }
  // Taking the reports empties the list, so a second call shows only what has come since.
  std::vector<std::string> Reports() {
    std::vector<std::string> titles;
    for (auto& report : reports.Take()) titles.push_back(report.title);
    return titles;
  }
};

TEST_F(Rooms, EveryRoomOfTheFirstChapterCanBeBuilt) {
  std::set<std::string> seen;
  for (int number = 1; number <= 20; ++number) {
    run.EnterRoom(number);
    for (int visit : {0, 1}) {
      auto ids = Tables().Stage_Level_chapter1().GetStageLevel_RoomIds(1, number, visit);
      ASSERT_FALSE(ids.empty()) << number;
      for (const std::string& id : ids) {
        // The lists of different rooms and visits may name the same map, which is built once.
        if (!seen.insert(id).second) continue;
        // Rooms 5, 10, 15 and 20 belong to bosses, and no others do.
        EXPECT_EQ(CheckTmxID(id) == RoomType::eBoss, number % 5 == 0) << id;
        Build(id);
        size_t drawn = Map().GetCreatePositionList().size();
        EXPECT_TRUE(drawn >= 1 && drawn <= 9) << id;
        EXPECT_EQ(Monsters(), drawn) << id;
        // What stands in this room has to go before the next is built, or Monsters() would count
        // both.
        GameLogic::Release()->Entity().DeInit();
        GameNode::DestroyMonsterNode();
        Destroy(&room->GetObject());
        play.Frames(1);
      }
    }
  }
  EXPECT_EQ(seen.size(), 40u);
  EXPECT_EQ(Reports(), std::vector<std::string>{});
}

TEST_F(Rooms, TheDoorIsAWallUntilItOpens) {
  Build("firstroom");
  // Eleven rows around the middle put the far edge at 5.5 * kDepth. The ray starts one unit inside
  // it.
  Vec3 gate{0, 0.5f, 5.5f * RoomMap::kDepth - 1};
  // A ray of 1.5 reaches half a unit beyond the edge: far enough for the closed door, too short
  // for the wall behind it that the longer ray finds at the end.
  auto blocked = [&] { return !Physics::Get().Ray(gate, {0, 0, 1}, 1.5f, LayerManager::Get().Walls).empty(); };
  EXPECT_TRUE(blocked());
  EXPECT_FALSE(room->IsDoorOpen());
  room->OpenDoor(true);
  EXPECT_TRUE(room->IsDoorOpen());
  EXPECT_FALSE(blocked());
  play.Frames(2);
  EXPECT_FALSE(Physics::Get().Ray(gate, {0, 0, 1}, 5, LayerManager::Get().Walls).empty())
      << "but nobody leaves that way";
}

// Anything at all may come as a map.
TEST_F(Rooms, ABrokenMapIsOneReportAndTheEntrance) {
  std::string wall = "1002,1002,1002,1002,1002,1002,1002,1002,1002,1002,1002";
  AddMap("torn000", "<map width='11' height='11'><layer><data>\n1,");
  AddMap("huge000", "<map width='100' height='100'><layer/></map>");
  // The second row is a wall in all eleven columns, so no way leads from the bottom to the free
  // row at the top.
  AddMap("shut000", Map({Layer("layer1", "0\n" + wall)}));
  for (const char* id : {"torn000", "huge000", "shut000"}) {
    EXPECT_FALSE(Creator().HaveTmx(id)) << id;
    EXPECT_EQ(Reports().size(), 1u) << id;
    // The map has been refused, but asking for it by name must still give a room that can be
    // played.
    Build(id);
    EXPECT_EQ(Map().Height(), 11) << id;
    EXPECT_TRUE(Map().HasWayOut({5, 10})) << id;
  }
  // Throws away what the builds above may have reported, since the next check expects none.
  Reports();
  // Smaller than a room is not broken: the missing cells are filled up and nothing is reported.
  AddMap("small00", "<map width='3' height='4'><layer><data>\n1002\n</data></layer></map>");
  Build("small00");
  EXPECT_EQ(Reports().size(), 0u);
  EXPECT_EQ(Map().Width(), 11) << "the rest is free floor";
}

TEST_F(Rooms, MonstersOfALaterWaveComeAfterTheirEffects) {
  Build("c1r01_1", true);
  EXPECT_EQ(Monsters(), 0u);
  // Nothing after 50 frames and everybody after 60: the monsters wait for their effects, and then
  // come together.
  play.Frames(50);
  EXPECT_EQ(Monsters(), 0u);
  play.Frames(10);
  EXPECT_EQ(Monsters(), Map().GetCreatePositionList().size());
}

TEST_F(Rooms, WaterFindsItsShores) {
  // A pond of two by two in the second and third columns, and a single cell in the fifth.
  AddMap("water00", Map({Layer("layer1", "0\n0,1007,1007,0,1007\n0,1007,1007")}));
  Build("water00");
  std::vector<std::string> pictures;
  for (auto& good : room->GoodsParent().Children()) {
    pictures.push_back(good->FindDeep("good")->Get<SpriteRenderer>()->sprite->name);
  }
  EXPECT_EQ(pictures.size(), 5u);
  // The single cell is the last child, although it stands in the upper of the two rows.
  EXPECT_EQ(pictures.back(), "water1501") << "one alone has a shore all around";
  EXPECT_EQ(std::set(pictures.begin(), pictures.end()).size(), 5u) << "the corners of the pond differ";
}

struct WaveRooms : Rooms {
  WaveRooms() {
    // The save and the run both have to name the third stage before the attributes and the hero
    // are made from them.
    LocalSave::mStage().CurrentStage = 3;
    run.SetLevel_CurrentStage(3);
    GameLogic::SelfAttribute().ClearBattle();
    GameLogic::SelfAttribute().Init();
    auto node = Resources::Get().Load<Template>("Game/Player/PlayerNode");
    hero = node->Instantiate(GameNode::m_Battle).Get<EntityHero>();
    hero->Init(1001);
    hero->SetPosition({0, 0, -6});
  }
  // Moves first and tells afterwards, so that a listener who looks at the hero finds the new
  // place.
  void Step(Vec3 way) {
    hero->SetPosition(hero->position() + way);
    hero->Event_PositionBy(way);
  }
  Ref<EntityHero> hero;
};

TEST_F(WaveRooms, TheFirstWaveComesWhenTheHeroCrossesTheMiddle) {
  Build("c3r03_1");
  size_t alone = Monsters();
  Step({0, 0, 1});
  play.Frames(120);
  EXPECT_EQ(Monsters(), alone) << "still in the near half";
  EXPECT_FALSE(Creator().waveroom_is_clear());
  // From -5 to 1, over the middle at 0.
  Step({0, 0, 6});
  play.Frames(60);
  size_t first = Monsters();
  EXPECT_GT(first, alone);
  EXPECT_EQ(doorAsked, 1);

  int waves = Tables().Stage_Level_stagechapter().waveroom_get_monsterwave();
  EXPECT_GE(waves, 2);
  // Starts at 2, because the first wave came with the step across the middle.
  for (int wave = 2; wave <= waves; ++wave) {
    EXPECT_FALSE(Creator().waveroom_is_clear()) << wave;
    // Nobody is left: the next one does not wait for its time.
    GameLogic::Release()->Entity().DeInit();
    Creator().waveroom_currentwave_clear();
    play.Frames(60);
    EXPECT_GT(Monsters(), 0u) << wave;
  }
  EXPECT_TRUE(Creator().waveroom_is_clear()) << "that was the last one";
}

// Over bosses a second wave was announced that never came.
TEST_F(WaveRooms, EachHasAsManyWavesAsItAnnounces) {
  auto& tables = Tables();
  auto& chapter = tables.Stage_Level_stagechapter();
  for (int number = 1; number <= chapter.GetCurrentMaxLevel(3); ++number) {
    for (const std::string& id : tables.Stage_Level_chapter1().GetStageLevel_RoomIds(3, number, 1)) {
      const MapText* map = Creator().GetTmx(id, "test");
      ASSERT_TRUE(map) << id;
      bool boss = CheckTmxID(id) == RoomType::eBoss;
      int waves = boss ? chapter.waveroom_get_bosswave() : chapter.waveroom_get_monsterwave();
      // One layer of a map is not a wave: a map that announces two has three layers.
      EXPECT_EQ(int(map->layers.size()) - 1, waves) << id;
    }
  }
}

// Without a monster whose death asks for the door, it stayed shut.
TEST_F(WaveRooms, ARoomWithoutWavesAsksForItsDoor) {
  Build("firstroom");
  // A single step from -6 to 1 crosses the middle, which would call the first wave if there were
  // one.
  Step({0, 0, 7});
  EXPECT_TRUE(Creator().waveroom_is_clear());
  EXPECT_EQ(doorAsked, 1);
}

}  // namespace
