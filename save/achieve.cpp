/*
 * Keeps the achievement records of the save and pays out their rewards. A record holds only
 * progress and whether the reward was taken; goal, condition and reward come from the table row
 * with the same id, and being finished is worked out afresh at each question. Access goes through
 * Achieve_Get, which creates what is missing, so even a plain query or count can add to the save.
 */
#include "save/achieve.h"

#include <algorithm>

#include "core/report.h"
#include "core/run_doors.h"
#include "engine/numbers.h"
#include "save/doors.h"
#include "save/local_save.h"
#include "tables/chapters.h"
#include "tables/registry.h"
#include "tables/tasks.h"

namespace LocalSave {
namespace {

template <class F>
int Count(int stage, F&& fits) {
  auto& ids = Tables().Achieve_Achieve().GetStageList(stage, true);
  return int(std::count_if(ids.begin(), ids.end(), [&](int id) { return fits(Achieve_Get(id)); }));
}

}  // namespace

const TableTool::Achieve_Achieve* AchieveDataOne::mData() const {
  return Tables().Achieve_Achieve().GetBeanById(achieveid);
}

// The first condition argument is the goal. isfinish asks for it each time, so a row without
// arguments is reported at every check.
int AchieveDataOne::maxcount() const {
  auto* row = mData();
  if (row && !row->CondTypeArgs.empty()) return engine::ParseNumber<int>(row->CondTypeArgs[0], 0);
  core::Reported("LocalSave_Achieve", " id:{0}  CondTypeArgs.Length == 0", achieveid);
  return -1;
}

AchieveDataOne& Achieve_Get(int id) {
  AchieveData& store = Data().mAchieveData;
  auto [found, isNew] = store.list.try_emplace(id);
  if (isNew) {
    // try_emplace leaves the id at 0, and mData needs it to find the row.
    found->second.achieveid = id;
    store.Refresh();
  }
  found->second.currentcount = std::max(found->second.currentcount, 0);  // in a damaged save nobody could reach it
  // Map entries stay where they are, so the reference survives the creation of other records.
  return found->second;
}

void Achieve_AddProgress(int id, int count) {
  AddTo(Achieve_Get(id).currentcount, count);
  Data().mAchieveData.Refresh();
}
bool Achieve_IsFinish(int id) { return Achieve_Get(id).isfinish(); }
bool Achieve_Isgot(int id) { return Achieve_Get(id).isgot; }

std::optional<Got> Achieve_Claim(int id) {
  AchieveDataOne& one = Achieve_Get(id);
  const auto* row = one.mData();
  if (!row || one.isgot || !one.isfinish()) return {};
  // Marked as taken before anything is given, so a second claim finds nothing left.
  one.isgot = true;
  Data().mAchieveData.Refresh();
  return Give(row->GetRewards());
}

void Achieve_ExcuteCurrentStage() {
  auto& run = core::Ask<core::RunState>();
  if (!run.Challenge_ismainchallenge()) return;
  // In such a run the active id is the id of the achievement.
  AchieveDataOne& one = Achieve_Get(run.ActiveID());
  if (!core::Ask<AchieveConditions>().Excute(one)) {
    auto* row = one.mData();
    // The row may be missing as well; 0 is then reported as the condition.
    core::Reported("LocalSave_Achieve", "AchieveCondition{0} does not exist", row ? row->CondType : 0);
  }
}

int Achieve_get_finish_count(int stage) {
  return Count(stage, [](auto& one) { return one.isfinish(); });
}
int Achieve_get_finish_notgot_count(int stage) {
  return Count(stage, [](auto& one) { return one.isfinish() && !one.isgot; });
}
int Achieve_get_finish_notgot_count() {
  int count = 0;
  for (int stage = Tables().Stage_Level_stagechapter().GetMaxChapter(); stage >= 1; --stage)
    count += Achieve_get_finish_notgot_count(stage);
  return count;
}

}  // namespace LocalSave
