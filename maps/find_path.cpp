/*
 * Finds a way over a grid by expanding one open cell after another, each step costing 10. Init
 * copies the walls, so it has to run again when they change. Every search stamps the nodes it
 * opens and closes with its own number, so what earlier searches left counts as untouched and
 * nothing is cleared in between.
 */
#include "maps/find_path.h"

void FindPath::Init(const CellGrid<int>& rects) {
  if (grid_.Width() != rects.Width() || grid_.Height() != rects.Height()) {
    grid_ = CellGrid<Node>(rects.Width(), rects.Height());
  }
  rects.ForEach([&](Cell c) {
    grid_[c] = {};
    grid_[c].isWall = rects[c] > 0;
  });
  search_ = 0;
}

void FindPath::FindingPath(Cell start, Cell end, std::vector<Cell>& path) {
  path.clear();
  if (!grid_.Has(start) || !grid_.Has(end)) return;
  ++search_;
  open_.assign(1, start);
  while (!open_.empty()) {
    // Not the usual choice: a lower sum alone does not win, the estimate has to be lower too. Monsters walk by it.
    size_t best = 0;
    for (size_t i = 1; i < open_.size(); ++i) {
      const Node &node = grid_[open_[i]], &found = grid_[open_[best]];
      // Sum 40 with estimate 30 does not replace sum 50 with estimate 20; equal sums go to the
      // lower estimate.
      if (node.fCost() <= found.fCost() && node.hCost < found.hCost) best = i;
    }
    Cell at = open_[best];
    open_.erase(open_.begin() + long(best));
    Node& here = grid_[at];
    here.closed = search_;
    if (at == end) {
      for (Cell c = end; c != start; c = grid_[c].parent) path.push_back(c);
      std::reverse(path.begin(), path.end());
      break;
    }
    for (Cell way : {Cell{-1, 0}, Cell{0, -1}, Cell{0, 1}, Cell{1, 0}}) {
      Cell next = at + way;
      if (!grid_.Has(next)) continue;
      Node& node = grid_[next];
      // The start is not tested, so a walker inside a wall can leave it; an end that is a wall is
      // not reached.
      if (node.isWall || node.closed == search_) continue;
      bool fresh = node.opened != search_;
      if (!fresh && here.gCost + 10 >= node.gCost) continue;
      node.gCost = here.gCost + 10;
      node.hCost = 10 * Steps(next, end);
      node.parent = at;
      node.opened = search_;
      if (fresh) open_.push_back(next);
    }
  }
}
