#include "modes/equip_name.h"

#include "core/heading.h"
#include "core/layout_size.h"
#include "core/text.h"
#include "modes/food_base.h"
#include "save/equip_one.h"

void EquipNameCtrl::Init(FoodEquipBase& equip) {
  constexpr float kMargin = 20;
  equipitem_ = &equip;
  const LocalSave::EquipOne& one = *equip.equip;
  std::string name = one.NameString();
  Text_Name->SetText(one.Overlying() ? Vyx::Util::Utils::FormatString("{0}x{1}", name, one.Count) : name);
  Text_Name->SetColour(one.qualityColor());
  Image_BG->GetRect()->SetSize({Text_Name->PreferredWidth() + kMargin, Image_BG->GetRect()->Size().y});
}

void EquipNameCtrl::AfterFrameStep() {
  constexpr float kHeight = 70;  // over the piece
  if (!equipitem_) return;
  engine::Vec3 at = Vyx::Util::Utils::World2Screen(equipitem_->GetObject().Position());
  GetObject().SetPosition(at + engine::Vec3{0, GameLogic::HeightScale() * kHeight, 0});
}
