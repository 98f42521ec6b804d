#include "screens/events/equip_buy_info.h"

#include "engine/numbers.h"
#include "engine/ui/rect_transform.h"
#include "media/sound_manager.h"
#include "tables/equipment.h"
#include "tables/registry.h"
#include "ui/notify_const.h"
#include "ui/ui_resource_creator.h"

using namespace engine;

void EquipBuyInfoUICtrl::OnInit() {
  Text_Attribute->GetObject().SetActive(false);
  Button_Buy->onClick = [this] {
    auto bought = mTransfer_;
    CloseWindow();
    if (bought.itemone) bought.callback(*bought.itemone);
  };
}

void EquipBuyInfoUICtrl::OnOpen() {
  constexpr int kOpens = 1000013;
  SoundManager::Get().PlayUI(kOpens);
  const auto* given = Arguments<EquipBuyInfoProxy>();
  mTransfer_ = given ? *given : EquipBuyInfoProxy::Transfer();
  row_ = mTransfer_.itemone ? mTransfer_.itemone->mData : nullptr;
  if (!row_) return;
  if (!shown_) {
    shown_ = UIResourceCreator::Get<BlackItemOnectrl>(UIResourceCreator::kBlackShopOne, equipparent.get());
  }
  shown_->Init(0, *row_);
  // Only its picture: the window says the rest.
  shown_->notbuyparent->SetActive(false);
  shown_->Text_Name->GetObject().SetActive(false);
  shown_->Get<Image>()->SetEnabled(false);
  mGoldCtrl->SetCurrencyType(TableTool::CurrencyType(row_->PriceType));
  mGoldCtrl->UseTextRed();
  UpdatePrice();
}

void EquipBuyInfoUICtrl::OnLanguageChange() {
  if (!row_) return;
  LocalSave::EquipOne one;
  one.EquipID = row_->ProductId;
  one.Level = 1;
  Text_Name->SetText(one.NameString());
  Text_Info->SetText(one.InfoString());
  UpdateAttributes();
}
void EquipBuyInfoUICtrl::OnHandleNotification(const Notification& note) {
  if (note == NotifyConst::PUB_UI_UPDATE_CURRENCY && row_) UpdatePrice();
}

void EquipBuyInfoUICtrl::UpdatePrice() { mGoldCtrl->SetValue(row_->Price); }

void EquipBuyInfoUICtrl::UpdateAttributes() {
  const auto& table = TableTool::LocalModelManager::Get().Equip_equip();
  std::vector<std::string> texts;
  for (auto& one : table.GetEquipShowAttrs(row_->ProductId, 1, false)) texts.push_back(one.ToString());
  for (auto& one : table.GetEquipShowAddAttributes(row_->ProductId)) texts.push_back(one);
  for (auto& line : lines_) Destroy(line.get());
  lines_.clear();
  Object& box = *attributes->Parent();
  box.SetActive(!texts.empty());
  constexpr float kHeight = 840;
  float spared = texts.empty() ? box.GetRect()->Height() : 0;
  box.Parent()->GetRect()->SetSize({box.Parent()->GetRect()->Width(), kHeight - spared});
  float y = 0;
  for (const std::string& text : texts) {
    Object& line = Clone(Text_Attribute->GetObject(), attributes.get());
    line.SetActive(true);
    line.GetRect()->SetAnchoredPosition({0, y});
    Text& words = *line.Get<Text>();
    words.SetText(text);
    y -= words.PreferredHeight();
    lines_.push_back(&line);
  }
}
