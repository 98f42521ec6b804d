// The cells of a room: column 0 at the left, row 0 at the far edge.
#pragma once

#include <algorithm>
#include <vector>

struct Cell {
  int x = 0, y = 0;  // column, row

  constexpr bool operator==(const Cell&) const = default;
  constexpr Cell operator+(Cell b) const { return {x + b.x, y + b.y}; }
  constexpr Cell operator-(Cell b) const { return {x - b.x, y - b.y}; }
};
// Straight steps between two cells, and the larger of the two differences.
constexpr int Steps(Cell a, Cell b) {
  return (a.x < b.x ? b.x - a.x : a.x - b.x) + (a.y < b.y ? b.y - a.y : a.y - b.y);
}
constexpr int Ring(Cell a, Cell b) {
  return std::max(a.x < b.x ? b.x - a.x : a.x - b.x, a.y < b.y ? b.y - a.y : a.y - b.y);
}

// A value for every cell of a room.
template <class T>
class CellGrid {
 public:
  CellGrid() = default;
  CellGrid(int width, int height, T value = {})
      : width_(width), height_(height), values_(size_t(width) * size_t(height), value) {}

  int Width() const { return width_; }
  int Height() const { return height_; }
  bool Has(Cell c) const { return c.x >= 0 && c.y >= 0 && c.x < width_ && c.y < height_; }

  T& operator[](Cell c) { return values_[size_t(c.x * height_ + c.y)]; }
  const T& operator[](Cell c) const { return values_[size_t(c.x * height_ + c.y)]; }
  T At(Cell c, T outside) const { return Has(c) ? (*this)[c] : outside; }

  // All cells between two corners that lie in the room, column by column.
  template <class Visit>
  void ForEach(Cell from, Cell to, Visit&& visit) const {
    for (int x = std::max(from.x, 0); x <= std::min(to.x, width_ - 1); ++x) {
      for (int y = std::max(from.y, 0); y <= std::min(to.y, height_ - 1); ++y) visit(Cell{x, y});
    }
  }
  template <class Visit>
  void ForEach(Visit&& visit) const {
    ForEach({}, {width_, height_}, visit);
  }

  bool operator==(const CellGrid&) const = default;

 private:
  int width_ = 0, height_ = 0;
  std::vector<T> values_;
};
