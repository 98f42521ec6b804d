// The cell of something that the player owns: a frame in the colour of its quality, its picture, its level or how many
// there are. When asked it also shows that the thing is worn, can be raised or waits to be looked at.
//
//   auto* cell = UIResourceCreator::Get<EquipOneCtrl>(UIResourceCreator::kEquip, parent);
//   cell->Init(one);
//   cell->OnClickEvent = {this, &Bag::Choose};
//
// Rewards in any currency have PropOneEquip (ui/prop_one.h).
#pragma once

#include "engine/ui/canvas.h"
#include "save/equips.h"
#include "ui/button_ctrl.h"
#include "ui/red_node.h"

class EquipOneCtrl : public engine::Component {
 public:
  engine::Ref<ButtonCtrl> mButton;
  engine::Ref<engine::Image> Image_BG, Image_Icon, Image_Type, Image_Mask;  // the mask is off until somebody needs it
  engine::Ref<engine::Text> Text_Level;
  engine::Ref<engine::Object> wearparent, upparent;
  engine::Ref<RedNodeCtrl> mRedCtrl;
  engine::Ref<engine::CanvasGroup> mCanvasGroup;
  float cardHeight = 0, cardIcon = 0;  // cards are taller
  engine::Callback<void(EquipOneCtrl&)> OnClickEvent;

  LocalSave::EquipRef equipdata;  // what it shows

  void Init(LocalSave::EquipRef one) { equipdata = std::move(one), Init(); }
  void Init();                                                                      // again: the thing has changed
  void NewInit(LocalSave::EquipRef one) { equipdata = std::move(one), NewInit(); }  // as a prize: without its level
  void NewInit();

  // Marks that filling it takes away.
  void UpdateRedShow();  // an empty slot waits for it, or it is new: then it was that for the last time
  void SetRedNodeType(RedNodeType type);  // something else about it
  // Marks that stay until they are asked for again.
  void UpdateUpShow();  // it is worn and can gain a level
  void SetUpShow(bool show);
  void UpdateWear();

  void ShowLevel(bool show);  // or how many there are
  void SetButtonEnable(bool enable) { mButton->SetEnabled(enable); }

  void Created() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(mButton, Image_BG, Image_Icon, Image_Type, Image_Mask, Text_Level, wearparent, upparent, mRedCtrl,
             mCanvasGroup, cardHeight, cardIcon));
  }

 private:
  std::string Level() const;
  engine::Vec2 size_, iconSize_;
  int quality_ = -1, icon_ = -1;  // a list that scrolls looks for no picture twice
  engine::Ref<engine::Object> worn_, up_;
};
