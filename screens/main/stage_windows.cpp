/*
 * Fills the chapter list and plays the opening of a new chapter. In the list, the scroller reports
 * which card is in the middle and where it came to rest; the resting place sets the current
 * chapter, from which the title, the lock and the button follow, and only the button stores the
 * choice. The opening fades its groups in one after the other on a single timeline, then the new
 * skills, and lets the player close it last.
 */
#include "screens/main/stage_windows.h"

#include "battle/battle_module_data.h"
#include "core/text.h"
#include "media/sound_manager.h"
#include "media/sprite_manager.h"
#include "save/stage.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "tables/skills.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;
using Vyx::Util::Utils::FormatString;

namespace {

const TableTool::Stage_Level_stagechapterModel& Chapters() { return Tables().Stage_Level_stagechapter(); }

}  // namespace

// --- the list ---

void StageListOneCtrl::Init(int stage) {
  // From this number on a card only announces what is coming, even if the chapter itself exists;
  // the text tells the two cases apart.
  int soon = Chapters().GetMaxChapter_Hero();
  commonparent->SetActive(stage < soon);
  commingparent->SetActive(stage >= soon);
  if (stage >= soon) {
    Text_CommingSoon->SetColour(Chapters().GetChapterColor(stage));
    return Text_CommingSoon->Set(soon == Chapters().GetMaxChapter() ? "stagelist_hero" : "Main_CommingSoon");
  }
  Text_Stage->Set("ChapterIndex_x", stage);
  Text_Info->Set(FormatString("ChapterInfo_{0}", stage));
  Text_Level->SetText(FormatString("{0}: {1}", LanguageManager::Get().GetLanguageByTID("stagelist_stagelength"),
                                   Chapters().GetCurrentMaxLevel(stage)));
  Stage->Init(stage);
}

void StageListUICtrl::OnInit() {
  mScrollInt->OnUpdateOne = [this](int index, StageListOneCtrl& card) {
    card.Init(index + 1);
    // Cards are filled again for other chapters, so the words must be set each time: 1 for the
    // middle card, 0 for the rest.
    card.Words->alpha = middle_ == &card;
  };
  mScrollInt->OnUpdateSize = [this](int, StageListOneCtrl* card) {
    // The old middle card is dimmed before the new one is lit; the new one may be null, and then
    // none is lit.
    if (middle_) middle_->Words->alpha = 0;
    middle_ = card;
    if (card) card->Words->alpha = 1;
  };
  mScrollInt->OnBeginDragEvent = {this, [this] { ShowInfo(false); }};
  mScrollInt->OnScrollEnd = {this, &StageListUICtrl::OnScrollEnd};
  Button_Change->onClick = Bound(this, [this] {
    BattleModuleData::Get().SetLevel_CurrentStage(mCurrentStage_);
    CloseWindow();
  });
}

void StageListUICtrl::OnOpen() {
  WindowUI::ShowCurrency(WindowID_Currency);
  int chosen = BattleModuleData::Get().Level_CurrentStage();
  // One card more than there are chapters, for the teaser at the end.
  mScrollInt->Init(Chapters().GetMaxChapter() + 1);
  // Chapters count from 1 and cards from 0: chapter 3 is card 2.
  mScrollInt->GotoInt(chosen - 1, false);
}
void StageListUICtrl::OnLanguageChange() {
  mScrollInt->Refresh();
  // Runs the end of a scroll again for the same card, to rebuild title and lock in the new
  // language. The card itself is not used there, so null will do.
  OnScrollEnd(mCurrentStage_ - 1, nullptr);
}
void StageListUICtrl::OnClose() { WindowUI::CloseCurrency(); }

void StageListUICtrl::ShowInfo(bool show) { Timeline().Append(AlphaTo(*Info, show, 0.15f)); }

void StageListUICtrl::OnScrollEnd(int index, StageListOneCtrl*) {
  ShowInfo(true);
  mCurrentStage_ = index + 1;
  // With 10 chapters, number 11 is the teaser: it has neither button nor lock, whatever the player
  // has reached.
  bool teaser = mCurrentStage_ > Chapters().GetMaxChapter(), open = mCurrentStage_ <= LocalSave::Stage_GetStage();
  Button_Change->GetObject().SetActive(open && !teaser);
  lockparent->SetActive(!open && !teaser);
  if (teaser) return Text_Title->SetText(LanguageManager::Get().GetLanguageByTID("stagelist_hero_title"));
  if (!open) Text_Lock->Set("Chapter_UnlockGoal", mCurrentStage_ - 1);
  Text_Title->SetText(Chapters().GetChapterFullName(mCurrentStage_));
}

// --- a new one ---

void UnlockStageUICtrl::OnInit() {
  copyitem->SetActive(false);
  mCloseCtrl->OnClose = {this, [this] { CloseWindow(); }};
}

void UnlockStageUICtrl::OnOpen() {
  constexpr float kStep = 0.3f;
  constexpr int kOpens = 1000043;
  const auto* given = Arguments<UnlockStageProxy>();
  // Without a chapter there is nothing to show, so it closes before anything is started.
  if (!given) return CloseWindow();
  mLevelCtrl->Init(given->StageID);
  Text_Chapter->SetText(Chapters().GetChapterFullName(given->StageID));
  Text_Info->Set(FormatString("ChapterInfo_{0}", given->StageID));
  mCloseCtrl->Show(false);
  SoundManager::Get().PlayUI(kOpens);
  auto skills = Tables().Skill_slotin().GetSkillsByStage(given->StageID);
  Sequence& sequence = Timeline();
  for (CanvasGroup* group : {titlecanvas.get(), levelcanvas.get(), infocanvas.get(), skillcanvas.get()}) {
    group->alpha = 0;
    // Left at alpha 0, so a chapter without new skills shows no empty heading and no pause.
    if (group == skillcanvas.get() && skills.empty()) continue;
    RectTransform& rect = *group->GetObject().GetRect();
    Vec2 place = rect.AnchoredPosition();
    rect.SetAnchoredPosition(place - Vec2{0, 100});
    // Closing may cut the movement short. Without putting the group back, the next opening would
    // take the wrong place for its goal and the group would sink further each time.
    whileOpen.Add(rect, [&rect, place] { rect.SetAnchoredPosition(place); });
    sequence.Append(AlphaTo(*group, 1, kStep)).Join(AnchoredMoveTo(group->GetObject(), place, kStep));
  }
  AddSkills(sequence, skills);
  sequence.Wait(kStep).Call([this] { mCloseCtrl->Show(true); });
}

void UnlockStageUICtrl::AddSkills(Sequence& sequence, const std::vector<int>& skills) {
  constexpr int kMostColumns = 6;
  constexpr float kWidth = 124, kHeight = 145, kAppears = 0.2f, kNext = 0.05f;
  // Rows are as few as possible, then columns as even as possible: 7 skills make 2 rows and 4
  // columns, so 4 and 3 instead of 6 and 1. At least one row keeps the division below from failing
  // when there are no skills.
  const int count = int(skills.size()), rows = std::max((count + kMostColumns - 1) / kMostColumns, 1);
  const int columns = (count + rows - 1) / rows;
  for (int i = 0; i < count; ++i) {
    // The number of cells in this one's row. With 7 skills, cell 4 is in a row of 3, which starts
    // at -124; the full row starts at -186.
    int row = std::min(count - i / columns * columns, columns);  // each stands in the middle
    const Grid places{columns, {kWidth, kHeight}, {float(1 - row) * kWidth / 2, 0}};
    Object& one = Clone(*copyitem, child.get());
    // The copies last for one opening; otherwise the next would add its own on top of them.
    whileOpen.Add(one, [&one] { Destroy(&one); });
    one.SetActive(true);
    places.Place(one, i);
    auto* cell = one.Get<UnlockStageSkillOneCtrl>();
    cell->Image_Icon->SetSprite(SpriteManager::GetSkillIconByID(skills[size_t(i)]));
    cell->Text_SkillInfo->Set(FormatString("技能名称{0}", skills[size_t(i)]));
    cell->mCanvasGroup->alpha = 0;
    // Each skill starts when the one before has faded in; the last takes longer.
    sequence.Append(AlphaTo(*cell->mCanvasGroup, 1, i + 1 < count ? kNext : kAppears));
  }
}
