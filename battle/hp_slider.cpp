/*
 * Draws an entity's hit points as a bar that follows it over the screen. Init binds the entity and
 * has to come first. UpdateHP then sets the front fill at once, while FrameStep lets a second fill
 * sink after it and flashes a line where the front now ends. AfterFrameStep puts the bar over the
 * body, within the screen. The hero's bar also gets its width and division marks from LayOut,
 * again at each change of its maximum.
 */
#include "battle/hp_slider.h"

#include "battle/doors.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/hp_changer.h"
#include "core/game_tools.h"
#include "core/heading.h"
#include "core/layout_size.h"
#include "engine/numbers.h"
#include "engine/resources.h"
#include "engine/template.h"
#include "media/language_manager.h"
#include "tables/characters.h"
#include "tables/registry.h"

using engine::Object;
using engine::Vec3;

namespace {

constexpr int kFlashFrames = 8;
constexpr float kHeight = 23, kChangedHeight = 35;  // on the screen, for each 1 of the body's anchor

// Fills are measured by their x scale, from 0 for empty to 1 for full. A missing one counts as
// empty, so without a front fill no drop is ever noticed.
float Part(const HpSlider::Node& fill) { return fill ? fill->LocalScale().x : 0; }
void SetPart(const HpSlider::Node& fill, float part) {
  if (fill) fill->SetLocalScale(With(fill->LocalScale(), engine::Axis::X, part));
}
void SetWidth(const HpSlider::Node& node, float width) {
  if (node && node->GetRect()) node->GetRect()->SetSize({width, node->GetRect()->Height()});
}

}  // namespace

void HpSlider::Fields(engine::Fields& f) {
  constexpr auto optional = engine::Need::Optional;
  f("HPSlider", HPSlider, optional)("HP_BG", HP_BG, optional)("HP_FG", HP_FG, optional);
  f("HP_FG_Reduce", HP_FG_Reduce, optional)("HP_FG_Blue", HP_FG_Blue, optional);
  f("Line", Line, optional)("LineParent", LineParent, optional);
  f("Image_HpWarning", Image_HpWarning, optional);
  f("Text_HP", Text_HP, optional)("Text_Name", Text_Name, optional);
}

void HpSlider::Init(EntityBase& entity) {
  entity_ = &entity;
  // Taken from the maximum at the start, and needed before LayOut: the hero's bar stops growing at
  // 1.75 times this first maximum.
  widest_ = float(entity.m_EntityData->MaxHP) * 1.75f;
  if (Text_Name && entity.m_Data->CharID > 3000) {
    auto* row = Tables().Soldier_soldier().GetBeanById(entity.m_Data->CharID);
    Text_Name->SetText(row ? LanguageManager::Get().GetLanguageByTID(row->Notes) : "");
  }
  if (entity.IsSelf()) {
    entity.OnMaxHpUpdate = {this, &HpSlider::MaxChanged};
    LayOut();
  }
  UpdateHP();
}
void HpSlider::DeInit() {
  // The callback points at this object, so it goes before the entity is let go and the object
  // destroyed.
  if (entity_ && entity_->IsSelf()) entity_->OnMaxHpUpdate.Clear();
  entity_ = nullptr;
  Destroy(&GetObject());
}
void HpSlider::ShowHP(bool show) {
  // Calls are counted, not just remembered: after two that hide it, it takes two that show it to
  // get back to where it was.
  shown_ += show ? 1 : -1;
  if (HPSlider) HPSlider->SetActive(shown_ > 0);
}

// --- what it shows ---

void HpSlider::UpdateHP() {
  if (!entity_) return;
  const EntityData& data = *entity_->m_EntityData;
  float part = std::max(0.f, data.GetHPPercent());
  // Just a loss starts the slow fill and the flash. After a heal the front simply jumps to its new
  // place.
  if (Part(HP_FG) > part) {
    drains_ = true;
    flash_ = kFlashFrames;
    if (Line) {
      float width = HP_BG && HP_BG->GetRect() ? HP_BG->GetRect()->Width() - 6 : 90;
      // The line's origin is the middle of the bar: at a quarter of 114 units it stands at -28.5.
      // The 6 is the same margin that LayOut leaves around the fills.
      Line->SetLocalPosition({(part - 0.5f) * width, 0, 0});
      Line->SetLocalScale({1, 3, 1});
      if (auto* picture = Line->Get<engine::Graphic>()) picture->SetColour(engine::Colour::White());
    }
  }
  SetPart(HP_FG, part);
  if (Text_HP) {  // the first run is easier than its numbers would say
    bool tells = !core::Ask<battle::Guide>().GetNeedGuide();
    Text_HP->SetText(tells ? engine::ToText(data.CurrentHP) + "/" + engine::ToText(data.MaxHP) : "");
  }
  if (Image_HpWarning && entity_->IsSelf()) Image_HpWarning->SetActive(part <= 0.3f);
  // The shield is drawn as a share of the maximum; the 1 keeps a maximum of 0 from dividing.
  SetPart(HP_FG_Blue, float(data.Shield_CurrentHitValue) / float(std::max<int64_t>(1, data.MaxHP)));
}

void HpSlider::MaxChanged(int64_t before, int64_t after) {
  GameLogic::ShowHPMaxChange(after - before);
  LayOut();
}

// The hero's: 30 units for each quarter of what it has without bonuses.
void HpSlider::LayOut() {
  constexpr float kClosest = 8;
  const EntityData& data = *entity_->m_EntityData;
  // With 1000 hit points before bonuses a quarter is 250; a maximum of 1500, if under the cap,
  // then makes the bar 1500 / 250 * 30 = 180 wide.
  float base = std::max(1.f, float(data.attribute.GetHPBase()) / 4), most = float(std::max<int64_t>(1, data.MaxHP));
  float width = std::min(widest_, most) / base * 30;
  for (const Node* node : {&HPSlider, &HP_BG}) SetWidth(*node, width);
  for (const Node* fill : {&HP_FG, &HP_FG_Reduce, &HP_FG_Blue}) SetWidth(*fill, width - 6);

  // Marks closer than 8 units would run together, so each stands for five times more until they
  // fit. At 120 units for 10000 hit points, 200 would give 2.4 units; 1000 gives 12, and so ten
  // marks.
  int64_t perLine = 200;
  while (width * float(perLine) / most < kClosest && perLine < data.MaxHP) perLine *= 5;
  size_t count = LineParent ? size_t(data.MaxHP / perLine) : 0;
  auto mark = engine::Resources::Get().Load<engine::Template>("Game/UI/HPLine");
  // Marks are added but not destroyed: when the maximum falls, those beyond the count are hidden
  // below and used again later.
  while (mark && lines_.size() < count) {
    lines_.push_back(&mark->Instantiate(LineParent.get()));
    GameTools::SetParentNormal(*lines_.back(), *LineParent);
  }
  for (size_t i = 0; i < lines_.size(); ++i) {
    lines_[i]->SetActive(i < count);
    lines_[i]->SetLocalPosition({width * float(int64_t(i + 1) * perLine) / most - width / 2, 0, 0});
  }
  UpdateHP();
}

// --- frames ---

// A share of the gap, and at last all of it; then the place flashes.
void HpSlider::FrameStep() {
  if (drains_) {
    // A gap of 0.7 closes by 0.01 in the first frame. Below 0.56 the floor of 0.008 takes over, or
    // the last bit would take ever smaller steps.
    float from = Part(HP_FG_Reduce), to = Part(HP_FG), step = std::max((from - to) / 70, 0.008f);
    // Also true when a heal has lifted the front past the slow fill, which then jumps up to it.
    if (to > from - step) {
      SetPart(HP_FG_Reduce, to);
      drains_ = false;
      flashes_ = true;
      return;
    }
    SetPart(HP_FG_Reduce, from - step);
  }
  if (flashes_) Flash();
}

void HpSlider::Flash() {
  auto* picture = Line ? Line->Get<engine::Graphic>() : nullptr;
  // Counts from 8 down to 0 while the line grows by 2 and fades by an eighth each frame. At -1 it
  // gets its plain size back, stays unseen, and the flash is over.
  flashes_ = picture && flash_ >= 0;
  if (!picture) return;
  Vec3 scale = Line->LocalScale();
  Line->SetLocalScale(flashes_ ? Vec3{1, scale.y + 2, 1} : Vec3{1, 1, 1});
  picture->SetColour(engine::Colour{1, 1, 1, flashes_ ? float(flash_) / kFlashFrames : 0});
  --flash_;
}

void HpSlider::AfterFrameStep() {
  constexpr float kEdge = 6;
  // The bar of a dead entity stays where it last stood.
  if (!entity_ || entity_->GetIsDead()) return;
  bool changed = entity_->IsSelf() && core::Ask<battle::Transformation>().IsChangeState();
  Vec3 at = Vyx::Util::Utils::World2Screen(entity_->position());
  BodyMask* body = entity_->m_Body.get();
  if (body && body->HPMask)
    at.y += body->HPMask->LocalPosition().y * (changed ? kChangedHeight : kHeight) * GameLogic::FigureScale();
  // The number may be wider than the bar, so the wider of the two decides how near the side it may
  // come.
  float width = std::max(HPSlider && HPSlider->GetRect() ? HPSlider->GetRect()->Width() : 0,
                         Text_HP ? Text_HP->PreferredWidth() : 0);
  at.x = InsideScreen(at.x, width + 2 * kEdge);
  GetObject().SetPosition(at);
  engine::Object* words = entity_->IsSelf() ? GetObject().Find("LevelUp") : nullptr;  // wider than the bar
  if (auto* text = words && words->Active() ? words->GetBelow<engine::Text>() : nullptr) {
    float inside = InsideScreen(at.x, text->PreferredWidth() + 2 * kEdge);
    constexpr float kTop = 128;  // below the run's bar
    float highest = float(GameLogic::Height()) - kTop;
    // The words hang on the bar, which may itself have been moved inwards, so they get just the
    // rest of the way.
    words->SetLocalPosition(With(words->LocalPosition(), engine::Axis::X, inside - at.x));
    // Its clip moves the words: what holds them down is their letters' own place.
    text->GetObject().SetLocalPosition({0, std::min(highest - at.y - words->LocalPosition().y, 0.f), 0});
  }
}
