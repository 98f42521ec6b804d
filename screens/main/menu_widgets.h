// Widgets that a template may name, though no panel of today does: what a run costs and brings, and the chapters as a
// row of pages.
#pragma once

#include "engine/ui/image.h"
#include "screens/main/battle_page.h"
#include "ui/progress_ctrl.h"
#include "ui/scroll_rect_base.h"

class CurrencyExpCtrl : public engine::Component {
 public:
  engine::Ref<ProgressTextCtrl> mProgressTextCtrl;  // there may be none
  void SetProgress(int current, int max);
  void Fields(engine::Fields& f) { f("fg/ProgressTextBar", mProgressTextCtrl, engine::Need::Optional); }
};

// Keys may be owed: then the bar shows how many, and the key looks another way.
class CurrencyKeyCtrl : public engine::Component {
 public:
  engine::Ref<ProgressTextCtrl> mProgressTextCtrl;
  engine::Ref<ProgressCtrl> mProgressCtrl;
  engine::Ref<engine::Image> Image_Key;
  void SetProgress(int current, int max);
  void Fields(engine::Fields& f) {
    f("fg/ProgressTextBar", mProgressTextCtrl, engine::Need::Optional)(
        "fg/ProgressBar", mProgressCtrl, engine::Need::Optional)("fg/Image/Image", Image_Key);
  }

 private:
  int mBeforeKey_ = 1;
};

// A bar at the foot of the screen, above what the device keeps for itself.
class MainBottomUICtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> bottomline;
  void Created() override;
  void Fields(engine::Fields& f) { f("bottomline", bottomline, engine::Need::Optional); }
};

// A picture and some words beside it, together in the middle.
class StageListSkillsCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> image;
  engine::Ref<engine::Text> text;
  void Refresh(std::string_view value);
  void Fields(engine::Fields& f) { f(FIELDS(image, text)); }
};

// A page for each chapter that is open. The one that is shown is chosen.
class MainChapterCtrl : public engine::Component {
 public:
  engine::Ref<MainUILevelItem> copychapter;
  engine::Ref<ScrollRectBase> mScrollRect;
  engine::Ref<engine::GridLayout> mLayoutGroup;
  engine::Ref<ButtonCtrl> Button_Left, Button_Right;
  engine::Callback<void()> OnStageUpdate;

  void Init();
  void Created() override;
  void Fields(engine::Fields& f) { f(FIELDS(copychapter, mScrollRect, mLayoutGroup, Button_Left, Button_Right)); }

 private:
  void Turn(int to);
  void Arrive(int stage);
  std::vector<engine::Ref<MainUILevelItem>> mList_;
  int currentstage_ = 1;
};
