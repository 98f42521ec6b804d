// What skills and buffs share.
#pragma once

#include <string>

#include "battle/battle_hub.h"
#include "battle/game_logic.h"
#include "core/error_reports.h"
#include "core/report.h"
#include "core/text.h"

class EntityBase;

namespace skills {

// Hangs the effect on its place at the body, until GameLogic::EffectCache; none without such a row.
engine::Object* AttachEffect(EntityBase& entity, int fxId);

// A row that cannot be used is met again and again, but told once a run.
template <class... Args>
core::Neutral ReportedOnce(std::string_view title, std::string_view format, const Args&... arguments) {
  std::string message = Vyx::Util::Utils::FormatString(format, arguments...);
  if (BattleHub::Get().missingEffects.insert(message).second) SdkManager::Bugly_Report(title, message);
  return {};
}

}  // namespace skills
