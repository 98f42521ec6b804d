/*
 * Shows the packs of gold and sells them in two steps. A press on a pack goes through Ask to the
 * question window, whose callback leads back to Buy when the player agrees. Amount and price are
 * read from LocalSave::PackOfGold in both places, so the index is all that has to be handed on.
 * ShopGoldUICtrl shows a section outside the page and therefore calls its OnInit itself.
 */
#include "screens/shop/gold_packs.h"

#include <utility>

#include "core/notify_const.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "engine/sequence.h"
#include "media/sprite_manager.h"
#include "save/cards.h"
#include "screens/main/purse.h"
#include "ui/tips_ui_manager.h"
#include "ui/window_proxies.h"
#include "ui/window_ui.h"

using namespace engine;
using Vyx::Util::Utils::FormatString;

// --- a pack ---

std::string ShopItemGold::Name(int index) {
  // Texts count from 101 and pictures from 1: pack 0 is "商店_金币101" and "ic_coin_1".
  return LanguageManager::Get().GetLanguageByTID(FormatString("商店_金币{0}", 101 + index));
}
std::shared_ptr<Sprite> ShopItemGold::Picture(int index) {
  return SpriteManager::GetMain(FormatString("ic_coin_{0}", index + 1));
}

void ShopItemGold::Init(int index) {
  const LocalSave::GoldPack pack = LocalSave::PackOfGold(index);
  // With a harvest level the title tells how many hours the pack is worth; without one it falls
  // back to the pack's name.
  const bool harvests = LocalSave::Card_GetHarvestLevel() != 0;
  Image_Hours->SetActive(harvests);
  if (harvests) {
    Text_Title->Set("shopui_equipexp_reward", pack.hours);
  } else {
    Text_Title->Set(FormatString("商店_金币{0}", 101 + index));
  }
  Image_Icon->SetSprite(Picture(index));
  Text_Count->SetText(ToText(pack.gold));
  mGoldCtrl->SetCurrencyType(TableTool::Diamond);
  mGoldCtrl->SetValue(float(pack.price));
}

// --- the three ---

void ShopOneGold::OnInit() {
  auto packs = GetObject().GetAllBelow<ShopItemGold>();
  for (int i = 0; i < LocalSave::kGoldPacks; ++i) {
    // The order of the items in the panel decides which pack each one sells, and there must be at
    // least kGoldPacks of them.
    mList_[size_t(i)] = packs[size_t(i)];
    packs[size_t(i)]->Init(i);
    packs[size_t(i)]->Button_Get->onClick = {this, [this, i] { Ask(i); }};
  }
  seen_ = false;
}

// The heaps hop one after the other when they come into view.
void ShopOneGold::FrameStep() {
  constexpr float kMenuBar = 200, kHop = 24, kTakes = 0.16f, kApart = 0.1f;
  // The first heap stands for all three. The list is empty until OnInit has run, hence the test
  // before its position is read.
  if (seen_ || !mList_[0] || mList_[0]->Image_Icon->GetObject().Position().y < kMenuBar) return;
  seen_ = true;
  for (size_t i = 0; i < mList_.size(); ++i) {
    Object& heap = mList_[i]->Image_Icon->GetObject();
    // Hops overlap: a heap takes 0.32 seconds up and down, and the next starts 0.1 after it.
    const float rest = heap.LocalPosition().y;
    Sequence::Make(this)
        .Wait(kApart * float(i))
        .Append(LocalMoveTo(heap, Axis::Y, rest + kHop, kTakes))
        .Append(LocalMoveTo(heap, Axis::Y, rest, kTakes).Ease(Ease::InQuad))
        .Unscaled();
  }
}

void ShopOneGold::Ask(int index) {
  WindowUI::Show<BuyGoldSureProxy>(WindowID_BuyGoldSure, {index, {this, [this, index] { Buy(index); }}});
}
void ShopOneGold::Buy(int index) {
  auto got = LocalSave::BuyGoldPack(index);
  ShopItemGold& pack = *mList_[size_t(index)];
  if (got) return ShowGot(*got, pack.Image_Icon->GetObject().Position());
  Play(ShakeTurn(pack.Button_Get->GetObject(), 0.3f, 3)).Unscaled();
  TipsUIManager::Get().Show(ETips::Tips_DiamondNotEnoughBuy);
}

// --- whether the player is sure ---

void BuyGoldSureUICtrl::OnOpen() {
  const auto* transfer = Arguments<BuyGoldSureProxy>();
  mTransfer = transfer ? *transfer : BuyGoldSureProxy::Transfer{};
  const LocalSave::GoldPack pack = LocalSave::PackOfGold(mTransfer.index);
  WindowUI::ShowCurrency(WindowID_Currency, mWindowID);
  Image_Icon->SetSprite(ShopItemGold::Picture(mTransfer.index));
  Text_Count->SetText(ToText(pack.gold));
  mGoldCtrl->SetCurrencyType(TableTool::Diamond);
  mGoldCtrl->SetValue(pack.price);
  mGoldCtrl->UseTextRed();
}
// A translated name sits inside a translated sentence, so both are looked up anew when the
// language changes.
void BuyGoldSureUICtrl::OnLanguageChange() { Text_Title->Set("buygoldui_title", ShopItemGold::Name(mTransfer.index)); }
void BuyGoldSureUICtrl::OnClose() { WindowUI::CloseCurrency(); }

void BuyGoldSureUICtrl::Sure() {
  // Taken out of the member first, so that closing or reopening the window cannot touch it before
  // it is called.
  auto buy = std::exchange(mTransfer.callback, {});
  CloseWindow();  // first: what follows may open others
  buy();
}

// --- the packs alone ---

void ShopGoldUICtrl::OnOpen() {
  // OnClose closes the bar in any case, so it is opened before the early way out below.
  WindowUI::ShowCurrency(WindowID_Currency, mWindowID);
  if (!Arguments<ShopSingleProxy>()) return CloseWindow();
  mPage->OnInit();
}
void ShopGoldUICtrl::OnHandleNotification(const Notification& notification) {
  if (notification == NotifyConst::ShopUI::UpdateUI) mPage->OnInit();
}
void ShopGoldUICtrl::OnClose() {
  WindowUI::CloseCurrency();
  CallOnClose(ShopSingleProxy::NAME);
}
