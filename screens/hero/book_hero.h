// What the book tells of a hero (102): how good it is at what, who it is, what it learns, its story, and how it joins.
#pragma once

#include "engine/ui/image.h"
#include "screens/hero/hero_figure.h"
#include "tables/heroes.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/tabs.h"

// A rating: so many of twenty marks.
class BookUIAttr : public engine::Component {
 public:
  engine::Ref<Label> Text_Attr;
  engine::Ref<engine::Image> Marks;
  void Init(const char* attr, int abilityTotal, int ability);
  void Fields(engine::Fields& f) { f(FIELDS(Text_Attr, Marks)); }
};

// A skill, and the level that brings it.
class BookAbilityIntro : public engine::Component {
 public:
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Text> Text_Name, Text_Info;
  engine::Ref<Label> Text_Unlock;
  void Init(int skill, int level);
  void Fields(engine::Fields& f) { f(FIELDS(Icon, Text_Name, Text_Info, Text_Unlock)); }
};

class BookHeroDetailUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::Image> Icon;
  engine::Ref<engine::Text> Text_Name, Text_BackGroundIntro;
  engine::Ref<CharUIHeroCtrl> Hero;
  engine::Ref<TabsCtrl> mTabs;
  engine::Ref<engine::Object> copyattr, copyline, copyability, copyway;  // templates of the lists

  void OnInit() override { mTabs->onChoose = {this, &BookHeroDetailUICtrl::UpdateBookButtons}; }
  void OnOpen() override;
  void OnLanguageChange() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(Icon, Text_Name, Text_BackGroundIntro, Hero, mTabs, copyattr, copyline, copyability, copyway));
  }

 private:
  void UpdateBookButtons(int tab);
  const TableTool::Hero_detail* row_ = nullptr;
};
