// The board of wanted bosses (save/wanted.h): one poster after the other, the hunt for the one in the middle, and the
// prizes of those who were beaten.
#pragma once

#include "screens/wanted/poster.h"
#include "ui/mediator_ctrl_base.h"
#include "ui/red_node.h"

// What lies in a prize: a picture, and how many.
class WantedPrize : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Prize;
  engine::Ref<engine::Text> Text_Count;
  engine::Ref<engine::Object> received;  // its tick
  void Fields(engine::Fields& f) { f(FIELDS(Image_Prize, Text_Count, received)); }
};

class WantedUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<WantedPosters> mPosters;
  engine::Ref<ButtonCtrl> leftSelect_Button, rightSelect_Button, getReward_Button, adGetReward_Button,
      gochallgen_Button, adColl_Button;
  engine::Ref<RedNodeCtrl> getRed, leftRed, rightRed;                 // a prize waits here, or on that side
  engine::Ref<engine::Object> AtLarge, Beaten, copyprize, copytaken;  // both faces of the row of prizes
  engine::Ref<Label> getRewardText, AdGetRewardText;
  engine::Ref<engine::Object> adFilm, clock;
  engine::Ref<engine::Text> showGoChallengesMake, currentCollTimeText;
  engine::Ref<engine::Object> wantedGuide;  // points at the video when no try is left

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override;
  void FrameStep() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f),
        f(FIELDS(mPosters, leftSelect_Button, rightSelect_Button, getReward_Button, adGetReward_Button,
                 gochallgen_Button, adColl_Button, getRed, leftRed, rightRed, AtLarge, Beaten, copyprize, copytaken,
                 getRewardText, AdGetRewardText, adFilm, clock, showGoChallengesMake, currentCollTimeText,
                 wantedGuide));
  }

 private:
  int Boss() const { return mPosters->Current(); }
  WantedPoster* Poster(int boss) const;  // none while it is far away
  void Turn(int by);
  void ShowBoss(int boss);  // what stands below the posters
  void ShowPrize();
  void ShowTries();
  void GoOn();
  void Take(int boss, bool again);
  void TakeAgain();
  void Hunt();
  void AskForTry();

  int tries_ = -1, wait_ = -1;
  int locked_ = -1;  // whose lock falls when the board turns there
  int taken_ = -1;   // whose prize was taken just now
};
