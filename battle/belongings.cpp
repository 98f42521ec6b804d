/*
 * Answers from the save which cards are worn and what the current hero is like. Before there is a
 * player it gives no cards and an empty hero.
 */
#include "battle/doors.h"
#include "save/local_save.h"

namespace battle {
namespace {

// The reference is never to nothing, so the readers below need no check of their own.
const LocalSave::HeroOne& CurrentHero() {
  static const LocalSave::HeroOne none;
  LocalSave::HeroOne* hero = LocalSave::Player::Exists() ? LocalSave::mHeroData().GetHero(0) : nullptr;
  return hero ? *hero : none;
}

}  // namespace

std::vector<Belongings::Card> Belongings::GetWearCards() const {
  std::vector<Card> cards;
  if (!LocalSave::Player::Exists()) return cards;
  for (LocalSave::CardOne* card : LocalSave::GetWearCards()) cards.push_back({card->CardID, card->level});
  return cards;
}

// An id of 0 is answered with 1001.
int Belongings::currentHeroId() const { return CurrentHero().heroID ? CurrentHero().heroID : 1001; }
int Belongings::GetHeroShowHp() const { return CurrentHero().GetHeroShowHp(); }
int Belongings::GetHeroShowAttck() const { return CurrentHero().GetHeroShowAttck(); }
std::vector<int> Belongings::GetHeroUnlockSkills() const { return CurrentHero().GetHeroUnlockSkills(); }

}  // namespace battle
