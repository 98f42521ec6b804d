// The player types a code that somebody has given away.
#pragma once

#include "engine/ui/controls.h"
#include "sdk/pay_and_ad_utils.h"
#include "ui/button_ctrl.h"
#include "ui/mediator_ctrl_base.h"

// A window of one input field and one button, which both send the code through Change. The result
// comes back to CdkChangeSucced, called from the callback that Change hands over.
class ReportUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ButtonCtrl> Button_Change;
  engine::Ref<engine::InputField> InputField_Change;

  void OnInit() override;
  void OnOpen() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Button_Change, InputField_Change)); }

 private:
  void Change();
  void CdkChangeSucced(const SDKTool::GiftPrize& prize);
};
