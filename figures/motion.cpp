// Figures of what moves and what it touches.
#include "engine/engine.h"
#include "engine/physics.h"
#include "engine/random.h"
#include "figures/figures.h"

namespace {

using namespace engine;

// Sweeps 300 small boxes through a field of walls and capsules and prints the quickest of 50
// rounds. Each round moves the capsules first, so that is part of the time. The fixed seed gives
// every run the same sequence of places, and without a single hit nothing is printed.
void Sweeps() {
  Engine engine{{}};
  Generator random(1);
  for (int i = 0; i < 150; ++i) {
    Object& wall = Object::Make("wall");
    // Ten rows of fifteen, x from -7 to 7; rows lie 2.46 apart, twice a wall's depth.
    wall.SetLocalPosition({float(i % 15) - 7, 0, float(i / 15) * 2.46f - 11});
    wall.Add<BoxCollider>().SetSize({1, 1, 1.23f});
  }
  std::vector<Object*> bodies;
  for (int i = 0; i < 40; ++i) {
    bodies.push_back(&Object::Make("body"));
    bodies.back()->Add<CapsuleCollider>();
  }
  size_t hits = 0;
  double best = BestMs(50, [&] {
    for (Object* body : bodies) body->SetLocalPosition({random.Float(-7, 7), 0, random.Float(-11, 11)});
    for (int i = 0; i < 300; ++i) {
      Quat yaw = Quat::Euler({0, random.Float(0, 360), 0});
      Vec3 from{random.Float(-7, 7), 0, random.Float(-11, 11)};
      hits += Physics::Get().SweepBox(from, {0.2f, 0.2f, 0.4f}, yaw, yaw * Vec3{0, 0, 1}, 0.5f).size();
    }
  });
  if (hits) Print("box_sweeps_300_ms", best, "ms");
}

}  // namespace

void MotionFigures() { Sweeps(); }
