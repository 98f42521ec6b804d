/*
 * Runs a box in the shop and the section that holds two of them. Each box keeps one opening for a
 * single box and one for many, made in Created, so Init must come after it. The buttons start them
 * through Press. FrameStep calls Show, which compares the clock and both offers with those last
 * shown; the words are filled by Init and when the language changes.
 */
#include "screens/shop/box_item.h"

#include <utility>

#include "core/debugger.h"
#include "save/guide.h"
#include "ui/count_down_ctrl.h"

using LocalSave::BoxPay;

void ShopItemBoxCtrl::Created() {
  const BoxKind* kind = &BoxKind::Of(mBoxType);
  one_ = std::make_shared<BoxOpening>(BoxOpening{.kind = kind});
  many_ = std::make_shared<BoxOpening>(BoxOpening{.kind = kind, .many = true});
  Button_Get->Button().onClick = engine::Bound(this, [this] {
    // For a kind that is not large the guide is set before the opening is tried, so a refused
    // press sets it as well.
    if (!one_->kind->Large()) LocalSave::mGuideData().SetIndex(2);
    Press(one_, *Button_Get);
  });
  Button_TenGet->Button().onClick = engine::Bound(this, [this] {
    if (!many_->kind->Large()) {
      Debugger::LogError("OnClickTenButton_Normal>>>>>>>>>>>>>>>>>>>>>>");
    }
    Press(many_, *Button_TenGet);
  });
  // The test reads the offer last shown, so it follows what Show has put on the button.
  Beckon(*this, *Image_BoxBg, [this] { return shownOne_.pay == BoxPay::Free; });
}

// What is filled into its texts is words, too.
void ShopItemBoxCtrl::Activated() { LanguageManager::Get().onChange.Add({this, &ShopItemBoxCtrl::ShowTexts}); }
void ShopItemBoxCtrl::Deactivated() {
  // The language manager may be gone before this box is, and then there is nothing to unsubscribe
  // from.
  if (LanguageManager::Exists()) LanguageManager::Get().onChange.Remove({this, &ShopItemBoxCtrl::ShowTexts});
}

void ShopItemBoxCtrl::Init() {
  one_->videos = true;  // perhaps there is one now
  BoxOpening::awaited.reset();
  // Makes the Show below fill the buttons even if both offers equal those of the last visit.
  shows_ = false;
  Show();
  ShowTexts();
}

void ShopItemBoxCtrl::FrameStep() { Show(); }

// A new row of openings: it begins with the first price.
void ShopItemBoxCtrl::Press(const BoxOpeningRef& opening, BoxOfferCtrl& button) {
  opening->paid = 0;
  if (!OpenNext(opening)) button.Refuse();
}

void ShopItemBoxCtrl::ShowTexts() {
  // The lowest and highest quality become words through their ids: quality 3, for example, is
  // looked up as equip_quality_3.
  auto [lowest, highest] = LocalSave::BoxQualities(one_->kind->type);
  auto name = [](int quality) {
    return LanguageManager::Get().GetLanguageByTID(Vyx::Util::Utils::FormatString("equip_quality_{0}", quality));
  };
  Text_BoxContent->Set(content, name(lowest), name(highest));
  // Forgets the time last shown, so the next Show writes the clock again in the current language.
  left_ = -1;
}

// Openings, diamonds and videos come and go from anywhere: only what has changed is shown anew.
void ShopItemBoxCtrl::Show() {
  const LocalSave::TimeBoxType type = one_->kind->type;
  // A box without a refill time counts as 0, which hides the countdown.
  const int64_t left = LocalSave::RefillBox(type).value_or(0);
  // Stores the new time and compares the old one with it, so the text is rebuilt only when the
  // number changes and not on each frame.
  if (std::exchange(left_, left) != left) {
    mCountDown->SetActive(left > 0);
    if (left > 0) Text_Time->Set("diamondbox1_freetime", CountDownCtrl::TimeString(left));
  }
  const LocalSave::BoxOffer one = LocalSave::NextBox(type, false, 0, one_->videos),
                            many = LocalSave::NextBox(type, true);
  // A change in either offer fills both buttons again.
  if (shows_ && one == shownOne_ && many == shownMany_) return;
  Image_Rim->SetActive(one.pay == BoxPay::Free);
  shows_ = true, shownOne_ = one, shownMany_ = many;
  Button_Get->Show(type, false, one, one.price);
  // The badge adds up what can be opened without diamonds: 1 free opening and 2 tickets show 3.
  Button_Get->SetBadge(one.free + one.tickets);
  if (type == LocalSave::BoxChoose_DiamondNormal) {
    LocalSave::mGuideData().CheckDiamondBox(Button_Get->GetObject(), 1);
  }
  Button_TenGet->Show(type, true, many, many.price);
}

// --- the section ---

void ShopOneBoxes::OnInit() {
  OnDeinit();  // it may be opened twice
  AdsRequestHelper::getRewardedAdapter().AddCallback(*this);
  Small->Init(), Large->Init();
}
// OnInit calls this as well, before it adds the callback, so removing has to work on a section
// that was not added yet.
void ShopOneBoxes::OnDeinit() { AdsRequestHelper::getRewardedAdapter().RemoveCallback(*this); }
void ShopOneBoxes::Tell(const char* news) { Debugger::LogFormat("DiamondNormal {0}", news); }
