// A title between two ornaments. Its looks come from the template UIPanel/ACommon/UILineOne, made when it first says
// something.
#pragma once

#include "engine/ui/text.h"

class UILineCtrlOne : public engine::Component {
 public:
  engine::Ref<engine::Text> text;
  void Fields(engine::Fields& f) { f(FIELDS(text)); }
};

class UILineCtrl : public engine::Component {
 public:
  void SetText(std::string_view value) { mOne().text->SetText(value); }
  void SetFontSize(int size) { mOne().text->SetFontSize(float(size)); }
  void SetColor(engine::Colour colour) { mOne().text->SetColour(colour); }
  void SetY(float y) { GetObject().GetRect()->SetAnchoredPosition({0, y}); }

 private:
  UILineCtrlOne& mOne();
  engine::Ref<UILineCtrlOne> one_;
};
