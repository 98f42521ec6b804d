#include "battle/hp_changer.h"

#include <array>

#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/hp_slider.h"
#include "battle/release_manager.h"
#include "core/chance.h"
#include "core/heading.h"
#include "core/layout_size.h"
#include "core/updater.h"
#include "engine/numbers.h"
#include "engine/text/right_to_left.h"
#include "maps/room_map.h"
#include "media/language_manager.h"
#include "media/short_number.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "tables/skills.h"

using engine::Colour;
using engine::Vec3;
using Vyx::Util::Updater;

namespace {

constexpr int kDriftFrames = 14, kStun = 1024;  // the buff
constexpr float kHeight = 23;                   // on the screen, for each 1 of the body's anchor
constexpr float kOverBar = 38;                  // the hero's bar says how many hit points are left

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

// Nothing stands above that, from the edge of the screen: a boss is named there, and below its name waves are counted.
constexpr float kTop = 168, kTopOfWaves = 230;
constexpr float kOverTime = 0.7f;  // size of what burns and poison take
constexpr float kLong = 0.82f;     // and of five figures and more: what they cover grows with them
constexpr float kWidest = 250;     // a great hit's words get smaller before they hide the fight, but stay the greatest

// How well letters are seen within an outline, from 1 to 21.
float Contrast(Colour letters, Colour outline) {
  auto light = [](Colour c) {
    auto linear = [](float v) { return v <= 0.04045f ? v / 12.92f : std::pow((v + 0.055f) / 1.055f, 2.4f); };
    return 0.2126f * linear(c.r) + 0.7152f * linear(c.g) + 0.0722f * linear(c.b) + 0.05f;
  };
  float a = light(letters), b = light(outline);
  return a > b ? a / b : b / a;
}

std::string Words(std::string_view id) { return LanguageManager::Get().GetLanguageByTID(id); }

// A word and a number. Among letters that run to the left "-150!" would turn round without marks about it.
std::string Words(std::string_view id, const std::string& number) {
  constexpr const char* kToTheRight = "\u200e";
  std::string word = Words(id);
  const char* mark = engine::IsRightToLeft(word) ? kToTheRight : "";
  return word + " " + mark + number + mark;
}

}  // namespace

float InsideScreen(float x, float width) {
  constexpr float kHem = 6;  // of its letters
  float half = std::min(width + 2 * kHem, float(GameLogic::Width)) / 2;
  return std::clamp(x, half, float(GameLogic::Width) - half);
}

void HPChanger::Created() {
  if (Text) fontSize_ = Text->FontSize();
  fade_ = Get<engine::CanvasGroup>();
}

void HPChanger::Begin(EntityBase& entity, HitType curves, float seconds, float above) {
  rise_ = &GameLogic::GetHPChangerAnimation(curves, GameLogic::kPosition);
  size_ = &GameLogic::GetHPChangerAnimation(curves, GameLogic::kScale);
  alpha_ = &GameLogic::GetHPChangerAnimation(curves, GameLogic::kAlpha);
  start_ = Updater::AliveTime();
  seconds_ = seconds;
  drift_.x = GameLogic::Random(-50.f, 50.f);
  drift_.y = GameLogic::Random(0.f, 30.f);
  if (above > 0) drift_ = {0, above, 0};
  frames_ = 0;
  row_ = entity.IsSelf() ? kOverBar : 0;
  entity_ = &entity;
  bool waves = Tables().Stage_Level_stagechapter().is_wave_room();
  below_ = float(GameLogic::Height()) - (waves ? kTopOfWaves : kTop);
  AfterFrameStep();
  if (above <= 0) StandAside();
  StandClear();
}

Vec3 HPChanger::Place(float part) const { return Place(part, Vyx::Util::Utils::World2Screen(place_)); }
Vec3 HPChanger::Place(float part, Vec3 at) const {
  at.y += anchor_ * kHeight * GameLogic::OverheadScale() + rise_->At(part) + row_;
  return at;
}

// It passes the number over the gate, which says what room this is, the hero's hit points, and the faces of others, as
// far as one still sees whose number it is.
void HPChanger::StandAside() {
  struct Box {
    float x, y, wide, high, worth;
  };
  constexpr float kBeyond = 2, kSignWide = 84, kSignHigh = 100;  // where the sign is, and what is passed by who rises
  constexpr float kFace = 0.45f, kWorth = 80, kFaces = 32;       // of a body's height; so far aside for a face
  std::array<Box, size_t(kFaces) + 2> boxes;
  size_t count = 0;
  const Vec3 sign = Vyx::Util::Utils::World2Screen({0, 0, GameLogic::Map().FarEdge + kBeyond});
  boxes[count++] = {sign.x, sign.y, kSignWide, kSignHigh, 4 * kWorth};
  const EntityBase* hero = GameLogic::Self();
  if (const HpSlider* bar = hero && hero != entity_.get() ? hero->m_HPSlider.get() : nullptr; bar && bar->Text_HP) {
    constexpr float kHigh = 50;  // with the number over it
    const Vec3 at = bar->Text_HP->GetObject().Position();
    boxes[count++] = {at.x, at.y, bar->Text_HP->PreferredWidth(), kHigh, kWorth};
  }
  const Vec3 to = Place(1) + drift_;
  const bool stuck = to.y > below_;  // large ones at the gate have no room above: what they lose stands beside them
  auto add = [&](const EntityBase* one) {
    if (!one || one->GetIsDead() || !one->m_Body || !one->m_Body->HPMask) return;
    if (one == entity_.get() && !stuck) return;
    Vec3 feet = Vyx::Util::Utils::World2Screen(one->position());
    float high = one->m_Body->HPMask->LocalPosition().y * kHeight * GameLogic::OverheadScale() * kFace;
    const float worth = one == entity_.get() ? 2 * kWorth : kWorth;
    if (count < boxes.size()) boxes[count++] = {feet.x, feet.y + high, high, high, worth};
  };
  add(hero);
  if (GameLogic::Release()) {
    for (auto& one : GameLogic::Release()->Entity().GetEntities()) add(one.get());
  }
  const float y = std::min(to.y, below_);
  float least = std::numeric_limits<float>::max(), aside = 0;
  for (float step : {0, 30, -30, 60, -60, 90, -90, 120, -120}) {
    const float x = InsideScreen(to.x + step, width_);
    float cost = std::abs(step);
    for (size_t i = 0; i < count; ++i) {
      const Box& box = boxes[i];
      bool over = std::abs(x - box.x) < (width_ + box.wide) / 2 && std::abs(y - box.y) < (height_ + box.high) / 2;
      cost += over ? box.worth : 0;
    }
    if (cost < least) least = cost, aside = step;
  }
  drift_.x += aside;
}

// Many at once stand in rows: a new one goes above what is in its way, now or later, or stays below it when both rise
// to the top.
void HPChanger::StandClear() {
  constexpr int kRows = 16;
  constexpr float kSeen = 0.6f, kMoments[] = {0, 0.15f, 0.3f, 0.45f, 0.6f, 0.8f};  // of this one's time
  bool up = true;
  float alone = row_;
  const Vec3 feet = Vyx::Util::Utils::World2Screen(place_);
  auto inWay = [&](const HPChanger& one) {
    constexpr float kAside = 340;  // that two of them drift towards each other
    const Vec3 other = Vyx::Util::Utils::World2Screen(one.place_);
    if (std::abs(other.x - feet.x) > (one.width_ + width_) / 2 + kAside) return false;
    for (float mine : kMoments) {
      float part = (Updater::AliveTime() - one.start_ + mine * seconds_) / one.seconds_;
      if (part >= 1 || one.alpha_->At(part) < kSeen) return false;
      auto drifted = [&](const HPChanger& number) {
        return number.drift_ * (up ? std::min((float(number.frames_) + mine * seconds_ * 60) / kDriftFrames, 1.f) : 1);
      };
      Vec3 at = Place(up ? mine : 1, feet) + drifted(*this), there = one.Place(up ? part : 1, other) + drifted(one);
      at.y = std::min(at.y, below_), there.y = std::min(there.y, one.below_);
      float step = (one.height_ + height_) / 2;
      if (std::abs(InsideScreen(there.x, one.width_) - InsideScreen(at.x, width_)) >= (one.width_ + width_) / 2 ||
          std::abs(there.y - at.y) >= step) {
        continue;
      }
      if (up)
        row_ += there.y + step + 1 - at.y;
      else
        below_ = there.y - step - 1;
      return true;
    }
    return false;
  };
  for (int row = 0; row < kRows; ++row) {
    if (up && Place(1).y + drift_.y >= below_) up = false, row_ = alone;
    const auto& all = GetObject().Parent()->Children();
    bool clear = std::none_of(all.begin(), all.end(), [&](auto& child) {
      auto* one = child->Active() && child.get() != &GetObject() ? child->template Get<HPChanger>() : nullptr;
      return one && one->rise_ && inWay(*one);
    });
    if (clear) return;
  }
}

void HPChanger::Say(const std::string& text, Colour colour, float size) {
  if (!Text) return;
  constexpr Colour ink{0.227f, 0.169f, 0.247f, 1}, cream{1, 0.95f, 0.86f, 1};
  constexpr float kReadable = 4.5f;
  engine::TextStyle style = Text->Style();
  style.size = std::floor(fontSize_ * size);
  style.outlineColour = Contrast(colour, ink) < kReadable ? cream : ink;
  style.wrap = false;
  Text->SetStyle(style);
  Text->SetText(text);
  Text->SetColour(colour);
  if (width_ = Text->PreferredWidth(); width_ > kWidest && size > 1) {
    style.size = std::floor(std::max(fontSize_ * 1.1f, style.size * kWidest / width_));
    Text->SetStyle(style);
    width_ = Text->PreferredWidth();
  }
  height_ = style.size * 1.2f;
}

namespace {

// What a late hero fires at a boss would hide it.
bool IsBlowAtBoss(const EntityBase& entity, const HitStruct& hit) {
  return entity.Type() == EntityType::Boss && hit.element == EElementType::eNone && hit.real_hit < 0 &&
         (hit.type == HitType::Normal || hit.type == HitType::Crit);
}
// Some bosses fall apart, or come with others of their kind.
bool Together(const EntityBase& one, const EntityBase& other) {
  constexpr float kNear = 3;
  return &one == &other || (one.Type() == EntityType::Boss && other.Type() == EntityType::Boss &&
                            (one.position() - other.position()).Length() < kNear);
}

}  // namespace

// Shocks and flames that hit the same body at once are one number, and so are blows at a boss. Answers the number that
// this one takes the place of.
HPChanger* HPChanger::TakeOver(const EntityBase& entity, HitStruct& hit) {
  constexpr float kAtOnce = 0.3f;
  for (auto& child : GetObject().Parent()->Children()) {
    auto* one = child->Active() && child.get() != &GetObject() ? child->Get<HPChanger>() : nullptr;
    if (!one || !one->rise_ || !one->entity_ || one->element_ != hit.element || one->blows_ != blows_) continue;
    if (blows_ ? !Together(*one->entity_, entity) : one->entity_ != &entity || one->type_ != type_) continue;
    if (Updater::AliveTime() - one->start_ > kAtOnce) continue;
    hit.real_hit = engine::Plus(hit.real_hit, one->hit_);
    if (blows_ && one->type_ == HitType::Crit) hit.type = type_ = HitType::Crit;
    one->rise_ = nullptr;
    GameLogic::EffectCache(&one->GetObject());
    return one;
  }
  return nullptr;
}

// Its number counts up where it stands.
void HPChanger::Continue(const HPChanger& before) {
  start_ = before.start_;
  drift_ = before.drift_, frames_ = before.frames_;
  row_ = before.row_, below_ = before.below_;
  if (before.entity_) entity_ = before.entity_;
  AfterFrameStep();
}

void HPChanger::Init(EntityBase& entity, const HitStruct& what) {
  HitStruct hit = what;
  type_ = hit.buffid == kStun ? HitType::Dizzy : hit.type;
  blows_ = IsBlowAtBoss(entity, hit);
  const HPChanger* before = blows_ || hit.element != EElementType::eNone ? TakeOver(entity, hit) : nullptr;
  element_ = hit.element, hit_ = hit.real_hit;
  names_ = false;
  hurts_ = entity.IsSelf() && hit.real_hit < 0;
  fells_ = !entity.IsSelf() && hit.real_hit < 0 && entity.m_EntityData->CurrentHP + what.real_hit <= 0;
  Show(hit);
  Begin(entity, type_, blows_ ? Seconds(HitType::Crit) : Seconds(type_));
  if (blows_ && before) Continue(*before);
}

// When lightning strikes ten at once, one of them says so.
bool HPChanger::Named(EElementType element) const {
  constexpr float kRead = 0.4f;
  const auto& all = GetObject().Parent()->Children();
  return std::any_of(all.begin(), all.end(), [&](auto& child) {
    auto* one = child->Active() && child.get() != &GetObject() ? child->template Get<HPChanger>() : nullptr;
    return one && one->rise_ && one->names_ && one->element_ == element && Updater::AliveTime() - one->start_ < kRead;
  });
}

// Volleys at many monsters would cover the room with words.
bool HPChanger::Crowded() const {
  constexpr auto kMany = 10;
  const auto& all = GetObject().Parent()->Children();
  return std::count_if(all.begin(), all.end(), [](auto& child) { return child->Active(); }) > kMany;
}

void HPChanger::Show(const HitStruct& hit) {
  constexpr Colour red{1, 0.24f, 0.3f, 1}, green{0.41f, 0.84f, 0.42f, 1}, grey{0.75f, 0.72f, 0.78f, 1};
  constexpr Colour yellow{1, 0.83f, 0.36f, 1};
  std::string number = ShortNumber(hit.real_hit);
  const float fits = number.size() > 5 ? kLong : 1;
  if (hit.element != EElementType::eNone) {
    const ElementDataClass& element = ElementData(hit.element);
    bool named = Crowded() || Named(hit.element);
    names_ = !named;
    return Say(named ? number : Words(element.name, number), element.color,
               fits * (hit.sourcetype == HitSourceType::eBuff ? kOverTime : 1));
  }
  switch (type_) {
    case HitType::Crit:
      return Say(Words("暴击", number + "!"), hurts_ ? red : yellow, 1.5f);
    case HitType::HeadShot:
      return Say(Words("爆头"), hurts_ ? red : yellow, 1.5f);
    case HitType::Add:
      return Say("+" + number, green);
    case HitType::Block:
      return Say(number, grey);
    case HitType::Miss:
      return Say(Words("丢失"), yellow);
    case HitType::HPMaxChange:
      return Say(Words("生命上限", (hit.real_hit < 0 ? "" : "+") + number), hit.real_hit < 0 ? red : green);
    case HitType::Dizzy:
      return Say(Words("眩晕", number), grey);
    default:
      return Say(number, hurts_ ? red : Colour::White(),
                 hurts_      ? 1
                 : fells_    ? 1.35f * fits
                 : Crowded() ? 0.8f * fits
                             : fits);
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
  Vec3 at = Place(part) + drift_ * (float(frames_) / kDriftFrames);
  at.y = std::min(at.y, below_);
  float size = size_->At(part);
  at.x = InsideScreen(at.x, width_ * size);
  GetObject().SetPosition(at);
  GetObject().SetLocalScale({size, size, size});
  if (fade_) fade_->alpha = alpha_->At(part);
}

void SkillChanger::Init(EntityBase& entity, int skill) {
  constexpr Colour green{0.41f, 0.84f, 0.42f, 1}, pink{1, 0.48f, 0.82f, 1};
  constexpr int kMonsters = 2001;
  auto* row = Tables().Skill_super().GetBeanById(skill);
  Say(row ? Words(row->Name) : "", entity.ClassID < kMonsters ? green : pink);
  constexpr float kAboveNumbers = 84;
  Begin(entity, HitType::Crit, 2, kAboveNumbers);
}
