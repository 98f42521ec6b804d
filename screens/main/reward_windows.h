// Shows what the player has got; it is given already. WindowUI::ShowRewardSimple opens it.
#pragma once

#include "ui/mediator_ctrl_base.h"
#include "ui/prop_one.h"
#include "ui/tap_to_close.h"

// All at once.
class RewardSimpleUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> child, itemparent, itembg;
  engine::Ref<TapToCloseCtrl> mTapCloseCtrl;

  void OnInit() override;
  void OnOpen() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f("child", child)("itemparent", itemparent)("itembg", itembg)("mTapCloseCtrl", mTapCloseCtrl);
  }

 private:
  std::vector<engine::Ref<PropOneEquip>> cells_;  // made so far
};
