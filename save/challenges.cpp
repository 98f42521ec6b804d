/*
 * Counts the challenges won and the runs left for each activity, both kept in the saved data. The
 * activities are read through GetActives, which runs ActiveData::Init first, so a new day refills
 * the list before a count is looked at. BeginActive takes a run from that list and GiveActiveBack
 * returns it.
 */
#include "save/challenges.h"

#include "core/report.h"
#include "core/time_manager.h"
#include "save/local_save.h"
#include "tables/activities.h"
#include "tables/registry.h"

namespace LocalSave {
namespace {

constexpr int kFirst = 2101;

ChallengeData& Challenges() { return Data().mChallengeData; }

}  // namespace

int Challenge_GetID() { return Challenges().ChallengeID; }
// The ids run on from 2101: with 2103 to be won next, two have been won.
int Challenge_GetPassCount() { return Challenge_GetID() - kFirst; }
bool Challenge_IsFirstIn() { return Challenges().bFirstIn; }
void Challenge_SetFirstIn() {
  Challenges().bFirstIn = false;
  Challenges().Refresh();
}
void ChallengeSucceed() {
  AddTo(Challenges().ChallengeID, 1);
  Challenges().bFirstIn = true;
  Challenges().Refresh();
}

void ActiveData::Init() {
  // An empty list is filled on any day, for instance on the first start.
  if (!TimeManager::CheckIsNewDay(day) && !list.empty()) return;
  list.clear();
  for (auto& activity : Tables().Stage_Level_activity().GetDifficults())
    list.push_back({int(list.size()), activity.GetCount(0)});
  Refresh();
}

std::vector<ActiveOne>& GetActives() {
  Data().mActiveData.Init();  // the game may have been open over night
  return Data().mActiveData.list;
}

int GetActiveCount(int index) {
  auto& list = GetActives();
  if (index >= 0 && size_t(index) < list.size()) return list[size_t(index)].Count;
  return core::Reported("LocaSave_Active", "GetActiveCount[{0}] is out of range, mActiveData.list.Count = {1}", index,
                        list.size());
}

void UseActiveCount(ActiveOne& active) {
  AddTo(active.Count, -1);
  Data().mActiveData.Refresh();
}

bool BeginActive(int index) {
  if (GetActiveCount(index) < 1) return false;
  UseActiveCount(GetActives()[size_t(index)]);
  mPaidRun().Begin({.activity = index});
  return true;
}

void GiveActiveBack(int index) {
  const auto& activities = Tables().Stage_Level_activity().GetDifficults();
  auto& list = GetActives();
  if (index < 0 || size_t(index) >= std::min(list.size(), activities.size())) return;
  int& left = list[size_t(index)].Count;
  // One run more, but not above the day's full count: 2 of 3 becomes 3, and 3 of 3 stays. The
  // outer max keeps a count that is already higher.
  left = std::max(left, std::min(left + 1, activities[size_t(index)].GetCount(0)));
  Data().mActiveData.Refresh();
}

}  // namespace LocalSave
