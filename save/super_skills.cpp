/*
 * Keeps the super skills in step with their table and answers which one a run uses. Init has to
 * run at start-up, because texts, cooldowns and prices are not saved and are filled in from the
 * rows each time.
 */
#include "save/super_skills.h"

#include "save/local_save.h"
#include "tables/registry.h"
#include "tables/skills.h"

namespace LocalSave {

SuperSkillData& mSuperSkillData() { return Data().mSuperSkillData; }

void SuperSkillData::Init() {
  constexpr size_t kUnlockable = 9;  // the table's first; the rest belongs to bosses
  bool first = mList.empty();
  auto rows = Tables().Skill_super().GetAllBeans();
  for (auto& row : rows.first(std::min(rows.size(), kUnlockable))) {
    auto [found, isNew] = mList.try_emplace(row.SkillID);
    SuperSkillOne& one = found->second;
    // Only a new entry takes the table's unlock; for a known one that would undo what the player
    // has opened.
    if (isNew) one.id = row.SkillID, one.unlock = row.Unlock;
    one.name = row.Name, one.info = row.Info, one.cd = row.CD;
    one.unlockType = row.UnlockType, one.unlockPrice = row.UnlockPrice;
  }
  if (!first) return;
  currentSuperSkillID = 0;
  Refresh();
}

SuperSkillOne* SuperSkillData::GetSuperSkillOne(int id) {
  auto found = mList.find(id);
  return found == mList.end() ? nullptr : &found->second;
}

int SuperSkillData::InRuns() {
  constexpr int kFirst = 1004;
  int id = currentSuperSkillID;
  // A choice of 0, a locked skill or one without a row falls back to 1004.
  return SuperSkillOneIsUnlock(id) && Tables().Skill_super().GetBeanById(id) ? id : kFirst;
}

void SuperSkillData::UnlockuperSkillOne(int id) {
  if (SuperSkillOne* one = GetSuperSkillOne(id)) one->unlock = true;
  Refresh();
}

void SuperSkillData::SetSelectSuperSkill(int id) {
  currentSuperSkillID = id;
  Refresh();
}

}  // namespace LocalSave
