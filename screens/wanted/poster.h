// A poster of the wanted board: whom it shows, what that one leaves behind, and how things stand with it.
#pragma once

#include "screens/wanted/boss_figure.h"
#include "ui/button_ctrl.h"
#include "ui/label.h"
#include "ui/prop_one.h"
#include "ui/scroll_int_ctrl.h"

class WantedPoster : public engine::Component {
 public:
  engine::Ref<BossFigure> mBoss;
  engine::Ref<ButtonCtrl> Button_Boss;
  engine::Ref<Label> BossnameText;
  engine::Ref<PropOneEquip> dropImage_1, dropImage_2;
  engine::Ref<engine::Object> killdedBossImage, tick, unlockImage;  // stamp; the same seen from beside; lock
  engine::Ref<engine::Object> dropContentText;
  std::vector<int> dropEquips;  // for each quality a piece of it

  void Init(int boss);
  void SetPlace(int place);  // -1 on the left, 0 in the middle: who peeps out shows there what it is
  void Swing();              // on its nail
  void Stamp();              // it was beaten just now
  void Unlock();
  void RattleLock();
  int Boss() const { return boss_; }

  void Created() override;
  void Fields(engine::Fields& f) {
    f(FIELDS(mBoss, Button_Boss, BossnameText, dropImage_1, dropImage_2, killdedBossImage, tick, unlockImage,
             dropContentText, dropEquips));
  }

 private:
  void ShowDrops();
  bool LeavesTwo() const;
  int boss_ = -1;
  int place_ = 0;
};

class WantedPosters : public ScrollIntCtrl<WantedPoster> {};
