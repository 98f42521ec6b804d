/*
 * Sells and gives things in a run through three windows: the mystic merchant's equipment, the
 * potions and a weapon as a gift. Offer fills cells from table rows, and each cell keeps a pointer
 * to its row, from which name, price and product are read later. The merchant's goods go by way of
 * an information window and then a video; potions are paid for and used at once, and what was
 * bought is noted both in the run and in the save. The weapon needs only a press of the button.
 */
#include "screens/events/shops.h"

#include "ads/play_ad.h"
#include "battle/battle_hub.h"
#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/notify_const.h"
#include "core/report.h"
#include "core/weight_random.h"
#include "engine/numbers.h"
#include "engine/parts.h"
#include "engine/sequence.h"
#include "engine/ui/rect_transform.h"
#include "media/language_manager.h"
#include "media/sprite_manager.h"
#include "modes/release_mode_manager.h"
#include "save/battle_in.h"
#include "save/doors.h"
#include "save/purse.h"
#include "screens/equip/equip_row.h"
#include "screens/main/purse.h"
#include "tables/registry.h"
#include "ui/label.h"
#include "ui/ui_resource_creator.h"
#include "ui/window_ui.h"

using namespace engine;
using TableTool::CurrencyType;
using TableTool::PropType;

namespace {

BattleModuleData& Run() { return BattleModuleData::Get(); }
// A piece that nobody owns yet, made so that name, colour, icon and texts can be asked of it.
LocalSave::EquipOne Equip(int id) {
  LocalSave::EquipOne one;
  one.EquipID = id;
  return one;
}
// The colour of its quality, as ink on paper.
Colour Ink(const LocalSave::EquipOne& one) { return Lerp(one.qualityColor(), Colour::Hex(0x3a2b3f), 0.55f); }
TableTool::DropData Piece(int id, int count) { return {PropType::eEquip, id, count}; }

}  // namespace

// --- the mystic merchant ---

void BlackItemOnectrl::Created() {
  Button_Buy->onClick.Add(Bound(this, [this] {
    if (bBuy) return TipsUIManager::Get().Show(ETips::Tips_AlreadyBuy);
    OnClickButton(*this);
  }));
}

bool BlackItemOnectrl::Init(int index, const TableTool::Shop_MysticShop& row) {
  mIndex = index;
  // Set before the check below: price and name are renewed for hidden cells too, and both read it.
  mData = &row;
  if (!Tables().Equip_equip().GetBeanById(row.ProductId)) {
    return core::Reported("BlackItemOneCtrl", "Init Equip_equip:{0} is null", row.ID);
  }
  // Made once and kept, as a cell is filled again at later openings.
  if (!mItem_) {
    mItem_ = UIResourceCreator::GetPropOneEquip(equipparent.get());
    mItem_->SetButtonEnable(false);
  }
  mItem_->InitProp(Piece(row.ProductId, row.ProductNum));
  SetBuy(false);
  mGoldCtrl->SetCurrencyType(CurrencyType(row.PriceType));
  UpdateCurrency();
  UpdateName();
  return true;
}

void BlackItemOnectrl::UpdateCurrency() { mGoldCtrl->SetValue(ToText(mData->Price)); }
void BlackItemOnectrl::UpdateName() {
  auto one = Equip(mData->ProductId);
  Text_Name->SetText(one.NameOnlyString());
  Text_Name->SetColour(Ink(one));
}

LocalSave::EquipOne BlackItemOnectrl::Sold() const {
  auto one = Equip(mData->ProductId);
  one.Count = mData->ProductNum;
  one.bNew = false;
  return one;
}

void BlackItemOnectrl::SetBuy(bool bought) {
  bBuy = bought;
  buyparent->SetActive(bought);
  notbuyparent->SetActive(!bought);
  Image_Buy->SetLocalScale({1, 1, 1});
}
void BlackItemOnectrl::Buy() {
  SetBuy(true);
  // SetBuy has just set the full size, so the mark is shrunk to nothing after it and then grows in
  // half a second.
  Image_Buy->SetLocalScale({});
  Sequence::Make(this).Append(ScaleTo(*Image_Buy, 1, 0.5f).Ease(Ease::OutBack)).Unscaled();
}

void EventBlackShopUICtrl::Offer() {
  constexpr float kWidth = 200, kHeight = 240;
  constexpr int kLine = 4;
  // Cells are kept from one opening to the next, and this one may have fewer rows than there are
  // cells.
  for (auto& cell : cells_) cell->GetObject().SetActive(false);
  auto& table = Tables().Shop_MysticShop();
  shoptype_ = table.GetRandomShopType();
  auto rows = table.GetListByStage(Run().Level_CurrentStage(), shoptype_);
  int count = int(rows.size());
  for (int i = 0; i < count; ++i) {
    if (i == int(cells_.size())) {
      auto* made = UIResourceCreator::Get<BlackItemOnectrl>(UIResourceCreator::kBlackShopOne, items.get());
      made->OnClickButton = {this, &EventBlackShopUICtrl::OnClickBuy};
      cells_.push_back(made);
    }
    BlackItemOnectrl& cell = *cells_[size_t(i)];
    cell.GetObject().SetActive(true);
    // The first line is centred and holds up to four. Three rows stand at -200, 0 and 200; with
    // six the line begins at -300, and the fifth goes below it to -300, -240.
    cell.GetObject().GetRect()->SetAnchoredPosition(
        {float(1 - std::min(count, kLine)) * kWidth / 2 + float(i % kLine) * kWidth, float(i / kLine) * -kHeight});
    // A product that is not in the equipment table leaves its place empty, and the others do not
    // move up.
    if (!cell.Init(i, *rows[size_t(i)])) cell.GetObject().SetActive(false);
  }
}

void EventBlackShopUICtrl::OnLanguageChange() {
  for (auto& cell : cells_) cell->UpdateName();
}
void EventBlackShopUICtrl::OnHandleNotification(const Notification& note) {
  if (note != NotifyConst::PUB_UI_UPDATE_CURRENCY) return;
  for (auto& cell : cells_) cell->UpdateCurrency();
}

void EventBlackShopUICtrl::OnClickBuy(BlackItemOnectrl& cell) {
  const auto& offer = *cell.mData;
  using Info = EquipInfoModuleProxy;
  Info::Transfer sale{std::make_shared<LocalSave::EquipOne>(cell.Sold()), Info::InfoType::eBuy};
  // The information window gets this callback, so the video starts from there and not from the
  // press on the cell.
  sale.buycallback = {&cell, [this, &cell] { PlayVideo(cell); }};
  sale.price = LocalSave::Currency(CurrencyType(offer.PriceType), offer.Price);
  WindowUI::Show<Info>(WindowID_EquipInfo, std::move(sale));
}

void EventBlackShopUICtrl::PlayVideo(BlackItemOnectrl& cell) {
  constexpr const char* kPages[] = {"playADGetItem9004_button_1", "playADGetItem9004_button_2",
                                    "playADGetItem9004_button_3"};
  // Pages exist for indices 0 to 2, with placements -18 to -20; a later cell starts no video.
  if (cell.mIndex >= int(std::size(kPages))) return;
  playAd(-18 - cell.mIndex, kPages[cell.mIndex], [sold = cell.Self<BlackItemOnectrl>(), row = cell.mData] {
    if (row->PriceType != 1 && row->PriceType != 2) return;
    KeepGift();
    LocalSave::Give({Piece(row->ProductId, row->ProductNum)});
    TipsUIManager::Get().Show(ETips::Tips_BlackShopBuy);
    // The piece comes from the row that was asked for, even if the cell is gone; the cell is
    // marked only if it still shows that row and has not been filled with another.
    if (sold && sold->mData == row) sold->Buy();
  });
}

// --- potions ---

void FirstItemOnectrl::Init(int index, const TableTool::Shop_ReadyShop& row, bool bought) {
  mIndex = index;
  mData = &row;
  // Needs mData, from which SetBuy reads currency and price.
  SetBuy(bought);
  std::string product = ToText(row.ProductId);
  static_cast<Label&>(*Text_Content).Set("药水效果描述" + product);
  Image_Icon->SetSprite(SpriteManager::GetBattle("ShopStart_" + product));
}
void FirstItemOnectrl::SetBuy(bool bought) {
  alreadybuy->SetActive(bought);
  Button_Buy->GetObject().SetActive(!bought);
  Button_Buy->SetCurrency(mData->PriceType);
  Button_Buy->SetGold(mData->Price);
}

void FirstItemOnectrl::Buy() {
  // Marked at once, whatever potion comes of it below, even if none does.
  SetBuy(true);
  Run().SetFirstShopBuy(mIndex);
  auto* potion = Tables().Shop_item().GetBeanById(mData->ProductId);
  // Type 1 is the potion itself, type 2 draws one from a weighted list, and another type yields
  // none.
  if (potion && potion->EffectType == 2) {
    Vyx::Util::WeightRandom ids;
    for (std::string_view entry : potion->EffectArgs) {
      // The weight stands before the comma and is cut off, which leaves the id. With "30,5" and
      // "10,6" item 5 comes three times in four.
      const int weight = ParseNumber<int>(TakePart(entry, ','), 0);
      ids.Add(ParseNumber<int>(entry, 0), weight);
    }
    // With no weight at all there is nothing to draw from, so no potion is given.
    potion = ids.GetAllWeight() > 0 ? Tables().Shop_item().GetBeanById(ids.GetRandom()) : nullptr;
  } else if (potion && potion->EffectType != 1) {
    potion = nullptr;
  }
  if (!potion) return;
  BattleHub::Get().GetOnePotion(potion->ItemID);
  LocalSave::BattleIn_UpdatePotions(potion->ItemID);
  if (GameLogic::Release()) GameLogic::Release()->Mode().KeepRun();  // with the health that it gives
  TipsUIManager::Get().ShowPotion(potion->ItemID, potion->Quality);
}

void EventFirstShopUICtrl::OnInit() {
  // These cells already stand in the window, so their number is fixed and Offer hides those that
  // have no row.
  cells_ = itemsparent->GetAllBelow<FirstItemOnectrl>();
  for (FirstItemOnectrl* cell : cells_) cell->Button_Buy->onClick = [this, cell] { OnClickBuy(*cell); };
}

void EventFirstShopUICtrl::Offer() {
  auto rows = Tables().Shop_ReadyShop().GetAllBeans();
  std::vector<bool> bought = LocalSave::BattleIn_GetFirstShop();
  for (size_t i = 0; i < cells_.size(); ++i) {
    cells_[i]->GetObject().SetActive(i < rows.size());
    if (i >= rows.size()) continue;
    // Either memory is enough to call it bought; the saved list may be shorter than the rows,
    // hence the check of its size.
    cells_[i]->Init(int(i), rows[i], Run().GetFirstShopBuy(int(i)) || (i < bought.size() && bought[i]));
  }
}

void EventFirstShopUICtrl::OnHandleNotification(const Notification& note) {
  if (note != NotifyConst::PUB_UI_UPDATE_CURRENCY) return;
  for (FirstItemOnectrl* cell : cells_) {
    // A cell that has never had a row has no price to show.
    if (cell->mData) cell->Button_Buy->SetGold(cell->mData->Price);
  }
}

void EventFirstShopUICtrl::OnClickBuy(FirstItemOnectrl& cell) {
  const auto& row = *cell.mData;
  if (cell.alreadybuy->ActiveSelf()) return TipsUIManager::Get().Show(ETips::Tips_AlreadyBuy);
  if (row.PriceType != CurrencyType::Gold && row.PriceType != CurrencyType::Diamond) return;
  Buy({LocalSave::Currency(CurrencyType(row.PriceType), row.Price)},
      {&cell, [&cell] {
         cell.Buy();
         std::vector<bool> bought = LocalSave::BattleIn_GetFirstShop();
         // The list grows only as far as needed and never shrinks: buying index 2 with nothing
         // saved gives false, false, true.
         bought.resize(std::max(bought.size(), size_t(cell.mIndex) + 1));
         bought[size_t(cell.mIndex)] = true;
         LocalSave::BattleIn_UpdateFirstShop(std::move(bought));
       }});
}

// --- a weapon ---

void EventInPurchasingUICtrl::OnInit() {
  buttonok->onClick = [this] {
    KeepGift();
    // The list is emptied as it is handed over, so a second press before the window is gone has
    // nothing left to give.
    LocalSave::Give(std::exchange(list_, {}));
    TipsUIManager::Get().Show(ETips::Tips_BlackShopBuy);
    CloseWindow();
  };
}

void EventInPurchasingUICtrl::Offer() {
  list_ = Tables().Drop_Drop().GetGiftWeapon();
  // With no weapon the window goes again, and OnLanguageChange leaves its texts alone.
  if (list_.empty()) CloseSoon();
}

void EventInPurchasingUICtrl::OnLanguageChange() {
  if (list_.empty()) return;
  // The first entry alone is shown, though the button gives the whole list.
  auto one = Equip(list_[0].id);
  Image_Icon->SetSprite(SpriteManager::GetEquip(one.EquipIcon()));
  Text_Name->SetText(one.NameOnlyString());
  Text_Quality->SetText(one.QualityString());
  Text_Info->SetText(one.InfoString());
  for (auto& text : {Text_Name, Text_Quality}) text->SetColour(Ink(one));
}
