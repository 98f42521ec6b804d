// A bubble that tells what a small picture stands for. It points at the picture and stays on the screen; a touch
// anywhere takes it away.
//
//   <object name="mInfoCtrl" use="Kit/Bubble"/>           last in its window, so that nothing covers it
//   mInfoCtrl->Init(icon->GetObject(), "Bouncing shots", "Shots bounce off walls twice.");
#pragma once

#include "engine/ui/text.h"
#include "ui/button_ctrl.h"

class InfoBubble : public engine::Component {
 public:
  engine::Ref<engine::Object> child, bgparent, arrowparent;
  engine::Ref<engine::Text> Text_Name, Text_Info;
  engine::Ref<ButtonCtrl> Button_BG;  // as large as the screen, behind it

  void Init(const engine::Object& at, std::string_view name, std::string_view info);
  void Show(bool show);

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(child, bgparent, arrowparent, Text_Name, Text_Info, Button_BG)); }
};
