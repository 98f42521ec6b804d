/*
 * Dresses a bullet's object for its flights and keeps the model for the next one. Attach runs at
 * the first Begin, finds or loads the model and notes its nodes, renderers and original measures.
 * Each Begin then paints it for its side and sets size, shadow and trail back; Follow moves
 * shadow, growth and spin on, and TrailShow swaps the model's own trail for effects borrowed from
 * the pool. The bullet must stand in its place before Begin, which puts the muzzle flash there.
 */
#include "weapons/bullets/bullet_look.h"

#include "battle/element_data.h"
#include "battle/game_logic.h"
#include "core/game_node.h"
#include "core/game_tools.h"
#include "core/report.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/graphics/trail_renderer.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "tables/equipment.h"
#include "tables/registry.h"
#include "tables/weapons.h"
#include "weapons/bullets/area_bullets.h"
#include "weapons/bullets/bullet_base.h"

using engine::Object;
using engine::Vec3;

namespace {

constexpr float kFloor = 0.1f;
constexpr int kGrows = 5;
constexpr engine::Colour kDanger = engine::Colour::Hex(0xf0325a), kOurs = engine::Colour::Hex(0xff8c1a);
constexpr engine::Colour kDangerCore = engine::Colour::White(), kOurCore = engine::Colour::Hex(0xffe48f);

Object* Find(Object* parent, std::string_view name) { return parent ? parent->Find(name) : nullptr; }

// Long weapons have long trails.
Vec3 ElementTrailScale(int bullet) {
  if (bullet == 8001) return {2, 1, 0.4f};
  if (bullet == 8002) return {1.5f, 1, 0.4f};
  auto* equip = Tables().Equip_equip().GetBeanById(bullet);
  if (bullet == 1001 || !equip) return {1, 1, 1};
  return equip->Type == 104 ? Vec3{2, 1, 0.4f} : equip->Type == 103 ? Vec3{1.5f, 1, 0.4f} : Vec3{1, 1, 1};
}

}  // namespace

void BulletLook::Attach(BulletBase& bullet) {
  // Set before the first return, so that a bullet without row or model is not attached again at
  // its next flight.
  bullet_ = &bullet;
  if (!bullet.m_Data) return;
  const TableTool::Weapon_weapon& row = *bullet.m_Data;
  trailScale_ = ElementTrailScale(row.WeaponID);
  if (!row.CreatePath.empty()) createPath_ = "Game/BulletCreate/BulletCreate_" + row.CreatePath;
  if (row.ModelID.empty()) return;
  // A model that already lies in the bullet's own template is used as it is; only otherwise is one
  // loaded, with "Empty" in place of a missing one.
  model_ = bullet_->GetObject().Find(row.ModelID);
  if (!model_) {
    std::string path = "Game/BulletModels/" + row.ModelID;
    auto& resources = engine::Resources::Get();
    auto original = resources.Load<engine::Template>(path);
    if (!original) {
      core::Reported("BulletBase_Model", "Init_Model BulletID:{0} path:{1} model:{2} is not found!!!",
                     bullet_->BulletID, path, row.ModelID);
      original = resources.Load<engine::Template>("Game/BulletModels/Empty");
      if (!original) return;
    }
    model_ = &original->Instantiate(&bullet_->GetObject());
    model_->name = row.ModelID;
    GameTools::SetParentNormal(*model_, bullet_->GetObject());
    model_->SetLocalScale(Vec3{1, 1, 1} * row.ModelScale);
    // The widths are multiplied here, before they are noted in trails_ below, so that later ratios
    // start from the scaled width.
    for (auto* renderer : model_->GetAllBelow<engine::TrailRenderer>()) {
      renderer->startWidth *= row.ModelScale, renderer->endWidth *= row.ModelScale;
    }
  }
  shadow_ = model_->Find("shadow"), child_ = model_->Find("child"), trail_ = model_->Find("trail");
  rotate_ = Find(child_.get(), "rotate");
  if (!rotate_) rotate_ = child_;
  if (child_) childPlace_ = child_->LocalPosition();
  if (shadow_) shadowScale_ = shadow_->LocalScale();
  // Goes through the whole bullet, not just the model, so that rims and cores outside of it are
  // painted too.
  for (Object* object : bullet.GetObject().Descendants()) {
    if (object->name == "rim") FindPaint(*object);
    auto* core = object->name == "core" ? object->Get<engine::SpriteRenderer>() : nullptr;
    if (core) cores_.push_back(core);
  }
  if (trail_) FindPaint(*trail_);
  if (!trail_) return;
  for (auto* renderer : trail_->GetAllBelow<engine::TrailRenderer>()) {
    trails_.push_back({renderer, renderer->time, renderer->startWidth, renderer->endWidth});
  }
}

void BulletLook::FindPaint(Object& below) {
  for (auto* sprite : below.GetAllBelow<engine::SpriteRenderer>()) paintedSprites_.push_back(sprite);
  for (auto* line : below.GetAllBelow<engine::LineRenderer>()) paintedLines_.push_back(line);
}
// Recolours only when the side changes, so the order of a sprite does not drift over many flights.
// A sprite of order 5 goes to -5 when first fired by the hero's side, back to 5 for an enemy, and
// to -5 again; when an enemy fires it first, it stays at 5.
void BulletLook::Paint(bool danger) {
  int before = std::exchange(side_, int(danger));
  if (before == int(danger)) return;
  // What is dangerous lies on top, whatever the hero fires.
  constexpr int kUnder = 10;
  int lift = !danger ? -kUnder : before < 0 ? 0 : kUnder;
  for (auto* sprites : {&paintedSprites_, &cores_}) {
    for (auto& sprite : *sprites) {
      if (sprite) sprite->order += lift;
    }
  }
  engine::Colour colour = danger ? kDanger : kOurs;
  for (auto& sprite : paintedSprites_) {
    // Only the tint is replaced: the alpha that the model gave each sprite stays.
    if (sprite) sprite->colour = colour.WithAlpha(sprite->colour.a);
  }
  for (auto& core : cores_) {
    if (core) core->colour = danger ? kDangerCore : kOurCore;
  }
  for (auto& line : paintedLines_) {
    if (!line) continue;
    line->startColour = colour.WithAlpha(line->startColour.a), line->endColour = colour.WithAlpha(line->endColour.a);
  }
  if (auto* beam = BeamLineCtrl::Find(*bullet_)) beam->Paint(danger);
}

void BulletLook::Begin(BulletBase& bullet) {
  if (!bullet_) Attach(bullet);
  // Must come before grown_ is set, which reads side_: friendly shots start small, dangerous ones
  // at full size.
  Paint(!bullet.IsFriendOf(GameLogic::Self()));
  BulletModelShow(true);
  if (child_) child_->SetActive(true);
  ResetChild();
  grown_ = side_ == 0 ? 0 : kGrows;
  Grow();
  if (trail_) trail_->SetActive(false);
  // Set directly, since TrailShow does nothing when the state is unchanged; the first
  // TrailShow(true) of the flight then takes effect.
  trailShown_ = false;
  ShadowShow(true);
  CreateBulletEffect();
}

// A volley of the hero's would hide who shoots it: shots are small until they have left.
void BulletLook::Grow() {
  constexpr float kSmall = 0.3f;
  // Grows with the square of the frames: 0.3 of ModelScale at the start, 0.3 + 0.7 * 0.36 = 0.552
  // after three, and 1 after five. The model exists only where Attach found a row, so m_Data is
  // there.
  float part = float(grown_) / kGrows;
  if (model_)
    model_->SetLocalScale(Vec3{1, 1, 1} * (bullet_->m_Data->ModelScale * (kSmall + (1 - kSmall) * part * part)));
}

void BulletLook::ResetChild() {
  if (child_) child_->SetLocalPosition(childPlace_);
}
void BulletLook::BulletModelShow(bool show) {
  if (model_) model_->SetActive(show);
}
void BulletLook::ShadowShow(bool show) {
  // Forgets the last height, so that the next Follow places the shadow even if the bullet flies as
  // high as before.
  shadowHeight_ = -1;
  if (shadow_) shadow_->SetActive(show);
}

void BulletLook::ScaleShadow(float scale) {
  // Starts from the scale noted in Attach, so repeated calls do not multiply.
  if (shadow_) shadow_->SetLocalScale(shadowScale_ * scale);
}

void BulletLook::Follow() {
  const Object& object = bullet_->GetObject();
  if (grown_ < kGrows) ++grown_, Grow();
  if (shadow_) {
    // Where only height and heading change, it has moved as soon as the height has.
    Vec3 at = object.Position();
    // The shadow hangs below the bullet and is carried along in level flight; it is put back on
    // the floor only when the height changes.
    if (at.y != shadowHeight_) {
      shadowHeight_ = at.y;
      shadow_->SetPosition({at.x, kFloor, at.z});
      shadow_->SetEuler({90, object.Euler().y, 0});
    }
  }
  // A bullet that stands still keeps growing and keeps its shadow, but no longer spins.
  if (!bullet_->bMoveEnable) return;
  if (child_ && bullet_->m_Data->LookCamera != 0) child_->SetEuler({-35, 0, 0});
  if (rotate_ && bullet_->m_Data->RotateSpeed > 0) {
    // The angle is added once per call, not scaled by the time that has passed.
    rotate_->SetLocalRotation(rotate_->LocalRotation() *
                              engine::Quat::AngleAxis(bullet_->m_Data->RotateSpeed, {0, 1, 0}));
  }
}

// --- trails ---

void BulletLook::TrailShow(bool show) {
  if (show == trailShown_) return;
  trailShown_ = show;
  const BulletTransmit& transmit = bullet_->mBulletTransmit;
  if (transmit.mThroughEnemy > 0) bullet_->OnThroughTrailShow(show);
  if (show) {
    ElementShow(trailElement_, ElementData(transmit.trailType).TrailPath, bullet_->GetTrailAttParent(), trailScale_);
    ElementShow(headElement_, ElementData(transmit.headType).HeadPath, bullet_->GetObject(), {1, 1, 1});
  } else {
    HideElements();
  }
  // The model's own trail shows only if neither element is set: a head element alone is enough to
  // hide it.
  bool own = show && transmit.trailType == EElementType::eNone && transmit.headType == EElementType::eNone;
  if (trail_) trail_->SetActive(own);
  bullet_->OnTrailShow(own);
}

void BulletLook::ElementShow(engine::Ref<Object>& element, std::string_view path, Object& parent, Vec3 scale) {
  // An effect already held stays, as replacing it would lose the one to be given back.
  if (element || path.empty()) return;
  element = GameLogic::EffectGet(path);
  if (!element) return;
  GameTools::SetParentNormal(*element, parent);
  element->SetLocalScale(scale);
}
void BulletLook::HideElements() {
  for (auto* element : {&trailElement_, &headElement_}) {
    // The reference is emptied before the effect goes back, so a second call finds nothing to
    // return.
    if (Object* shown = std::exchange(*element, nullptr).get()) GameLogic::EffectCache(shown);
  }
}

void BulletLook::SetTrailTime(float ratio) {
  for (Trail& trail : trails_) {
    // Counts from the time noted in Attach: 0.4 with a ratio of 0.5 gives 0.2, however often it is
    // called.
    if (trail.renderer) trail.renderer->time = trail.time * ratio;
  }
}
void BulletLook::UpdateTrailWidthScale(float scale) {
  for (Trail& trail : trails_) {
    if (!trail.renderer) continue;
    trail.renderer->startWidth = trail.startWidth * scale, trail.renderer->endWidth = trail.endWidth * scale;
  }
}

// The flash at the muzzle, which stays where the bullet began.
void BulletLook::CreateBulletEffect() {
  if (createPath_.empty()) return;
  Object* effect = GameLogic::EffectGet(createPath_);
  if (!effect) return;
  effect->SetParent(GameNode::m_PoolParent);
  effect->SetPosition(bullet_->GetObject().Position());
  effect->SetRotation(bullet_->GetObject().Rotation());
  effect->SetLocalScale({1, 1, 1});
}
