/*
 * Dresses a battle figure and keeps its size, draw order and attachment points. SetEntity ties it
 * to its entity and has to come before UpdateProcess, SetOrder or AddScale can take effect. From
 * then on UpdateProcess runs the hit flash and watches whether the figure is on the screen. Flash
 * and elements share one shader: the flash goes first, elements are only counted meanwhile, and
 * the counts decide what is worn when it ends.
 */
#include "battle/body_mask.h"

#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/game_mode.h"
#include "core/heading.h"
#include "core/report.h"
#include "core/updater.h"
#include "engine/clip_player.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/resources.h"
#include "engine/sequence.h"
#include "tables/characters.h"

using engine::Object;
using engine::Vec3;
using Vyx::Util::Updater;

namespace {

constexpr int kGoldEffect = 3300001;
constexpr float kEliteScale = 0.2f;
constexpr float kLookTime = 0.1f;  // seconds between two looks whether it is on the screen
constexpr int kOverAll = 999;      // draw order

void SetScale(Object* object, float scale) {
  if (object) object->SetLocalScale({scale, scale, scale});
}
template <class List>
auto FindById(List& list, int id) {
  return std::find_if(list.begin(), list.end(), [&](auto& one) { return one.first == id; });
}

}  // namespace

void BodyMask::Fields(engine::Fields& f) {
  constexpr auto optional = engine::Need::Optional;  // a missing one that matters is reported when the body appears
  f("Body", Body, optional)("AnimatorBodyObj", AnimatorBodyObj, optional)("RotateMask", RotateMask, optional)(
      "EffectMask", EffectMask, optional)("HPMask", HPMask, optional)("HeadMask", HeadMask, optional)(
      "FootMask", FootMask, optional)("BulletHitMask", BulletHitMask, optional)(
      "SpecialHitMask", SpecialHitMask, optional)("HeadTopEffect", HeadTopEffect, optional)(
      "LeftWeapon", LeftWeapon, optional)("RightWeapon", RightWeapon, optional)("LeftBullet", LeftBullet, optional)(
      "BulletList", BulletList, optional)("BodyCenter", BodyCenter, optional)("Body_Extra", Body_Extra, optional);
}

// --- life ---

void BodyMask::Created() {
  auto need = [](const Node& node, const char* missing) {
    if (!node) core::Reported("BodyMask.cs", missing);
  };
  need(BulletHitMask, " BulletHitMask == null");
  need(Body, " Body == null");
  need(EffectMask, " EffectMask == null");
  need(HPMask, " HPMask == null");
  need(HeadMask, " HeadMask == null");
  ani_ = AnimatorBodyObj ? AnimatorBodyObj->Get<engine::ClipPlayer>() : nullptr;
  // A point at height 0 under RotateMask, which itself can be raised.
  ZeroMask = &Object::Make("Zero", &GetObject());
  if (RotateMask) ZeroMask->SetLocalPosition({RotateMask->LocalPosition().x, 0, RotateMask->LocalPosition().z});
}
void BodyMask::Activated() {
  if (ani_) ani_->SetEnabled(true);
}
void BodyMask::Deactivated() {
  if (ani_) ani_->SetEnabled(false);
}

void BodyMask::SetEntity(EntityBase& entity) {
  m_Entity = &entity;
  constexpr int kOfTheHero = 1;
  bool gold = GameLogic::GetTeam(&entity) != kOfTheHero && BattleModuleData::Get().GetMode() == GameMode::eGold1;
  // Gold goes before elite, so an elite enemy in the gold mode looks golden but still gets its
  // extra size below.
  shader_.Init(Renderer(), Body_Extra, gold ? "Look/Gold" : entity.IsElite() ? "Look/Elite" : nullptr);
  if (gold) entity.PlayEffect(kGoldEffect);
  watched_ = !entity.IsSelf();  // the hero always counts as seen
  shader_.SetTexture(entity.m_Data->TextureID);
  shader_.ReturnToDefault();
  // Called with 0 too, because this first puts the entity's BodyScale on the nodes; earlier calls
  // could only add to the sum.
  AddScale(entity.IsElite() ? kEliteScale : 0);
}
void BodyMask::DeInit() {
  watched_ = false;
  shader_.ReturnToDefault();
  SetScale(&GetObject(), 1);
}

void BodyMask::UpdateProcess() {
  if (!m_Entity) return;
  if (flashes_) UpdateFlash();
  if (watched_) UpdateVisible();
}

void BodyMask::UpdateVisible() {
  ReleaseManager* battle = GameLogic::Release();
  // Outside a running room, and between two looks, the last answer stands.
  if (!battle || battle->Game().roomState != RoomState::Runing || Updater::AliveTime() - lookTime_ <= kLookTime) return;
  lookTime_ = Updater::AliveTime();
  Vec3 at = GameLogic::WorldToViewport(GetObject().Position());
  // The screen reaches from 0 to 1 both ways, edges included. Only the figure's own position
  // counts: at (0.5, 1.2) it is unseen, however large it is.
  bVisible_ = at.x >= 0 && at.x <= 1 && at.y >= 0 && at.y <= 1;
}

// --- looks ---

engine::MeshRenderer* BodyMask::Renderer() const { return Body ? Body->Get<engine::MeshRenderer>() : nullptr; }

// Another hit during a flash starts its time again. The element's look is covered until
// UpdateFlash ends.
void BodyMask::Hitted() {
  flashes_ = true;
  hitTime_ = Updater::AliveTime();
  shader_.Wear("Look/Hit");
}
void BodyMask::UpdateFlash() {
  const HitEdit* look = m_Entity->m_HitEdit.get();
  float time = Updater::AliveTime() - hitTime_;
  // Set before the end is checked, so the light's last value still arrives. Without a HitEdit the
  // light is 0 and the flash ends at the first update.
  shader_.SetLight(look ? look->GetHittedWhiteByTime(time) : 0);
  if (look && !look->IsHittedWhiteEnd(time)) return;
  flashes_ = false;
  UpdateElement();
}

BodyMask::Element* BodyMask::Find(EElementType type) {
  for (Element& element : elements_) {
    if (element.type == type) return &element;
  }
  return nullptr;
}
void BodyMask::AddElement(EElementType type) {
  Element* element = Find(type);
  if (!element) return;
  // Several sources can hold the same element: after two additions and one removal the count is 1
  // and the look stays.
  ++element->count;
  if (!flashes_) UpdateElement();
}
void BodyMask::RemoveElement(EElementType type) {
  Element* element = Find(type);
  // The other element comes back with the end of the next flash.
  if (!element || element->count == 0) return;  // death has taken it off already
  if (--element->count == 0 && !flashes_) shader_.ReturnToDefault();
}
void BodyMask::UpdateElement() {
  // The order of elements_ is the order of rank: the first with a count is worn, the others wait.
  for (const Element& element : elements_) {
    if (element.count > 0) return shader_.Wear(element.look);
  }
  shader_.ReturnToDefault();
}

void BodyMask::SetTextureWithoutInit(const std::string& id) {
  // Goes past shader_ to the renderer's material, so it needs Body but no entity.
  if (auto* renderer = Renderer()) BodyShader::Recolour(&renderer->OwnMaterial(), id);
}

void BodyMask::DeadDown() {
  flashes_ = false;
  // With the counts at 0, a RemoveElement that comes after death does nothing.
  for (Element& element : elements_) element.count = 0;
  if (!RotateMask || RotateMask->LocalPosition().y <= 0) return;
  // A movement still running would pull against the fall to the ground.
  engine::Sequence::KillTweens(*RotateMask);
  Play(LocalMoveTo(*RotateMask, engine::Axis::Y, 0, 0.3f));
}

void BodyMask::CacheEffect() {
  if (!EffectMask) return;
  // Counted down from the end, so a child that EffectCache takes out does not shift those still to
  // come.
  for (size_t i = EffectMask->Children().size(); i-- > 0;) GameLogic::EffectCache(EffectMask->Child(i));
}

// --- size and order ---

void BodyMask::AddScale(float scale) {
  // Changes add up, and the opposite one takes a change back: BodyScale 1.5 with 0.2 gives 1.7.
  // The sum is kept even when there is nothing to scale yet.
  addScale_ += scale;
  if (!EffectMask || !RotateMask || !m_Entity || !m_Entity->m_Data) return;
  float size = m_Entity->m_Data->BodyScale + addScale_;
  SetScale(EffectMask->Parent(), size);
  SetScale(RotateMask.get(), size);
  SetScale(ZeroMask.get(), size);
  // Only the bar knows how high the figure is. Flames and stars belong above its face.
  constexpr float kHeadBelowBar = 0.45f;
  if (HeadMask && HPMask && size > 0) {
    // Dividing takes the node's scale out again: with the bar at 4 and size 2 the local height is
    // 0.9, which shows as 1.8. Size 0 must not get here.
    HeadMask->SetLocalPosition({0, kHeadBelowBar * HPMask->LocalPosition().y / size, 0});
  }
}
// Replaces the scale set before, where AddScale sums up. ZeroMask, being under the figure, gets
// both multiplied.
void BodyMask::SetBodyScale(float value) {
  if (!Body) return;
  if (HPMask) SetScale(HPMask->Parent(), value);
  SetScale(&GetObject(), value);
}

void BodyMask::SetOrder() {
  if (!m_Entity) return;
  // A smaller z is drawn later, on top: z -10 gives 8.334, cut to 8, and z 5 gives -6. It is
  // worked out only here, so a figure that moves needs the call again.
  int order = bFlyStone_ ? kOverAll : int(-GetObject().Position().z - 1 - 0.666f);
  shader_.SetOrder(order);
  if (m_Entity->m_Weapon) m_Entity->m_Weapon->SetOrder(order);
}
void BodyMask::SetFlyStone(bool fly) {
  bFlyStone_ = fly;
  SetOrder();
}

// --- places ---

Object* BodyMask::GetWeaponNode(int index, const Object& at) {
  // The first request for an index fixes the place; later ones get the same node and their
  // position is ignored.
  auto found = FindById(weaponNodes_, index);
  if (found != weaponNodes_.end()) return found->second.get();
  if (!EffectMask) return nullptr;
  Object& node = Object::Make("WeaponNode_" + std::to_string(index), EffectMask->Parent());
  node.SetPosition(at.Position());
  weaponNodes_.emplace_back(index, &node);
  return &node;
}
Object* BodyMask::GetBullet(int index) const {
  // An index outside the list falls back to LeftBullet, then to EffectMask, and gives none if both
  // are missing.
  if (index >= 0 && size_t(index) < BulletList.size()) return BulletList[size_t(index)].get();
  return LeftBullet ? LeftBullet.get() : EffectMask.get();
}

// --- marks over the head ---

void BodyMask::AddHeadTop(int skillaloneid, Object& mark) {
  // A second mark of the same skill is left untouched, neither attached nor placed.
  if (FindById(headTops_, skillaloneid) != headTops_.end()) return;
  headTops_.emplace_back(skillaloneid, &mark);
  mark.SetParent(HeadTopEffect.get(), Object::Placement::KeepLocal);
  mark.SetLocalRotation({});
  mark.SetLocalScale({1, 1, 1});
  PlaceHeadTops();
}
void BodyMask::RemoveHeadTop(int skillaloneid) {
  if (std::erase_if(headTops_, [&](auto& one) { return one.first == skillaloneid; })) PlaceHeadTops();
}
void BodyMask::PlaceHeadTops() {
  constexpr float kBetween = 120, kRadius = 1.5f;
  // Spreads the marks evenly around direction 0: one stands at 0, two at -60 and 60, three at
  // -120, 0 and 120. An empty list never enters the loop.
  float first = -float(headTops_.size() - 1) * kBetween / 2;
  for (size_t i = 0; i < headTops_.size(); ++i) {
    Object* mark = headTops_[i].second.get();
    if (mark) mark->SetLocalPosition(Vyx::Util::Utils::GetDirection(first + float(i) * kBetween) * kRadius);
  }
}
Vec3 BodyMask::GetHeadPosition(int skillaloneid) const {
  auto found = FindById(headTops_, skillaloneid);
  if (found != headTops_.end() && found->second) return found->second->Position();
  // Without a mark the figure's own position has to do.
  core::Reported("BodyMask_HeadTop.cs", "GetHeadPosition[{0}] dont have!", skillaloneid);
  return GetObject().Position();
}
