// A slot of what is worn: the thing in it, or the picture of what belongs there. In a panel it is "Kit/Slot" for pieces
// and "Kit/CardSlot" for cards; say the picture of what belongs there.
#pragma once

#include "engine/clip_player.h"
#include "engine/sequence.h"
#include "screens/equip/equip_cell.h"

class EquipBGCtrl : public engine::Component {
 public:
  engine::Ref<EquipOneCtrl> ctrl;
  engine::Ref<engine::Object> Empty, addparent, Image_Shade;
  engine::Ref<engine::ClipPlayer> Lands;
  engine::Ref<engine::Text> Text_Value;  // what it gives; not every slot says that

  enum class Look { Usual, Fits, Dark };  // the last two while something waits for its place

  void Init(LocalSave::EquipRef one);  // none: it is empty
  const LocalSave::EquipRef& equipdata() const { return worn_; }
  void SetLook(Look look);
  bool Fits() const { return addparent->ActiveSelf(); }
  void Unwear(engine::Vec3 to);  // shows how its thing flies away, until the next Init
  void Land();                   // something has come

  void Fields(engine::Fields& f) {
    f(FIELDS(ctrl, Empty, addparent, Image_Shade, Lands))("Text_Value", Text_Value, engine::Need::Optional);
  }

 private:
  LocalSave::EquipRef worn_;
  engine::Ref<engine::Sequence> away_;
};
