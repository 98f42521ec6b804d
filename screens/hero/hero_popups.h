// What a hero's growth is announced with: a skill that a level has brought, and a hero who has come.
#pragma once

#include "engine/ui/image.h"
#include "screens/hero/hero_figure.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

class SkillUnlockUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<Label> Text_SkillName, Text_SkillInfo;
  engine::Ref<engine::Image> SkillIcon;

  void OnOpen() override;
  void Fields(engine::Fields& f) { MediatorCtrlBase::Fields(f), f(FIELDS(Text_SkillName, Text_SkillInfo, SkillIcon)); }
};

// It cannot be missed by a touch that was meant for something else: a touch closes it once that is said.
class NewHeroUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<CharUIHeroCtrl> NewHero;
  engine::Ref<Label> Text_HeroName, Text_HeroInfo;
  engine::Ref<engine::Object> Text_Continue;
  engine::Ref<ButtonCtrl> Button_Close;  // as large as the screen

  void OnInit() override;
  void OnOpen() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(NewHero, Text_HeroName, Text_HeroInfo, Text_Continue, Button_Close));
  }
};
