// What makes a hero stronger between two runs. The windows and the test player ask the same functions: what it costs,
// whether it may be done, and to do it, which pays, counts for the day and is on disk in one step.
//
//   Afford(EquipRaisePrice(piece), {this, [this] {
//     if (LocalSave::RaiseEquip(uniqueID_)) Jump();
//   }});
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "save/cards.h"
#include "save/equips.h"
#include "save/purse.h"

namespace LocalSave {

// Why something cannot be done now; windows say so.
enum class Refusal {
  None,     // it can
  Gone,     // there is no such thing, or not enough of it
  Highest,  // there is nothing above
  Price,    // something is missing that can be had
  Level,    // the player's level is too low
  Chapter,  // a chapter must be won first
  Event     // only an event brings it
};

// --- pieces and cards that are worn ---
Drops EquipRaisePrice(const EquipOne& one);  // of the next level: gold and material
Refusal CanRaiseEquip(const EquipOne& one);
bool RaiseEquip(const std::string& uniqueID);
std::vector<EquipRef> Raisable();  // of all that is worn, what could be raised now: the cheapest first

// The first of them lives on in the next quality and keeps its level; what the others had cost comes back. If one of
// them was worn, the new piece is.
struct Fused {
  EquipOne before, now;
  Got back;
};
Drops FusePrice(const EquipOne& one);
Refusal CanFuse(const std::vector<std::string>& uniqueIDs, bool free);  // free: for a video
std::optional<Fused> Fuse(const std::vector<std::string>& uniqueIDs, bool free);

// --- talents ---
Drops CardPrice();  // of the next draw
Refusal CanDrawCard();
CardOne* DrawCard();  // already at its new level; none when it cannot be

// --- heroes: growth_heroes.cpp ---
Refusal CanUnlockHero(int id);
bool UnlockHero(int id);
int HeroesReady();  // how many can be unlocked now: it costs nothing
bool JoinHero();    // a friend who comes by herself, to those of one level
Drops HeroRaisePrice(int id);
Refusal CanRaiseHero(int id);
bool RaiseHero(int id);

// --- super skills ---
Drops SuperSkillPrice(int id);
Refusal CanUnlockSuperSkill(int id);
bool UnlockSuperSkill(int id);  // does not choose it

}  // namespace LocalSave
