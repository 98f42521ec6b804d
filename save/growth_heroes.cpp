// How heroes come and grow.
#include "save/growth.h"
#include "save/heroes.h"
#include "save/stage.h"

namespace LocalSave {

constexpr int kEnergyStone = 30105;

// One that is there already has nothing above it.
Refusal CanUnlockHero(int id) {
  // An id of 0 counts as no hero and is not looked up.
  const HeroOne* hero = id ? mHeroData().GetHero(id) : nullptr;
  if (!hero) return Refusal::Gone;
  if (hero->unlock) return Refusal::Highest;
  if (hero->heroGetWay != HeroOne::kByChapters) return Refusal::Event;
  return mStage().CurrentStage > 1 ? Refusal::None : Refusal::Chapter;
}

bool UnlockHero(int id) {
  if (CanUnlockHero(id) != Refusal::None) return false;
  mHeroData().UnlockHero(id);
  return true;
}

int HeroesReady() {
  return int(
      std::ranges::count_if(mHeroData().mList, [](auto& one) { return CanUnlockHero(one.first) == Refusal::None; }));
}

bool JoinHero() {
  constexpr int kFriend = 1002, kAtLevel = 2;
  // Exactly this level, not from it on: at level 3 she no longer comes. This path goes past
  // CanUnlockHero, so it checks for itself that she is not there yet.
  if (GetLevel() != kAtLevel || mHeroData().IsUnlock(kFriend)) return false;
  mHeroData().UnlockHero(kFriend);
  return true;
}

Drops HeroRaisePrice(int id) {
  const HeroOne* hero = mHeroData().GetHero(id);
  // Twice the current level: level 3 costs 6, and level 0 counts as 1 and costs 2.
  return {Thing(kEnergyStone, hero ? 2 * std::max(hero->currentLevel, 1) : 0)};
}

Refusal CanRaiseHero(int id) {
  const HeroOne* hero = mHeroData().GetHero(id);
  // Refused before the price is looked at, since an unknown hero would cost 0 stones.
  if (!hero || !hero->unlock) return Refusal::Gone;
  if (hero->currentLevel >= hero->maxLevel) return Refusal::Highest;
  return Missing(HeroRaisePrice(id)).empty() ? Refusal::None : Refusal::Price;
}

bool RaiseHero(int id) {
  // Paid before levelUp, because the price follows from the level the hero still has.
  if (CanRaiseHero(id) != Refusal::None || !Pay(HeroRaisePrice(id))) return false;
  mHeroData().levelUp(id);
  return true;
}

}  // namespace LocalSave
