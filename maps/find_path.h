// The way of a walker from cell to cell, in straight steps around what blocks.
#pragma once

#include <vector>

#include "maps/cells.h"

class FindPath {
 public:
  void Init(const CellGrid<int>& rects);  // walls are above 0

  // The cells from the first step to `end`; none when it cannot be reached or is where one stands.
  std::vector<Cell> FindingPath(Cell start, Cell end) {
    std::vector<Cell> path;
    FindingPath(start, end, path);
    return path;
  }
  void FindingPath(Cell start, Cell end, std::vector<Cell>& path);  // takes no memory when that has it

 private:
  struct Node {
    bool isWall = false;
    int gCost = 0, hCost = 0;  // from the start, and at least to the end
    int fCost() const { return gCost + hCost; }
    Cell parent;
    int opened = 0, closed = 0;  // the last search that did
  };
  CellGrid<Node> grid_;
  std::vector<Cell> open_;
  int search_ = 0;
};
