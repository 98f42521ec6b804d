// All numbers of a hero together, with what its talents and its gear give.
#pragma once

#include <string>
#include <vector>

#include "ui/mediator_ctrl_base.h"

class HeroAttributeUICtrl : public MediatorCtrlBase {
 public:
  std::vector<std::string> AttributesList;  // the ids of their names, in their order
  engine::Ref<engine::Object> Transform_AttributesPool, copyline;

  static std::string GetAttributeInfo(std::string_view name);  // empty for one that it does not know

  void OnInit() override;
  void OnOpen() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(AttributesList, Transform_AttributesPool, copyline));
  }
};
