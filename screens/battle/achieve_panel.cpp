/*
 * Shows the achievement that a challenge is played for, with its icon and progress. Show makes a
 * condition from the active id and places the panel; FrameStep then asks the condition each frame
 * and redraws the text when its value has changed.
 */
#include "screens/battle/achieve_panel.h"

#include "battle/battle_module_data.h"
#include "core/report.h"
#include "engine/numbers.h"
#include "media/resource_manager.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "tables/tasks.h"

void BattleLevelAchieveCtrl::Show(bool show) {
  child->SetActive(show);
  // An empty condition makes FrameStep return at once, both for a hidden panel and for an id
  // without a row.
  mCondition_.reset();
  if (!show) return;
  int id = BattleModuleData::Get().ActiveID();
  const auto* row = Tables().Achieve_Achieve().GetBeanById(id);
  if (!row) {
    core::Reported("BattleLevelAchieveCtrl", "Achieveid[{0}]  dont in achievelist!!!", id);
    return child->SetActive(false);
  }
  mCondition_.emplace(id);
  Image_Icon->SetSprite(ResourceManager::GetSprite("achieve", "kind" + engine::ToText(row->CondType)));
  constexpr float kWaves = 50;  // the line that counts them stands above
  bool waves = Tables().Stage_Level_stagechapter().is_wave_room();
  child->GetRect()->SetAnchoredPosition({0, waves ? -kWaves : 0});
  // With -1 the first step also draws a value of 0, which would otherwise count as shown already.
  shown_ = -1;
  FrameStep();
}

void BattleLevelAchieveCtrl::FrameStep() {
  constexpr engine::Colour kHolds = engine::Colour::Hex(0x69d66a), kBroken = engine::Colour::Hex(0xff3d5e);
  if (!mCondition_ || BattleModuleData::Get().Prize()) return;  // what is paid has been added already
  int value = mCondition_->GetBattleValue();
  if (std::exchange(shown_, value) == value) return;
  Text_Content->SetText(mCondition_->GetBattleString());
  Text_Content->SetColour(!mCondition_->HasLimit()  ? engine::Colour{1, 1, 1, 1}
                          : mCondition_->IsFinish() ? kHolds
                                                    : kBroken);
}
