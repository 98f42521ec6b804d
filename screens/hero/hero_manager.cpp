/*
 * Answers whose numbers the hero windows show: the hero set in BattleHub, or the save's current
 * one while that is 0, and opens the new hero's window.
 */
#include "screens/hero/hero_manager.h"

#include "battle/battle_hub.h"
#include "save/heroes.h"
#include "ui/window_ui.h"

int HeroIntensifyManger::currentIntensifyId() const {
  int shown = BattleHub::Get().shownHero;
  return shown ? shown : LocalSave::mHeroData().Current().heroID;
}
void HeroIntensifyManger::SetCurrent(int hero) { BattleHub::Get().shownHero = hero; }

void HeroIntensifyManger::Created() {
  Single::Created();
  announces_.emplace();
}
void HeroIntensifyManger::NewHero::Open() { WindowUI::ShowWindow(WindowID_NewHero); }
