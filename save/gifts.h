// Things that are opened: the sealed weapon, packs of cards, the seals of heroes. What lies in the first is a list of
// the designers, beside the other lists of gifts.
#pragma once

#include <vector>

#include "core/run_doors.h"
#include "core/single.h"
#include "save/equip_one.h"

namespace LocalSave {

bool CanOpen(int equipID);
int SealOf(int hero);         // that holds it, or 0
bool HoldsHero(int equipID);  // a seal: its hero comes, and has a window of its own
// One of them goes, and what was in it is the player's. Answers what is shown; nothing when there was none left.
std::vector<EquipOne> OpenThing(int equipID);

}  // namespace LocalSave

// One component of the start scene.
class StoreManager : public core::Single<StoreManager>, core::Answers<core::GiftLists> {
 public:
  struct One : Gift {
    void Fields(engine::Fields& f) { f(FIELDS(EquipID, Count)); }
  };
  std::vector<One> gift6, giftX_;  // in a sealed weapon; beside what a wanted boss drops

  std::vector<Gift> giftX() const override { return {giftX_.begin(), giftX_.end()}; }

  void Fields(engine::Fields& f) { f(FIELDS(gift6))("giftX", giftX_); }
};
