#include "battle/hp_changer.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/heading.h"
#include "core/layout_size.h"
#include "core/updater.h"
#include "engine/numbers.h"

using engine::Colour;
using engine::Vec3;
using Vyx::Util::Updater;

namespace {

constexpr int kDriftFrames = 14, kStun = 1024;  // the buff
constexpr float kHeight = 23;                   // on the screen, for each 1 of the body's anchor

float Seconds(HitType type) {
  switch (type) {
    case HitType::Crit:
      return 0.83f;
    case HitType::HeadShot:
    case HitType::HPMaxChange:
      return 1.33f;
    case HitType::Dizzy:
      return 3;
    default:
      return 0.6f;
  }
}

std::string Words(std::string_view id) { return core::Ask<core::Texts>().GetLanguageByTID(id); }

}  // namespace

void HPChanger::Created() {
  if (Text) fontSize_ = Text->FontSize();
  fade_ = Get<engine::CanvasGroup>();
}

void HPChanger::Init(EntityBase& entity, const HitStruct& hit) {
  type_ = hit.buffid == kStun ? HitType::Dizzy : hit.type;
  rise_ = &GameLogic::GetHPChangerAnimation(type_, GameLogic::kPosition);
  size_ = &GameLogic::GetHPChangerAnimation(type_, GameLogic::kScale);
  alpha_ = &GameLogic::GetHPChangerAnimation(type_, GameLogic::kAlpha);
  start_ = Updater::AliveTime();
  drift_.x = GameLogic::Random(-50.f, 50.f);
  drift_.y = GameLogic::Random(0.f, 30.f);
  frames_ = 0;
  entity_ = &entity;
  if (Text) Show(hit);
  AfterFrameStep();
}

void HPChanger::Show(const HitStruct& hit) {
  constexpr Colour red{1, 0.24f, 0.3f, 1}, green{0.41f, 0.84f, 0.42f, 1}, grey{0.75f, 0.72f, 0.78f, 1};
  constexpr Colour yellow{1, 0.83f, 0.36f, 1};
  std::string number = engine::ToText(hit.real_hit);
  auto say = [&](const std::string& text, Colour colour, float size = 1) {
    Text->SetFontSize(std::floor(fontSize_ * size));
    Text->SetText(text);
    Text->SetColour(colour);
    width_ = Text->PreferredWidth();
  };
  if (hit.element != EElementType::eNone) {
    const ElementDataClass& element = ElementData(hit.element);
    return say(Words(element.name) + " " + number, element.color);
  }
  switch (type_) {
    case HitType::Crit:
      return say(Words("暴击") + " " + number + "!", red, 1.5f);
    case HitType::HeadShot:
      return say(Words("爆头"), red, 1.5f);
    case HitType::Add:
      return say("+" + number, green);
    case HitType::Block:
      return say(number, grey);
    case HitType::Miss:
      return say(Words("丢失"), yellow);
    case HitType::HPMaxChange:
      return say(Words("生命上限") + (hit.real_hit < 0 ? " " : " +") + number, hit.real_hit < 0 ? red : green);
    case HitType::Dizzy:
      return say(Words("眩晕") + " " + number, grey);
    default:
      return say(number, Colour::White());
  }
}

void HPChanger::AfterFrameStep() {
  if (!rise_) return;
  float part = std::clamp((Updater::AliveTime() - start_) / Seconds(type_), 0.f, 1.f);
  if (part >= 1) {
    rise_ = nullptr;
    return GameLogic::EffectCache(&GetObject());
  }
  if (entity_) {
    place_ = entity_->position();
    BodyMask* body = entity_->m_Body.get();
    anchor_ = body && body->HPMask ? body->HPMask->LocalPosition().y : 0;
  }
  frames_ = std::min(frames_ + 1, kDriftFrames);
  Vec3 at = Vyx::Util::Utils::World2Screen(place_);
  at.y += anchor_ * kHeight * GameLogic::HeightScale() + rise_->At(part);
  at += drift_ * (float(frames_) / kDriftFrames);
  float size = size_->At(part);
  // Long words at the side of the room stay readable.
  float half = std::min(width_ * size, float(GameLogic::Width)) / 2;
  at.x = std::clamp(at.x, half, float(GameLogic::Width) - half);
  GetObject().SetPosition(at);
  GetObject().SetLocalScale({size, size, size});
  if (fade_) fade_->alpha = alpha_->At(part);
}
