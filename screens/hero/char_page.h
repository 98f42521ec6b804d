// The hero page: the hero between the six pieces it wears, its power above, the ways to all that makes it stronger, and
// the bag.
#pragma once

#include "screens/equip/wear_page.h"
#include "screens/hero/hero_figure.h"
#include "ui/tabs.h"

class CharUICtrl : public WearUICtrl {
 public:
  enum class PlayerForm { eHuman, eZorvik };  // the second: the hero's other self

  CharUICtrl();
  engine::Ref<CharUIHeroCtrl> mHeroCtrl;
  engine::Ref<TabsCtrl> mTabs;
  engine::Ref<Label> Text_MyCollections, Text_Empty;  // its power; what an empty tab says
  engine::Ref<engine::Object> Ribbon, Knob;           // behind that, and behind the form that is shown
  engine::Ref<ButtonCtrl> ChangeFormHuman, ChangeFormZorvik, Button_Look;  // the last: the hero itself
  engine::Ref<RedNodeCtrl> mCombineRedCtrl, cardUpNode, mHeroRedCtrl;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    WearUICtrl::Fields(f), f(FIELDS(mHeroCtrl, mTabs, Text_MyCollections, Text_Empty, Ribbon, Knob, ChangeFormHuman,
                                    ChangeFormZorvik, Button_Look, mCombineRedCtrl, cardUpNode, mHeroRedCtrl));
  }

 protected:
  void Updated() override;
  void Worn() override;

 private:
  void ChangeForm(PlayerForm form);
  void UpdateHero();
  void ShowPower();
  void UpdateCardNode();
  void PointAtFirst();

  PlayerForm form_ = PlayerForm::eHuman;
  int power_ = 0;        // that the ribbon shows
  bool banner_ = false;  // in its place
  engine::Ref<engine::Sequence> jumping_, pointing_;
};
