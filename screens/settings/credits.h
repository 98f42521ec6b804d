// Who and what made the game.
#pragma once

#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

// Shows a list of credits whose text ids come from each entry's place: when the window opens,
// entry 0 gets producter_0, entry 1 producter_1 and so on. The order of mList therefore decides
// which text stands where.
class ProducterOneCtrl : public engine::Component {
 public:
  engine::Ref<Label> Text_Name;
  void Init(std::string_view tid) { Text_Name->Set(tid); }
  void Fields(engine::Fields& f) { f(FIELDS(Text_Name)); }
};

class ProducterUICtrl : public MediatorCtrlBase {
 public:
  std::vector<engine::Ref<ProducterOneCtrl>> mList;

  void OnOpen() override {
    for (size_t i = 0; i < mList.size(); ++i) mList[i]->Init("producter_" + std::to_string(i));
  }
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(mList)); }
};
