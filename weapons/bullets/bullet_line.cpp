/*
 * Draws a line between two bullets for as long as both fly. Create takes the effect from the pool
 * and ties it to them, FrameStep redraws it and turns the end marks to face each other, and Cache
 * gives it back.
 */
#include "weapons/bullets/bullet_line.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/game_node.h"
#include "weapons/bullets/bullet_base.h"

namespace {
constexpr float kLongest = 1000;
}

BulletLineCtrl* BulletLineCtrl::Create(BulletBase& bullet, BulletBase* last) {
  EntityBase* shooter = bullet.GetEntity();
  if (!shooter || !shooter->m_EntityData->GetBulletLine() || !last || !last->GetInit()) return nullptr;
  engine::Object* object = GameLogic::EffectGet("Effect/Attributes/BulletLine");
  auto* line = object ? object->Get<BulletLineCtrl>() : nullptr;
  if (!line) return nullptr;
  object->SetParent(GameNode::m_PoolParent);
  object->SetPosition({});
  line->bullet_ = &bullet, line->last_ = last;
  line->live_ = true;
  return line;
}

void BulletLineCtrl::FrameStep() {
  if (!live_) return;
  // Either bullet may end first, so both are tested before their objects are read.
  if (!bullet_ || !last_ || !bullet_->GetInit() || !last_->GetInit()) return Cache();
  engine::Vec3 from = bullet_->GetObject().Position(), to = last_->GetObject().Position();
  if ((to - from).Length() > kLongest) return Cache();
  UpdateLine(from, to);
  if (startMark_) startMark_->LookAt(to);
  if (endMark_) endMark_->LookAt(from);
}

void BulletLineCtrl::Cache() {
  // Clears live_ first: a second call then gives nothing back twice.
  if (!std::exchange(live_, false)) return;
  if (line_) line_->points.clear();
  GameLogic::EffectCache(&GetObject());
}
