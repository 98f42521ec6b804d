/*
 * Builds solids with Shapes and measures the volume their triangles enclose, which goes wrong when
 * a side is open or looks inwards. Each solid is made shifted and turned, once plain and once
 * mirrored, and neither may change the volume. The normals must have length 1 throughout.
 */
#include "engine/shapes.h"

using namespace engine;

namespace {

// Positive only when every side looks outwards.
float Volume(const Model& model) {
  float sum = 0;
  for (size_t i = 0; i < model.indices.size(); i += 3) {
    Vec3 a = model.corners[model.indices[i]].position, b = model.corners[model.indices[i + 1]].position,
         c = model.corners[model.indices[i + 2]].position;
    // The signed volume of the tetrahedron between the origin and one triangle. In a closed body
    // the parts outside it cancel out, so its place does not matter.
    sum += Dot(a, Cross(b, c)) / 6;
  }
  return sum;
}

}  // namespace

TEST(Shapes, AreClosedAndLookOutwards) {
  struct Case {
    const char* name;
    std::function<void(Shapes&)> add;
    float volume, tolerance;
  };
  // Eight triangles of area 0.15 around the middle make 1.2, and half a unit of thickness gives
  // 0.6.
  const std::vector<Vec2> star{{0, 1},  {-0.3f, 0.3f}, {-1, 0}, {-0.3f, -0.3f},
                               {0, -1}, {0.3f, -0.3f}, {1, 0},  {0.3f, 0.3f}};
  const Case cases[] = {
      {"ball",
       [](Shapes& s) {
         s.Ball({1, 1, 1});
       },
       4.19f, 0.2f},
      {"flat ball",
       [](Shapes& s) {
         s.Ball({2, 0.5f, 1});
       },
       4.19f, 0.2f},
      {"box",
       [](Shapes& s) {
         s.Box({1, 2, 3}, 0);
       },
       6, 0.001f},
      {"round box",
       [](Shapes& s) {
         s.Box({1, 2, 3}, 0.2f);
       },
       5.7f, 0.15f},
      {"cone", [](Shapes& s) { s.Cone(1, 3); }, 3.14f, 0.1f},
      {"cylinder", [](Shapes& s) { s.Cone(1, 1, 1); }, 3.14f, 0.1f},
      {"rod",
       [](Shapes& s) {
         // The expected 2.09 is a cylinder of length 2, 1.57, and a half ball at either end,
         // together 0.52.
         s.Tube(std::vector<Vec3>{{0, 0, 0}, {0, 1, 0}, {0, 2, 0}}, 0.5f, 0.5f);
       },
       2.09f, 0.25f},
      {"ring",
       [](Shapes& s) {
         std::vector<Vec3> line = s.Smooth(std::vector<Vec3>{{2, 0, 0}, {0, 0, 2}, {-2, 0, 0}, {0, 0, -2}}, true);
         // The tube follows the points it gets, so the first is repeated to close the ring.
         line.push_back(line.front());
         s.Tube(line, 0.5f, 0.5f);
       },
       9.2f, 1},
      {"star", [&](Shapes& s) { s.Plate(star, 0.5f); }, 0.6f, 0.001f},
  };
  for (const Case& one : cases) {
    for (float mirror : {1.f, -1.f}) {
      Model model;
      Shapes shapes(model);
      // A factor of -1 turns the winding of triangles round, so Shapes has to make up for it to
      // keep the volume positive.
      shapes.place = Mat4::Place({3, 0, 0}, Quat::Euler({20, 70, 10}), {mirror, 1, 1});
      one.add(shapes);
      EXPECT_NEAR(Volume(model), one.volume, one.tolerance) << one.name << " mirrored " << mirror;
      for (const Model::Corner& corner : model.corners) {
        ASSERT_NEAR(corner.normal.Length(), 1, 1e-3f) << one.name;
      }
    }
  }
}
