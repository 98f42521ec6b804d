#include "save/super_skills.h"

#include "save/local_save.h"
#include "tables/registry.h"
#include "tables/skills.h"

namespace LocalSave {

SuperSkillData& mSuperSkillData() { return Data().mSuperSkillData; }

void SuperSkillData::Init() {
  constexpr size_t kUnlockable = 9;  // the table's first; the rest belongs to bosses
  if (!mList.empty()) return;
  auto rows = TableTool::LocalModelManager::Get().Skill_super().GetAllBeans();
  for (auto& row : rows.first(std::min(rows.size(), kUnlockable)))
    mList[row.SkillID] = {row.SkillID, row.Name, row.CD, row.Info, row.Unlock, row.UnlockType, row.UnlockPrice};
  currentSuperSkillID = 0;
  Refresh();
}

SuperSkillOne* SuperSkillData::GetSuperSkillOne(int id) {
  auto found = mList.find(id);
  return found == mList.end() ? nullptr : &found->second;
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
