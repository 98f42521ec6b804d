/*
 * Shows the special activities as a row of cards and, for the chosen one, a button for each
 * difficulty that starts its run. OnOpen sets up the row and shows the first activity. A drag
 * hides the buttons, and the end of the scroll brings them back through ShowDifficulties, which
 * also remembers the choice for a change of language. A tap on a button ends in Begin, which hands
 * the row's id and mode to the battle.
 */
#include "screens/activities/activities.h"

#include <cmath>

#include "battle/battle_module_data.h"
#include "battle/play_battle.h"
#include "core/debugger.h"
#include "engine/numbers.h"
#include "media/language_manager.h"
#include "media/resource_manager.h"
#include "save/challenges.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "ui/grid.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

const auto& Activities() { return Tables().Stage_Level_activity().GetDifficults(); }

// What a run of it is worth, in two digits. Gold that monsters drop grows with the chapter.
int64_t PrizeOf(const TableTool::Stage_Level_activity& row) {
  if (row.Reward.size() < 3) return 0;
  double gold = row.Reward[2], step = 1;
  if (row.GetMode() == GameMode::eGold1) gold *= Tables().Stage_Level_stagechapter().GetGoldRate();
  while (gold / step >= 100) step *= 10;
  // Rounds down to two leading digits: 12345 leaves the loop with a step of 1000, and
  // floor(12.345) * 1000 gives 12000. Below 100 the step stays 1.
  return ToLong(std::floor(gold / step) * step);
}

void Begin(int activity, const TableTool::Stage_Level_activity& row) {
  // The order matters: BeginActive is not reached when no battle can be played.
  if (!GameLogic::CanPlayBattle() || !LocalSave::BeginActive(activity)) return;
  Debugger::LogFormat("ActiveID = {0}", row.ID);
  // The row is held by reference, so it has to be one that lives on in the tables, not a local
  // copy.
  GameLogic::PlayBattle_Chosen([&row](BattleModuleData& run) {
    WindowUI::CloseWindow(WindowID_Active);
    run.SetActiveID(row.ID);
    run.SetMode(row.GetMode(), BattleSource::eActivity);
  });
}

}  // namespace

void ActiveOneCtrl::Init(const TableTool::Stage_Level_activityModel::ActivityTypeData& activity) {
  if (auto* easiest = activity.GetData(0)) {
    Text_Name->Set(easiest->Notes);
    bool gold = easiest->GetMode() == GameMode::eGold1;
    Image_Icon->SetSprite(ResourceManager::GetSprite("equips", gold ? "10001" : "10004"));
    Image_Ground->SetSprite(ResourceManager::GetSprite("ui", gold ? "button_orange" : "button_violet"));
  }
  Text_Count->Set("active_count", LocalSave::GetActiveCount(activity.index));
}

void ActiveDiffCtrl::Init(int activity, const TableTool::Stage_Level_activity& row) {
  const bool left = LocalSave::GetActiveCount(activity) > 0;
  Text_Diff->Set("active_difficulty", row.Difficult);
  Text_Unlock->Set("active_unlock", row.LevelCondition);
  mPrize->SetCurrencyType(TableTool::Gold);
  mPrize->SetValue(std::string_view(ToText(PrizeOf(row))));
  lockobj->SetActive(!row.Unlock());
  mButton->SetEnable(row.Unlock() && left);
  auto& texts = LanguageManager::Get();
  // A locked difficulty names the level it needs, even when no runs are left either.
  mButton->SetDisableTips(row.Unlock() ? texts.GetLanguageByTID("active_none")
                                       : texts.GetLanguageByTID("active_unlock", row.LevelCondition));
  mButton->onClick = [activity, &row] { Begin(activity, row); };
}

void ActiveUICtrl::OnInit() {
  copyDiff->SetActive(false);
  mScrollInt->OnUpdateOne = [](int index, ActiveOneCtrl& card) { card.Init(Activities()[size_t(index)]); };
  // The buttons belong to the activity that is leaving the middle, so they stay hidden until
  // OnScrollEnd fills them anew.
  mScrollInt->OnBeginDragEvent = Bound(this, [this] {
    diffparent->SetActive(false);
    Text_Rule->GetObject().SetActive(false);
  });
  mScrollInt->OnScrollEnd = {this, [this](int index, ActiveOneCtrl*) { ShowDifficulties(index); }};
}

void ActiveUICtrl::OnOpen() {
  mScrollInt->Init(int(Activities().size()));
  ShowDifficulties(0);
}
void ActiveUICtrl::OnLanguageChange() {
  mScrollInt->Refresh();
  ShowDifficulties(currentChoose_);
}

void ActiveUICtrl::ShowDifficulties(int activity) {
  constexpr Grid kPlaces{3, {170, 0}, {-170, 0}};
  currentChoose_ = activity;
  // An index past the end counts as no rows, so with an empty table nothing below is indexed.
  size_t count = size_t(activity) < Activities().size() ? Activities()[size_t(activity)].rows.size() : 0;
  Text_Rule->GetObject().SetActive(count > 0);
  if (count > 0) Text_Rule->Set(Activities()[size_t(activity)].rows[0]->Notes + "_rule");
  while (diffparent->Children().size() < count) Clone(*copyDiff, diffparent.get());
  // Buttons are kept and used again: after an activity with five difficulties, one with three
  // fills the first three and switches the other two off.
  for (size_t i = 0; i < diffparent->Children().size(); ++i) {
    Object& button = *diffparent->Children()[i];
    button.SetActive(i < count);
    if (i >= count) continue;
    kPlaces.Place(button, int(i));
    button.Get<ActiveDiffCtrl>()->Init(activity, *Activities()[size_t(activity)].rows[i]);
  }
  diffparent->SetActive(true);
  Timeline().Append(Pop(*diffparent, 0.8f, 1, 0.2f).Ease(Ease::OutBack));
}
