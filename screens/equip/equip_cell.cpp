/*
 * Fills a cell from the thing it refers to and puts marks on it when asked. Init sets the size,
 * pictures and text and resets the level, the button and the red mark, so callers change those
 * after it. The marks for wearing and levelling up are objects made at the first need and then
 * only switched on and off. Cells are meant to be filled again and again, so pictures are fetched
 * only when their number changes.
 */
#include "screens/equip/equip_cell.h"

#include "core/report.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "media/language_manager.h"
#include "media/sprite_manager.h"
#include "ui/ui_resource_creator.h"

using namespace engine;
using TableTool::EquipType;

void EquipOneCtrl::Created() {
  // The sizes of the template, kept before Init can change them: a cell that showed a card gets
  // them back when it is filled with something else.
  size_ = mButton->GetObject().GetRect()->Size();
  iconSize_ = Image_Icon->GetRect().Size();
  mButton->onClick = {this, [this] { OnClickEvent(*this); }};
}

void EquipOneCtrl::Init() {
  const LocalSave::EquipOne& one = *equipdata;
  bool card = one.PropType() == EquipType::eFiche;
  mButton->GetObject().GetRect()->SetSize({size_.x, card ? cardHeight : size_.y});
  Image_Icon->GetRect().SetSize(card ? Vec2{cardIcon, cardIcon} : iconSize_);
  // exchange stores the new number and returns the old one, so the picture is fetched only on a
  // change. The -1 at the start makes the first filling fetch it.
  if (std::exchange(quality_, one.Quality()) != one.Quality()) {
    Image_BG->SetSprite(SpriteManager::GetCharUI("CharUI_Quality" + ToText(one.Quality())));
  }
  // The picture of the type is renewed only along with the icon, so things that share an icon
  // number must share that picture too.
  if (std::exchange(icon_, one.EquipIcon()) != one.EquipIcon()) {
    Image_Icon->SetSprite(SpriteManager::GetEquip(one.EquipIcon()));
    std::string type = card ? "" : one.TypeIcon();
    Image_Type->SetEnabled(!type.empty());
    if (!type.empty()) Image_Type->SetSprite(SpriteManager::GetCharUI(type));
  }
  Text_Level->SetText(Level());
  ShowLevel(true);
  SetButtonEnable(true);
  mRedCtrl->SetValue(0);
}

// Pieces and cards show their level, materials and consumables their count. Another type is
// reported and leaves the text empty.
std::string EquipOneCtrl::Level() const {
  auto text = [](const char* id, int number) { return LanguageManager::Get().GetLanguageByTID(id) + ToText(number); };
  switch (equipdata->PropType()) {
    case EquipType::eEquip:
    case EquipType::eFiche:
      return text("装备等级", equipdata->Level);
    case EquipType::eMaterial:
    case EquipType::eConsumables:
      return text("EquipUI_Count", equipdata->Count);
    default:
      break;
  }
  core::Reported("EquipOneCtrl", "Init Equip[{0}]  PropType[{1}] is not achieve! ", equipdata->EquipID,
                 int(equipdata->PropType()));
  return {};
}

void EquipOneCtrl::NewInit() {
  Init();
  // Must follow Init, which turns the text on. A stack of 5 shows its count; a single thing, or
  // one that doesn't stack, shows nothing.
  ShowLevel(equipdata->Overlying() && equipdata->Count > 1);
}

void EquipOneCtrl::ShowLevel(bool show) { Text_Level->GetObject().SetActive(show); }

// --- marks ---

void EquipOneCtrl::UpdateRedShow() {
  if (!equipdata) return;
  const LocalSave::EquipOne& one = *equipdata;
  // Only a piece can get the mark for wearing; a card gets at most the one for being new.
  bool fits = one.PropType() == EquipType::eEquip && !one.IsWear() && LocalSave::Equip_GetIsEmpty(one);
  if (!fits && !one.bNew) return mRedCtrl->SetValue(0);
  SetRedNodeType(fits ? RedNodeType::eRedWear : RedNodeType::eRedNew);
  // Done even when the mark for wearing was the one shown, so being looked at once uses up the
  // newness either way.
  if (one.bNew) LocalSave::Equip_SetNew(one.UniqueID);
}

void EquipOneCtrl::SetRedNodeType(RedNodeType type) {
  mRedCtrl->SetType(type);
  mRedCtrl->SetValue(1);
}

void EquipOneCtrl::UpdateUpShow() { SetUpShow(equipdata && equipdata->IsWear() && equipdata->CanLevelUp()); }
void EquipOneCtrl::SetUpShow(bool show) {
  // Made at the first need. Hiding a mark that was never made does nothing.
  if (show && !up_) up_ = &UIResourceCreator::GetEquipOne_UP(upparent.get());
  if (up_) up_->SetActive(show);
}

void EquipOneCtrl::UpdateWear() {
  bool worn = equipdata && equipdata->IsWear();
  if (worn && !worn_) worn_ = &UIResourceCreator::Get(UIResourceCreator::kEquipWear, wearparent.get());
  if (worn_) worn_->SetActive(worn);
}
