// One hero grows: what the next level costs and gives, and the next skill. It opens over the hero's stage.
#pragma once

#include "engine/sequence.h"
#include "engine/ui/image.h"
#include "save/heroes.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"

class HeroIntensifyUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<Label> Text_HeroName, Text_HeroLevel, Text_Intensify;
  engine::Ref<engine::Text> Text_HeroAttack, Text_HeroHp, Text_Power;
  engine::Ref<engine::Text> Text_MoreAttack, Text_MoreHp, Text_MorePower;  // with the next level
  engine::Ref<engine::Object> Price;                                       // the energy stones that it takes
  engine::Ref<engine::Text> Text_IntensifyMatiera;
  engine::Ref<engine::Image> Image_EngryStone;
  engine::Ref<engine::Object> Next;  // the next skill
  engine::Ref<engine::Image> Image_Skill;
  engine::Ref<Label> Text_Skill, Text_SkillInfo, Text_SkillLevel;
  engine::Ref<ButtonCtrl> Button_Intensify;

  void OnInit() override;
  void OnOpen() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f);
    f(FIELDS(Text_HeroName, Text_HeroLevel, Text_HeroAttack, Text_HeroHp, Text_Power, Text_MoreAttack, Text_MoreHp,
             Text_MorePower, Price, Text_IntensifyMatiera, Image_EngryStone, Next, Image_Skill, Text_Skill,
             Text_SkillInfo, Text_SkillLevel, Button_Intensify, Text_Intensify));
  }

 private:
  void Raise();
  void Count(engine::Text& text, int from, int to);
  void InitHeroInfo();
  void ShowNextSkill(const LocalSave::HeroOne& hero);
  void CheckUnlockSkill(const LocalSave::HeroOne& hero);

  int currentHeroId_ = 0;
  engine::Ref<engine::Sequence> counting_;
};
