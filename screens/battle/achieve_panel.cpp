#include "screens/battle/achieve_panel.h"

#include "battle/battle_module_data.h"
#include "core/game_time.h"
#include "core/report.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "engine/template.h"
#include "tables/registry.h"

using namespace Vyx::Util::Utils;

int BattleConditionUIBase::Limit(size_t argument) const {
  return argument < mData->CondTypeArgs.size() ? engine::ParseNumber(mData->CondTypeArgs[argument], 0) : 0;
}
void BattleConditionUIBase::Tell(const std::string& text, bool met) {
  constexpr engine::Colour green = engine::Colour::Hex(0x69d66a), red = engine::Colour::Hex(0xff3d5e);
  Text_Content->SetText(text);
  Text_Content->SetColour(met ? green : red);
}

void BattleConditionUI1001::OnRefresh() {
  int taken = BattleModuleData::Get().GetHittedCount(), most = Limit(2);
  Tell(FormatString("{0}:{1}/{2}", LanguageManager::Get().GetLanguageByTID("成就_受伤次数"), taken, most),
       taken <= most);
}
void BattleConditionUI1002::OnRefresh() {
  int now = BattleModuleData::Get().GetGameTime(), most = Limit(1);
  Tell(GetSecond2String(now) + "/" + GetSecond2String(most), now <= most);
}

void BattleLevelAchieveCtrl::Show(bool show) {
  child->SetActive(show);
  if (mCondition_) engine::Destroy(&mCondition_->GetObject());
  mCondition_ = nullptr;
  if (!show) return;
  int id = BattleModuleData::Get().ActiveID();
  const auto* row = TableTool::LocalModelManager::Get().Achieve_Achieve().GetBeanById(id);
  if (!row) {
    core::Reported("BattleLevelAchieveCtrl", "Achieveid[{0}]  dont in achievelist!!!", id);
    return;
  }
  auto* made = engine::MakeFrom(FormatString("UIPanel/BattleUI/condition/condition{0}", row->CondType), child.get());
  mCondition_ = made ? made->Get<BattleConditionUIBase>() : nullptr;
  if (mCondition_) mCondition_->Init(*row);
}
void BattleLevelAchieveCtrl::FrameStep() {
  if (mCondition_) mCondition_->OnRefresh();
}
