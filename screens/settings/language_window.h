// The window in which the player chooses the game's language.
#pragma once

#include "ui/button_ctrl.h"
#include "ui/infinity_scroll_group.h"
#include "ui/mediator_ctrl_base.h"

// One language of the list.
class LanguageOneCtrl : public engine::Component {
 public:
  engine::Ref<engine::Text> Text_Language;
  engine::Ref<ButtonCtrl> Button_Language;
  engine::Ref<engine::Object> fg;  // marks the current one
  engine::Callback<void(LanguageOneCtrl&)> OnClickButton;
  std::string mLanguage;  // its code

  void Init(std::string_view code, std::string_view name);

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(Text_Language, Button_Language, fg)); }
};

class LanguageInfinity : public Vyx::UI::InfinityBase<LanguageOneCtrl> {
 public:
};

class LanguageUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<LanguageInfinity> mInfinity;

  void OnInit() override;
  void OnOpen() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(mInfinity)); }

 private:
  void UpdateChildCallBack(int index, LanguageOneCtrl& one);
  void OnClickLanguage(LanguageOneCtrl& one);
};
