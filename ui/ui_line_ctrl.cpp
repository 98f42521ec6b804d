/*
 * Finds or makes the title's inner text once, then fits it to the holder's size at each use.
 */
#include "ui/ui_line_ctrl.h"

#include "ui/ui_resource_creator.h"

UILineCtrlOne& UILineCtrl::mOne() {
  if (!one_) one_ = GetObject().GetBelow<UILineCtrlOne>();
  if (!one_) one_ = UIResourceCreator::GetUILineOne(&GetObject());
  one_->GetObject().GetRect()->SetSize(GetObject().GetRect()->Size());
  return *one_;
}
