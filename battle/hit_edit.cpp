/*
 * Shows on a body that it is hit, winds up for an attack or falls. Init fits the white curve to
 * its time and finds or makes the state machines, and the other methods play states on them, doing
 * nothing where a machine is missing. WindsUp runs a sequence that Calms can break off, and DeInit
 * ends it and takes the machines away.
 */
#include "battle/hit_edit.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/report.h"
#include "engine/resources.h"
#include "media/shown_sound.h"

using engine::StateMachine;

namespace {

// Null if there is no part or its controller can't be loaded, so users of the result must test it.
StateMachine* NewMachine(engine::Object* part, std::string_view controller) {
  if (!part) return nullptr;
  auto loaded = engine::Resources::Get().Load<engine::Controller>(controller);
  if (!loaded) return nullptr;
  auto& machine = part->Add<StateMachine>();
  machine.SetController(std::move(loaded));
  return &machine;
}

// That of this part of the body, made when it has none.
StateMachine* Machine(engine::Object* part, std::string_view controller) {
  StateMachine* own = part ? part->Get<StateMachine>() : nullptr;
  return own ? own : NewMachine(part, controller);
}

// EnumNames lists the names with '|' between them, and the value tells how many to skip: with
// "eNone|eA|eB", 2 plays "eB". This holds only if the enum counts up from 0 without gaps.
template <class E>
void Play(engine::Ref<StateMachine>& machine, E what) {
  if (!machine || what == E::eNone) return;
  std::string_view names = EnumNames(what);
  for (int skip = int(what); skip > 0; --skip) names.remove_prefix(names.find('|') + 1);
  machine->Play(names.substr(0, names.find('|')));
}

}  // namespace

void HitEdit::Fields(engine::Fields& f) {
  f(FIELDS(HittedWhiteTime, HittedWhiteMax, HittedWhiteCurve, HittedScaleAnimation, HittedPositionAnimation));
}

void HitEdit::Init(EntityBase& entity) {
  float end = HittedWhiteCurve.End();
  if (HittedWhiteCurve.Empty()) {
    core::Reported("HitEdit", "EntityID:{0}, HitEdit.HittedWhiteCurve.length <= 0", entity.ClassID);
  } else if (end > 0) {
    // From the end that gives way, so that no key passes another.
    size_t count = HittedWhiteCurve.Keys().size();
    // Makes the curve end at HittedWhiteTime. With keys at 0, 0.1 and 0.2 and a time of 0.4 the
    // scale is 2, and the last key moves to 0.4 before the middle one takes 0.2. A second Init
    // finds a scale of about 1.
    float scale = HittedWhiteTime / end;
    for (size_t i = 0; i < count; ++i) {
      size_t at = scale > 1 ? count - 1 - i : i;
      const engine::CurveKey key = HittedWhiteCurve.Keys()[at];
      HittedWhiteCurve.MoveKey(at, key.time * scale, key.value);
    }
  }
  // The hero gets no machines, so squash and jolt stay without effect for it.
  if (entity.IsSelf() || !entity.m_Body) return;
  squash_ = Machine(entity.m_Body->Body.get(), "Game/Animator/Jelly");
  jolt_ = Machine(entity.m_Body->RotateMask.get(), "Game/Animator/PosAni");
  if (entity.Type() != EntityType::Boss || !entity.m_Body->Body) return;
  weapon_ = entity.m_Body->Body->FindDeep("Weapon");
  if (!weapon_) weapon_ = entity.m_Body->Body->FindDeep("Sword");
  // Remembers whether a real weapon was found, as only then Glow lifts the effect from the grip to
  // the blade.
  holds_ = bool(weapon_);
  if (!holds_) weapon_ = entity.m_Body->LeftBullet;
}
void HitEdit::DeInit() {
  // Goes first, because the waiting steps play on squash_ without a test.
  if (windUp_) windUp_->Kill();
  if (gather_) std::exchange(gather_, nullptr)->Stop();
  EndGlow();
  Destroy(std::exchange(squash_, nullptr).get());
  Destroy(std::exchange(jolt_, nullptr).get());
  Destroy(std::exchange(falls_, nullptr).get());
}

float HitEdit::GetHittedWhiteByTime(float time) const {
  constexpr float kHeld = 0.03f, kDims = 0.08f, kBursts = 0.4f, kLeast = 0.15f;
  // Up to 0.03 the usual curve applies. Then the white stays at 0.15 until 0.08 and climbs: 0.24
  // gives 0.15 + 0.16 / 0.32 = 0.65. It is full from about 0.35 on and does not fade again.
  if (whitens_ && time > kHeld) {
    return time < kDims ? kLeast : std::min(kLeast + (time - kDims) / (kBursts - kDims), 1.f);
  }
  if (time < 0) return 1;
  return time > HittedWhiteTime ? 0 : HittedWhiteCurve.At(time) * HittedWhiteMax;
}

void HitEdit::HittedAnimationCallBack() { Play(squash_, HittedScaleAnimation); }
// Players learn to dodge by the dip: it takes four silent frames, however long the rest of it lasts and rises.
void HitEdit::WindsUp(float seconds) {
  constexpr float kDip = 4 / 60.f, kUntilSeen = 2 / 60.f;
  if (!squash_) return;
  if (windUp_) windUp_->Kill();
  windUp_ = &engine::Sequence::Make(this);
  if (!gather_) {
    for (ShownSound* one : squash_->GetObject().GetAllBelow<ShownSound>()) gather_ = one->whileShown ? one : gather_;
  }
  // Timed to end with the sequence's last step, two frames after the dip begins.
  if (gather_) gather_->lasts = seconds - kDip + kUntilSeen;
  float now = 0;
  // Times count from the start, but Wait counts from the step before, hence now.
  auto at = [&](float time, const char* state) {
    windUp_->Wait(time - now).Call([this, state] { squash_->Play(state); });
    now = time;
  };
  at(0.15f * seconds, "trembles");
  at(0.45f * seconds, "shivers");
  windUp_->Call({this, &HitEdit::Glow});
  at(0.75f * seconds, "shakes");
  // For 1 second the dip starts at 0.933. For 0.2 that would be 0.133, before "shakes" at 0.15, so
  // max holds it at 0.15 and no wait is negative.
  at(std::max(seconds - kDip, now), "dips");
  windUp_->Wait(kUntilSeen).Call([this] {
    if (gather_) gather_->Stop();
  });
}
void HitEdit::Calms() {
  if (!windUp_) return;
  // Killed before the rest, so that no later step plays over "Still" or lights the glow again.
  windUp_->Kill();
  squash_->Play("Still");
  if (gather_) gather_->Stop();
  EndGlow();
}
void HitEdit::Glow() {
  constexpr float kBlade = 0.3f;  // above the grip
  if (!weapon_) return;
  glow_ = GameLogic::PlayEffect("Effect/Battle/Charged", *weapon_);
  // Must follow PlayEffect, which sets the local position to zero.
  if (glow_ && holds_) glow_->SetLocalPosition({0, kBlade, 0});
}
void HitEdit::EndGlow() {
  // The exchange empties glow_, so the effect goes back to the pool once, however often this is
  // called.
  if (glow_) GameLogic::EffectCache(std::exchange(glow_, nullptr).get());
}
void HitEdit::Falls(EntityBase& entity, std::string_view how) {
  if (!entity.m_Body) return;
  whitens_ = how == "boss";
  // Always adds a new machine, even where the body has one, so squash_ is not given another
  // controller.
  falls_ = NewMachine(entity.m_Body->Body.get(), "Game/Animator/Falls");
  if (falls_) falls_->Play(how);
}
void HitEdit::HittedPosAni() { Play(jolt_, HittedPositionAnimation); }
