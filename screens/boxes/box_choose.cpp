/*
 * Shows on each box button its diamond price and, while a wait runs, the time until it is free.
 * Init takes the price, the start and the length of the wait; FrameStep counts down from these and
 * calls Show when the count changes.
 */
#include "screens/boxes/box_choose.h"

#include <utility>

#include "core/game_time.h"
#include "engine/ui/image.h"
#include "media/resource_manager.h"
#include "tables/config.h"

using namespace LocalSave;

void BoxChooseButtonCtrl::Init(TimeBoxType type) {
  chooseType = type;
  const bool one = type == BoxChoose_DiamondNormal || type == BoxChoose_DiamondLarge;
  Text_Get->Set(one ? "BoxChoose_Name1" : "BoxChoose_Name10");
  mGoldCtrl->SetCurrencyType(TableTool::Diamond);
  mGoldCtrl->SetValue(GameConfig::GetBoxChooseGold(type));
  needtime_ = GameConfig::GetBoxChooseTime(type);
  localtime_ = GetTimeBoxTime(type);
  left_ = -1;
  Show(false, false);
}

void BoxChooseButtonCtrl::Show(bool free, bool waits) {
  Text_FreeGet->GetObject().SetActive(free);
  Text_FreeTime->GetObject().SetActive(waits);
  mGoldCtrl->GetObject().SetActive(!free);
  auto* ground = mButton->GetObject().Get<engine::Image>();
  ground->SetSprite(ResourceManager::GetSprite("ui", free ? "button_small_orange" : "button_small_blue"));
}

void BoxChooseButtonCtrl::FrameStep() {
  const auto type = TimeBoxType(chooseType);
  // In this order: a wait that has not begun starts at the end of time.
  const int64_t left = localtime_ - Vyx::Util::Utils::GetTimeStamp() + needtime_;
  // The exchange stands last, so left_ changes only for a wait that counts, and the button is
  // redrawn per changed count, not per frame. Start 1000, wait 300 and now 1100 leave 200.
  if (IsTimeBoxMax(type) || localtime_ == TimeBoxOne::kNotStarted || std::exchange(left_, left) == left) return;
  if (left > 0) Text_FreeTime->Set("BoxChoose_FreeTime", Vyx::Util::Utils::GetSecond3String(left));
  // At exactly 0 the button turns free and the price disappears.
  Show(left <= 0, left > 0);
}

void BoxChooseUICtrl::OnOpen() {
  // Each button brings its own chooseType, which must be set before this.
  for (auto* button : GetObject().GetAllBelow<BoxChooseButtonCtrl>()) button->Init(TimeBoxType(button->chooseType));
}
