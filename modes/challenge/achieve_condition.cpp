/*
 * Measures runs against achievements and words the result for the player. The constructor reads
 * the achievement's row, finds its kind in kKinds and turns the texts into numbers; the other
 * methods then work through that kind's functions. While a run lasts, the battle methods read its
 * live counters, and when it has ended Excute adds what it brought to the saved progress. If the
 * row or its kind is unknown, kind_ stays null, the texts are empty and nothing is added.
 */
#include "modes/challenge/achieve_condition.h"

#include <algorithm>
#include <vector>

#include "battle/battle_module_data.h"
#include "core/game_time.h"
#include "core/report.h"
#include "core/text.h"
#include "engine/numbers.h"
#include "media/language_manager.h"
#include "save/achieve.h"
#include "tables/registry.h"
#include "tables/tasks.h"

using core::Reported;
using engine::ToText;
using namespace Vyx::Util::Utils;

namespace {

using Run = BattleModuleData;
using Numbers = std::array<int, 3>;
using Words = std::vector<std::string>;

template <class... Args>
std::string Say(std::string_view id, const Args&... arguments) {
  return LanguageManager::Get().GetLanguageByTID(id, arguments...);
}
std::string Name(int entity) { return Say(FormatString("monstername{0}", entity)); }
std::string Minutes(int seconds) {
  // 240 seconds use the short text with 4, and 90 the long one with 1 and 30.
  return seconds % 60 ? Say("成就_时间分秒", seconds / 60, seconds % 60) : Say("成就_时间分", seconds / 60);
}

}  // namespace

// One row for each type of condition. An AchieveCondition points into the table, which is constant
// and so outlives it. Its functions capture nothing, as plain function pointers require, and get
// the run and the numbers passed in.
struct AchieveCondition::Kind {
  int type;
  size_t arguments;                                  // exactly so many; 0: the goal, and whatever follows
  int (*value)(const Run& run, const Numbers& n);    // so far: hits taken, seconds, or whom it has beaten
  int (*measure)(const Run& run, const Numbers& n);  // what the run has brought; none: its value
  size_t limit;                                      // the argument that the value must not pass, or 0
  Words (*words)(const Numbers& n);                  // of the description
};

namespace {

// The live test asks about the whole run, the measure about the rooms that count.
constexpr AchieveCondition::Kind kKinds[] = {
    {1001, 3, [](auto& run, auto&) { return run.GetHittedCount(); },
     [](auto& run, auto& n) { return int(run.GetCurrentRoomID() >= n[1] && run.GetHittedCount(n[1]) <= n[2]); }, 2,
     [](auto& n) {
       // The room that must be reached, then the hits allowed. With 10 and 3, a run that is in
       // room 10 or beyond with at most 3 hits counted for that room measures 1, any other 0.
       return Words{ToText(n[1]), ToText(n[2])};
     }},
    {1002, 2, [](auto& run, auto&) { return run.GetGameTime(); },
     [](auto& run, auto& n) { return int(run.Win() && run.GetGameTime() <= n[1]); }, 1,
     [](auto& n) { return Words{Minutes(n[1])}; }},
    {1003, 0, [](auto& run, auto&) { return run.GetKillMonsters(); }, nullptr, 0,
     [](auto& n) { return Words{ToText(n[0])}; }},
    {1004, 0, [](auto& run, auto&) { return run.GetKillBoss(); }, nullptr, 0,
     [](auto& n) { return Words{ToText(n[0])}; }},
    {1005, 2, [](auto& run, auto& n) { return run.GetKillBoss(n[1]); }, nullptr, 0,
     [](auto& n) { return Words{Name(n[1])}; }},
    {1006, 2, [](auto& run, auto& n) { return run.GetKillMonsters(n[1]); }, nullptr, 0,
     [](auto& n) {
       return Words{Name(n[1]), ToText(n[0])};
     }},
};
constexpr int kTime = 1002;

}  // namespace

AchieveCondition::AchieveCondition(int achieveid) : id_(achieveid) {
  const auto* row = Tables().Achieve_Achieve().GetBeanById(id_);
  if (!row) return;
  auto kind = std::ranges::find(kKinds, row->CondType, &Kind::type);
  if (kind == std::end(kKinds)) return;
  kind_ = kind;
  const std::vector<std::string>& texts = row->CondTypeArgs;
  const std::string name = FormatString("AchieveCondition{0}", row->CondType);
  if (kind->arguments && texts.size() != kind->arguments) {
    // Reported, but not given up: the texts that are there are still read, up to the three that n_
    // holds.
    Reported(name, "Args.Length:{0} != {1}   !!!", texts.size(), kind->arguments);
  }
  for (size_t i = 0; i < std::min(texts.size(), n_.size()); ++i) {
    auto number = engine::ParseNumber<int>(texts[i]);
    // The goal at index 0 and texts beyond the kind's own number turn into 0 without a report.
    if (!number && i > 0 && i < kind->arguments) Reported(name, "Args[{0}] is not a int type", i);
    n_[i] = number.value_or(0);
  }
}

std::string AchieveCondition::GetName() const { return kind_ ? Say(FormatString("成就_名称{0}", kind_->type)) : ""; }
std::string AchieveCondition::GetConditionString() const {
  return kind_ ? Say(FormatString("成就_条件{0}", kind_->type), kind_->words(n_)) : "";
}
int AchieveCondition::GetMax() const { return LocalSave::Achieve_Get(id_).maxcount(); }
int AchieveCondition::GetCurrent() const { return LocalSave::Achieve_Get(id_).currentcount; }

void AchieveCondition::Excute() const {
  // Kinds with a limit add 1 or 0 for the whole run; the others have no measure and add the number
  // beaten in it.
  if (kind_) LocalSave::Achieve_AddProgress(id_, (kind_->measure ? kind_->measure : kind_->value)(Run::Get(), n_));
}

bool AchieveCondition::HasLimit() const { return kind_ && kind_->limit; }
// The limit itself still holds: with 3 allowed, the third hit passes and the fourth does not. For
// the time limit this says nothing about a win, which is asked for when the run is measured.
bool AchieveCondition::IsFinish() const { return HasLimit() && GetBattleValue() <= n_[kind_->limit]; }
std::string AchieveCondition::GetBattleMaxString() const {
  if (!HasLimit()) return "";
  return kind_->type == kTime ? GetSecond2String(n_[kind_->limit]) : ToText(n_[kind_->limit]);
}
int AchieveCondition::GetBattleValue() const {
  if (!kind_) return 0;
  int value = kind_->value(Run::Get(), n_);
  // 12 beaten in this run and 30 saved before show as 42. Ask before Excute, which puts the run's
  // part into the saved count as well.
  if (!HasLimit()) LocalSave::AddTo(value, GetCurrent());
  return value;
}
std::string AchieveCondition::GetBattleString() const {
  int value = GetBattleValue();
  // Three forms: progress against the goal as in 42/50, clock time against the limit, and for hits
  // a sentence of the language table.
  if (!HasLimit()) return FormatString("{0}/{1}", value, GetMax());
  if (kind_->type == kTime) return FormatString("{0}/{1}", GetSecond2String(value), GetBattleMaxString());
  return Say("成就_受伤次数", value, GetBattleMaxString());
}

bool AchieveConditions::Excute(LocalSave::AchieveDataOne& one) {
  AchieveCondition condition(one.achieveid);
  condition.Excute();
  // Tells the caller whether the kind was known; for an unknown one Excute has changed nothing.
  return condition.Known();
}
