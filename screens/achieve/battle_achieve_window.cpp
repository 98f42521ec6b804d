/*
 * Fills the window with a row for each achievement of the current chapter and starts the run of
 * the one that is tapped. OnLanguageChange sorts the ids and has each row look up its texts,
 * colour and price in Init. A tap goes from the row's button through OnButtonClick to Begin, which
 * asks for the keys before the battle starts.
 */
#include "screens/achieve/battle_achieve_window.h"

#include <algorithm>

#include "battle/battle_module_data.h"
#include "battle/game_logic.h"
#include "battle/play_battle.h"
#include "core/notify_const.h"
#include "media/resource_manager.h"
#include "modes/challenge/achieve_condition.h"
#include "modes/challenge/challenge_mode.h"
#include "save/achieve.h"
#include "screens/main/purse.h"
#include "tables/activities.h"
#include "tables/config.h"
#include "tables/registry.h"
#include "tables/tasks.h"
#include "ui/rows.h"
#include "ui/window_ui.h"

using namespace engine;

namespace {

std::string RuleOf(const TableTool::Stage_Level_activity& run) {
  // A mode object is made just to be asked for its conditions and goes when the function returns;
  // the result is empty if there are none.
  auto challenge = MakeOwn<ChallengeModeBase>();
  challenge->Init(run);
  std::string rule;
  for (const std::string& one : challenge->GetConditions()) rule += (rule.empty() ? "" : " · ") + one;
  return rule;
}

}  // namespace

void BattleAchieveOneCtrl::Init(int achieveid) {
  const auto* row = Tables().Achieve_Achieve().GetBeanById(achieveid);
  const bool finished = LocalSave::Achieve_IsFinish(achieveid);
  Text_Content->Set("achieve_run", row ? row->Index : 0, AchieveCondition(achieveid).GetConditionString());
  // The achievement and its run share one id in two tables; either lookup may give null, and the
  // texts then fall back to 0 or nothing.
  const auto* run = Tables().Stage_Level_activity().GetBeanById(achieveid);
  const std::string rule = run ? RuleOf(*run) : "";
  Text_Rule->SetText(rule);
  Text_Rooms->Set("achieve_rooms", run ? run->MaxLayer : 0);
  constexpr float kMiddle = 6, kAbove = 26;
  Text_Content->GetRect().SetAnchoredPosition(
      {Text_Content->GetRect().AnchoredPosition().x, rule.empty() ? kMiddle : kAbove});
  Image_BG->SetSprite(ResourceManager::GetSprite("ui", finished ? "button_small_green" : "button_small_orange"));
  Image_Finish->SetActive(finished);
  Price->SetActive(!finished);
  mKindCtrl->Init(row ? row->CondType : 0);
  mKeyCtrl->SetCurrencyType(TableTool::Key);
  mKeyCtrl->SetValue(GameConfig::GetModeLevelKey());
  mKeyCtrl->UseTextRed();
  mButton->onClick = [this, achieveid] {
    // Asked again at the tap, since the achievement may have been finished after the row was
    // filled.
    if (!LocalSave::Achieve_IsFinish(achieveid)) OnButtonClick(achieveid);
  };
}

void BattleAchieveUICtrl::OnOpen() { whileOpen.Keep(GameLogic::HoldTime()); }

// Those that are still to be won come first.
void BattleAchieveUICtrl::OnLanguageChange() {
  auto ids = Tables().Achieve_Achieve().GetStageList(BattleModuleData::Get().Level_CurrentStage(), false);
  // False sorts before true, then the lower id: with 3 finished, 3, 5, 4 becomes 4, 5, 3.
  std::ranges::sort(ids, {}, [](int id) { return std::pair(LocalSave::Achieve_IsFinish(id), id); });
  FillRows<BattleAchieveOneCtrl>(*copyachieve, ids.size(), [&](size_t i, BattleAchieveOneCtrl& one) {
    one.OnButtonClick = {this, &BattleAchieveUICtrl::Begin};
    one.Init(ids[i]);
  });
}

void BattleAchieveUICtrl::Begin(int achieveid) {
  if (!GameLogic::CanPlayBattle()) return;
  Afford({LocalSave::Keys(GameConfig::GetModeLevelKey())}, [achieveid] {
    WindowUI::SendNotification(NotifyConst::UI_Currency::UseCurrencyKey);
    GameLogic::PlayBattle_Achieve(achieveid);
  });
}
