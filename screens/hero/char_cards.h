// The card page: seven cards that help the hero, one of each kind, and those in the bag.
#pragma once

#include "screens/equip/wear_page.h"
#include "screens/hero/hero_figure.h"

class FicheUICtrl : public WearUICtrl {
 public:
  FicheUICtrl();
  engine::Ref<CharUIHeroCtrl> mHeroCtrl;  // looks over its cards
  engine::Ref<engine::Object> Hands;      // its own, in front of them

  void OnClose() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) { WearUICtrl::Fields(f), f(FIELDS(mHeroCtrl, Hands)); }

 protected:
  void Updated() override;
  void Worn() override { mHeroCtrl->Cheer(); }
};
