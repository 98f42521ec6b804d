// The runs for the achievements of the chosen chapter: a button for each, with what it asks. They cost what every run
// does.
#pragma once

#include "engine/ui/image.h"
#include "screens/achieve/achieve_window.h"

class BattleAchieveOneCtrl : public engine::Component {
 public:
  engine::Ref<ButtonCtrl> mButton;
  engine::Ref<Label> Text_Content, Text_Rule, Text_Rooms;  // the second: what else holds there
  engine::Ref<engine::Image> Image_BG;
  engine::Ref<engine::Object> Image_Finish, Price;
  engine::Ref<GoldTextCtrl> mKeyCtrl;
  engine::Ref<AchieveKindCtrl> mKindCtrl;
  engine::Callback<void(int achieveid)> OnButtonClick;

  void Init(int achieveid);
  void Fields(engine::Fields& f) {
    f(FIELDS(mButton, Text_Content, Text_Rule, Text_Rooms, Image_BG, Image_Finish, Price, mKeyCtrl, mKindCtrl));
  }
};

class BattleAchieveUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> copyachieve;

  void OnOpen() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(copyachieve)); }

 private:
  void Begin(int achieveid);
};
