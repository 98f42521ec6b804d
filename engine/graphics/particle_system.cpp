/*
 * Simulates and draws short-lived particles, with all the work done inside Draw. CatchUp first
 * turns the game time since the last picture into steps of at most a sixtieth of a second. Each
 * step goes to Move, which ages and moves what lives and lets Emit add what is due, placed by
 * OnBody or Begin. Play and Advance only set clocks and flags for the next Draw to act on. A
 * second Draw at the same game time finds nothing due, so several views of one system do not speed
 * it up.
 */
#include "engine/graphics/particle_system.h"

#include "engine/clock.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/mesh_renderer.h"

namespace engine {
namespace {

constexpr float kStep = 1.f / 60;
constexpr float kAtOnce = kStep / 10;  // what begins is seen in the very next picture

float Between(Vec2 bounds) { return Graphics::Get().Chance().Float(bounds.x, bounds.y); }

// Points outside the unit ball are thrown again, or the corners of the cube would draw more
// particles their way. Very short ones are too, as they give no reliable direction.
Vec3 AnyDirection() {
  for (;;) {
    Vec3 v{Between({-1, 1}), Between({-1, 1}), Between({-1, 1})};
    if (v.SquareLength() <= 1 && v.SquareLength() > 0.01f) return v.Normalized();
  }
}

}  // namespace

void ParticleSystem::Fields(engine::Fields& f) {
  Renderer::Fields(f), f(FIELDS(playsAtOnce, loops, duration, rate, bursts, most, inWorld, from, radius, angle, shape,
                                life, speed, gravity, drag, bounces, sprite, sprites, facing, size, startSize, stretch,
                                turn, spin, startColour, endColour, sizeOverLife, alphaOverLife, glow));
}

// Clear has to come first: it sets ahead_ to 0 and would take away the head start that Play gives.
void ParticleSystem::Activated() {
  Clear();
  if (playsAtOnce) Play();
}

// Particles still alive stay. The head start makes the next Draw run a step even if no time has
// passed, so a burst at time 0 falls into the first span, 0 to 1/600 second.
void ParticleSystem::Play() {
  playing_ = true;
  round_ = debt_ = 0;
  ahead_ = kAtOnce;
  last_ = Clock::Get().Time();
}

void ParticleSystem::Clear() {
  particles_.clear();
  last_ = Clock::Get().Time();
  ahead_ = 0;
}

// Picks a model, then one of its corners, so a small part gets as many particles as a large one.
// False if no active part has corners; Emit then falls back to Begin. The caller must have checked
// body_.
bool ParticleSystem::OnBody(Vec3& at, Vec3& way) const {
  static std::vector<const MeshRenderer*> parts;
  parts.clear();
  auto visit = [&](auto& self, const Object& object) -> void {
    auto* part = object.Active() ? object.Get<MeshRenderer>() : nullptr;
    if (part && part->model && !part->model->corners.empty()) parts.push_back(part);
    for (auto& child : object.Children()) self(self, *child);
  };
  visit(visit, *body_);
  if (parts.empty()) return false;
  Generator& chance = Graphics::Get().Chance();
  const MeshRenderer& part = *parts[size_t(chance.Int(0, int(parts.size())))];
  const Model::Corner& corner = part.model->corners[size_t(chance.Int(0, int(part.model->corners.size())))];
  at = part.GetObject().ToWorld(corner.position);
  way = part.GetObject().Rotation() * corner.normal;
  return true;
}

// A place and a direction, local to the object. `around` is where on a circle.
bool ParticleSystem::Begin(float around, Vec3& at, Vec3& way) const {
  // The root spreads places evenly over the disc: half the radius holds a quarter of the area, and
  // only chances below 0.25 land there. The cube root below does the same for a ball.
  float anywhere = radius * std::sqrt(Between({0, 1}));
  Vec3 out{std::sin(around), 0, std::cos(around)};
  switch (from) {
    case EmitFrom::Point:
      way = AnyDirection();
      at = way * (radius * std::cbrt(Between({0, 1})));
      return true;
    case EmitFrom::Circle:
      way = out;
      at = out * anywhere;
      return true;
    case EmitFrom::Ring:
      way = out;
      at = out * radius;
      return true;
    case EmitFrom::Cone: {
      float off = Between({0, angle}) * kDegToRad;
      way = out * std::sin(off) + Vec3{0, std::cos(off), 0};
      at = out * anywhere;
      return true;
    }
    case EmitFrom::Model:
      break;
  }
  if (!shape || shape->corners.empty()) return false;
  const Model::Corner& corner = shape->corners[size_t(Graphics::Get().Chance().Int(0, int(shape->corners.size())))];
  at = corner.position;
  way = corner.normal;
  return true;
}

// Each particle gets its own slice of the circle and a chance place within it: of 4, the first
// lies between 0 and 90 degrees, the second between 90 and 180. Nothing is added beyond `most`.
void ParticleSystem::Emit(int count) {
  Object& object = GetObject();
  for (int i = 0; i < count && int(particles_.size()) < most; ++i) {
    Vec3 at, way;
    // OnBody answers in world space and Begin in local space, so each branch converts only when
    // inWorld asks for the other.
    if (body_ && OnBody(at, way)) {
      if (!inWorld) {
        at = object.ToLocal(at);
        way = object.Rotation().Inverse() * way;
      }
    } else {
      // A burst goes everywhere.
      if (!Begin(2 * kPi * (float(i) + Between({0, 1})) / float(count), at, way)) return;
      if (inWorld) {
        at = object.ToWorld(at);
        way = object.Rotation() * way;
      }
    }
    // The least life keeps Draw from dividing by zero. The sprite is a large chance number that
    // Draw reduces to the length of the list.
    particles_.push_back({at, way * Between(speed), 0, std::max(Between(life), 0.01f), Between(size) * startSize,
                          Between(turn), Between(spin), uint32_t(Graphics::Get().Chance().Int(0, 1 << 20))});
  }
}

void ParticleSystem::Move(float seconds) {
  for (Particle& one : particles_) {
    one.age += seconds;
    one.speed.y -= gravity * seconds;
    // Never below 0, or strong drag would turn the particle round.
    one.speed = one.speed * std::max(1 - drag * seconds, 0.f);
    one.at += one.speed * seconds;
    one.turn += one.spin * seconds;
    // Without bounces it stops and is held here again in each later step. With them, a fall at
    // speed 2 becomes a rise at 0.9.
    if (inWorld && gravity > 0 && one.at.y < 0.05f && one.speed.y < 0) {
      one.at.y = 0.05f;
      one.speed = bounces ? Vec3{one.speed.x * 0.6f, -one.speed.y * 0.45f, one.speed.z * 0.6f} : Vec3{};
    }
  }
  std::erase_if(particles_, [](const Particle& one) { return one.age >= one.life; });
  if (!playing_) return;
  float before = round_;
  round_ += seconds;
  for (const Burst& burst : bursts) {
    // The span includes its start but not its end, so neighbouring steps cannot both set off the
    // same burst.
    if (burst.time >= before && burst.time < round_) Emit(burst.count);
  }
  // Fractions are carried over: at a rate of 90 a step is owed 1.5 particles, so one comes now and
  // two in the next.
  debt_ += rate * seconds;
  int whole = int(debt_);
  debt_ -= float(whole);
  Emit(whole);
  if (round_ < duration) return;
  if (loops) {
    round_ = 0;
  } else {
    playing_ = false;
  }
}

// What happened long before anybody looked has left nothing to see.
void ParticleSystem::CatchUp() {
  float now = Clock::Get().Time();
  float due = now - last_ + std::exchange(ahead_, 0.f);
  last_ = now;
  // Only the last whole rounds that can still have living particles are played: with rounds of 1
  // second and lives up to 2.5, that is 3 seconds, however long the pause was.
  if (loops && due > duration + life.y) {
    due = std::min(due, std::max(std::ceil(life.y / duration) * duration, duration));
  }
  if (!loops && playing_ && round_ + due > duration + life.y) {
    particles_.clear();
    playing_ = false;
    return;
  }
  // A tiny remainder from rounding is not worth a step.
  for (; due > kStep * 0.01f; due -= kStep) Move(std::min(due, kStep));
}

void ParticleSystem::Draw(DrawList& list, DrawScope& scope) {
  CatchUp();
  if (particles_.empty()) return;
  Vec3 right = Cross({0, 1, 0}, scope.look).Normalized(), up = Cross(scope.look, right);
  if (facing == Facing::Floor) {
    right = {1, 0, 0};
    up = {0, 0, 1};
  }
  const Mat4& world = GetObject().World();
  float scale = GetObject().Scale().x;
  SortKey key = Key(scope);
  static std::vector<Vertex> corners;
  corners.clear();
  std::shared_ptr<Texture> texture;
  for (const Particle& one : particles_) {
    float age = one.age / one.life;
    float half = one.size * scale / 2 * (sizeOverLife.Empty() ? 1 : sizeOverLife.At(age));
    if (half <= 0) continue;
    // The end colour is a factor, not a target: a start alpha of 0.8 and an end alpha of 0.5 give
    // 0.8 * 0.75 = 0.6 at half the life.
    Colour colour = startColour * Lerp(Colour::White(), endColour, age);
    colour.a *= scope.alpha * (alphaOverLife.Empty() ? 1 : alphaOverLife.At(age));
    const Sprite* picture = sprites.empty() ? sprite.get() : sprites[one.sprite % sprites.size()].get();
    // The corners gathered so far belong to the old texture and must go out before it changes.
    if (picture && picture->texture != texture) {
      list.Quads(key, corners, texture, SharedMaterial(), scope.clip);
      corners.clear();
      texture = picture->texture;
    }
    Rect uv = picture ? picture->uv : Rect{0, 0, 1, 1};
    Vec3 at = inWorld ? one.at : world.Point(one.at), x, y;
    if (facing != Facing::Floor) at = scope.lean.Point(at);  // at a body's head, where the head is seen
    // Only the part of the speed across the view counts. At 4 units a second, a stretch of 0.1
    // makes the picture 0.4 longer. One that flies straight at the camera has no such direction
    // and uses its turn.
    Vec3 way = one.speed - scope.look * Dot(one.speed, scope.look);
    float upright = picture && picture->size.x > 0 ? picture->size.y / picture->size.x : 1;
    if (facing == Facing::Way && way.SquareLength() > 1e-6f) {
      y = way.Normalized() * (half * upright + way.Length() * stretch / 2);
      x = Cross(way.Normalized(), scope.look) * half;
    } else {
      float c = std::cos(one.turn * kDegToRad) * half, s = std::sin(one.turn * kDegToRad) * half;
      x = right * c + up * s;
      y = (up * c - right * s) * upright;
    }
    uint32_t packed = PackColour(colour);
    corners.push_back({at - x - y, {uv.x, uv.y}, packed, glow});
    corners.push_back({at + x - y, {uv.Right(), uv.y}, packed, glow});
    corners.push_back({at + x + y, {uv.Right(), uv.Top()}, packed, glow});
    corners.push_back({at - x + y, {uv.x, uv.Top()}, packed, glow});
  }
  list.Quads(key, corners, texture, SharedMaterial(), scope.clip);
}

}  // namespace engine
