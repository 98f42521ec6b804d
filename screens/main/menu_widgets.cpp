/*
 * Fills small menu widgets: progress of experience and keys, a bottom bar, a picture with words,
 * and the row of chapters. In the chapter row, Init makes the pages and shows the chosen one,
 * while arrows and drags change it later. All three end in Arrive, which stores the stage before
 * it calls OnStageUpdate, so a listener that reads it there finds the new one. Stages count from
 * 1, pages of the scroll view from 0.
 */
#include "screens/main/menu_widgets.h"

#include "battle/battle_module_data.h"
#include "core/layout_size.h"
#include "core/platform_helper.h"
#include "core/report.h"
#include "engine/numbers.h"
#include "media/sprite_manager.h"
#include "save/stage.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

bool Valid(const char* who, int current, int max) {
  return max >= 1 || core::Reported(who, "SetProgress({0}, {1}) is invalid!", current, max);
}

}  // namespace

void CurrencyExpCtrl::SetProgress(int current, int max) {
  if (!Valid("CurrencyExpCtrl", current, max) || !mProgressTextCtrl) return;
  mProgressTextCtrl->SetMax(max);
  mProgressTextCtrl->SetCurrent(current);
}

void CurrencyKeyCtrl::SetProgress(int current, int max) {
  if (!Valid("CurrencyKeyCtrl", current, max)) return;
  // Zero takes this branch too and shows 0 with an empty bar. At -3 of 20 the text is 3 and the
  // bar stands at 0.15.
  bool owed = current < 1;
  if (mProgressTextCtrl) {
    mProgressTextCtrl->SetMax(max);
    mProgressTextCtrl->SetCurrent(owed ? 0 : current);
    if (owed) mProgressTextCtrl->SetText(ToText(-current));
  }
  if (mProgressCtrl) mProgressCtrl->SetValue(owed ? float(-current) / float(max) : 0);
  // The product is positive only if the sign has stayed the same, and then the picture is kept.
  // After 1, a 5 returns here; a -3 goes on and sets Currency_Key2. Zero goes on as well and sets
  // the plain key.
  if (current * mBeforeKey_ >= 1) return;
  mBeforeKey_ = current;
  Image_Key->SetSprite(SpriteManager::GetUICommon(current < 0 ? "Currency_Key2" : "Currency_Key"));
}

void MainBottomUICtrl::Created() {
  float inset = PlatformHelper::GetBottomHeight();
  GetObject().GetRect()->SetAnchoredPosition({0, inset});
  if (bottomline) bottomline->GetRect()->SetAnchoredPosition({0, -inset / GameLogic::WidthScaleAll()});
}

void StageListSkillsCtrl::Refresh(std::string_view value) {
  constexpr float kBetween = 5;
  text->SetText(value);
  RectTransform &picture = image->GetRect(), &words = text->GetRect();
  // With a picture of 30 and words of 65, the whole is 100: the picture is placed at -50 and the
  // words at -15.
  float all = picture.Width() + text->PreferredWidth() + kBetween;
  picture.SetAnchoredPosition({-all / 2, picture.AnchoredPosition().y});
  words.SetAnchoredPosition({-all / 2 + picture.Width() + kBetween, words.AnchoredPosition().y});
  GetObject().GetRect()->SetSize({all, GetObject().GetRect()->Height()});
}

// --- chapters ---

void MainChapterCtrl::Created() {
  copychapter->GetObject().SetActive(false);
  Button_Left->onClick = {this, [this] { Turn(currentstage_ - 1); }};
  Button_Right->onClick = {this, [this] { Turn(currentstage_ + 1); }};
  mScrollRect->EndDragItem = {this, [this](int page) { Arrive(page + 1); }};
}

void MainChapterCtrl::Init() {
  int open = LocalSave::Stage_GetStage();
  // Pages are only added, up to the number of open stages. If fewer are open later, the loop below
  // hides the surplus and keeps it for reuse.
  while (int(mList_.size()) < open) {
    Object& made = Clone(copychapter->GetObject(), &mLayoutGroup->GetObject());
    mList_.push_back(made.Get<MainUILevelItem>());
    mList_.back()->OnButtonClick = [] { WindowUI::ShowWindow(WindowID_StageList); };
  }
  for (int i = 0; i < int(mList_.size()); ++i) {
    mList_[size_t(i)]->GetObject().SetActive(i < open);
    if (i < open) mList_[size_t(i)]->Init(i + 1);
  }
  mScrollRect->SetWhole(*mLayoutGroup, open);
  int chosen = BattleModuleData::Get().Level_CurrentStage();
  mScrollRect->SetPage(chosen - 1, false);
  Arrive(chosen);
}

void MainChapterCtrl::Turn(int to) {
  if (to < 1 || to > LocalSave::Stage_GetStage()) return;
  mScrollRect->SetPage(to - 1, true);
  Arrive(to);
}

void MainChapterCtrl::Arrive(int stage) {
  currentstage_ = stage;
  BattleModuleData::Get().SetLevel_CurrentStage(stage);
  OnStageUpdate();
  Button_Left->GetObject().SetActive(stage > 1);
  Button_Right->GetObject().SetActive(stage < LocalSave::Stage_GetStage());
}
