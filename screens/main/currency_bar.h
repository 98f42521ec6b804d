// What the player owns, over the menus. Coins fly to its icons.
#pragma once

#include "engine/clip_player.h"
#include "engine/ui/canvas.h"
#include "screens/main/currency_fly.h"
#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/progress_ctrl.h"

// Ties the widgets of the currency bar to the code that fills them. CurrencyLevelCtrl has no
// trigger of its own: the bar's refresh calls its UpdateUI. CurrencyUICtrl refreshes on opening
// and on notification, and answers where its icons stand.
class CurrencyLevelCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> Text_Level;
  engine::Ref<ProgressCtrl> mProgressCtrl;
  void UpdateUI();
  void Fields(engine::Fields& f) { f(FIELDS(Text_Level, mProgressCtrl)); }
};

// Three panels share it; each shows a part of this.
class CurrencyUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ButtonCtrl> Button_Key, Button_Gold;
  engine::Ref<CurrencyLevelCtrl> mLevelCtrl;
  engine::Ref<engine::Object> Image_Key, Image_Gold, Image_Diamond;
  engine::Ref<engine::Text> Text_Gold, Text_Diamond, Text_Time, Text_UseKey;
  engine::Ref<engine::CanvasGroup> mUseKey;  // what a run costs, as it is paid
  engine::Ref<engine::ClipPlayer> keyrotate;
  engine::Ref<ProgressTextCtrl> mProgressCtrl;  // keys

  void OnInit() override;
  void OnOpen() override;
  void OnHandleNotification(const Notification& notification) override;
  std::any OnGetEvent(std::string_view eventName) override;
  void OnClose() override { mFlyCtrl_.DeInit(); }
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    // A field marked with this may be missing from a panel and is then null, so code must test it
    // before use. Button_Key and mProgressCtrl are required and are used without a test.
    constexpr auto kMaybe = engine::Need::Optional;
    MediatorCtrlBase::Fields(f),
        f(FIELDS(Button_Key))("Button_Gold", Button_Gold, kMaybe)("mLevelCtrl", mLevelCtrl, kMaybe)(
            "Image_Key", Image_Key, kMaybe)("Image_Gold", Image_Gold, kMaybe)("Image_Diamond", Image_Diamond, kMaybe)(
            "Text_Gold", Text_Gold, kMaybe)("Text_Diamond", Text_Diamond, kMaybe)("Text_Time", Text_Time, kMaybe)(
            "Text_UseKey", Text_UseKey, kMaybe)("mUseKey", mUseKey, kMaybe)("keyrotate", keyrotate,
                                                                            kMaybe)(FIELDS(mProgressCtrl));
  }

 private:
  // Throws if this panel has no icon for the type.
  engine::Vec3 GetUseStartPos(TableTool::CurrencyType type) const;
  void UpdateCurrency();
  void ShowKeyUse();
  // Serves spending and gaining alike, one flight at a time; OnClose stops what still runs.
  CurrencyFlyCtrl mFlyCtrl_;
};
