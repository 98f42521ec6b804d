// A chest that hops until it is pressed: it opens what BoxOpenProxy holds.
#pragma once

#include "engine/state_machine.h"
#include "ui/button_ctrl.h"

class BoxRedAniCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> Obj_RedNode;
  engine::Ref<engine::StateMachine> BoxAni;  // there may be none
  engine::Ref<ButtonCtrl> Button_Box;

  void BoxAniPlay(bool play);

  void Created() override;
  void Activated() override { BoxAniPlay(true); }
  void Fields(engine::Fields& f) {
    f(FIELDS(Obj_RedNode))("BoxAni", BoxAni, engine::Need::Optional)(FIELDS(Button_Box));
  }
};
