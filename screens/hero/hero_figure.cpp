/*
 * Puts a hero's body and its pets on a page and moves them. A request notes an id and clears its
 * "there" flag; loading starts at once if the object is active, otherwise from Activated. A
 * routine then brings the template, and TakeBody or TakePet makes the figure. Ink and shadow are
 * kept in fields, so the next body gets them too. Cheer, Flash and the tints reach only the body
 * that stands there now.
 */
#include "screens/hero/hero_figure.h"

#include "battle/body_mask.h"
#include "battle/hero_bodies.h"
#include "battle/layer_manager.h"
#include "core/debugger.h"
#include "core/error_reports.h"
#include "core/game_tools.h"
#include "core/text.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/numbers.h"
#include "engine/routine.h"
#include "engine/template.h"
#include "save/equips.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tables/skills.h"

using namespace engine;
using Vyx::Util::Utils::FormatString;

namespace {

constexpr const char* kTag = "CharUIHeroCtrl";
constexpr const char* kBody = "body";
constexpr int kFirstWeapon = 10000;  // below: heroes
constexpr float kUntilShown = 1, kUntilPet = 0.9f;
constexpr float kAway = 560;  // beside the screen
constexpr Colour kInk{0.08f, 0.06f, 0.1f, 1};

// A name for each place, so stopping one pet's load leaves the others and the hero alone.
std::string PetRoutine(int index) { return "pet" + ToText(index); }

// The item's id is looked up as a skill, whose first argument is the id of the character. Null if
// any step finds nothing.
const TableTool::Character_Char* PetOf(int item) {
  auto& tables = Tables();
  auto* skill = tables.Skill_skill().GetBeanById(item);
  if (!skill || skill->Args.empty()) return nullptr;
  return tables.Character_Char().GetBeanById(ParseNumber(skill->Args[0], 0));
}

// Two hops to that place; from there it is at home.
Tween HopTo(Object& body, Vec3 to, float seconds) {
  constexpr float kHigh = 34;
  // Read when the tween is made, not when it starts: the body has to be in its place before.
  Vec3 from = body.Position();
  return Tween(seconds,
               [&body, from, to](float part) {
                 Vec3 at = from + (to - from) * part;
                 // The sine runs through a full turn and its lower half is folded up: 34 high at a
                 // quarter and three quarters, on the ground at the start, the middle and the end.
                 at.y += kHigh * std::abs(std::sin(2 * kPi * part));
                 body.SetPosition(at);
               })
      .Of(body)
      .Ease(Ease::Linear);
}
Sequence& Land(Sequence& after, Object& body) {
  return after.Append(ScaleTo(body, {1.1f, 0.86f, 1.1f}, 0.06f)).Append(ScaleTo(body, 1, 0.2f).Ease(Ease::OutBack));
}

}  // namespace

Object& MakeFigure(const Template& made, Object& holder, const std::string& palette) {
  Object& body = made.Instantiate(&holder);
  GameTools::SetParentNormal(body, holder);
  SettleFigure(body, palette);
  auto* mask = body.Get<BodyMask>();
  if (mask && mask->RotateMask)
    body.SetLocalPosition({0, 0, -mask->RotateMask->LocalPosition().z});  // some stand beside it
  return body;
}
void SettleFigure(Object& body, const std::string& palette) {
  // The template brings its own layers, so the whole body is moved to that of the UI.
  body.SetLayerBelow(LayerManager::Get().UI);
  if (Object* might = body.FindDeep("Might")) might->SetActive(false);  // shows on a floor, and there is none
  if (auto* mask = body.Get<BodyMask>()) mask->SetTextureWithoutInit(palette);
}

std::string CharUIHeroCtrl::GetBodyString(const std::string& id) { return FormatString("Game/Models/{0}", id); }

// What came while it was switched off, or was on its way then, is still to come.
void CharUIHeroCtrl::Activated() {
  if (!there_) LoadBody();
  for (int i = 0; i < int(pets_.size()); ++i) {
    if (!pets_[size_t(i)].there) LoadPet(i);
  }
}

// --- the hero ---

void CharUIHeroCtrl::InitWeapon(int charid) {
  int weapon = LocalSave::Equip_GetWeapon();
  if (charid == charid_ && weapon == weaponid_) return;
  charid_ = charid, weaponid_ = weapon;
  // From 10000 on the id is no hero's, and the weapon alone decides the body.
  int body = charid < kFirstWeapon ? battle::ChangedBody(weapon, charid) : battle::HumanBody(weapon);
  // Without a weapon the place is emptied. With one that has no body the former figure stays.
  if (weapon == 0)
    InitCloth(0);
  else if (body > 0)
    InitCloth(body);
}

void CharUIHeroCtrl::InitCloth(int clothid) {
  // The same cloth is skipped while it stands there or is on its way. If its load has failed, it
  // is tried again.
  if (clothid == clothid_ && (m_Body || !there_)) return;
  clothid_ = clothid;
  there_ = false;
  if (Active()) LoadBody();
}

// The former one stays until the next one is there. Of two that are asked for only the last one comes.
void CharUIHeroCtrl::LoadBody() {
  // Ends a load that still runs, or its body could come after the newer one.
  Routine::Stop(*this, kBody);
  Routine& load = Routine::Start(*this, kBody).NextFrame();
  if (clothid_ <= 0)
    load.Call({this, [this] { TakeBody(nullptr); }});
  else
    load.Load<Template>(GetBodyString(ToText(clothid_)), {this, &CharUIHeroCtrl::TakeBody});
}

void CharUIHeroCtrl::TakeBody(std::shared_ptr<Template> made) {
  // Set even if nothing came, so Activated does not ask again for what failed. SetInk below needs
  // it too, or it would return early.
  there_ = true;
  // Asked before DropBody clears m_Body: the first body has nobody to replace and just stands
  // there.
  bool walks = this->walks && m_Body;
  DropBody();
  if (!made) {
    std::string path = clothid_ > 0 ? GetBodyString(ToText(clothid_)) : "";
    return SdkManager::Bugly_Report(kTag, FormatString("bodystring:{0} is create failed!", path));
  }
  Object& body = MakeFigure(*made, *child);
  m_Body = body.Get<BodyMask>();
  // A new body knows nothing of the tints, so the kept ones are put on it.
  SetInk(ink_);
  SetShadow(shadow_);
  if (!walks) return;
  Vec3 home = body.Position();
  // Starts to the right of its place and hops in, while the former one leaves to the left.
  body.SetPosition(home + Vec3{kAway, 0, 0});
  Land(Sequence::Make(&body).Unscaled().Append(HopTo(body, home, 0.25f)), body).Call({this, &CharUIHeroCtrl::Cheer});
}

void CharUIHeroCtrl::DropBody() {
  if (!m_Body) return;
  Object& body = m_Body->GetObject();
  // Cleared at once, so Cheer and the tints no longer reach the one that leaves.
  m_Body = nullptr;
  // A jump or a hop that still runs would pull against the way out.
  Sequence::KillTweens(body);
  if (!walks) return Destroy(&body);
  Sequence::Make(&body).Unscaled().Append(HopTo(body, body.Position() - Vec3{kAway, 0, 0}, 0.25f)).Call([&body] {
    Destroy(&body);
  });
}

void CharUIHeroCtrl::Cheer() {
  if (!m_Body) return;
  Sparks->Play("Burst");
  Object& body = m_Body->GetObject();
  if (auto* clips = m_Body->AnimatorBodyObj ? m_Body->AnimatorBodyObj->Get<ClipPlayer>() : nullptr) {
    // The strike begins at once, ends from 0.4 s on and is back to idle at 0.7 s. The jump below
    // runs beside it.
    Sequence::Make(clips)
        .Unscaled()
        .Call([clips] { clips->CrossFade("AttackPrev", 0.05f); })
        .Wait(0.4f)
        .Call([clips] { clips->CrossFade("AttackEnd", 0.05f); })
        .Wait(0.3f)
        .Call([clips] { clips->CrossFade("Idle", 0.15f); });
  }
  Sequence& jump = Sequence::Make(&body).Unscaled().Append(LocalMoveTo(body, Axis::Y, 0.3f, 0.16f));
  Land(jump.Append(LocalMoveTo(body, Axis::Y, 0, 0.14f).Ease(Ease::InQuad)), body);
}

void CharUIHeroCtrl::Flash() {
  auto* renderer = m_Body && m_Body->Body ? m_Body->Body->Get<MeshRenderer>() : nullptr;
  if (!renderer) return;
  auto white = [renderer](float alpha) {
    renderer->OwnMaterial().shader = "Custom/OutLight";
    renderer->OwnMaterial().SetColour("_TextureColor", Colour{1, 1, 1, 1}.WithAlpha(alpha));
  };
  // Full white for a moment, then it drops to half and fades to nothing.
  white(0.9f);
  Sequence::Make(renderer).Unscaled().Wait(0.05f).Append(ValueTo(0.5f, 0, 0.12f, white));
}

void CharUIHeroCtrl::SetInk(float part, float seconds) {
  // Kept first, so it also holds for a body still to come; the old value is where a fade starts.
  float from = std::exchange(ink_, part);
  if (!there_) return;  // meant for the one that is on its way
  auto* renderer = m_Body && m_Body->Body ? m_Body->Body->Get<MeshRenderer>() : nullptr;
  if (!renderer) return;
  auto wear = [renderer](float ink) {
    // 0 leaves the colours as they are, 1 is kInk. At 0.84 the red is 1 - 0.84 * 0.92, about 0.23.
    renderer->OwnMaterial().SetColour("_MainColor", Lerp(Colour{1, 1, 1, 1}, kInk, ink));
  };
  if (seconds <= 0) return wear(part);
  Sequence::Make(renderer).Unscaled().Append(ValueTo(from, part, seconds, wear));
}

void CharUIHeroCtrl::SetShadow(Colour colour) {
  // A figure that never had a shadow keeps its own shader. One that loses it has to pass once
  // more, to put the light out.
  bool changes = colour.a > 0 || shadow_.a > 0;
  shadow_ = colour;
  auto* renderer = changes && m_Body && m_Body->Body ? m_Body->Body->Get<MeshRenderer>() : nullptr;
  if (!renderer) return;
  renderer->OwnMaterial().shader = "Custom/OutLight";
  constexpr float kFlood = 10;  // so strong is the light that nothing else is left
  renderer->OwnMaterial().SetColour("_RimColor", colour);
  renderer->OwnMaterial().SetFloat("_RimPower", colour.a > 0 ? kFlood : 0);
}

// --- its pets ---

void CharUIHeroCtrl::InitPet(int index, int petid) {
  if (index < 0 || index >= int(pets_.size())) {
    return SdkManager::Bugly_Report(kTag, FormatString("InitPet index:{0} petid:{1} is out of range.", index, petid));
  }
  Pet& pet = pets_[size_t(index)];
  // The same pet again changes nothing.
  if (std::exchange(pet.id, petid) == petid) return;
  pet.there = false;
  if (pet.body) Destroy(pet.body.get());
  if (Active()) LoadPet(index);
}

void CharUIHeroCtrl::LoadPet(int index) {
  Routine::Stop(*this, PetRoutine(index));
  auto* row = PetOf(pets_[size_t(index)].id);
  if (!row) {
    // An empty place counts as done, or each Activated would look for it again.
    pets_[size_t(index)].there = true;
    return;
  }
  Debugger::Log("chardata pet " + ToText(row->CharID));
  Routine::Start(*this, PetRoutine(index))
      .Wait(kUntilPet)
      .Load<Template>(GetBodyString(row->ModelID),
                      {this, [this, index](std::shared_ptr<Template> made) { TakePet(index, made); }});
}

void CharUIHeroCtrl::TakePet(int index, std::shared_ptr<Template> made) {
  Pet& pet = pets_[size_t(index)];
  // Holds for a failed load too, so it is not repeated at each switching on.
  pet.there = true;
  auto* row = PetOf(pet.id);
  if (!made || !row || size_t(index) >= petsparent.size()) return;
  Object& holder = *petsparent[size_t(index)];
  Object& body = MakeFigure(*made, holder, row->TextureID);
  if (holder.LocalPosition().y > 0) {  // in the air: no floor there
    for (auto* part : body.GetAllBelow<MeshRenderer>()) part->castsShadow = false;
  }
  body.SetLocalScale({row->BodyScale, row->BodyScale, row->BodyScale});
  pet.body = &body;
}

// --- all of them ---

void CharUIHeroCtrl::Show(bool value) {
  // Hiding is immediate, showing waits a second. A hide within that second kills the wait, so the
  // figure does not turn up later.
  if (std::exchange(bChildShow_, value) == value) return;
  if (showing_) showing_->Kill();
  if (!value) return child->SetActive(false);
  showing_ = &Sequence::Make(this).Unscaled().Wait(kUntilShown).Call([this] {
    child->SetActive(true);
    // Reads the worn weapon again, so a change made while it was hidden shows now.
    InitWeapon(charid_);
    for (int i = 0; i < int(pets_.size()); ++i) InitPet(i, pets_[size_t(i)].id);
  });
}
