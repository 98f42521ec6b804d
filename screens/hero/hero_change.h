// The last stop before a run: who goes. All heroes in a row; the one that is looked at stands on the stage with its
// numbers and its skills, is unlocked or raised. Go begins the run.
#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "save/heroes.h"
#include "screens/hero/hero_figure.h"
#include "screens/wanted/boss_figure.h"
#include "ui/button_ctrl.h"
#include "ui/info_bubble.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/progress_ctrl.h"
#include "ui/red_node.h"

// Its children are the stars; so many are lit. More than there are: none. 0 leaves those that were lit.
class HeroStars : public engine::Component {
 public:
  void Show(int level);
};

// A hero of the row.
class heroIcon : public engine::Component {
 public:
  int heroid = 0;
  engine::Ref<engine::Image> Image_HeroIcon, Image_Highligh;
  engine::Ref<engine::Object> Transform_HeroIconMask;  // over one that is locked
  engine::Ref<engine::Object> Chosen;                  // on the one that will go
  engine::Ref<RedNodeCtrl> mRedNode;                   // it can be unlocked
  engine::Ref<Label> Text_Level;
  engine::Ref<ButtonCtrl> ButtonCtrl_Icon;
  engine::Callback<void(int hero)> onclikHeroIcon;

  void Init(int hero);
  void ShowHighIcon(int hero);  // that one is looked at
  void HeroUnlock();
  void Spring(float after, float from);  // into its place

  void Fields(engine::Fields& f) {
    f(FIELDS(Image_HeroIcon, Image_Highligh, Transform_HeroIconMask, Chosen, Text_Level, ButtonCtrl_Icon, mRedNode));
  }

 private:
  bool looked_ = false;
  engine::Ref<engine::Sequence> springs_;
};

// A skill of the hero, and the level that brings it.
class HeroSkillOne : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_SkillIcon;
  engine::Ref<engine::Object> maskLock;
  engine::Ref<Label> Text_Level;
  engine::Ref<ButtonCtrl> ButtonCtrl_Click;
  engine::Ref<InfoBubble> mInfoCtrl;  // that its window shares

  void Init(int skillid, bool isunlock, int unlockLevel);

  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(Image_SkillIcon, maskLock, Text_Level, ButtonCtrl_Click)); }

 private:
  int skillID_ = 0, unlockLevel_ = 0;
  bool unlock_ = false;
};

class HeroChangeUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<CharUIHeroCtrl> mHeroCtrl;
  engine::Ref<engine::Object> heroModelPos;     // what the hero stands on
  engine::Ref<engine::Object> Icons, copyicon;  // the row, and a hero of it
  engine::Ref<engine::Object> Ways, copyway;    // below the locked ones: how they come
  engine::Ref<engine::Object> Skills, copyskill;
  engine::Ref<InfoBubble> mInfoCtrl;
  engine::Ref<HeroStars> Stars;
  engine::Ref<engine::Image> Ribbon;
  engine::Ref<Label> Text_HeroName, Text_HeroLevel, Text_Price;
  engine::Ref<engine::Text> Text_HeroProgressLevel, Text_HeroAttack, Text_HeroHp, Text_Power;
  engine::Ref<ProgressCtrl> mProgress;
  engine::Ref<engine::Object> Locked;  // in place of the upgrade button
  engine::Ref<ButtonCtrl> Button_Intensify, Button_Go;
  engine::Ref<RedNodeCtrl> mRedNode, mJoins;  // a level can be paid; it can be unlocked
  engine::Ref<Label> Text_Go;
  engine::Ref<GoldTextCtrl> mKeyCtrl;  // what the run costs
  engine::Ref<engine::Object> Boss;    // whom it leads to, from the wanted board
  engine::Ref<BossFigure> mBoss;
  engine::Ref<Label> Text_Boss;

  void InitHero(int heroid);
  void Refresh();  // it has another level
  void UpdateHeroModelPos(bool middle);
  void OnClickPlay();

  void OnInit() override;
  void OnOpen() override;
  void OnClose() override;
  void OnHandleNotification(const Notification& note) override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f);
    f(FIELDS(mHeroCtrl, heroModelPos, Stars, Ribbon, mInfoCtrl, Icons, copyicon, Ways, copyway, Skills, copyskill,
             Text_HeroName, Text_HeroLevel, Text_Price, Text_HeroProgressLevel, mProgress, Locked, Text_HeroAttack,
             Text_HeroHp, Text_Power, Button_Intensify, mRedNode, mJoins, Button_Go, Text_Go, mKeyCtrl, Boss, mBoss,
             Text_Boss));
  }

 private:
  const LocalSave::HeroOne& Hero() const;
  void InitHeroBag();
  void InitWays();
  void InitHeroSkill();
  void UpdateIcons();
  void ShowNumbers();
  void ShowButtons();
  void Go();
  void Unlock();
  void RunOff();

  int currentSelectid_ = 0;  // the hero that is looked at
  std::vector<engine::Ref<heroIcon>> heroIconsList_;
  std::vector<engine::Ref<HeroSkillOne>> skills_;
  engine::Ref<engine::Sequence> moving_;
};
