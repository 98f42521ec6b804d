// The machine of the fusion window: equal pieces stand below, each fills its pipe, and above is what they become.
#pragma once

#include "engine/sequence.h"
#include "screens/equip/equip_cell.h"

// A slot with its pipe.
class EquipCombineChooseOne : public engine::Component {
 public:
  engine::Ref<EquipOneCtrl> ctrl;
  engine::Ref<engine::Image> flow;

  void Clear();
  void Expect(const LocalSave::EquipRef& like);  // dark: one like this is missing
  void Take(const LocalSave::EquipRef& piece);
  void Fields(engine::Fields& f) { f(FIELDS(ctrl, flow)); }

 private:
  engine::Ref<engine::Sequence> fills_;
};

class EquipCombineParent : public engine::Component {
 public:
  std::vector<engine::Ref<EquipCombineChooseOne>> mCombineBG;  // the first one is that of the piece that lives on
  engine::Ref<engine::Image> Image_Pipes, Image_Light, Image_Halo;
  std::shared_ptr<engine::Sprite> twoPipes, threePipes;
  engine::Ref<EquipOneCtrl> next;  // what becomes of them
  engine::Ref<engine::Object> unknown, bubbles;
  engine::Callback<void()> OnCombineDown;

  void Clear();
  void Expect(const LocalSave::EquipRef& first);  // it is on its way
  void Take(size_t slot, const LocalSave::EquipRef& piece);
  void Light();  // all are there
  engine::Object& Slot(size_t slot) const { return mCombineBG[slot]->ctrl->GetObject(); }

  void Created() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(mCombineBG, Image_Pipes, Image_Light, Image_Halo, twoPipes, threePipes, next, unknown, bubbles));
  }

 private:
  void ShowPlaces(int count);
  engine::Ref<engine::Sequence> nods_;
};
