#include "modes/equip_name.h"

#include "battle/hp_changer.h"
#include "core/heading.h"
#include "core/layout_size.h"
#include "core/text.h"
#include "core/updater.h"
#include "modes/food_base.h"
#include "modes/in_fight.h"
#include "save/equip_one.h"

void EquipNameCtrl::Init(FoodEquipBase& equip) {
  constexpr float kMargin = 20;
  equipitem_ = &equip;
  since_ = 0;
  const LocalSave::EquipOne& one = *equip.equip;
  std::string name = one.NameString();
  many_ = one.Overlying();
  Text_Name->SetText(many_ ? Vyx::Util::Utils::FormatString("{0}x{1}", name, one.Count) : name);
  Text_Name->SetColour(one.qualityColor());
  Image_BG->GetRect()->SetSize({Text_Name->PreferredWidth() + kMargin, Image_BG->GetRect()->Size().y});
}

// Names stay on the screen, and stand in rows where several pieces lie. Those of stones and scrolls are soon gone: they
// are many. During a fight the others go too, and come back after it.
void EquipNameCtrl::AfterFrameStep() {
  constexpr float kRead = 1.8f;
  bool read = (since_ += Vyx::Util::Updater::delta()) > kRead;
  if (many_ && read) return GetObject().SetActive(false);
  bool seen = !read || !InFight();
  Image_BG->SetActive(seen);
  Text_Name->GetObject().SetActive(seen);
  if (seen) Place();
}

void EquipNameCtrl::Place() {
  constexpr float kHeight = 70, kEdge = 8, kRow = 33;  // over the piece; from the sides; between two names
  engine::Object* layer = GetObject().Parent();
  if (!equipitem_ || !layer) return;
  engine::Vec3 at = Vyx::Util::Utils::World2Screen(equipitem_->GetObject().Position());
  at.y += GameLogic::HeightScale() * kHeight;
  float half = Image_BG->GetRect()->Size().x / 2;
  at.x = InsideScreen(at.x, 2 * (half + kEdge));
  for (auto& child : layer->Children()) {
    auto* other = child->Active() ? child->Get<EquipNameCtrl>() : nullptr;
    if (other == this) break;
    if (!other || !other->equipitem_ || !other->Image_BG->ActiveSelf()) continue;
    engine::Vec3 there = other->GetObject().Position();
    bool beside = std::fabs(there.x - at.x) > half + other->Image_BG->GetRect()->Size().x / 2;
    if (!beside && std::fabs(there.y - at.y) < kRow) at.y = there.y + kRow;
  }
  GetObject().SetPosition(at);
}
