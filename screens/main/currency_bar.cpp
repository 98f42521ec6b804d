/*
 * Fills the bar with keys, gold, diamonds and level, using the Show amounts of the save. Opening
 * it decides which buttons lead anywhere and refreshes the figures. After that, notifications
 * refresh it again, play the key hint or start a flight through its own CurrencyFlyCtrl, while
 * FrameStep keeps the countdown to the next key. The places of its icons serve both as ends of
 * those flights and as answers to OnGetEvent.
 */
#include "screens/main/currency_bar.h"

#include <stdexcept>

#include "core/game_time.h"
#include "core/notify_const.h"
#include "core/platform_helper.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "save/purse.h"
#include "save/user_info.h"
#include "screens/shop/key_buy.h"
#include "tables/config.h"
#include "ui/window_ui.h"

using namespace engine;
using namespace NotifyConst;
using Vyx::Util::Utils::FormatString;

void CurrencyLevelCtrl::UpdateUI() {
  int level = LocalSave::GetLevel();
  Text_Level->SetText(ToText(level));
  // The divisor is at least 1, so a level that needs no experience does not divide by zero; 30 of
  // 120 gives 0.25.
  mProgressCtrl->SetValue(float(LocalSave::GetExp()) / float(std::max(LocalSave::GetExpByLevel(level), 1)));
}

namespace {
// No plus promises a window that is not there.
void LeadsTo(ButtonCtrl* button, bool there) {
  // Button_Gold is optional, so OnOpen may pass null here.
  if (!button) return;
  button->SetEnabled(there);
  if (Object* plus = button->GetObject().Find("Plus")) plus->SetActive(there);
}
}  // namespace

void CurrencyUICtrl::OnInit() {
  if (Text_UseKey) Text_UseKey->SetText(FormatString("-{0}", GameConfig::GetModeLevelKey()));
  GetObject().GetRect()->SetAnchoredPosition({0, -PlatformHelper::GetFringeHeight()});
  Button_Key->onClick = [] { WindowUI::ShowWindow(WindowID_KeyBuy); };
  if (Button_Gold) Button_Gold->onClick = [] { WindowUI::ShowShopSingle(ShopSingleProxy::SingleType::eGold, {}); };
}

void CurrencyUICtrl::OnOpen() {
  LeadsTo(Button_Key.get(), !WindowUI::Gaming() && WindowUI::CanShow(WindowID_KeyBuy));  // sold in the menu
  // Who is asked whether to get up again has no time to shop: the run would end behind it.
  LeadsTo(Button_Gold.get(), WindowUI::CanShow(WindowID_ShopGold) && !WindowUI::IsWindowOpened(WindowID_BattleReborn));
  if (mUseKey) mUseKey->GetObject().SetActive(false);  // the run that it was paid for had closed the bar
  UpdateCurrency();
}

void CurrencyUICtrl::UpdateCurrency() {
  const auto& user = LocalSave::GetUserInfo();
  // What was spent while it still flew here is never shown as a debt.
  auto shown = [](int64_t amount) { return std::max<int64_t>(amount, 0); };
  mProgressCtrl->SetMax(GameConfig::GetMaxKeyCount());
  // Clamped first, then narrowed to int: a shown amount of -20 reads 0.
  mProgressCtrl->SetCurrent(int(shown(user.Show_Key)));
  if (mLevelCtrl) mLevelCtrl->UpdateUI();
  if (Text_Gold) Text_Gold->SetText(ToText(shown(user.Show_Gold)));
  if (Text_Diamond) Text_Diamond->SetText(ToText(shown(user.Show_Diamond)));
}

void CurrencyUICtrl::FrameStep() {
  if (!Text_Time) return;
  // Keys are refilled from here only on a panel that has Text_Time; the others have returned
  // above.
  const int rest = LocalSave::RefillKeys();
  if (rest > 0) return Text_Time->SetText(Vyx::Util::Utils::GetSecond2String(rest));
  // Cleared once when the countdown ends, not set anew in each frame.
  if (!Text_Time->GetText().empty()) Text_Time->SetText("");
}

void CurrencyUICtrl::ShowKeyUse() {
  if (!mUseKey) return;
  Object& hint = mUseKey->GetObject();
  // The last showing left the hint inactive, 100 lower and at alpha 0.8, so all three are put back
  // before it plays again.
  hint.SetActive(true);
  hint.SetLocalPosition({});
  mUseKey->alpha = 1;
  Timeline().Append(AlphaTo(*mUseKey, 0.8f, 1)).Join(LocalMoveTo(hint, Axis::Y, -100, 1)).Call([&hint] {
    hint.SetActive(false);
  });
}

void CurrencyUICtrl::OnHandleNotification(const Notification& notification) {
  if (notification == PUB_UI_UPDATE_CURRENCY) UpdateCurrency();
  if (notification == UI_Currency::UseCurrencyKey) ShowKeyUse();
  if (notification == UI_Currency::CurrencyKeyRotate && keyrotate) keyrotate->Play("KeyRotate");
  // Flights are told by the type of the body, not by the name. Spending starts at the icon in the
  // bar, gaining ends there, and both go through the same mFlyCtrl_, so one drops the other while
  // it runs.
  if (const auto* use = notification.Get<CurrencyFlyCtrl::CurrencyUseStruct>()) {
    mFlyCtrl_.UseAction(use->type, GetObject(), GetUseStartPos(use->type), use->endpos, use->count, use->callback);
  }
  if (const auto* get = notification.Get<CurrencyFlyCtrl::CurrencyGetStruct>()) {
    mFlyCtrl_.UseAction(get->type, GetObject(), get->startpos, GetUseStartPos(get->type), get->count, {});
  }
}

Vec3 CurrencyUICtrl::GetUseStartPos(TableTool::CurrencyType type) const {
  const Ref<Object>* icons[] = {&Image_Gold, &Image_Diamond, &Image_Key};
  // The subtraction is unsigned: a type below Gold wraps to a huge index, so the one comparison
  // with 3 turns away both ends. The arrays must keep the order of the enum from Gold on.
  size_t index = size_t(type) - TableTool::Gold;
  if (index < 3 && *icons[index]) return (*icons[index])->Position();
  constexpr const char* kNames[] = {"Gold", "Diamond", "Key"};
  std::string name = index < 3 ? kNames[index] : ToText(int(type));
  // Reached for a foreign type and also for a known one whose optional icon this panel lacks.
  throw std::runtime_error("currencyui dont have CurrencyType." + name + " in CurrencyUICtrl");
}

// The answer must hold exactly a Vec3, as PlaceOf casts to that type. Other names get an empty
// any, and a missing icon throws from GetUseStartPos.
std::any CurrencyUICtrl::OnGetEvent(std::string_view eventName) {
  if (eventName == UI_Currency::GetEvent_GetGoldPosition) return GetUseStartPos(TableTool::Gold);
  if (eventName == UI_Currency::GetEvent_GetDiamondPosition) return GetUseStartPos(TableTool::Diamond);
  if (eventName == UI_Currency::GetEvent_GetKeyPosition) return GetUseStartPos(TableTool::Key);
  return {};
}
