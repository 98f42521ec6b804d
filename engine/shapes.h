// The round things that all bodies are built from, as triangles of a Model. They are added around the origin of
// `place`, y up; what is added to one model is drawn in one go and moves as one.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "engine/assets.h"

namespace engine {

class Shapes {
 public:
  explicit Shapes(Model& model) : model_(model) {}

  Mat4 place;
  Colour colour{1, 1, 1, 1};
  int around = 32;   // corners of a full circle of radius 0.4; smaller ones get fewer
  float detail = 1;  // share of them that is made; see BuildModel
  int Sides(float radius) const;

  void Ball(Vec3 radii);
  // Edges are rounded by `round`, at most by half of the shortest side.
  void Box(Vec3 size, float round);
  // Turns a line of (distance from the axis, height) points, from the bottom up, about the y axis. Bends of more than
  // 40 degrees stay sharp. Cones, cylinders, bells and domes are made so; ends off the axis are closed.
  void Turned(std::span<const Vec2> profile);
  void Cone(float radius, float height, float topRadius = 0);
  // A flat shape in x and y, counter-clockwise as seen from the front (-z), given a thickness and a rounded rim: wings,
  // stars, capes, faces. It may be hollow at places but must not cross itself.
  void Plate(std::span<const Vec2> outline, float thickness);
  // A round rod along a line, with round ends; a line that ends where it began makes a ring. `end` is the last radius.
  void Tube(std::span<const Vec3> line, float radius, float end);

  // More points, on a soft curve through the given ones. A closed curve also runs from the last to the first.
  std::vector<Vec2> Smooth(std::span<const Vec2> points, bool closed) const;
  std::vector<Vec3> Smooth(std::span<const Vec3> points, bool closed) const;

 private:
  uint16_t Corner(Vec3 position, Vec3 normal);
  void Triangle(uint16_t a, uint16_t b, uint16_t c);
  void Grid(size_t first, int columns, int rows);  // of corners that stand row by row
  template <class V>
  std::vector<V> SmoothLine(std::span<const V> points, bool closed) const;
  Model& model_;
};

// A model with its simpler versions, which are drawn where it looks small: `add` is called for each.
std::shared_ptr<Model> BuildModel(const std::function<void(Shapes&)>& add);

// Sets the bounds of a finished model.
void MeasureModel(Model& model);

}  // namespace engine
