/*
 * Joins the hero table with what the save keeps of each hero. Init has to run after the save is
 * read and the tables are there, because a hero's attack, health and price are not saved and stay
 * 0 until then. Levelling and unlocking find their hero through GetHero, where 0 means the chosen
 * one.
 */
#include "save/heroes.h"

#include "save/add_log.h"
#include "save/local_save.h"
#include "tables/heroes.h"
#include "tables/registry.h"

namespace LocalSave {
namespace {

constexpr int kFirstHero = 1001;

auto& Rows() { return Tables().Hero_hero(); }

// Skills and SkillsUnlock pair by index, and the shorter one sets the end. With unlock levels 1, 5
// and 10 and a hero at 5, GetHeroUnlockSkills gets the first two and GetCurrentUnLockSkill the
// second.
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
  // Asked before the loop, which fills the list; a player who already has heroes keeps the chosen
  // one.
  bool first = mList.empty();
  for (auto& row : Rows().GetAllBeans()) {
    auto [found, isNew] = mList.try_emplace(row.HeroID);
    HeroOne& hero = found->second;
    // Only a new hero takes its lock and level from the table; a saved one keeps its own.
    if (isNew) hero = {.heroID = row.HeroID, .unlock = row.Unlock != 0, .currentLevel = row.CurrentLevel};
    hero.maxLevel = row.MaxLevel;
    hero.baseAttack = row.BaseAttack, hero.baseLevelAttack = row.BaseLevelAttack;
    hero.baseHp = row.BaseHp, hero.baseLevelHp = row.BaseLevelHp;
    hero.heroStarLevel = row.StarLevel;
    hero.heroGetWay = row.GetWay, hero.heroPrice = row.GetPrice;
  }
  if (!first) return;
  currentHeroId = kFirstHero;
  currentHumanId = currentSelectId = 0;
  Refresh();
}

HeroOne* HeroData::GetHero(int id) {
  // find and not [], which would add an empty hero for an unknown id.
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
