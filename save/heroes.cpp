#include "save/heroes.h"

#include "save/add_log.h"
#include "save/local_save.h"
#include "tables/heroes.h"
#include "tables/registry.h"

namespace LocalSave {
namespace {

constexpr int kFirstHero = 1001;

auto& Rows() { return TableTool::LocalModelManager::Get().Hero_hero(); }

template <class F>
std::vector<int> Skills(int hero, F&& fits) {
  std::vector<int> found;
  auto* row = Rows().GetBeanById(hero);
  for (size_t i = 0; row && i < std::min(row->Skills.size(), row->SkillsUnlock.size()); ++i)
    if (fits(row->SkillsUnlock[i])) found.push_back(row->Skills[i]);
  return found;
}

}  // namespace

HeroData& mHeroData() { return Data().mHeroData; }

std::vector<int> HeroOne::GetHeroHaveSkills() const {
  auto* row = Rows().GetBeanById(heroID);
  return row ? row->Skills : std::vector<int>();
}
std::vector<int> HeroOne::GetHeroUnlockSkills() const {
  return Skills(heroID, [&](int level) { return level <= currentLevel; });
}
int HeroOne::GetCurrentUnLockSkill() const {
  auto skills = Skills(heroID, [&](int level) { return level == currentLevel; });
  return skills.empty() ? 0 : skills.back();
}

void HeroData::Init() {
  if (!mList.empty()) return;
  for (auto& row : Rows().GetAllBeans()) {
    mList[row.HeroID] = {row.HeroID,    row.Unlock != 0,     row.MaxLevel,    row.BaseAttack,
                         row.BaseHp,    row.BaseLevelAttack, row.BaseLevelHp, row.CurrentLevel,
                         row.StarLevel, row.GetWay,          row.GetPrice};
  }
  currentHeroId = kFirstHero;
  currentHumanId = currentSelectId = 0;
  Refresh();
}

HeroOne* HeroData::GetHero(int id) {
  auto found = mList.find(id ? id : currentHeroId);
  return found == mList.end() ? nullptr : &found->second;
}

const HeroOne& HeroData::Current() {
  static const HeroOne first{.heroID = kFirstHero};
  const HeroOne* chosen = GetHero(0);
  return chosen ? *chosen : first;
}

void HeroData::levelUp(int id) {
  if (HeroOne* hero = GetHero(id)) AddTo(hero->currentLevel, 1);
  Refresh();
}
void HeroData::SetSelectHero(int id) {
  currentHeroId = id;
  Refresh();
}
void HeroData::SetSelectHuman(int id) {
  currentHumanId = id;
  Refresh();
}
void HeroData::UnlockHero(int id) {
  HeroOne* hero = GetHero(id);
  if (!hero) return;
  if (AddLog* shared = AddLog::Instance()) shared->ShowNewHero(id);
  hero->unlock = true;
  Refresh();
}

}  // namespace LocalSave
