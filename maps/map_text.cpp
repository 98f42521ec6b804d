/*
 * Turns the XML of a map into layers of cells, and tile sets into a lookup from tile to goods.
 * ReadMapText checks the size first, since each layer gets a grid of that size, and then fills it
 * row by row; a fault ends the reading with a message and no map. TileSet is filled separately,
 * and Find joins the two: a cell's value gives the tile, and the tile its goods.
 */
#include "maps/map_text.h"

#include <charconv>

#include "engine/numbers.h"
#include "engine/parts.h"
#include "engine/xml.h"

namespace {

// The first row stands behind the line end of the opening tag, the last one before that of the closing tag. Rows may
// end with a comma. What is missing is empty, what is too much is left out.
bool ReadCells(std::string_view text, CellGrid<int>& cells) {
  // Text without a line break has no rows by this rule: it counts as read and the cells stay as
  // they were.
  size_t last = text.rfind('\n');
  if (last == text.npos) return true;
  text = text.substr(0, last);
  engine::TakePart(text, '\n');
  for (int y = 0; y < cells.Height() && !text.empty(); ++y) {
    std::string_view row = engine::TakePart(text, '\n');
    for (int x = 0; x < cells.Width() && row.find_first_not_of(" \t\r") != row.npos; ++x) {
      row.remove_prefix(row.find_first_not_of(" \t\r"));
      int value = 0;
      auto [end, error] = std::from_chars(row.data(), row.data() + row.size(), value);
      row.remove_prefix(size_t(end - row.data()));
      row.remove_prefix(std::min(row.find_first_not_of(" \t\r"), row.size()));
      // In "3, 5," both commas are dropped after their numbers and the empty rest ends the row.
      // "3,,5" fails, as no number follows the first comma. from_chars accepts a minus sign, so
      // negative values are refused here.
      if (error != std::errc() || value < 0 || (!row.empty() && row[0] != ',')) return false;
      cells[{x, y}] = value;
      if (!row.empty()) row.remove_prefix(1);
    }
  }
  return true;
}

std::optional<engine::XmlElement> ReadRoot(std::string_view text, const char* name, std::string* error) {
  auto root = engine::ParseXml(text, error);
  if (root && root->name != name) {
    if (error) *error = "no <" + std::string(name) + ">";
    root.reset();
  }
  return root;
}

std::optional<int> SizeOf(const engine::XmlElement& map, const char* name) {
  auto size = engine::ParseNumber<int>(map.Get(name));
  return size && *size >= 1 && *size <= MapText::kMaxSize ? size : std::nullopt;
}

}  // namespace

std::optional<MapText> ReadMapText(std::string_view tmx, std::string* error) {
  std::string ignored;
  // When no error is wanted, messages go to the local string, which spares null checks below.
  std::string& fault = error ? *error : ignored;
  auto root = ReadRoot(tmx, "map", &fault);
  if (!root) return {};
  auto width = SizeOf(*root, "width"), height = SizeOf(*root, "height");
  if (!width || !height) return fault = "width and height are from 1 to 100", std::nullopt;
  MapText map{*width, *height, {}};
  for (const engine::XmlElement& layer : root->children) {
    if (layer.name != "layer") continue;
    if (map.layers.size() == MapText::kMaxLayers) return fault = "too many layers", std::nullopt;
    // Added before its data is looked for, so a layer without data remains, with all cells empty.
    map.layers.push_back({layer.Get("name"), CellGrid<int>(*width, *height)});
    const engine::XmlElement* data = layer.Child("data");
    if (data && !ReadCells(data->text, map.layers.back().cells)) {
      return fault = "line " + std::to_string(data->line) + ": a cell is no tile", std::nullopt;
    }
  }
  if (map.layers.empty()) return fault = "no layer", std::nullopt;
  return map;
}

std::string TileSet::Add(std::string_view tsx) {
  std::string error;
  auto root = ReadRoot(tsx, "tileset", &error);
  if (!root) return error;
  const engine::XmlElement* types = root->Child("terraintypes");
  if (!types) return "no <terraintypes>";
  for (const engine::XmlElement& terrain : types->children) {
    if (terrain.name != "terrain") continue;
    auto goods = engine::ParseNumber<int>(terrain.Get("name")), tile = engine::ParseNumber<int>(terrain.Get("tile"));
    // Entries added before the faulty one stay in the set.
    if (!goods || !tile) return "line " + std::to_string(terrain.line) + ": name and tile are numbers";
    Add(*tile, *goods);
  }
  return {};
}

std::optional<int> TileSet::Find(int value) const {
  // Values 5 and 10005 both mean tile 4. Zero and below are not looked up, as they stand for no
  // tile.
  auto found = value > 0 ? goods_.find(TileOf(value)) : goods_.end();
  return found == goods_.end() ? std::nullopt : std::optional(found->second);
}
