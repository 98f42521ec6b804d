#include "battle/hp_changer.h"
#include "core/chance.h"
#include "core/screen_doors.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/heading.h"
#include "core/layout_size.h"
#include "core/updater.h"
#include "engine/numbers.h"
#include "tables/registry.h"
#include "tables/skills.h"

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

void HPChanger::Begin(EntityBase& entity, HitType curves, float seconds) {
  rise_ = &GameLogic::GetHPChangerAnimation(curves, GameLogic::kPosition);
  size_ = &GameLogic::GetHPChangerAnimation(curves, GameLogic::kScale);
  alpha_ = &GameLogic::GetHPChangerAnimation(curves, GameLogic::kAlpha);
  start_ = Updater::AliveTime();
  seconds_ = seconds;
  drift_.x = GameLogic::Random(-50.f, 50.f);
  drift_.y = GameLogic::Random(0.f, 30.f);
  frames_ = 0;
  entity_ = &entity;
  AfterFrameStep();
}
void HPChanger::Say(const std::string& text, Colour colour, float size) {
  if (!Text) return;
  Text->SetFontSize(std::floor(fontSize_ * size));
  Text->SetText(text);
  Text->SetColour(colour);
  width_ = Text->PreferredWidth();
}

void HPChanger::Init(EntityBase& entity, const HitStruct& hit) {
  type_ = hit.buffid == kStun ? HitType::Dizzy : hit.type;
  Show(hit);
  Begin(entity, type_, Seconds(type_));
}

void HPChanger::Show(const HitStruct& hit) {
  constexpr Colour red{1, 0.24f, 0.3f, 1}, green{0.41f, 0.84f, 0.42f, 1}, grey{0.75f, 0.72f, 0.78f, 1};
  constexpr Colour yellow{1, 0.83f, 0.36f, 1};
  std::string number = engine::ToText(hit.real_hit);
  if (hit.element != EElementType::eNone) {
    const ElementDataClass& element = ElementData(hit.element);
    return Say(Words(element.name) + " " + number, element.color);
  }
  switch (type_) {
    case HitType::Crit:
      return Say(Words("暴击") + " " + number + "!", red, 1.5f);
    case HitType::HeadShot:
      return Say(Words("爆头"), red, 1.5f);
    case HitType::Add:
      return Say("+" + number, green);
    case HitType::Block:
      return Say(number, grey);
    case HitType::Miss:
      return Say(Words("丢失"), yellow);
    case HitType::HPMaxChange:
      return Say(Words("生命上限") + (hit.real_hit < 0 ? " " : " +") + number, hit.real_hit < 0 ? red : green);
    case HitType::Dizzy:
      return Say(Words("眩晕") + " " + number, grey);
    default:
      return Say(number, Colour::White());
  }
}

void HPChanger::AfterFrameStep() {
  if (!rise_) return;
  float part = std::clamp((Updater::AliveTime() - start_) / seconds_, 0.f, 1.f);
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

void SkillChanger::Init(EntityBase& entity, int skill) {
  constexpr Colour green{0.41f, 0.84f, 0.42f, 1}, pink{1, 0.48f, 0.82f, 1};
  constexpr int kMonsters = 2001;
  auto* row = TableTool::LocalModelManager::Get().Skill_super().GetBeanById(skill);
  Say(row ? Words(row->Name) : "", entity.ClassID < kMonsters ? green : pink);
  Begin(entity, HitType::Crit, 2);
}
