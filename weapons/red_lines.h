// Red lines on the floor say where shots will go: from the muzzle to the first wall, and on along the bounce.
//
//   RedLinesCtrl        follow the target of a monster, until somebody ends them
//   BulletRedLineCtrls  turn with a monster at fixed angles and grow
//   BulletRedLineCtrl   one such line, for whoever turns and measures it himself
#pragma once

#include <span>
#include <vector>

#include "core/undo.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/object.h"

class EntityBase;

namespace RayCastManager {

constexpr float kFar = 40;  // what is further away does not count

struct Wall {
  float distance = kFar;
  engine::Vec3 point;  // where the ray began, without a wall
  engine::Ref<engine::Collider> collider{};
};
// The nearest wall. `fly`: over those inside the room.
Wall CastMinDistance(engine::Vec3 startpos, engine::Vec3 direction, bool fly);
// The shortest way of a shot so wide.
float CastMinDistance(engine::Vec3 startpos, float angle, float width, bool fly);

}  // namespace RayCastManager

class BulletRedLineCtrl : public engine::Component {
 public:
  engine::Ref<engine::SpriteRenderer> line1, line2;  // at the end of a way, and before a bounce

  void SetLine(bool islast, float length);
  // As far as a shot so wide gets, or that flies no further than `reach`.
  void UpdateLine(bool throughinsidewall, float width, float reach = RayCastManager::kFar);
  void PlayLineWidth(float start = 0, float end = 1, float time = 0.3f);

  void Created() override;
  void Fields(engine::Fields& f) { f("line1", line1, engine::Need::Optional)("line2", line2, engine::Need::Optional); }

 private:
  float line1height_ = 0, line2height_ = 0;
};

// One line that follows the monster's target, with so many bounces.
class RedLineCtrl {
 public:
  RedLineCtrl() = default;
  RedLineCtrl(RedLineCtrl&&) = default;
  ~RedLineCtrl() { DeInit(); }
  void Init(EntityBase& entity, bool throughwall, int ReboundCount, float offsetangle);
  void Update();  // each frame, as long as it follows
  void DeInit();

 private:
  engine::Ref<EntityBase> m_Entity;
  std::vector<engine::Ref<BulletRedLineCtrl>> lines_;
  bool throughWall_ = false;
  float offsetangle_ = 0;
};

// Several of them, so many degrees apart.
class RedLinesCtrl {
 public:
  void Init(EntityBase& entity, bool throughwall, int ReboundCount, int count, float perangle);
  void Update() {
    for (RedLineCtrl& line : list_) line.Update();
  }
  void DeInit() { list_.clear(); }

 private:
  std::vector<RedLineCtrl> list_;
};

// Lines that turn with a monster's body and reach their length in half a second.
class BulletRedLineCtrls : public engine::Live {
 public:
  void Init(EntityBase& entity, std::span<const float> angles);
  void Deinit();

 private:
  void OnUpdate(float delta);
  struct Line {
    engine::Ref<BulletRedLineCtrl> line;
    float length = 0;
  };
  std::vector<Line> list_;
  float time_ = 0;
  core::Undo shown_;
};
