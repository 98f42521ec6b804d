// Rooms as small drawings, many in one file maps/*.rooms:
//
//   # a comment
//   folder eLevel/Main1        where the rooms that follow lie, below Game/Map/Tiled/
//   cast 1=3002 2=3003 B=0     who plays which role from here on; 0: nobody
//   room c1r01_1
//   .....1.....                a letter for each cell, the far edge first
//   ...
//   room c1r09_1 like c1r01_1  the same drawing with the cast of this place
//   wave 1=3002 3=3005         the rooms that follow fill in waves, until the next cast: who comes in one of them
//   crowd 1.5                  in the rooms of this file that follow half as many again of the monsters that are drawn,
//                              nine at the most, in all waves together: they stand where the others leave most room
//
// Letters are goods as below, or roles. Every room is also made mirrored, unless it has waves: the game takes either.
//
// Checked is what a player cannot help: the door can be reached, no monster or trap begins beside the hero, and each
// monster can be walked to and hit from several places, for some of them never move.
#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "engine/files.h"
#include "engine/numbers.h"
#include "engine/parts.h"
#include "maps/room_map.h"
#include "tables/characters.h"
#include "tables/csv.h"
#include "tables/goods.h"
#include "tools/pack/packer.h"

namespace pack {
namespace {

using TableTool::Character_Char;
using TableTool::Goods_goods;
using TableTool::LocalModel;

constexpr std::pair<char, int> kGoods[] = {
    {'#', 1001},                                         // stone
    {'~', 1006}, {'"', 1007}, {'=', 1008}, {'|', 1009},  // water, grass, fence, wood
    {'-', 1010}, {'@', 1011},                            // stones that are 2 wide, and 2 x 2: their lower left
    {'*', 1002}, {'!', 1003}, {'^', 1004}, {'+', 1005},  // embers, fire vent, spikes, spinning blade
    {'o', 1101}, {'%', 1151},                            // floor button, teleport pad
    {'u', 2001}, {'U', 2002}, {'d', 2003}, {'D', 2004},  // a blade that goes up, and where it turns; down
    {'l', 2005}, {'L', 2006}, {'r', 2007}, {'R', 2008},  // to the left, to the right
};
constexpr int kFree = 3;      // cells around the hero's first place
constexpr int kPlaces = 8;    // from which each monster can be hit
constexpr size_t kCrowd = 9;  // monsters in a room
constexpr int kNear = 5;      // rows before the hero, where nobody joins them

using Cast = std::map<char, int>;

struct Plan {
  std::string path, name;
  size_t source = 0;
  int line = 0;  // of its name
  Cast cast;
  std::vector<Cast> waves;
  float crowd = 1;
  std::vector<std::string> rows;
  int firstRow = 0;  // its line
};

class Rooms {
 public:
  explicit Rooms(Job& job) : job_(job) { ReadTables(); }

  void Read(size_t source) {
    folder_.clear();
    waves_.clear();
    crowd_ = 1;
    cast_ = Cast(std::begin(kGoods), std::end(kGoods));
    std::string_view rest = job_.texts[source];
    Plan* plan = nullptr;
    for (int line = 1; !rest.empty(); ++line) {
      std::vector<std::string> words = Words(engine::TakePart(rest, '\n'));
      if (words.empty() || words[0] == "#") continue;
      if (words.size() == 1) {
        if (!plan) {
          job_.Fail(line, "a drawing needs a room", source);
          continue;
        }
        if (plan->rows.empty()) plan->firstRow = line;
        plan->rows.push_back(words[0]);
      } else if (words[0] == "folder") {
        folder_ = words[1] + "/";
      } else if (words[0] == "cast") {
        waves_.clear();
        ReadCast(words, line, source, cast_);
      } else if (words[0] == "wave") {
        waves_.emplace_back();
        ReadCast(words, line, source, waves_.back());
      } else if (words[0] == "crowd") {
        crowd_ = engine::ParseNumber(words[1], 0.f);
        if (crowd_ < 1) job_.Fail(line, "a crowd is at least 1, not " + words[1], source);
      } else if (words[0] == "room") {
        plans_.push_back({folder_ + words[1], words[1], source, line, cast_, waves_, crowd_, {}, line});
        plan = &plans_.back();
        for (const Cast& wave : waves_) plan->cast.insert(wave.begin(), wave.end());
        if (words.size() == 4 && words[2] == "like") {
          auto model =
              std::find_if(plans_.begin(), plans_.end(), [&](const Plan& one) { return one.name == words[3]; });
          if (model == plans_.end() - 1) job_.Fail(line, "there is no room " + words[3] + " before this one", source);
          plan->rows = model->rows;
        }
      } else {
        job_.Fail(line, "\"" + words[0] + "\" means nothing here", source);
      }
    }
  }

  void Make() {
    for (const Plan& plan : plans_) {
      if (plan.rows.empty()) {
        job_.Fail(plan.line, plan.name + " is not drawn", plan.source);
        continue;
      }
      CellGrid<int> cells = Cells(plan);
      if (cells.Width() == 0) continue;
      if (plan.waves.empty()) Crowd(plan.crowd, kCrowd, cells);
      Check(plan, cells);
      std::string layers;
      if (plan.waves.empty()) {
        layers = Layer(cells, "layer1");
        if (Mirrored(cells) != cells) layers += Layer(Mirrored(cells), "mirrored");
      } else {
        layers = Layer(Where(cells, [](int id) { return id < kFirstBody; }), "layer1");
        for (const Cast& wave : plan.waves) {
          Plan roles = plan;
          for (auto& [letter, id] : roles.cast) id = id < kFirstBody ? id : 0;
          for (auto [letter, id] : wave) roles.cast[letter] = id;
          CellGrid<int> bodies = Cells(roles);
          Crowd(plan.crowd, kCrowd / plan.waves.size(), bodies);
          layers += Layer(Where(bodies, [](int id) { return id >= kFirstBody; }), "wave");
        }
      }
      job_.made.push_back({"Game/Map/Tiled/" + plan.path, "tmx",
                           "<map width=\"" + std::to_string(cells.Width()) + "\" height=\"" +
                               std::to_string(cells.Height()) + "\">\n" + layers + "</map>\n",
                           plan.line, job_.sources[plan.source]});
    }
    MakeTileSets();
  }

 private:
  static constexpr int kFirstBody = 3000, kFirstOffer = 9000;

  static std::vector<std::string> Words(std::string_view text) {
    std::vector<std::string> words;
    for (size_t at = 0; (at = text.find_first_not_of(" \r", at)) != text.npos;) {
      size_t end = std::min(text.find_first_of(" \r", at), text.size());
      words.emplace_back(text.substr(at, end - at));
      at = end;
    }
    return words;
  }

  template <class Fits>
  static CellGrid<int> Where(CellGrid<int> cells, Fits&& fits) {
    cells.ForEach([&](Cell c) {
      if (!fits(cells[c] - 1)) cells[c] = 0;
    });
    return cells;
  }

  void ReadTables() {
    TableTool::Formulas formulas;
    auto text = [&](std::string_view name) -> const std::string* {
      for (size_t i = 0; i < job_.sources.size(); ++i) {
        if (job_.sources[i] == name) return &job_.texts[i];
      }
      return nullptr;
    };
    if (auto* curves = text("tables/curves.txt")) (void)formulas.Read(*curves);  // the tables' own job complains
    auto read = [&](const char* name, auto& table) {
      if (auto* csv = text(name)) (void)TableTool::ReadCsv({{name, *csv}}, &formulas, table);
      table.ArrangeBeans();
    };
    read("tables/Goods_goods.csv", goods_);
    read("tables/Character_Char.csv", characters_);
    for (const Goods_goods& row : goods_.GetAllBeans()) tiles_.Add(row.GoodID, row.GoodID);
    for (const Character_Char& row : characters_.GetAllBeans()) tiles_.Add(row.CharID, row.CharID);
    for (int id = MapGoods::TrapUpStart; id <= MapGoods::TrapRightEnd; ++id) tiles_.Add(id, id);
  }

  void ReadCast(const std::vector<std::string>& words, int line, size_t source, Cast& cast) {
    for (size_t i = 1; i < words.size(); ++i) {
      const std::string& word = words[i];
      int id = word.size() > 2 && word[1] == '=' ? engine::ParseNumber(std::string_view(word).substr(2), -1) : -1;
      if (id < 0) {
        job_.Fail(line, word + " should be as 1=3002", source);
      } else if (id && !tiles_.Find(id + 1)) {
        job_.Fail(line, "neither a body nor goods: " + word.substr(2), source);
      } else {
        cast[word[0]] = id;
      }
    }
  }

  // No cells when it cannot be read.
  CellGrid<int> Cells(const Plan& plan) {
    int width = int(plan.rows[0].size()), height = int(plan.rows.size());
    auto fail = [&](int row, const std::string& text) {
      job_.Fail(plan.firstRow == plan.line ? plan.line : plan.firstRow + row, text, plan.source);
      return CellGrid<int>();
    };
    if (width != 11 || (height != 11 && height != 15 && height != 21)) {
      return fail(0, "rooms are 11 wide and 11, 15 or 21 high, not " + std::to_string(width) + " and " +
                         std::to_string(height));
    }
    CellGrid<int> cells(width, height);
    for (int y = 0; y < height; ++y) {
      const std::string& row = plan.rows[size_t(y)];
      if (int(row.size()) != width) return fail(y, std::to_string(row.size()) + " cells in a room 11 wide");
      for (int x = 0; x < width; ++x) {
        char letter = row[size_t(x)];
        auto role = plan.cast.find(letter);
        if (letter != '.' && role == plan.cast.end()) return fail(y, std::string("nobody plays ") + letter);
        if (letter != '.' && role->second) cells[{x, y}] = role->second + 1;
      }
    }
    return cells;
  }

  Cell SizeOf(int id) const {
    const Goods_goods* row = GetGoodType(id) == MapGoodType::Goods ? goods_.GetBeanById(id) : nullptr;
    return row ? Cell{row->SizeX, row->SizeY} : Cell{1, 1};
  }

  CellGrid<int> Mirrored(const CellGrid<int>& cells) const {
    CellGrid<int> mirrored(cells.Width(), cells.Height());
    cells.ForEach([&](Cell c) {
      int id = cells[c] - 1;
      if (id < 0) return;
      using namespace MapGoods;
      if (id >= TrapLeftStart && id <= TrapLeftEnd) {
        id += 2;
      } else if (id >= TrapRightStart && id <= TrapRightEnd) {
        id -= 2;
      }
      mirrored[{cells.Width() - c.x - SizeOf(id).x, c.y}] = id + 1;
    });
    return mirrored;
  }

  void Read(const CellGrid<int>& cells, RoomMap& map) const {
    map.TileMap2Goods = tiles_;
    map.Read(cells, goods_);
  }

  static float Apart(Cell a, Cell b) { return std::hypot(float(a.x - b.x), float(a.y - b.y)); }
  static bool InLane(const CellGrid<int>& cells, Cell it) {  // of a blade that goes to and fro
    bool found = false;
    cells.ForEach([&](Cell c) {
      const int id = cells[c] - 1;
      found = found || (c.x == it.x && id >= MapGoods::TrapUpStart && id <= MapGoods::TrapDownEnd) ||
              (c.y == it.y && id >= MapGoods::TrapLeftStart && id <= MapGoods::TrapRightEnd);
    });
    return found;
  }

  // Whoever stands and calls others is a crowd by itself.
  bool OnlyCalls(int id) const {
    const Character_Char* row = characters_.GetBeanById(id);
    return row && row->Speed == 0 && row->WeaponID == 0;
  }

  // More of those who are there, in pairs where the drawing leaves room for both.
  void Crowd(float times, size_t most, CellGrid<int>& cells) const {
    std::vector<Cell> places;
    std::map<int, int> drawn, more;
    bool boss = false;
    cells.ForEach([&](Cell c) {
      const int id = cells[c] - 1;
      boss = boss || GetGoodType(id) == MapGoodType::Boss;
      if (GetGoodType(id) != MapGoodType::Soldier) return;
      places.push_back(c);
      if (!OnlyCalls(id)) ++drawn[cells[c]];
    });
    if (boss) return;
    const size_t wanted = std::max(places.size(), std::min(most, size_t(float(places.size()) * times + 0.5f)));
    if (drawn.empty() || wanted == places.size()) return;
    constexpr float kClose = 1.5f, kFar = 3;  // cells between two of them: closer is too close, further no better
    RoomMap map;
    Read(cells, map);
    const CellGrid<int> reached = Reach(map, {cells.Width() / 2, cells.Height() - 1});
    auto other = [&](Cell c) { return Cell{cells.Width() - 1 - c.x, c.y}; };
    auto free = [&](Cell c) {
      return !cells[c] && reached[c] && !InLane(cells, c) && c.y > 0 && c.y < cells.Height() - kNear && c.x > 0 &&
             c.x < cells.Width() - 1 && PlacesToHit(map, reached, c) >= kPlaces;
    };
    while (places.size() < wanted) {
      Cell best;
      float widest = kClose;
      cells.ForEach([&](Cell c) {
        const bool pairs = places.size() + 1 < wanted;
        if (!free(c) || (pairs && c.x * 2 >= cells.Width() - 1)) return;
        if (pairs && !free(other(c))) return;
        float apart = kFar;
        for (Cell one : places) apart = std::min({apart, Apart(one, c), pairs ? Apart(one, other(c)) : apart});
        if (apart > widest) widest = apart, best = c;
      });
      if (widest == kClose) return;
      auto least = std::min_element(drawn.begin(), drawn.end(), [&](auto& a, auto& b) {
        return (more[a.first] + 1) * b.second < (more[b.first] + 1) * a.second;
      });
      for (Cell c : {best, other(best)}) {
        if (places.size() == wanted) break;
        cells[c] = least->first, ++more[least->first];
        places.push_back(c);
      }
    }
  }

  bool IsDanger(int id) const {
    if (id >= MapGoods::TrapUpStart && id <= MapGoods::TrapRightEnd) return true;
    const Goods_goods* row = goods_.GetBeanById(id);
    constexpr int kHurts = 201;  // of the kinds that one can walk over; buttons and pads do not
    return id >= 3000 && id < 9000 ? true : row && row->GoodsType == kHurts;
  }

  void Check(const Plan& plan, const CellGrid<int>& cells) {
    auto fail = [&](int row, const std::string& text) {
      job_.Fail(plan.firstRow == plan.line ? plan.line : plan.firstRow + row, plan.name + ": " + text, plan.source);
    };
    Cell hero{cells.Width() / 2, cells.Height() - 1};
    cells.ForEach([&](Cell c) {
      int id = cells[c] - 1;
      if (id < 0) return;
      if (Ring(c, hero) <= kFree && IsDanger(id)) fail(c.y, std::to_string(id) + " begins beside the hero");
      Cell size = SizeOf(id);
      if (c.x + size.x > cells.Width() || c.y - size.y + 1 < 0) fail(c.y, std::to_string(id) + " does not fit");
      cells.ForEach({c.x, c.y - size.y + 1}, {c.x + size.x - 1, c.y}, [&](Cell covered) {
        if (covered != c && cells[covered]) fail(covered.y, "something stands in " + std::to_string(id));
      });
      if (id >= MapGoods::TrapUpStart && id <= MapGoods::TrapRightStart && id % 2) CheckTrap(cells, c, id, fail);
    });
    RoomMap map;
    Read(cells, map);
    if (!map.HasWayOut(hero)) return fail(0, "nobody can walk from the near edge to the door");
    const CellGrid<int> reached = Reach(map, hero);
    cells.ForEach([&](Cell c) {
      int id = cells[c] - 1;
      if (id < kFirstBody || id >= kFirstOffer) return;
      if (!reached[c]) fail(c.y, std::to_string(id) + " stands where nobody can walk to it");
      const int places = PlacesToHit(map, reached, c);
      if (places < kPlaces)
        fail(c.y, std::to_string(id) + " can be hit from only " + std::to_string(places) + " places");
    });
  }

  // 1: somebody who comes from there can stand here.
  static CellGrid<int> Reach(const RoomMap& map, Cell from) {
    CellGrid<int> reached(map.Width(), map.Height());
    std::vector<Cell> open{from};
    while (!open.empty()) {
      Cell at = open.back();
      open.pop_back();
      if (!reached.Has(at) || reached[at] || map.GetFindPathRect()[at]) continue;
      reached[at] = 1;
      for (Cell way : {Cell{-1, 0}, Cell{1, 0}, Cell{0, -1}, Cell{0, 1}}) open.push_back(at + way);
    }
    return reached;
  }
  static int PlacesToHit(const RoomMap& map, const CellGrid<int>& reached, Cell it) {
    int places = 0;
    reached.ForEach([&](Cell from) { places += reached[from] && HitsFrom(map, from, it); });
    return places;
  }
  // A shot is wider than a line, and flies over water.
  static bool HitsFrom(const RoomMap& map, Cell from, Cell to) {
    constexpr float kFar = 7, kWidth = 0.3f, kStep = 0.15f;
    engine::Vec3 start = map.GetWorldPosition(to), way = map.GetWorldPosition(from) - start;
    float length = way.Length();
    if (length < 1.5f || length > kFar) return false;
    way = way / length;
    engine::Vec3 side{way.z * kWidth, 0, -way.x * kWidth};
    for (float gone = 0.5f; gone < length; gone += kStep) {
      for (engine::Vec3 place : {start + way * gone + side, start + way * gone - side}) {
        int good = map.GetFindPathRect()[map.GetRoomXY(place)];
        if (good != 0 && good != MapGoods::Water) return false;
      }
    }
    return true;
  }

  template <class Fail>
  void CheckTrap(const CellGrid<int>& cells, Cell from, int id, Fail&& fail) {
    constexpr Cell kWays[] = {{0, -1}, {0, 1}, {-1, 0}, {1, 0}};
    Cell hero{cells.Width() / 2, cells.Height() - 1}, way = kWays[(id - MapGoods::TrapUpStart) / 2];
    for (Cell at = from + way; cells.Has(at); at = at + way) {
      if (Ring(at, hero) <= kFree) return fail(from.y, "a blade comes beside the hero");
      if (cells[at] == id + 2) return;
    }
    fail(from.y, "a blade has no end");
  }

  static std::string Layer(const CellGrid<int>& cells, const std::string& name) {
    std::string text = " <layer name=\"" + name + "\"><data encoding=\"csv\">\n";
    for (int y = 0; y < cells.Height(); ++y) {
      for (int x = 0; x < cells.Width(); ++x) text += (x ? "," : "") + std::to_string(cells[{x, y}]);
      text += "\n";
    }
    return text + "</data></layer>\n";
  }

  // A tile's id is its goods id; the three sets say that it is known.
  void MakeTileSets() {
    std::map<std::string, std::string> sets{{"map_boss", ""}, {"map_monster", ""}, {"map_good", ""}};
    auto add = [&](const char* set, int id) {
      std::string text = std::to_string(id);
      sets[set] += "<terrain name=\"" + text + "\" tile=\"" + text + "\"/>\n";
    };
    for (const Character_Char& row : characters_.GetAllBeans()) {
      MapGoodType kind = GetGoodType(row.CharID);
      if (kind == MapGoodType::Boss) add("map_boss", row.CharID);
      if (kind == MapGoodType::Soldier || kind == MapGoodType::Tower) add("map_monster", row.CharID);
    }
    std::set<int> goods;
    for (const Goods_goods& row : goods_.GetAllBeans()) goods.insert(row.GoodID);
    for (int id = MapGoods::TrapUpStart; id <= MapGoods::TrapRightEnd; ++id) goods.insert(id);
    for (int id : goods) add("map_good", id);
    for (auto& [name, terrains] : sets) {
      job_.made.push_back({"Game/Map/Tiled/" + name,
                           "tsx",
                           "<tileset name=\"" + name + "\"><terraintypes>\n" + terrains + "</terraintypes></tileset>\n",
                           1,
                           {}});
    }
  }

  Job& job_;
  LocalModel<Goods_goods> goods_;
  LocalModel<Character_Char> characters_;
  TileSet tiles_;
  std::string folder_;
  Cast cast_;
  std::vector<Cast> waves_;
  float crowd_ = 1;
  std::vector<Plan> plans_;
};

}  // namespace

void PackRooms(Job& job) {
  Rooms rooms(job);
  for (size_t i = 0; i < job.sources.size(); ++i) {
    if (job.sources[i].ends_with(".rooms")) rooms.Read(i);
  }
  rooms.Make();
}

}  // namespace pack
