/*
 * Plays one reward and then closes its own window. OnOpen copies the reward from the arguments,
 * has the gear or the currency component fill its widgets and build an animation, and strings that
 * into a timeline whose last step asks for the closing. A touch completes the running show, and a
 * second touch closes at once. The reward's callback runs from OnClose, so a chain of rewards
 * moves on whether the player or the clock closed the window.
 */
#include "screens/boxes/one_reward.h"

#include "core/report.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "media/language_manager.h"
#include "media/sprite_manager.h"
#include "screens/equip/item_window.h"
#include "screens/main/reward_windows.h"
#include "ui/grid.h"

using namespace engine;
using TableTool::PropType;
using Vyx::Util::Utils::FormatString;

namespace {
constexpr float kStep = 0.3f;
}

Sequence& BoxOpenOneEquipCtrl::Init(const LocalSave::EquipOne& equip, int count) {
  static constexpr Colour kFlash{1, 1, 1, 0.7f}, kGone{1, 1, 1, 0};
  equipdata_ = equip;
  count_ = count;
  ShowTexts();
  const Colour light = StageColour(equip.Quality());
  Image_BG->SetColour(light);
  Image_Light->SetColour(light);
  Image_Icon->SetSprite(SpriteManager::GetEquip(equip.EquipIcon()));
  Image_White->SetColour(kFlash);
  for (Object* part :
       {fx_open.get(), equipparent.get(), &Text_Title->GetObject(), &Text_Name->GetObject(), &Text_Info->GetObject()}) {
    part->SetActive(false);
  }
  Sequence& show = Sequence::Make(this);
  show.Append(Pop(Text_Title->GetObject(), 0, 1, kStep).Ease(Ease::OutBack)).Wait(kStep);
  show.Append(Pop(Text_Name->GetObject(), 0, 1, kStep).Ease(Ease::OutBack));
  show.Append(Pop(Text_Info->GetObject(), 0, 1, kStep).Ease(Ease::OutBack));
  show.Call([this] { fx_open->SetActive(true); });
  show.Append(Pop(*equipparent, 0, 1, kStep)).Wait(kStep);
  // The white fades in a sequence of its own, in unscaled time. The Wait lasts the same kStep, so
  // at normal speed the show ends as the white has gone.
  show.Call([this] { Sequence::Make(this).Append(ColourTo(*Image_White, kGone, kStep)).Unscaled(); }).Wait(kStep);
  return show;
}

void BoxOpenOneEquipCtrl::ShowTexts() {
  // count_ is 0 until gear has been shown, but a change of language calls this as well, even while
  // a currency is on show.
  if (!count_) return;
  // Up to 5 pieces give 1, 6 to 10 give 2, more give 3. Six pieces thus read
  // BoxOpenOne_EquipTitle2 in the colour of quality 2, whatever quality the gear has.
  const int many = count_ < 6 ? 1 : count_ <= 10 ? 2 : 3;
  const Colour loud = LocalSave::QualityColors(many);
  Text_Title->SetText(LanguageManager::Get().GetLanguageByTID(FormatString("BoxOpenOne_EquipTitle{0}", many)));
  Text_Title->SetColour(loud);
  Text_Count->SetText(count_ > 1 ? FormatString("x{0}", count_) : "");
  Text_Count->SetColour(loud);
  Text_Name->SetText(equipdata_.NameString());
  Text_Info->SetText(equipdata_.InfoString());
}

Sequence& BoxOpenOneCurrencyCtrl::Init(const TableTool::DropData& reward) {
  const bool revive = reward.id == TableTool::Reborn;
  Text_Count->SetText(FormatString("x{0}", reward.count));
  Text_Content->SetText(revive ? LanguageManager::Get().GetLanguageByTID("currency_reborn") : "");
  Image_Icon->GetObject().SetActive(!revive);
  if (!revive) Image_Icon->SetSprite(SpriteManager::GetUICommonCurrency(TableTool::CurrencyType(reward.id)));
  fx_open->SetActive(true);
  return Sequence::Make(this).Append(Pop(*child, 0, 1, kStep).Ease(Ease::OutBack));
}

void BoxOpenOneUICtrl::OnOpen() {
  constexpr float kStays = 1;
  touched_ = false;
  // Emptied before the arguments are looked at, so that a window opened without any does not keep
  // the callback of the reward before.
  mTransfer_ = {};
  mCurrencyCtrl->GetObject().SetActive(false);
  mEquipCtrl->GetObject().SetActive(false);
  const auto* given = Arguments<BoxOpenOneProxy>();
  if (!given) return CloseWindow();
  mTransfer_ = *given;
  Sequence& show = Timeline();
  if (mTransfer_.type == PropType::eEquip) {
    LocalSave::EquipOne one;
    one.EquipID = mTransfer_.id;
    one.Level = one.Count = 1;
    mEquipCtrl->GetObject().SetActive(true);
    show.Append(mEquipCtrl->Init(one, mTransfer_.count));
  } else if (mTransfer_.type == PropType::eCurrency) {
    mCurrencyCtrl->GetObject().SetActive(true);
    show.Append(mCurrencyCtrl->Init(mTransfer_));
  } else {
    // An unknown type adds nothing to the show, so the window stays empty for its second and
    // closes like the others.
    core::Reported("BoxOpenOneUICtrl", "InitUI {0}", mTransfer_.ToString());
  }
  show.Call([this] { Timeline().Wait(kStays).Call({this, [this] { CloseWindow(); }}); });
  show_ = &show;
}

void BoxOpenOneUICtrl::OnClose() {
  // Taken out before it runs: it may open the next reward in this same window, and OnOpen then
  // overwrites mTransfer_.
  const auto next = std::exchange(mTransfer_.OnClose, {});
  next();
}

void BoxOpenOneUICtrl::OnClickButton() {
  if (std::exchange(touched_, true)) return CloseWindow();
  if (show_) show_->Complete();
}
