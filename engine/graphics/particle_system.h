// Many small pictures with short lives: sparks, smoke, coins that spring out, leaves, rings.
//
// Particles move when they are drawn, by the game time that has passed since: what nobody sees costs nothing. Their
// chances come from a stream of their own, never from the one that the rules use.
#pragma once

#include "engine/curve.h"
#include "engine/graphics/renderer.h"
#include "engine/random.h"

namespace engine {

// From where particles start, and which way. Up is the object's y axis.
enum class EmitFrom {
  Point,   // anywhere in a ball of `radius`, away from its centre
  Circle,  // on a flat disc, outwards
  Ring,    // on its edge
  Cone,    // upwards, at most `angle` degrees off
  Model,   // the surface of `shape`, along its normals
};
constexpr const char* EnumNames(EmitFrom) { return "Point|Circle|Ring|Cone|Model"; }

class ParticleSystem : public Renderer {
 public:
  struct Burst {
    float time = 0;  // seconds from the start of a round
    int count = 10;
    void Fields(engine::Fields& f) { f(FIELDS(time, count)); }
  };

  // Pairs are the bounds of chance.
  bool playsAtOnce = true;  // each time it is shown
  bool loops = false;
  float duration = 1;  // of one round
  float rate = 0;      // particles a second
  std::vector<Burst> bursts;
  int most = 200;       // alive at a time
  bool inWorld = true;  // particles stay where they are when the object moves

  EmitFrom from = EmitFrom::Point;
  float radius = 0.1f, angle = 25;
  std::shared_ptr<Model> shape;
  Vec2 life{0.5f, 0.5f}, speed{1, 1};
  float gravity = 0;  // downwards; the floor at height 0 stops what falls
  float drag = 0;     // share of the speed lost in a second
  bool bounces = false;

  std::shared_ptr<Sprite> sprite;                // none: a plain square
  std::vector<std::shared_ptr<Sprite>> sprites;  // one of them each
  Facing facing = Facing::Camera;
  Vec2 size{0.2f, 0.2f};
  float startSize = 1;  // multiplies it
  float stretch = 0;    // one that faces its way is longer by this many seconds of it
  Vec2 turn, spin;      // degrees, and degrees a second
  Colour startColour{1, 1, 1, 1};
  Colour endColour{1, 1, 1, 1};       // what the start colour has been multiplied with at the end
  Curve sizeOverLife, alphaOverLife;  // over 0 to 1; none: 1 all the time
  float glow = 0;                     // 1 only adds light

  // From now on particles rise from everything that this body consists of.
  void EmitFromBody(Object* body) { body_ = body; }

  void Play();
  void Stop() { playing_ = false; }  // what is there goes on
  void Clear();
  // Moves on at once, also while the game time stands still.
  void Advance(float seconds) { ahead_ += seconds; }
  bool Playing() const { return playing_; }

  void Activated() override;
  void Draw(DrawList& list, DrawScope& scope) override;

  void Fields(engine::Fields& f);

 private:
  struct Particle {
    Vec3 at, speed;
    float age, life, size, turn, spin;
    uint32_t sprite;
  };
  void CatchUp();
  void Move(float seconds);
  void Emit(int count);
  bool Begin(float around, Vec3& at, Vec3& way) const;
  bool OnBody(Vec3& at, Vec3& way) const;  // any place on it, in the world

  std::vector<Particle> particles_;
  Ref<Object> body_;
  bool playing_ = false;
  float round_ = 0;             // seconds into this round
  float debt_ = 0;              // of particles, by the rate
  float last_ = 0, ahead_ = 0;  // game time of the last picture, and what Advance has added since
};

}  // namespace engine
