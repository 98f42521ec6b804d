// The playable heroes: which are open, how far each has grown, and which one is chosen.
#pragma once

#include <map>
#include <vector>

#include "engine/numbers.h"
#include "save/store.h"

namespace LocalSave {

// Its numbers are those of its row, as the table says now; only what the player has reached is kept.
struct HeroOne {
  int heroID = 0;
  bool unlock = false;
  int currentLevel = 0;

  int maxLevel = 0;
  int baseAttack = 0, baseHp = 0;            // at level 1
  int baseLevelAttack = 0, baseLevelHp = 0;  // more a level
  int heroStarLevel = 0;
  int heroGetWay = 0;  // how it is unlocked: kByChapters, kByEvent
  float heroPrice = 0;
  static constexpr int kByChapters = 1, kByEvent = 3;

  template <class C>
  void Columns(C& c) {
    c("heroID", heroID)("unlock", unlock)("currentLevel", currentLevel);
  }

  int GetHeroShowAttck() const { return AtLevel(baseAttack, baseLevelAttack); }
  int GetHeroShowHp() const { return AtLevel(baseHp, baseLevelHp); }
  int GetHeroPower() const { return engine::ToInt(GetHeroShowHp() + 4.0 * GetHeroShowAttck()); }

  std::vector<int> GetHeroHaveSkills() const;    // all that it can ever have
  std::vector<int> GetHeroUnlockSkills() const;  // those of its level
  int GetCurrentUnLockSkill() const;             // the one that this very level brings, or 0

 private:
  int AtLevel(int base, int growth) const { return engine::ToInt(base + double(growth) * (currentLevel - 1.0)); }
};

struct HeroData : LocalSaveBase {
  std::map<int, HeroOne> mList;
  int currentHeroId = 0;   // the chosen one
  int currentHumanId = 0;  // and its body
  int currentSelectId = 0;

  template <class C>
  void Columns(C& c) {
    c("mList", mList)("currentHeroId", currentHeroId)("currentHumanId", currentHumanId);
    c("currentSelectId", currentSelectId);
  }

  void Init();               // start-up: those of the table join, and all are as it says
  HeroOne* GetHero(int id);  // 0: the chosen one; none when there is no such hero
  const HeroOne& Current();  // the chosen one; else the first hero, without numbers
  bool IsUnlock(int id) { return GetHero(id) && GetHero(id)->unlock; }
  int Getcount() const { return int(mList.size()); }

  void levelUp(int id);  // whoever calls has taken the price
  void SetSelectHero(int id);
  void SetSelectHuman(int id);
  void UnlockHero(int id);  // announces it, the first time
};

HeroData& mHeroData();

}  // namespace LocalSave
