// A room's map as it is stored: the XML of the Tiled map editor, of which only sizes, layers and cells are read.
//
// Maps can be downloaded, so any bytes may come: they are read, or there is an error.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "maps/cells.h"

struct MapText {
  struct Layer {
    std::string name;
    CellGrid<int> cells;  // 0: empty
  };
  static constexpr int kMaxSize = 100, kMaxLayers = 100;

  int width = 0, height = 0;
  std::vector<Layer> layers;  // at least one
};

std::optional<MapText> ReadMapText(std::string_view tmx, std::string* error = nullptr);

// Which tile of a map stands for which goods. Of two entries for a tile the first counts.
class TileSet {
 public:
  std::string Add(std::string_view tsx);  // what is wrong, or nothing
  void Add(int tile, int goods) { goods_.emplace(tile, goods); }
  bool Empty() const { return goods_.empty(); }

  static int TileOf(int value) { return value % 10000 - 1; }
  // Of a cell's value; none for an empty cell and for a tile that no set has.
  std::optional<int> Find(int value) const;

 private:
  std::map<int, int> goods_;
};
