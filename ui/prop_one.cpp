/*
 * Fills a cell that may be used again and again from a type, an id and a count. Init resets what
 * both kinds share, then ShowEquip or ShowCurrency sets the rest, so each has to undo what the
 * other may have left. A click hands the cell and its data to OnClickEvent.
 */
#include "ui/prop_one.h"

#include "media/language_manager.h"
#include "media/sprite_manager.h"
#include "save/equip_one.h"

using namespace engine;
using TableTool::PropType;
using Vyx::Util::Utils::FormatString;

namespace {
constexpr Vec2 kCurrencySize{100, 100};
}

void PropOneEquip::Created() { mButton->onClick = {this, &PropOneEquip::Click}; }
void PropOneEquip::Click() { OnClickEvent(*this, data_); }
void PropOneEquip::SetButtonEnable(bool enable) { mButton->SetEnabled(enable); }

void PropOneEquip::InitProp(const TableTool::DropData& reward) {
  if (reward.type != PropType::eCard) Init({reward.type, reward.id, reward.count});
}

void PropOneEquip::Init(const Transfer& shown) {
  data_ = shown;
  // Kept because ShowCurrency resizes the icon; ShowEquip needs the first size back when the cell
  // changes from one kind to the other.
  if (ImageSize_ == Vec2{}) ImageSize_ = Image_Icon->GetRect().Size();  // cells are filled before they are first shown
  // The letters follow the cell's width: 150 gives sizes from 15 to 30, 100 gives 10 to 20.
  float size = float(int(GetObject().GetRect()->Width() * 30 / 150));
  Text_Value->SetBestFit(size / 2, size);
  Text_Content->SetText("");
  Image_Icon->SetEnabled(true);
  Image_BG->SetEnabled(true);
  if (shown.type == PropType::eEquip) ShowEquip();
  if (shown.type == PropType::eCurrency) ShowCurrency();
}

void PropOneEquip::ShowEquip() {
  // A piece made only to look up its pictures by id; it does not outlive the call.
  LocalSave::EquipOne one;
  one.EquipID = data_.id;
  Text_Value->SetText(data_.count && one.Overlying() ? FormatString("x{0}", data_.count) : "");
  Image_BG->SetSprite(SpriteManager::GetCharUI(FormatString("CharUI_Quality{0}", one.Quality())));
  Image_Icon->SetSprite(SpriteManager::GetEquip(one.EquipIcon()));
  Image_Icon->GetRect().SetSize(ImageSize_);
  std::string type = one.TypeIcon();
  Image_Type->SetEnabled(!type.empty());
  if (!type.empty()) Image_Type->SetSprite(SpriteManager::GetCharUI(type));
  Image_QualityGold->SetEnabled(one.ShowQualityGoldImage());
}

void PropOneEquip::ShowCurrency() {
  Image_Type->SetEnabled(false);
  Image_QualityGold->SetEnabled(false);
  Text_Value->SetText(FormatString("x{0}", data_.count));
  Image_BG->SetSprite(SpriteManager::GetCharUI("CharUI_Quality0"));
  bool words = data_.id == TableTool::Reborn;
  Image_Icon->SetEnabled(!words);
  // Leaves the hidden icon's sprite and size as they were; the next Init switches the icon on
  // again.
  if (words) return Text_Content->SetText(LanguageManager::Get().GetLanguageByTID("currency_reborn"));
  Image_Icon->SetSprite(SpriteManager::GetUICommonCurrency(TableTool::CurrencyType(data_.id)));
  Image_Icon->GetRect().SetSize(kCurrencySize);
}
