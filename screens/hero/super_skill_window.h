// The super skills of your other self. A stage shows what each does; one of them goes along on runs.
#pragma once

#include <vector>

#include "engine/state_machine.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_rect.h"
#include "save/super_skills.h"
#include "screens/hero/hero_figure.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

// A row of the list.
class SuperSkill : public engine::Component {
 public:
  int id = 0;
  engine::Ref<engine::Image> Ground, icon, Ring;
  engine::Ref<Label> skillname, info, Text_CD, Text_Button;
  engine::Ref<ButtonCtrl> Button_Row, ButtonCtrl_Click;
  engine::Ref<engine::Object> Tick;
  engine::Ref<GoldTextCtrl> mBuy;  // the price, while it is locked

  void Init(const LocalSave::SuperSkillOne& one);
  void InitButton();  // as it stands now
  void Refuse();
  void Unlocked();  // its price falls off
  void SlideIn(float after);

  void Fields(engine::Fields& f) {
    f(FIELDS(Ground, icon, Ring, skillname, info, Text_CD, Text_Button, Button_Row, ButtonCtrl_Click, Tick, mBuy));
  }

 private:
  engine::Ref<engine::Sequence> moves_;
};

class SuperSkillUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Object> superSkillPool, copyskill;  // the list, and a row of it
  engine::Ref<engine::Object> Chosen;                     // the gold frame of the one in use
  engine::Ref<engine::ScrollRect> List;
  engine::Ref<CharUIHeroCtrl> mHeroCtrl;
  engine::Ref<engine::StateMachine> Stage;
  engine::Ref<engine::Image> Shape;  // what sweeps over the stage
  engine::Ref<Label> Text_Shown;

  void OnInit() override;
  void OnOpen() override;
  void OnHandleNotification(const Notification& note) override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f);
    f(FIELDS(superSkillPool, copyskill, Chosen, List, mHeroCtrl, Stage, Shape, Text_Shown));
  }

 private:
  void Look(int id);
  void OnClickButton(int id);
  void Unlock(int id);
  void Use(int id);
  void ShowRows();
  SuperSkill* RowOf(int id) const;

  std::vector<engine::Ref<SuperSkill>> rows_;
  engine::Ref<engine::Sequence> plays_;  // the stage, again and again
};
