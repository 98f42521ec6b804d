/*
 * Builds a room from a tile map. CreateMap notes the room in now_, reads one layer of its map into
 * GameLogic::Map() and then puts goods, blades, water and monsters on the cells, either at once or
 * after a delay during which marks show where somebody will come. Maps are looked for among the
 * downloads first and in the resources after that, checked by Accept and kept by path. ReadLayer
 * has to come before the creation, since it also chooses the elites; CreateAllGoods uses these up
 * together with the cells found taken.
 */
#include "modes/map_creator.h"

#include "actors/entity_monster_base.h"
#include "battle/battle_module_data.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/ask.h"
#include "core/chance.h"
#include "core/game_mode.h"
#include "core/game_node.h"
#include "core/game_tools.h"
#include "core/notify_const.h"
#include "core/report.h"
#include "core/run_doors.h"
#include "engine/clip_player.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "media/sprite_manager.h"
#include "modes/goods/event_goods.h"
#include "modes/goods/goods2001.h"
#include "modes/map_goods.h"
#include "save/battle_in.h"
#include "save/doors.h"
#include "save/file_utils.h"
#include "tables/activities.h"
#include "tables/chapters.h"
#include "tables/general.h"
#include "tables/goods.h"
#include "tables/registry.h"
#include "tables/rooms.h"
#include "ui/facade.h"
#include "ui/window_ui.h"

using core::Reported;
using core::RunState;
using engine::Object;
using engine::Sequence;

namespace {

constexpr int kCreateEffect = 3100023;
constexpr int kRoomWidth = 11;  // of all room objects

std::string Text(int number) { return std::to_string(number); }
int Chapter() { return BattleModuleData::Get().Level_CurrentStage(); }

// As the folders of its maps are called.
std::string ModeName() {
  constexpr std::pair<int, const char*> kNames[] = {
      {GameMode::eLevel, "eLevel"},
      {GameMode::eGold1, "eGold1"},
      {GameMode::eChest1, "eChest1"},
      {GameMode::eChallenge101, "eChallenge101"},
      {GameMode::eChallenge102, "eChallenge102"},
      {GameMode::eChallenge103, "eChallenge103"},
      {GameMode::eChallenge104, "eChallenge104"},
      {GameMode::eBombRun, "eBombRun"},
      {GameMode::eBombDodge, "eBombDodge"},
      {GameMode::eFlyDodge, "eFlyDodge"},
      {GameMode::eMatchDefenceTime, "eMatchDefenceTime"},
  };
  int mode = BattleModuleData::Get().GetMode();
  for (auto [id, name] : kNames) {
    if (id == mode) return name;
  }
  return "eNone";
}

// Rows of the room objects: 1 to 3.
int RowsOf(int resource) { return resource == 3 ? 11 : resource == 2 ? 15 : 21; }
// Turns RowsOf around for 11 and 15 rows. Any other height gets the largest room: a map of 13 rows
// is filled up to 21, and one of 30 is then refused by Accept as too large.
int ResourceFor(int height) { return height == 11 ? 3 : height == 15 ? 2 : 1; }

// As deep as the camera may look into it.
float FarEdgeOf(int resource) {
  auto* row = Tables().Room_room().GetBeanById(resource);
  // Needs the fourth number of the row; without a row, or with a shorter list, the default of
  // RoomMap holds.
  return row && row->CameraRound.size() >= 4 ? row->CameraRound[3] * RoomMap::kDepth : RoomMap().FarEdge;
}

engine::Vec2 OffsetOf(int resource) {
  auto* row = Tables().Room_room().GetBeanById(resource);
  return row && row->GoodsOffset.size() >= 2 ? engine::Vec2{row->GoodsOffset[0], row->GoodsOffset[1]} : engine::Vec2{};
}

// Whatever is neither boss nor tower is looked for among the soldiers.
std::string PathOf(int entity) {
  MapGoodType kind = GetGoodType(entity);
  const char* prefix = kind == MapGoodType::Boss    ? "Game/Boss/BossNode"
                       : kind == MapGoodType::Tower ? "Game/Tower/TowerNode"
                                                    : "Game/Soldier/SoldierNode";
  return prefix + Text(entity);
}

std::shared_ptr<engine::Template> LoadTemplate(const std::string& path) {
  return engine::Resources::Get().Load<engine::Template>(path);
}

}  // namespace

MapCreator& ReleaseManager::MapCreatorCtrl() { return Made<MapCreator>(mapCreator_); }

// --- maps by name ---

static std::string GetTmxPath(std::string_view tmxid) {
  const BattleModuleData& run = BattleModuleData::Get();
  std::string id(tmxid), folder = "Game/Map/Tiled/", mode = ModeName();
  if (id.empty()) {
    Reported("MapCreator.GetTmxPath", "stage:{0} mode:{1} roomid:{2} random a empty tmxid!!!", Chapter(), mode,
             run.GetCurrentRoomID());
  }
  // The order of these cases matters. The first room and the empty ones are shared by all modes,
  // so they come before any mode is asked, and a challenge within eLevel has to be caught before
  // the general case of eLevel. Room "x" of a chapter whose tiled id is 2 lies at
  // Game/Map/Tiled/eLevel/Main2/x.
  if (id == "firstroom" || id.find("emptyroom") != id.npos) return folder + id;
  if (mode == "eGold1" || mode == "eChest1") {
    auto* row = Tables().Stage_Level_activity().GetBeanById(run.ActiveID());
    return folder + mode + "/" + Text(row ? row->Difficult : 1) + "/" + id;
  }
  if (mode == "eLevel" && GameLogic::Challenge()) return folder + "challenge/" + id;
  if (mode == "eLevel" || run.Challenge_ismainchallenge()) {
    int main = Tables().Stage_Level_stagechapter().GetTiledID(Chapter());
    return folder + "eLevel/Main" + Text(main) + "/" + id;
  }
  return folder + mode + "/1/" + id;
}

// A map may have come by download, so nothing in it is taken on trust: one that cannot be read, is larger than the
// rooms or shuts the hero in is as good as none. Smaller ones are filled up with free floor.
std::optional<MapText> MapCreator::Accept(std::string_view text, std::string* error) {
  // The tiles have to be known before a layer can be read; when they are there already this does
  // nothing.
  InitTiledMap2Goods();
  auto map = ReadMapText(text, error);
  if (!map) return map;
  int resource = ResourceFor(map->height), rows = RowsOf(resource);
  // The caller must pass a string for the error, since both refusals in here write into it.
  if (map->width > kRoomWidth || map->height > rows) return *error = "larger than the room", std::nullopt;
  // A map of its own, so that checking a room does not disturb the one that is being played.
  RoomMap room;
  room.TileMap2Goods = GameLogic::Map().TileMap2Goods;
  room.CombineOffset = OffsetOf(resource);
  RunRoom start{.RoomHeight = map->height};
  // Each layer is checked, because CreateMap may draw any of them: one without a way out spoils
  // the whole map.
  for (MapText::Layer& layer : map->layers) {
    CellGrid<int> cells(kRoomWidth, rows);
    // Cells outside the old layer become 0. A layer 9 wide and 13 high grows to 11 by 21 and keeps
    // its cells where they were.
    cells.ForEach([&](Cell c) { cells[c] = layer.cells.At(c, 0); });
    layer.cells = std::move(cells);
    room.Read(layer.cells, Tables().Goods_goods());
    if (!room.HasWayOut(room.GetRoomXY({0, 0, start.playery()}))) return *error = "no way out", std::nullopt;
  }
  return map;
}

const MapText* MapCreator::GetTmx(std::string_view tmxid, std::string_view source) {
  std::string path = GetTmxPath(tmxid);
  // A failure is kept too, as an entry without a map, so a bad map is read and reported once and
  // afterwards gives null at once.
  auto [found, fresh] = maps_.try_emplace(path);
  std::optional<MapText>& map = found->second;
  if (!fresh) return map ? &*map : nullptr;
  auto accept = [&](std::string_view text) {
    std::string error;
    map = Accept(text, &error);
    if (map) return;
    Reported("MapCreator_GetTmxString", "source : {0} the tmxpath:[{1}] stage:{2} is error! {3}", source, path,
             Chapter(), error);
  };
  std::string folder = "data/tiledmap/" + ModeName() + "/Main" + Text(Chapter());
  auto downloaded = FileUtils::Get().GetFileBytes(folder, std::string(tmxid) + ".txt");
  // A download that is absent, empty or refused leaves the entry without a map, and the one from
  // the resources gets its turn.
  if (downloaded && !downloaded->empty()) accept(*downloaded);
  if (!map) {
    if (auto text = engine::Resources::Get().Load<engine::TextAsset>(path)) {
      accept(text->text);
    } else {
      Reported("MapCreator_GetTmxString", "source : [{0}] the tmxpath:[{1}] is not found!", source, path);
    }
  }
  return map ? &*map : nullptr;
}

int MapCreator::GetRoomHeight(std::string_view source, std::string_view tmxid) {
  const MapText* map = GetTmx(tmxid, source);
  // Without a map the room counts as 11 rows high, as the free floor does that ReadMap falls back
  // on last.
  return map ? map->height : 11;
}
int MapCreator::GetRoomResourceID(std::string_view tmxid) {
  return ResourceFor(GetRoomHeight("GetRoomResourceID", tmxid));
}

void MapCreator::InitTiledMap2Goods() {
  TileSet& tiles = GameLogic::Map().TileMap2Goods;
  // Filled once and then shared by all rooms and by the check of maps.
  if (!tiles.Empty()) return;
  for (const char* name : {"map_boss", "map_monster", "map_good"}) {
    auto text = engine::Resources::Get().Load<engine::TextAsset>(std::string("Game/Map/Tiled/") + name);
    std::string error = text ? tiles.Add(text->text) : "is missing";
    if (!error.empty()) Reported("MapCreator_TileSet", "{0}: {1}", name, error);
  }
}

// The map of the room that is being built; the entrance when it has none.
const MapText& MapCreator::ReadMap() {
  if (const MapText* map = GetTmx(now_.tmxid, "CreateMap")) return *map;
  now_.tmxid = "firstroom";
  // The last resort when even the first room cannot be read: one layer of empty cells, so that
  // CreateMap has at least one to choose from.
  static const MapText free{kRoomWidth, 11, {{"layer1", CellGrid<int>(kRoomWidth, 11)}}};
  const MapText* first = GetTmx(now_.tmxid, "CreateMap");
  return first ? *first : free;
}

// --- rooms ---

void MapCreator::CreateMap(const Transfer& t) {
  now_ = t;
  // What still waits from the room before must go first: the listeners of its button, and a
  // delayed creation, which would otherwise work on the cells of the new room.
  Event_Button1101.Clear();
  mSequencePool_.Clear();
  // A type that is given counts; only without one is it found from the name of the map.
  mRoomType_ = t.roomtype == RoomType::eInvalid ? CheckTmxID(t.tmxid) : t.roomtype;
  WindowUI::SendNotification(NotifyConst::BATTLE_ROOM_TYPE, int(mRoomType_));
  // Offset and far edge are set before anything is read or placed, for wave rooms as well, which
  // leave this method soon after.
  GameLogic::Map().CombineOffset = OffsetOf(t.resourcesid);
  GameLogic::Map().FarEdge = FarEdgeOf(t.resourcesid);
  InitTiledMap2Goods();
  if (Tables().Stage_Level_stagechapter().is_wave_room()) return waves_.Create();
  // Several layers are variants of one room.
  const MapText& map = ReadMap();
  // The upper bound is not drawn: three layers give 0, 1 or 2.
  ReadLayer(map.layers[size_t(GameLogic::Random(0, int(map.layers.size())))].cells);
  if (!t.delay) return CreateAllGoods();
  // The marks come first and the creation later reads the same cells, so each mark announces what
  // really follows on its cell.
  PlayCreateEffects();
  mSequencePool_.Get().Wait(kCreateDelay).Call({this, &MapCreator::CreateAllGoods});
}

void MapCreator::ReadLayer(const CellGrid<int>& cells) {
  // The elites are picked from the cells that have just been read, so the order cannot be turned
  // around.
  GameLogic::Map().Read(cells, Tables().Goods_goods());
  InitHeroMode();
}

// Who only stands there since an earlier wave would hide the next of its kind.
bool MapCreator::StandsAlready(Cell at) const {
  constexpr float kNear = 0.3f;
  const engine::Vec3 place = GameLogic::Map().GetWorldPosition(at);
  const int id = GameLogic::Map().GetGoodID(at);
  return std::ranges::any_of(GameLogic::Release()->Entity().GetEntities(), [&](const auto& one) {
    // Alive, of the same kind and within 0.3 of the cell's place. One that has walked away does
    // not count, and another comes in its stead.
    return one && !one->GetIsDead() && one->ClassID == id && (one->position() - place).Length() < kNear;
  });
}

void MapCreator::PlayCreateEffects() {
  constexpr float kBossMark = 2.4f;  // as large as who comes
  std::vector<Cell> cells = GameLogic::Map().GetCreatePositionList();
  taken_.clear();
  for (Cell c : cells) {
    if (now_.delay && StandsAlready(c)) {
      // Noted now and not asked again at the creation: by then the one who stands here may have
      // moved, and somebody would come without a mark.
      taken_.push_back(c);
      continue;
    }
    engine::Object* mark = GameLogic::PlayEffect(kCreateEffect, GameLogic::Map().GetWorldPosition(c));
    bool boss = GetGoodType(GameLogic::Map().GetGoodID(c)) == MapGoodType::Boss;
    if (mark) mark->SetLocalScale(engine::Vec3{1, 1, 1} * (boss ? kBossMark : 1));
  }
}

void MapCreator::CreateAllGoods() {
  const CellGrid<int> cells = GameLogic::Map().GetRects();
  cells.ForEach([&](Cell c) {
    if (cells[c] > 0) CreateOneGoods(GameLogic::Map().GetGoodID(c), c.x, c.y);
  });
  DealTrap();
  DealWater();
  // Both lists hold cells of this one creation. Left over, they would make elites of others or
  // keep monsters away in the next wave.
  elites_.clear();
  taken_.clear();
}

void MapCreator::CreateOneGoods(int GoodsID, int x, int y) {
  // What a run that is taken up again had left of them comes from its record.
  bool restored = LocalSave::BattleIn_GetIn();
  switch (GetGoodType(GoodsID)) {
    case MapGoodType::Empty:
      return;
    case MapGoodType::Goods:
      // Water waits for DealWater, as its picture depends on the cells around it. Other goods are
      // put down even when the run is taken up again, unlike events and monsters.
      if (GoodsID != MapGoods::Water) CreateGood(GoodsID, x, y);
      return;
    case MapGoodType::Event: {
      // Shops that sell for what only a hero with extra skills has, once the player knows what to do with gear.
      EntityBase* hero = GameLogic::Self();
      bool extra = hero && hero->m_EntityData->attribute.ExtraSkill.Value() >= 1;
      bool learned = core::Ask<LocalSave::Tours>().Process(LocalSave::Tours::Equipment) != LocalSave::Tours::Idle;
      // Only 9006 and 9009 are tied to conditions, and they need both of them; all other events
      // are shown.
      bool shown = (GoodsID != 9006 && GoodsID != 9009) || (extra && learned);
      if (!restored && shown) CreateGood(GoodsID, x, y);
      return;
    }
    default: {
      if (restored || std::ranges::find(taken_, Cell{x, y}) != taken_.end()) return;
      Vec3 at = GameLogic::Map().GetWorldPosition({x, y});
      bool elite = std::find(elites_.begin(), elites_.end(), Cell{x, y}) != elites_.end();
      // The y of the data is the depth of the world, not its height, hence the z here.
      CreateEntity({.entityid = GoodsID, .x = at.x, .y = at.z, .m_bElite = elite});
    }
  }
}

// Puts a copy of the template on a cell below the room's parent of goods. Gives null when there is
// no template or no room, or when a wave finds the same thing there already, so callers have to
// check.
Object* MapCreator::Place(int GoodsID, Cell at) {
  auto original = LoadTemplate("Game/Goods/" + Text(GoodsID));
  if (!original || !now_.roomctrl) {
    // Each number is noted at its first failure, so a template that is missing on many cells is
    // reported once.
    if (missing_.insert(GoodsID).second && !original) {
      Reported("MapCreator.CreateGood", "there is no template for goods {0}", GoodsID);
    }
    return nullptr;
  }
  Object& parent = now_.roomctrl->GoodsParent();
  engine::Vec3 place = GameLogic::Map().GetWorldPositionUnscale(at);
  std::string name = "Goods" + Text(GoodsID);
  // A wave comes into a room that stands already.
  for (auto& one : parent.Children()) {
    // Places can be compared exactly, since the same cell gives the same place each time. The name
    // has to match as well, which is why it is set below on each new one.
    if (now_.delay && one->name == name && one->LocalPosition() == place) return nullptr;
  }
  Object& good = original->Instantiate(&parent);
  good.name = name;
  good.SetLocalPosition(place);
  good.SetLocalScale({1, 1, 1});
  good.SetLocalRotation({});
  return &good;
}

Object* MapCreator::CreateGood(int GoodsID, int x, int y) {
  Object* good = Place(GoodsID, {x, y});
  if (!good) return nullptr;
  // The figure compares this place with the one that the run has recorded as met, to tell whether
  // its offer still stands.
  if (auto* figure = good->Get<EventWindowCtrl>()) figure->place = {GoodsID, x, y};
  bool stone = GoodsID >= 1010 && GoodsID <= 1019;
  if (stone || GoodsID == MapGoods::Stone || GoodsID == MapGoods::Fence) {
    // The child is named by chapter and variant, one after the other: chapter 3 with variant 1
    // shows child/goods/31. Without such a child the template stays as it is.
    int variant = engine::Sequences::Get().random.Int(0, 2);
    if (Object* shown = good->Find("child/goods/" + Text(Chapter()) + Text(variant))) shown->SetActive(true);
  }
  // What stands nearer is drawn over what stands behind it. Bodies count themselves 1.67 further away than they are;
  // half a cell and half a body more, and those right before a stone are not hidden by it.
  constexpr float kBehind = 1.67f + 0.93f;
  // The stones 1010 to 1019 share the row of the common stone.
  auto* row = Tables().Goods_goods().GetBeanById(stone ? MapGoods::Stone : GoodsID);
  Object* picture = good->Find("child/good");
  auto* sprite = picture ? picture->Get<engine::SpriteRenderer>() : nullptr;
  if (sprite && row && row->Ground == 0) {
    // A smaller z is nearer and gives a higher order. At z -10 it is 10 - 2.6, so 7, and at z -6
    // it is 3. What lies on the ground keeps the order of its template.
    sprite->order = engine::ToInt(-good->Position().z - kBehind);
    Adorn(*picture, {x, y});
  }
  return good;
}

Object* MapCreator::CreateGoodExtra(int GoodsID, int x, int y) {
  bool trap = GoodsID >= MapGoods::TrapUpStart && GoodsID <= MapGoods::TrapRightEnd;
  // Blades need both ends of their rail and water its neighbours, which a single cell cannot give,
  // so neither is made here.
  return trap || GoodsID == MapGoods::Water ? nullptr : CreateGood(GoodsID, x, y);
}

// --- blades that go to and fro on a rail ---

void MapCreator::DealTrap() {
  // A direction, with the goods that close the rail where the blade starts and where it turns.
  struct Way {
    Cell step;
    int startRail, endRail;
  };
  constexpr int kUpper = 2011, kLower = 2012, kLeft = 2013, kRight = 2014;
  constexpr Way kWays[] = {
      {{0, -1}, kLower, kUpper}, {{0, 1}, kUpper, kLower}, {{-1, 0}, kRight, kLeft}, {{1, 0}, kLeft, kRight}};
  const RoomMap& map = GameLogic::Map();
  const CellGrid<int> cells = map.GetRects();
  cells.ForEach([&](Cell from) {
    int id = map.GetGoodID(from);
    // The kinds come in pairs, an odd number for the start and the next one for the end. Only
    // starts are handled, and two numbers further on is the next direction: TrapUpStart + 2 takes
    // the second row of kWays.
    if (id < MapGoods::TrapUpStart || id > MapGoods::TrapRightStart || id % 2 == 0) return;
    const Way& way = kWays[(id - MapGoods::TrapUpStart) / 2];
    // Goes cell by cell in the blade's direction until it meets the end that belongs to it, the
    // number after its own.
    Cell end = from + way.step;
    while (cells.Has(end) && map.GetGoodID(end) != id + 1) end = end + way.step;
    if (!cells.Has(end)) (way.step.x ? end.x : end.y) = -1;  // just outside
    Object* trap = CreateGood(id, from.x, from.y);
    CreateGood(way.startRail, from.x, from.y);
    CreateGood(way.endRail, end.x, end.y);
    auto* moves = trap ? trap->Get<Goods2001>() : nullptr;
    // The unscaled place is the measure that Place uses for local positions, and the blade
    // compares the end with its own local position.
    if (moves) moves->SetEndPosition(map.GetWorldPositionUnscale(end));
  });
}

// --- water: its shores fit together ---

// Nine characters: the row above, its own, the one below.
static int WaterPicture(std::string_view pattern) {
  constexpr int kAlone = 1501;
  auto& rows = Tables().Goods_water();
  // An underscore in the row fits anything. A cell with water only beside it at x + 1 has the
  // pattern 000011000, which a row _0_011_0_ fits. A row shorter than the pattern never does.
  auto fits = [&](const TableTool::Goods_water& row) {
    for (size_t i = 0; i < pattern.size(); ++i) {
      if (i >= row.CheckID.size() || (row.CheckID[i] != '_' && row.CheckID[i] != pattern[i])) return false;
    }
    return true;
  };
  // A row written exactly like the pattern wins over those with underscores; among these the first
  // in the table is taken.
  const TableTool::Goods_water* found = rows.GetBeanById(pattern);
  for (auto& row : rows.GetAllBeans()) {
    if (!found && fits(row)) found = &row;
  }
  if (found && !found->WaterID.empty()) {
    // Several pictures for one pattern are variants, and chance picks one.
    return found->WaterID[size_t(GameLogic::Random(0, int(found->WaterID.size())))];
  }
  Reported("MapCreator_Water.checkwaterid", "{0} is check error.", pattern);
  return kAlone;
}

void MapCreator::DealWater() {
  const RoomMap& map = GameLogic::Map();
  const CellGrid<int> cells = map.GetRects();
  cells.ForEach([&](Cell c) {
    if (!map.IsWater(c)) return;
    std::string pattern;
    for (int y = -1; y <= 1; ++y) {
      for (int x = -1; x <= 1; ++x) pattern += map.IsWater(c + Cell{x, y}) ? '1' : '0';
    }
    // Calls Place and not CreateGood, so water gets neither a drawing order nor adornment. In a
    // wave it gives null for water that is there already, which then keeps its picture.
    Object* water = Place(MapGoods::Water, c);
    if (!water) return;
    // Neighbours do not move together.
    std::string wave = "wave" + Text((c.x * 2 + c.y) % 3 + 1);
    // Each name serves as picture and as clip. The cell 2, 1 gets wave3, from 5 % 3 + 1, while 3,
    // 1 gets wave2 and 2, 2 gets wave1.
    const std::pair<const char*, std::string> parts[] = {{"child/good", "water" + Text(WaterPicture(pattern))},
                                                         {"child/halo", "halo"},
                                                         {"child/shine", "shine"},
                                                         {"child/wave", wave}};
    for (auto& [child, picture] : parts) {
      Object* part = water->Find(child);
      auto* sprite = part ? part->Get<engine::SpriteRenderer>() : nullptr;
      if (!sprite) continue;
      // When no picture is found the part keeps the one of its template.
      if (auto found = SpriteManager::GetMap(picture)) sprite->sprite = found;
      if (auto* clips = part->Get<engine::ClipPlayer>()) clips->Play(picture);
    }
  });
}

// --- elites, in the chapters for heroes ---

void MapCreator::InitHeroMode() {
  constexpr int kFirstHeroChapter = 11, kNeverElite = 3016;
  // Cleared before the chapter is asked, so that no cells of an earlier room remain when there are
  // to be no elites.
  elites_.clear();
  if (Chapter() < kFirstHeroChapter) return;
  const RoomMap& map = GameLogic::Map();
  map.GetRects().ForEach([&](Cell c) {
    int id = map.GetGoodID(c);
    if (GetGoodType(id) == MapGoodType::Soldier && id != kNeverElite) elites_.push_back(c);
  });
  // One or two, as 3 is not drawn, but no more than there are soldiers; a room without soldiers
  // has none.
  size_t count = std::min(size_t(GameLogic::Random(1, 3)), elites_.size());
  std::vector<char> chosen(elites_.size());
  // As many flags as there are elites are set and then shuffled. With five soldiers and two
  // elites, 1 1 0 0 0 may become 0 1 0 0 1, which keeps the second and the fifth cell.
  std::fill_n(chosen.begin(), count, 1);
  GameTools::RandomSort(chosen);
  size_t index = 0;
  // The index moves on with each cell asked, so flags and cells have to be gone through in the
  // same order.
  std::erase_if(elites_, [&](Cell) { return !chosen[index++]; });
}

// --- monsters ---

EntityBase* MapCreator::CreateEntity(const CreateData& data) {
  std::string path = PathOf(data.entityid);
  auto original = LoadTemplate(path);
  Object* made = original ? &original->Instantiate(GameNode::m_Monster) : nullptr;
  EntityBase* entity = made ? made->Get<EntityBase>() : nullptr;
  if (!entity) {
    Reported("MapCreator.CreateEntity", "{0} is no entity", path);
    return nullptr;
  }
  made->SetLocalScale({1, 1, 1});
  made->SetRotation({});
  made->SetPosition({data.x, 0, data.y});
  // Init receives only the number, so what else it may ask about, elite, called, divided or in a
  // boss room, has to be set before it.
  entity->m_bElite = data.m_bElite;
  entity->bCall = data.bCall;
  entity->bDivide = data.bDivide;
  entity->SetRoomType(mRoomType_ == RoomType::eBoss);
  entity->Init(data.entityid);
  return entity;
}
EntityBase* MapCreator::CreateEntityOneWorld(const CreateData& data) {
  EntityBase* entity = CreateEntity(data);
  // Sets the place again through the entity, now that Init has run.
  if (entity) entity->SetPosition({data.x, 0, data.y});
  return entity;
}
EntityBase* MapCreator::CreateDivideEntity(int entityid, float x, float z) {
  EntityBase* entity = CreateEntityOneWorld({.entityid = entityid, .x = x, .y = z, .bDivide = true});
  // Needs an entity that is already initialised, unlike bDivide, which goes in with the data.
  if (entity) entity->SetEntityDivide(mRoomType_ == RoomType::eBoss);
  return entity;
}
EntityBase* MapCreator::CreateEntityCall(int entityid, float x, float z) {
  EntityBase* entity = CreateEntity({.entityid = entityid, .x = x, .y = z, .bCall = true});
  // Only an EntityMonsterBase can start as one that was called; for anything else the result is
  // null.
  auto* monster = dynamic_cast<EntityMonsterBase*>(entity);
  if (monster) monster->StartCall();
  return monster;
}
