/*
 * Stretches beams between two ends and keeps them there frame by frame. Follow stores the ends and
 * draws at once; from then on FrameStep asks IsOver, finds both ends anew and hands their
 * positions to UpdateLine. The bolt goes its own way and scales an object instead of setting line
 * points.
 */
#include "battle/line_ctrl.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "engine/clock.h"

using engine::Object;
using engine::Vec3;

namespace {

constexpr float textureLengthScale = 3;  // units that one picture covers
constexpr float textureScrollSpeed = 8;  // pictures a second

}  // namespace

void LineCtrl::Created() {
  if (line_) line_->sorting = "Hit";
}

void LineCtrl::UpdateLine(Vec3 startpos, Vec3 endpos) {
  if (startMark_) startMark_->SetPosition(startpos);
  if (endMark_) endMark_->SetPosition(endpos);
  if (!line_) return;
  line_->SetPoint(0, startpos);
  line_->SetPoint(1, endpos);
  engine::Material& material = line_->OwnMaterial();
  // A beam 12 units long shows the picture 4 times, so the picture keeps its proportions at every
  // length.
  material.textureScale = {(endpos - startpos).Length() / textureLengthScale, 1};
  material.textureOffset.x -= textureScrollSpeed * engine::Clock::Get().Delta();
}

// An entity goes before an object. A null result makes FrameStep leave the beam where it is.
const Object* LineCtrl::End::Find() const { return entity ? entity->GetKetNode(2) : object.get(); }

void LineCtrl::Follow(End from, End to) {
  from_ = from;
  to_ = to;
  follows_ = true;
  FrameStep();
}

void LineCtrl::FrameStep() {
  if (!follows_ || IsOver()) return;
  const Object *from = from_.Find(), *to = to_.Find();
  if (!from || !to) return;
  if (startMark_) {  // it points along the beam
    GetObject().SetPosition(from->Position());
    GetObject().LookAt(to->Position());
  }
  UpdateLine(from->Position(), to->Position());
}

// Asking has an effect: once an end is unset or dead, this tells the owner and then gives the beam
// back. Cache stops the following, so that happens once for each Follow.
bool LifeLineCtrl::IsOver() {
  auto lives = [](const End& end) { return end.entity && !end.entity->GetIsDead(); };
  if (lives(from_) && lives(to_)) return false;
  mCacheEvent();
  Cache();
  return true;
}
void LifeLineCtrl::Cache() {
  Stop();
  GameLogic::EffectCache(&GetObject());
}

void ThunderLineCtrl::UpdateEntity(EntityBase& from, EntityBase& to) {
  from_ = &from;
  to_ = &to;
  FrameStep();
}
// Whose body is gone leaves it where it was.
void ThunderLineCtrl::FrameStep() {
  if (!line || !from_ || !to_ || !from_->m_Body || !to_->m_Body) return;
  Vec3 start = from_->m_Body->DeadNode().Position(), end = to_->m_Body->DeadNode().Position();
  float length = (end - start).Length();
  GetObject().SetPosition(start);
  GetObject().LookAt(end);
  line->SetLocalScale(With(line->LocalScale(), engine::Axis::Y, length));
  // A bolt 6 units long has its middle 3 ahead of the start.
  line->SetLocalPosition({0, 0, length / 2});
}
