// Which file of content/ becomes what.
#include <algorithm>
#include <filesystem>
#include <map>
#include <set>

#include "engine/files.h"
#include "engine/numbers.h"
#include "engine/parts.h"
#include "tools/pack/packer.h"

namespace pack {
namespace {

// Each recipe ties a kind of job to the function that packs it. The functions below hand a recipe
// to the packer together with a job name and its sources, and packing itself happens later, one
// job at a time.
constexpr Recipe kCollection{"collection", 3, PackCollection};
constexpr Recipe kAtlas{"atlas", 3, PackAtlas, Recipe::Slow};
constexpr Recipe kPicture{"picture", 1, PackPicture, Recipe::Slow};
constexpr Recipe kTables{"tables", 1, PackTables, Recipe::FollowsCode};
constexpr Recipe kFont{"font", 1, PackFont};
constexpr Recipe kSound{"sound", 3, PackSound, Recipe::Slow};
constexpr Recipe kMap{"map", 1, PackMap};
constexpr Recipe kRooms{"rooms", 1, PackRooms, Recipe::FollowsCode};
constexpr Recipe kTune{"tune", 8, PackTune, Recipe::Slow};
constexpr Recipe kText{"text", 1, PackText};

struct Place {
  std::string_view folder, path;
};
// The first folder that matches wins, so "art/" has to stay last: were it first,
// art/textures/a.svg would become Atlas/textures/a instead of Texture/a.
constexpr Place kPlaces[] = {
    {"maps/", "Game/Map/Tiled/"}, {"art/shaders/", "Shaders/"}, {"art/textures/", "Texture/"}, {"art/", "Atlas/"}};

}  // namespace

// Cuts the extension at the last dot, then swaps the folder: maps/a.tmx becomes Game/Map/Tiled/a.
// A source outside the listed places just loses its extension.
std::string AssetPath(std::string_view source) {
  std::string path(source.substr(0, source.rfind('.')));
  for (const Place& place : kPlaces) {
    if (path.starts_with(place.folder)) return std::string(place.path) + path.substr(place.folder.size());
  }
  return path;
}

// Each sound is a job of its own: making them all takes a while.
void AddSounds(Packer& packer, const std::string& content, const std::string& file) {
  std::string text;
  // ReadFile returns true when it fails, so an unreadable file and one that does not parse both
  // end up without a root.
  auto root = engine::ReadFile(content + "/" + file, text) ? std::nullopt : engine::ParseXml(text);
  if (!root) return packer.Add(kCollection, file, {file});  // which says what is wrong
  for (size_t i = 0; i < root->children.size(); ++i) {
    const engine::XmlElement& one = root->children[i];
    // A sound's text runs up to where the next one starts, and that of the last up to the closing
    // tag of the root.
    size_t end = i + 1 < root->children.size() ? root->children[i + 1].offset : text.rfind("</");
    // The "?" just gives a nameless sound a job name; PackSound still reports the missing name,
    // since it reads the element's own text again.
    packer.Add(one.name == "tune" ? kTune : kSound, "sound/" + one.Get("name", "?") + ".ogg", file, one.line,
               text.substr(one.offset, end - one.offset));
  }
}

// "map0101 Palette/Sand": the pictures of another folder in the colours of a palette, but for those that the folder has
// itself.
void AddAlike(const std::string& content, const std::string& file,
              std::map<std::string, std::vector<std::string>>& atlases) {
  std::string text, folder = file.substr(0, file.rfind('/'));
  (void)engine::ReadFile(content + "/" + file, text);
  // Creates the entry when the folder has no pictures of its own, so a folder holding nothing but
  // like.txt still becomes an atlas.
  std::vector<std::string>& pictures = atlases[folder];
  std::set<std::string> own;
  // Names are kept with their leading slash and without the folder, so that pictures of two
  // folders can be compared.
  for (const std::string& picture : pictures) own.insert(picture.substr(picture.rfind('/')));
  auto others = atlases.find("art/" + text.substr(0, text.find(' ')));
  if (others != atlases.end()) {
    for (const std::string& picture : others->second) {
      // An earlier call may have extended the other folder already, so its list can hold a
      // like.txt and ground.xml too; the test for .svg keeps those from being taken over.
      if (picture.ends_with(".svg") && !own.contains(picture.substr(picture.rfind('/')))) pictures.push_back(picture);
    }
  }
  pictures.push_back(file);
  pictures.push_back("materials/ground.xml");
}

void AddAll(Packer& packer, const std::string& content) {
  namespace fs = std::filesystem;
  std::vector<std::string> files;
  for (auto& entry : fs::recursive_directory_iterator(content)) {
    // Paths are relative to content and use forward slashes on each platform, which the prefix
    // tests below rely on.
    if (entry.is_regular_file()) files.push_back(fs::relative(entry.path(), content).generic_string());
  }
  // The file system yields entries in no fixed order; sorting makes the order of jobs, and of the
  // sources within a job, the same on each run.
  std::sort(files.begin(), files.end());
  std::map<std::string, std::vector<std::string>> atlases;  // by folder
  std::vector<std::string> tables, rooms, alikes;
  for (const std::string& file : files) {
    std::string extension = fs::path(file).extension().string();
    if (extension == ".rooms") rooms.push_back(file);
    // The order of these branches matters: a .txt below text/ or a like.txt would otherwise be
    // packed as plain text, and a sound's .xml as a collection.
    if (file.starts_with("tables/") || file.starts_with("text/")) {
      tables.push_back(file);
    } else if (file.starts_with("art/") && file.ends_with("/like.txt")) {
      alikes.push_back(file);
    } else if (extension == ".tmx") {
      packer.Add(kMap, file, {file});
    } else if (file == "project.xml" || extension == ".tsx" || extension == ".txt" || extension == ".json" ||
               extension == ".glsl") {
      packer.Add(kText, file, {file});
    } else if (extension == ".font") {
      // Five is the length of ".font".
      packer.Add(kFont, file.substr(0, file.size() - 5), {file});
    } else if (extension == ".xml" && file.starts_with("sound/")) {
      AddSounds(packer, content, file);
    } else if (file.starts_with("video/")) {
      if (extension == ".xml") AddVideo(packer, content, file);  // which names its pictures
    } else if (file == "data/campaigns.xml") {
      AddCampaigns(packer, content, file);
    } else if (extension == ".xml") {
      packer.Add(kCollection, file, {file});
    } else if (extension == ".svg" && file.starts_with("art/textures/")) {
      packer.Add(kPicture, file, {file});
    } else if (extension == ".svg") {
      atlases[fs::path(file).parent_path().string()].push_back(file);
    }
  }
  if (!tables.empty()) packer.Add(kTables, "tables", tables);
  if (!rooms.empty()) {
    // These tables go along as further sources of the rooms job, behind the .rooms files, as far
    // as they exist.
    for (const char* table : {"tables/curves.txt", "tables/Goods_goods.csv", "tables/Character_Char.csv"}) {
      if (std::find(tables.begin(), tables.end(), table) != tables.end()) rooms.push_back(table);
    }
    packer.Add(kRooms, "rooms", rooms);
  }
  // Has to wait until the loop has gathered the pictures of all folders, and has to come before
  // the atlases are added, as it extends their lists.
  for (const std::string& file : alikes) AddAlike(content, file, atlases);
  for (auto& [folder, pictures] : atlases) packer.Add(kAtlas, folder + ".atlas", pictures);
}

void PackText(Job& job) {
  std::string extension = job.sources[0].substr(job.sources[0].rfind('.') + 1);
  // Parsed just to have mistakes reported; the text itself is passed on unchanged.
  if (extension == "xml" || extension == "tsx") job.ReadXml();
  job.made.push_back({AssetPath(job.sources[0]), extension, job.texts[0], 1, {}});
}

// Every layer is a text with a line for each row of cells, and a number for each cell.
void PackMap(Job& job) {
  auto map = job.ReadXml();
  if (!map) return;
  // A missing or unreadable size counts as 0, which the check below turns down.
  int width = engine::ParseNumber(map->Get("width"), 0), height = engine::ParseNumber(map->Get("height"), 0);
  if (map->name != "map" || width < 1 || height < 1 || width > 100 || height > 100) {
    return job.Fail(map->line, "a room is a <map> with a width and a height");
  }
  for (const engine::XmlElement& layer : map->children) {
    if (layer.name != "layer") continue;
    const engine::XmlElement* data = layer.Child("data");
    if (!data || data->Get("encoding") != "csv") {
      job.Fail(layer.line, "a layer needs its cells as <data encoding=\"csv\">");
      // Going on with the next layer lets one run report the mistakes of several layers.
      continue;
    }
    int rows = 0, line = data->line;
    std::string_view rest = data->text;
    // Drops what follows the <data> tag on its own line, so the first row is counted as the line
    // after the tag.
    engine::TakePart(rest, '\n');
    for (; !rest.empty(); ++rows) {
      ++line;
      std::string_view row = engine::TakePart(rest, '\n');
      // The blanks that indent </data> are no row. Leaving by break also skips the ++rows, so
      // "\n1,2\n3,4\n " counts two rows.
      if (rest.empty() && row.find_first_not_of(" \t") == row.npos) break;
      int cells = 0;
      // A comma at the end of a row adds no cell: "1,2," leaves nothing after the 2 and counts as
      // two.
      for (; !row.empty(); ++cells) {
        if (!engine::ParseNumber<int>(engine::TakePart(row, ','))) job.Fail(line, "a cell is no number");
      }
      if (cells != width) job.Fail(line, std::to_string(cells) + " cells in a room " + std::to_string(width) + " wide");
    }
    if (rows != height) {
      job.Fail(data->line, std::to_string(rows) + " rows in a room " + std::to_string(height) + " high");
    }
  }
  PackText(job);
}

// The component classes below an object, with the first line that names each.
void ListClasses(const engine::XmlElement& object, std::map<std::string, int>& classes) {
  for (const engine::XmlElement& child : object.children) {
    if (child.name == "object") {
      ListClasses(child, classes);
    } else {
      // emplace leaves an existing entry alone, and children are visited in document order, so the
      // first line stays.
      classes.emplace(child.name, child.line);
    }
  }
}

// "Node{3001..3004|3010}" stands for five names. None when it counts wrongly.
std::vector<std::string> NamesOf(const std::string& name) {
  size_t open = name.find('{'), close = name.find('}', open);
  if (open == name.npos) return {name};
  if (close == name.npos) return {};
  std::vector<std::string> names;
  // In "Node{3001..3004|3010}" the first part spans positions 5 to 14 and ends at the bar, the
  // second ends at the brace; then at is past close and the loop stops.
  for (size_t at = open + 1, end; at <= close; at = end + 1) {
    end = std::min(name.find('|', at), close);
    std::string_view part = std::string_view(name).substr(at, end - at);
    size_t dots = part.find("..");
    auto first = engine::ParseNumber<int>(part.substr(0, dots));
    auto last = dots == part.npos ? first : engine::ParseNumber<int>(part.substr(dots + 2));
    // The difference is taken in 64 bits, as two ints far apart would overflow. One part may stand
    // for at most 1001 names.
    if (!first || !last || *last < *first || int64_t(*last) - *first > 1000) return {};
    for (int number = *first; number <= *last; ++number) {
      names.push_back(name.substr(0, open) + std::to_string(number) + name.substr(close + 1));
    }
  }
  return names;
}

void PackCollection(Job& job) {
  const std::string& text = job.texts[0];
  auto root = job.ReadXml();
  if (!root) return;
  std::map<std::string, int> classes;
  size_t end = text.rfind("</");
  for (const engine::XmlElement& one : root->children) {
    if (one.name == "object") ListClasses(one, classes);
  }
  for (auto& [name, line] : classes) job.made.push_back({name, "class", "", line, {}});
  // Goes backwards, because an element's text ends where the next one begins: end carries that
  // offset from one step to the one before it.
  for (size_t i = root->children.size(); i-- > 0;) {
    const engine::XmlElement& one = root->children[i];
    std::string name = one.Get("name");
    if (name.empty()) {
      job.Fail(one.line, "<" + one.name + "> needs a name");
      // end moves on even for a nameless element, or the element before it would swallow its text.
      end = one.offset;
      continue;
    }
    std::vector<std::string> names = NamesOf(name);
    if (names.empty()) job.Fail(one.line, "\"" + name + "\" counts wrongly");
    for (const std::string& each : names) {
      std::string source = text.substr(one.offset, end - one.offset);
      // Each name gets its own copy of the element, with the counted name replaced by the single
      // one.
      if (each != name) source.replace(source.find(name), name.size(), each);
      job.made.push_back({each, one.name, source, one.line, {}});
    }
    end = one.offset;
  }
}

}  // namespace pack
