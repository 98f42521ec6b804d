/*
 * Works out a tour's state from cards and equips owned; HeroChange stays Idle.
 */
#include "save/cards.h"
#include "save/doors.h"
#include "save/equips.h"

LocalSave::Tours::State LocalSave::Tours::Process(Tour tour) const {
  if (tour == HeroChange) return Idle;
  bool learned = tour == Card ? !GetNoCard() : GetHaveEquips(true).size() > 1;
  return learned ? Over : Idle;
}
