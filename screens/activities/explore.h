// The explore page: six places of one landscape, each a way to something that brings the player back. It is a page of
// the main window, and a window of its own.
#pragma once

#include <vector>

#include "engine/ui/image.h"
#include "screens/hero/hero_figure.h"
#include "screens/wanted/boss_figure.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/red_node.h"

// Prizes and free draws that wait there, of all places together: the badge of the page.
int ExploreWaits();

// A place with its sign: together they are one button.
class ExploreItem : public engine::Component {
 public:
  engine::Ref<Label> Text_Content;
  engine::Ref<ButtonCtrl> ButtonCtrl_Enter;
  engine::Ref<engine::Object> Place;
  engine::Ref<engine::Image> Sign;
  engine::Ref<RedNodeCtrl> mRedNode;
  engine::Vec2 stand;  // where the hero stands who goes there, beside the place

  void Init(int number, engine::Callback<void(int)> enter);
  void FitSign();                       // it grows with its word
  void SetWaits(int count, bool over);  // prizes; over: there will never be any more
  void Hop();                           // something waits here
  void Fields(engine::Fields& f) { f(FIELDS(Text_Content, ButtonCtrl_Enter, Place, Sign, mRedNode, stand)); }

 private:
  void Squash();
};

class ExploreUICtrl : public MediatorCtrlBase {
 public:
  std::vector<engine::Ref<ExploreItem>> exploreItems;
  engine::Ref<BossFigure> mBoss;
  engine::Ref<engine::Object> Beaten;
  engine::Ref<engine::Image> Road, Image_Tries;
  engine::Ref<engine::Text> Text_Tries;
  engine::Ref<CharUIHeroCtrl> Hero;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnHandleNotification(const Notification&) override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(exploreItems, mBoss, Beaten, Road, Image_Tries, Text_Tries, Hero));
  }

 private:
  void exploreItemOneEnter(int number);
  void ShowWaits();
  void ShowDen();
  void Appear();
  int hops_ = 0;
};
