/*
 * Measures how far a shot gets before a wall and draws this as red warning lines. RayCastManager
 * does the measuring and BulletRedLineCtrl shows one straight piece. RedLineCtrl chains pieces
 * into a path that bounces off walls and is traced anew on each Update, while RedLinesCtrl fans
 * out several such paths. BulletRedLineCtrls instead fixes lines to a body and lets them grow to a
 * length measured once.
 */
#include "weapons/red_lines.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/layer_manager.h"
#include "core/game_node.h"
#include "core/game_tools.h"
#include "core/heading.h"
#include "core/rebound.h"
#include "engine/physics.h"
#include "engine/resources.h"
#include "engine/template.h"

using engine::Object;
using engine::Vec3;
namespace Utils = Vyx::Util::Utils;

// --- how far a shot gets ---

RayCastManager::Wall RayCastManager::CastMinDistance(Vec3 startpos, Vec3 direction, bool fly) {
  const LayerManager& layers = LayerManager::Get();
  // With fly set only the outer walls stop the ray, so it passes over those inside the room.
  uint32_t walls = fly ? layers.OuterWalls : layers.Walls;
  engine::Hits hits = engine::Physics::Get().Ray(startpos, direction, kFar, walls);
  // Without a wall the result has the full distance but no collider, and callers tell by the
  // collider whether there is something to bounce off.
  if (hits.empty()) return {kFar, startpos};
  return {hits[0].distance, hits[0].point, hits[0].collider};
}

float RayCastManager::CastMinDistance(Vec3 startpos, float angle, float width, bool fly) {
  // Casts along both edges of the shot and takes the shorter way, since a wall that catches one
  // edge stops it. Width 1 puts the rays half a unit to each side.
  Vec3 direction = Utils::GetDirection(angle), side = Utils::GetDirection(angle + 90) * (width / 2);
  return std::min(CastMinDistance(startpos + side, direction, fly).distance,
                  CastMinDistance(startpos - side, direction, fly).distance);
}

// --- one line ---

void BulletRedLineCtrl::Created() {
  // The heights are kept because SetLine overwrites the whole size, and the height has to survive
  // that.
  if (line1) line1height_ = line1->DrawnSize().y;
  if (line2) line2height_ = line2->DrawnSize().y;
}

// Shows line1 for the last piece of a path and line2 for one that bounces on. A length of 0 hides
// both.
void BulletRedLineCtrl::SetLine(bool islast, float length) {
  auto show = [length](engine::SpriteRenderer* line, bool shown, float height) {
    if (!line) return;
    line->SetEnabled(shown && length > 0);
    line->size = {length, height};
  };
  show(line1.get(), islast, line1height_);
  show(line2.get(), !islast, line2height_);
}

void BulletRedLineCtrl::UpdateLine(bool throughinsidewall, float width, float reach) {
  const Object& object = GetObject();
  float free = RayCastManager::CastMinDistance(object.Position(), object.Euler().y, width, throughinsidewall);
  SetLine(true, std::min(free, reach));
}

void BulletRedLineCtrl::PlayLineWidth(float start, float end, float time) {
  for (auto& line : {line1, line2}) {
    if (!line) continue;
    Object& object = line->GetObject();
    // A tween still running from an earlier call would go on changing the same scale.
    engine::Sequence::KillTweens(object);
    object.SetLocalScale({start, 1, 1});
    Play(ScaleTo(object, engine::Axis::X, end, time).Ease(engine::Ease::Linear));
  }
}

// --- after the target ---

void RedLineCtrl::Init(EntityBase& entity, bool throughwall, int ReboundCount, float offsetangle) {
  DeInit();
  m_Entity = &entity;
  // No pieces are made in this case, so later calls of Update find an empty list and draw nothing.
  if (GameLogic::IsSameTeam(&entity, GameLogic::Self())) return;  // its own pets are no danger to the player
  throughWall_ = throughwall;
  offsetangle_ = offsetangle;
  // One piece more than there are bounces: a ReboundCount of 2 needs three.
  for (int i = 0; i <= ReboundCount; ++i) {
    Object* object = GameLogic::EffectGet("Game/Bullet/Bullet1007_RedLine");
    auto* line = object ? object->Get<BulletRedLineCtrl>() : nullptr;
    if (!line) break;
    object->SetParent(GameNode::m_PoolParent);
    object->SetLocalScale({1, 1, 1});
    line->SetLine(true, 0);  // until there is a target
    lines_.push_back(line);
  }
  Update();
}

void RedLineCtrl::Update() {
  EntityBase* target = m_Entity ? m_Entity->GetHatredTarget() : nullptr;
  if (!target || !m_Entity->m_Body || !m_Entity->m_Body->LeftBullet) return;
  Vec3 from = m_Entity->m_Body->LeftBullet->Position();
  float height = from.y, angle = Utils::getAngle(target->position() - m_Entity->position()) + offsetangle_;
  Vec3 to = m_Entity->position() + Utils::GetDirection(angle) * RayCastManager::kFar;
  for (size_t i = 0; i < lines_.size(); ++i) {
    // Each piece starts where the one before ended, so the path cannot go on past one that is
    // gone.
    if (!lines_[i]) return;
    Object& object = lines_[i]->GetObject();
    // Both ends are kept at the muzzle's height, so the ray stays level after each bounce.
    from.y = to.y = height;
    object.SetPosition(from);
    object.SetEuler({0, angle, 0});
    RayCastManager::Wall wall = RayCastManager::CastMinDistance(from, to - from, throughWall_);
    lines_[i]->SetLine(i + 1 == lines_.size(), wall.distance);
    // The rebound is worked out from the piece itself, which therefore has to be placed and turned
    // before. The new angle then leads the next piece on from the wall.
    if (wall.collider) angle = Utils::ExcuteReboundWallRedLine(object, *wall.collider);
    from = wall.point;
    to = from + Utils::GetDirection(angle) * RayCastManager::kFar;
  }
}

void RedLineCtrl::DeInit() {
  // The list is emptied before the pieces go back to the cache, so a second call returns none of
  // them twice.
  for (auto& line : std::exchange(lines_, {})) {
    if (line) GameLogic::EffectCache(&line->GetObject());
  }
}

void RedLinesCtrl::Init(EntityBase& entity, bool throughwall, int ReboundCount, int count, float perangle) {
  list_ = std::vector<RedLineCtrl>(size_t(std::max(count, 0)));
  for (size_t i = 0; i < list_.size(); ++i) {
    // Spreads the paths evenly around the target: count 3 and perangle 60 give 60, 0 and -60
    // degrees.
    list_[i].Init(entity, throughwall, ReboundCount, (float(count - 1) / 2 - float(i)) * perangle);
  }
}

// --- in front of a body ---

void BulletRedLineCtrls::Init(EntityBase& entity, std::span<const float> angles) {
  Deinit();
  if (GameLogic::IsSameTeam(&entity, GameLogic::Self())) return;
  auto original = engine::Resources::Get().Load<engine::Template>("Game/Bullet/Bullet1066_RedLine");
  if (!original || !entity.m_Body) return;
  Object& body = entity.m_Body->GetObject();
  for (float angle : angles) {
    Object& object = original->Instantiate(&body);
    GameTools::SetParentNormal(object, body);
    object.SetLocalEuler({0, angle, 0});
    if (entity.m_Body->FootMask)
      object.SetPosition(entity.m_Body->FootMask->Position());  // some stand beside their place
    // These are copies made for this body, so they are destroyed at the end and not put into the
    // effect cache.
    shown_.Add(object, [&object] { Destroy(&object); });
    auto* line = object.Get<BulletRedLineCtrl>();
    if (!line) continue;
    line->SetLine(true, 0);
    // The free way is measured here once; OnUpdate only scales it.
    list_.push_back({line, RayCastManager::CastMinDistance(object.Position(), object.Euler().y, 1, false)});
  }
  time_ = 0;
  shown_.EachFrame({this, &BulletRedLineCtrls::OnUpdate});
}

void BulletRedLineCtrls::OnUpdate(float delta) {
  constexpr float alltime = 0.5f;
  // Growth stops after half a second: a way of 10 shows 5 after 0.25 s and stays at 10 from 0.5 s
  // on.
  time_ = std::min(time_ + delta, alltime);
  for (Line& one : list_) {
    if (one.line) one.line->SetLine(true, one.length * time_ / alltime);
  }
}

void BulletRedLineCtrls::Deinit() {
  shown_.End();
  list_.clear();
}
