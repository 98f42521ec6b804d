/*
 * Fetches the model of a boss by its number, puts it into the holder and gives it one of three
 * looks. Show keeps the wish in boss_ and look_; Load asks for the template once the component is
 * active, and Take builds the body and puts the stored look on it. A Show made while switched off
 * is made good in Activated. Wear ends in Live, which starts or stops the loop of blows to suit
 * the look.
 */
#include "screens/wanted/boss_figure.h"

#include <utility>

#include "battle/body_mask.h"
#include "core/report.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/routine.h"
#include "engine/template.h"
#include "media/sound_manager.h"
#include "save/wanted.h"
#include "screens/hero/hero_figure.h"
#include "tables/characters.h"
#include "tables/registry.h"

using namespace engine;

namespace {

constexpr const char* kBody = "body";
constexpr int kRoar = 5100002;
constexpr float kFlood = 10;  // so strong is the light that nothing else is left
constexpr Colour kNight{0.03f, 0.02f, 0.04f, 1};

const TableTool::Character_Char* RowOf(int boss) {
  return Tables().Character_Char().GetBeanById(LocalSave::WantedData::kFirst + boss);
}

}  // namespace

void BossFigure::Show(int boss, Look look) {
  if (boss == boss_) return Wear(look);
  boss_ = boss, look_ = look;
  // False means that a load is still owed. Load sets it to true for a missing row, and Take does
  // so for a template that did not come, so Activated does not try those again. It starts out
  // true, so nothing is loaded before the first Show.
  there_ = false;
  if (body_) Destroy(&body_->GetObject());
  body_ = nullptr;
  if (Active()) Load();
}

// What was asked for while it was switched off is still to come.
void BossFigure::Activated() {
  if (!there_) Load();
}

void BossFigure::Load() {
  Routine::Stop(*this, kBody);
  auto* row = RowOf(boss_);
  if (!row) return there_ = true, core::Reported("BossFigure", "there is no boss {0}", boss_), void();
  Routine::Start(*this, kBody).Load<Template>("Game/Models/" + row->ModelID, {this, &BossFigure::Take});
}

void BossFigure::Take(std::shared_ptr<Template> made) {
  there_ = true;
  auto* row = RowOf(boss_);
  if (!made || !row) return;
  Object& body = MakeFigure(*made, *holder, row->TextureID);
  // A negative number becomes a huge size_t, so it too falls past the end of sizes and gets 1.
  float size = size_t(boss_) < sizes.size() ? sizes[size_t(boss_)] : 1;
  body.SetLocalScale(body.LocalScale() * size);
  body_ = body.Get<BodyMask>();
  Wear(look_);
}

ClipPlayer* BossFigure::Clips() const {
  return body_ && body_->AnimatorBodyObj ? body_->AnimatorBodyObj->Get<ClipPlayer>() : nullptr;
}

// --- how it looks ---

void BossFigure::Wear(Look look) {
  look_ = look;
  auto* renderer = body_ && body_->Body ? body_->Body->Get<MeshRenderer>() : nullptr;
  if (!renderer) return;
  Material& own = renderer->OwnMaterial();
  own.shader = "Custom/OutLight";
  own.SetColour("_RimColor", kNight);
  own.SetFloat("_RimPower", look == Black ? kFlood : 0);
  own.SetColour("_TextureColor", Colour{1, 0.95f, 0.85f, 1}.WithAlpha(look == Pale ? 0.5f : 0));
  Live();
}

void BossFigure::Wake(float seconds) {
  if (look_ != Black) return;
  // This sets the rim power to 0 and starts the blows; the tween below then runs the power from 10
  // down to 0, so the colours come out bit by bit.
  Wear(Alive);
  auto* renderer = body_ && body_->Body ? body_->Body->Get<MeshRenderer>() : nullptr;
  if (!renderer) return;
  Sequence::Make(renderer).Unscaled().Append(
      ValueTo(kFlood, 0, seconds, [renderer](float power) { renderer->OwnMaterial().SetFloat("_RimPower", power); }));
}

// --- what it does ---

// Winds up its blow, strikes into the air, and goes on breathing.
void BossFigure::Live() {
  // Killed before the checks, so that a change to Pale or Black ends the loop too. With moves at
  // 3, one round lasts 3 + 0.7 + 0.6 = 4.3 seconds.
  if (lives_) lives_->Kill();
  ClipPlayer* clips = Clips();
  if (look_ != Alive || moves <= 0 || !clips) return;
  auto play = [clips](const char* clip, float fade) { return [=] { clips->CrossFade(clip, fade); }; };
  lives_ = &Sequence::Make(clips)
                .Unscaled()
                .Wait(moves)
                .Call(play("AttackPrev", 0.1f))
                .Wait(0.7f)
                .Call(play("AttackEnd", 0.05f))
                .Wait(0.6f)
                .Call(play("Idle", 0.2f))
                .Loop();
}

void BossFigure::Call() {
  if (!body_) return;
  Object& body = body_->GetObject();
  Sequence::KillTweens(body);
  Vec3 size = holder->LocalScale();
  Sequence::Make(&body)
      .Unscaled()
      .Append(ScaleTo(*holder, {size.x * 1.12f, size.y * 0.84f, size.z}, 0.07f))
      .Append(ScaleTo(*holder, size, 0.22f).Ease(Ease::OutBack));
  if (look_ == Black) return;
  SoundManager::Get().PlayUI(kRoar);
  if (ClipPlayer* clips = Clips(); clips && clips->Has("Call")) {
    Sequence::Make(clips).Unscaled().Call([clips] { clips->CrossFade("Call", 0.1f); }).Wait(0.8f).Call([clips] {
      clips->CrossFade("Idle", 0.2f);
    });
  }
}
