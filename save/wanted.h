// The board of wanted bosses. The first one can be hunted from the start, each other one when the one before it is
// beaten. A hunt takes a try, which comes back after a while. Who was beaten leaves a prize on the board, and the same
// once more for a video.
//
//   if (mWanted().Hunt(boss)) …             chosen: the next run that the hero window begins is for this one
//   if (mWanted().Begin()) …                that run begins; its try is gone
//   ShowGot(mWanted().Take(boss, false));   a prize: once, and on disk together with the mark that it was taken
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "core/single.h"
#include "save/purse.h"
#include "save/refill.h"

namespace LocalSave {

struct WantedData : LocalSaveBase {
  static constexpr int kBosses = 23;
  static constexpr int kFirst = 5001;  // the character of boss 0; the others follow
  // A first one soon, or short visits would never bring any.
  static constexpr Refill::Rule kTries{.most = 3, .seconds = 1800, .first = 300};
  static constexpr int kRevives = 3;  // for a video each

  // A bit for each boss.
  uint32_t Boss_Killed = 0, Boss_getAward = 0, Boss_AdGetAward = 0;
  Refill ChallengesMake{kTries.most};

  template <class C>
  void Columns(C& c) {
    c("Boss_Killed", Boss_Killed)("Boss_getAward", Boss_getAward)("Boss_AdGetAward", Boss_AdGetAward)("ChallengesMake",
                                                                                                      ChallengesMake);
  }

  // --- the board ---
  int currentBossID = -1;  // shown when the board opens; below 0: whoever is next
  int justBeaten = -1;     // and not seen on it yet
  int Next() const;        // the first one that is still free; kBosses when nobody is
  bool IsOpen(int boss) const { return boss == 0 || (boss > 0 && boss < kBosses && Has(Boss_Killed, boss - 1)); }
  bool IsBeaten(int boss) const { return Has(Boss_Killed, boss); }
  bool IsTaken(int boss, bool again) const { return Has(again ? Boss_AdGetAward : Boss_getAward, boss); }
  bool CanTake(int boss, bool again) const { return IsBeaten(boss) && !IsTaken(boss, again); }
  Drops Prize(int boss) const;
  Got Take(int boss, bool again);  // nothing when it cannot be taken
  bool HasPrize() const {
    return (Boss_Killed & ~Boss_getAward & ((1u << kBosses) - 1)) != 0;
  }  // without a video: for badges

  // --- the hunt ---
  bool Hunt(int boss);  // false: it is closed, or no try is left
  bool Begin();         // takes the try; false when there is none
  void Finished(bool killed);
  int Hunted() const { return hunted_; }
  int challgenRebornTimes = 0;  // revives left in this hunt
  std::string GetbossRoomID() const;
  // Whose rooms make the boss and whom it calls as strong as they are.
  int Chapter() const { return 1 + hunted_ / 4; }

  // --- what it leaves behind: groups of bosses leave better and better pieces ---
  int currentDropID() const;
  static int Group(int boss) { return boss < 3 ? 0 : std::min((boss + 2) / 5, 4); }

 private:
  static bool Has(uint32_t bits, int boss) { return boss >= 0 && boss < kBosses && (bits >> boss & 1); }
  int hunted_ = 0;
};

WantedData& mWanted();

}  // namespace LocalSave

// What the designers have put on the board. One component of the start scene.
class WantedManager : public core::Single<WantedManager> {
 public:
  struct AwardOne {
    int commonkey = 0, superkey = 0, daiom = 0;  // openings of the normal and the large diamond box, diamonds
    void Fields(engine::Fields& f) { f(FIELDS(commonkey, superkey, daiom)); }
  };
  std::vector<AwardOne> awardOnesList;  // by boss

  void Fields(engine::Fields& f) { f(FIELDS(awardOnesList)); }
};
