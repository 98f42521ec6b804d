#include "modes/equip_name.h"

#include "battle/entity_base.h"
#include "battle/hp_changer.h"
#include "core/heading.h"
#include "core/layout_size.h"
#include "core/text.h"
#include "core/updater.h"
#include "modes/food_base.h"
#include "modes/in_fight.h"
#include "save/equip_one.h"

void EquipNameCtrl::Init(FoodEquipBase& equip) {
  equipitem_ = &equip;
  since_ = 0;
  const LocalSave::EquipOne& one = *equip.equip;
  many_ = one.Overlying();
  speaker_ = nullptr;
  counted_ = shown_ = 0;
  Text_Name->SetColour(one.qualityColor());
  Tell(many_ ? one.Count : 1);
}

void EquipNameCtrl::Tell(int count) {
  constexpr float kMargin = 20;
  if (std::exchange(shown_, count) == count) return;
  std::string name = equipitem_->equip->NameString();
  Text_Name->SetText(count > 1 ? Vyx::Util::Utils::FormatString("{0} x{1}", name, count) : name);
  Image_BG->GetRect()->SetSize({Text_Name->PreferredWidth() + kMargin, Image_BG->GetRect()->Size().y});
}

// The first of equal ones that lie together speaks for all. Labels take their turns in this order, so that it has heard
// of the others when its next one comes.
void EquipNameCtrl::Count() {
  constexpr float kTogether = 3;  // cells
  speaker_ = nullptr;
  if (!many_ || !equipitem_ || !equipitem_->equip) return;
  if (!GetObject().Parent()) return;  // the run ends, and its labels have gone
  const LocalSave::EquipOne& one = *equipitem_->equip;
  for (auto& child : GetObject().Parent()->Children()) {
    auto* other = child->Active() ? child->Get<EquipNameCtrl>() : nullptr;
    if (other == this) break;
    if (!other || other->speaker_ || !other->equipitem_ || other->equipitem_->equip->EquipID != one.EquipID) continue;
    engine::Vec3 way = other->equipitem_->GetObject().Position() - equipitem_->GetObject().Position();
    if (way.Length() > kTogether) continue;
    speaker_ = other;
    other->counted_ += one.Count;
    since_ = other->since_ = std::min(other->since_, since_);  // they go together, when the last one was read
    return;
  }
  Tell(std::max(std::exchange(counted_, one.Count), one.Count));
}

// Names stay on the screen, and stand in rows where several pieces lie. Those of stones and scrolls are soon gone: they
// are many. During a fight the others go too, and come back after it.
void EquipNameCtrl::AfterFrameStep() {
  constexpr float kRead = 1.8f;
  bool read = (since_ += Vyx::Util::Updater::delta()) > kRead;
  if (many_ && read) return GetObject().SetActive(false);
  Count();
  bool seen = !speaker_ && (!read || !InFight()) && !ReachesHero();
  Image_BG->SetActive(seen);
  Text_Name->GetObject().SetActive(seen);
  if (seen) Place();
}

// The last bit of the way it would cover the hero's face.
bool EquipNameCtrl::ReachesHero() const {
  constexpr float kNear = 1.3f;
  const EntityBase* hero = GameLogic::Self();
  return hero && equipitem_ && equipitem_->Comes() &&
         (hero->position() - equipitem_->GetObject().Position()).Length() < kNear;
}

void EquipNameCtrl::Place() {
  constexpr float kHeight = 70, kEdge = 8, kRow = 33;  // over the piece; from the sides; between two names
  engine::Object* layer = GetObject().Parent();
  if (!equipitem_ || !layer) return;
  engine::Vec3 at = Vyx::Util::Utils::World2Screen(equipitem_->GetObject().Position());
  at.y += GameLogic::OverheadScale() * kHeight;
  float half = Image_BG->GetRect()->Size().x / 2;
  at.x = InsideScreen(at.x, 2 * (half + kEdge));
  // Who makes way for one may come to lie on another, which has been asked before.
  for (bool moved = true; moved;) {
    moved = false;
    for (auto& child : layer->Children()) {
      auto* other = child->Active() ? child->Get<EquipNameCtrl>() : nullptr;
      if (other == this) break;
      if (!other || !other->equipitem_ || !other->Image_BG->ActiveSelf()) continue;
      engine::Vec3 there = other->GetObject().Position();
      bool beside = std::fabs(there.x - at.x) > half + other->Image_BG->GetRect()->Size().x / 2;
      if (!beside && std::fabs(there.y - at.y) < kRow - 1) at.y = there.y + kRow, moved = true;
    }
  }
  GetObject().SetPosition(at);
}
