// Chapters: the list from which the player chooses one, and the moment in which a new one opens.
#pragma once

#include "engine/ui/canvas.h"
#include "screens/main/battle_page.h"
#include "ui/scroll_int_ctrl.h"
#include "ui/tap_to_close.h"

// A card of the list, in one of two looks: a chapter with its texts and level picture, or a notice
// that more is coming. Init switches between them, so the same card can serve any place in the
// list.
class StageListOneCtrl : public engine::Component {
 public:
  engine::Ref<engine::Object> commonparent, commingparent;
  engine::Ref<Label> Text_CommingSoon, Text_Stage, Text_Info;
  engine::Ref<engine::Text> Text_Level;
  engine::Ref<MainUILevelItem> Stage;
  engine::Ref<engine::CanvasGroup> Words;  // seen on the one in the middle alone

  // Takes the chapter's number, counted from 1, not the card's index.
  void Init(int stage);
  void Fields(engine::Fields& f) {
    f(FIELDS(commonparent, commingparent, Text_CommingSoon, Text_Stage, Text_Info, Text_Level, Stage, Words));
  }
};

class ScrollIntStageListCtrl : public ScrollIntCtrl<StageListOneCtrl> {
 public:
  ScrollIntStageListCtrl() { SetScale(1, 1.75f); }
};

// The list itself. Scrolling changes only what is displayed; the chosen chapter is stored when
// Button_Change is pressed, so closing in another way keeps the old choice.
class StageListUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<ScrollIntStageListCtrl> mScrollInt;
  engine::Ref<engine::CanvasGroup> Info;  // of the chapter in the middle
  engine::Ref<engine::Text> Text_Title;
  engine::Ref<Label> Text_Lock;
  engine::Ref<ButtonCtrl> Button_Change;
  engine::Ref<engine::Object> lockparent;

  void OnInit() override;
  void OnOpen() override;
  void OnLanguageChange() override;
  void OnClose() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(mScrollInt, Info, Text_Title, Text_Lock, Button_Change, lockparent));
  }

 private:
  // Gets the card's index from 0. The card may be null, as on a change of language.
  void OnScrollEnd(int index, StageListOneCtrl*);
  void ShowInfo(bool show);
  // Where the list came to rest, counted from 1. On the teaser it is one past the last chapter, so
  // check before using it as a chapter.
  int mCurrentStage_ = 1;
  // The card whose words are lit, or null. It is kept so that they can be put out when another
  // takes its place.
  engine::Ref<StageListOneCtrl> middle_;
};

// What the opener must pass; without it the window closes again at once.
struct UnlockStageProxy {
  static constexpr const char* NAME = "UnlockStageProxy";
  struct Transfer {
    int StageID = 0;
  };
};

// One skill in the grid. It has no logic of its own: AddSkills fills it and fades it in through
// its group.
class UnlockStageSkillOneCtrl : public engine::Component {
 public:
  engine::Ref<engine::Image> Image_Icon;
  engine::Ref<Label> Text_SkillInfo;
  engine::Ref<engine::CanvasGroup> mCanvasGroup;
  void Fields(engine::Fields& f) { f(FIELDS(Image_Icon, Text_SkillInfo, mCanvasGroup)); }
};

class UnlockStageUICtrl : public MediatorCtrlBase {
 public:
  engine::Ref<engine::CanvasGroup> titlecanvas, levelcanvas, infocanvas, skillcanvas;
  engine::Ref<MainUILevelItem> mLevelCtrl;
  engine::Ref<engine::Text> Text_Chapter;
  engine::Ref<Label> Text_Info;
  engine::Ref<engine::Object> child, copyitem;  // where the new skills stand, and one of them
  engine::Ref<TapToCloseCtrl> mCloseCtrl;

  void OnInit() override;
  void OnOpen() override;
  void Fields(engine::Fields& f) {
    MediatorCtrlBase::Fields(f), f(FIELDS(titlecanvas, levelcanvas, infocanvas, skillcanvas, mLevelCtrl, Text_Chapter,
                                          Text_Info, child, copyitem, mCloseCtrl));
  }

 private:
  // Adds to the end of the given sequence, so whatever must wait for the skills is appended after
  // this call.
  void AddSkills(engine::Sequence& sequence, const std::vector<int>& skills);
};
