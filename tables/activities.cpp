/*
 * Groups the activity table into difficulties by type and a list of challenges, and finds rooms by
 * a text key built from an activity's StageLevel. The lists point at the model's own rows, so
 * those must stay where they are.
 */
#include "tables/activities.h"

#include <algorithm>
#include <map>

#include "core/run_doors.h"
#include "core/text.h"
#include "tables/doors.h"
#include "tables/registry.h"

namespace TableTool {

bool Stage_Level_activity::Unlock() const { return core::Ask<Player>().GetLevel() >= LevelCondition; }

void Stage_Level_activityModel::Init() {
  std::map<int, ActivityTypeData> byType;
  for (const Stage_Level_activity& row : GetAllBeans())
    if (row.ID < 2000) byType[row.Type].rows.push_back(&row);
  for (auto& [type, activity] : byType) {
    activity.type = type;
    activity.index = int(activities_.size());
    std::sort(activity.rows.begin(), activity.rows.end(), [](auto* a, auto* b) { return a->ID < b->ID; });
    activities_.push_back(std::move(activity));
  }
  // The first missing id ends the list: with 2101, 2102 and 2104 in the table, 2104 is left out.
  for (int id = 2101; const Stage_Level_activity* row = GetBeanById(id); ++id) challenges_.push_back(row);
}

const Stage_Level_activitylevel* Stage_Level_activitylevelModel::GetRoom(int activityid, int room) const {
  const Stage_Level_activity* activity = Tables().Stage_Level_activity().GetBeanById(activityid);
  // StageLevel "21" and room 7 give the key "21007".
  return activity ? GetBeanById(Vyx::Util::Utils::FormatString("{0}{1:D3}", activity->StageLevel, room)) : nullptr;
}

int Stage_Level_activitylevelModel::GetMaxLayer(int activityid) const {
  // Counting ends at the first gap, or at 999, the last number that three digits hold.
  int rooms = 0;
  while (rooms < 999 && GetRoom(activityid, rooms + 1)) ++rooms;
  return rooms;
}
int Stage_Level_activitylevelModel::GetMaxLayer() const { return GetMaxLayer(core::Ask<core::RunState>().ActiveID()); }

}  // namespace TableTool
