/*
 * Shows the worn thing in a slot, or the picture of what belongs there. Init is the single entry
 * that changes worn_; Unwear only plays the flight and leaves worn_ as it is, so a further Init
 * must follow to settle the slot.
 */
#include "screens/equip/equip_slot.h"

using namespace engine;

void EquipBGCtrl::Init(LocalSave::EquipRef one) {
  // The flight moves and fades the same cell, so it must end before the position and alpha are
  // restored below, or it would go on overwriting them.
  if (away_) away_->Kill();
  worn_ = std::move(one);
  Object& cell = ctrl->GetObject();
  cell.GetRect()->SetAnchoredPosition({});
  ctrl->mCanvasGroup->alpha = 1;
  cell.SetActive(worn_ != nullptr);
  Empty->SetActive(!worn_);
  if (Text_Value) {
    Text_Value->GetObject().Parent()->SetActive(worn_ != nullptr);
    if (worn_) Text_Value->SetText(worn_->GetCurrentAttributeString(0));
  }
  if (!worn_) return;
  ctrl->Init(worn_);
  // The marks come after the cell's Init, which clears the red one.
  ctrl->UpdateRedShow();
  ctrl->UpdateUpShow();
  if (ctrl->mRedCtrl->Value()) ctrl->SetUpShow(false);  // one mark at a time
}

void EquipBGCtrl::SetLook(Look look) {
  addparent->SetActive(look == Look::Fits);
  Image_Shade->SetActive(look == Look::Dark);
}

void EquipBGCtrl::Unwear(Vec3 to) {
  if (!worn_) return;
  // The fade begins halfway, at 0.15 seconds, and ends together with the flight at 0.3.
  away_ = &Sequence::Make(this)
               .Unscaled()
               .Append(MoveTo(ctrl->GetObject(), to, 0.3f).Ease(Ease::InQuad))
               .Insert(0.15f, AlphaTo(*ctrl->mCanvasGroup, 0, 0.15f));
  Empty->SetActive(true);
}

void EquipBGCtrl::Land() { Lands->Play("Land"); }
