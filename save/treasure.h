// The lucky wheel: eight prizes, drawn for diamonds or, now and then, for a video. Every draw adds to the player's
// luck; when that is full, the next one is the golden prize for certain.
//
//   if (auto won = Spin(5, false)) …        paid, drawn and given; whatever the wheel shows then decides nothing
#pragma once

#include <optional>
#include <vector>

#include "core/single.h"
#include "save/purse.h"
#include "save/refill.h"

namespace LocalSave {

struct TreasureData : LocalSaveBase {
  static constexpr int kFullLuck = 100;
  static constexpr Refill::Rule kDraws{.most = 3, .seconds = 300, .first = 0};

  int LuckyValue = 0;
  Refill adtime;  // draws for a video; each start begins with one

  template <class C>
  void Columns(C& c) {
    c("LuckyValue", LuckyValue);
  }

  bool HasFreeDraw() { return adtime.Left(kDraws) > 0; }
  int Luck() const;
};

TreasureData& mTreasure();

struct Spun {
  std::vector<int> cells;  // in the order of drawing
  Got got;
};
Drops SpinPrice(int times);                      // in diamonds
std::optional<Spun> Spin(int times, bool free);  // none: too few diamonds, or no free draw is left
int DrawCell(int chance);                        // which prize 0 to 99999 stands for

}  // namespace LocalSave

// What the designers have put into the wheel. One component of the start scene.
class TreasureManger : public core::Single<TreasureManger> {
 public:
  struct Award {
    int EquipID = 0, Count = 1;
    void Fields(engine::Fields& f) { f(FIELDS(EquipID, Count)); }
  };
  std::vector<Award> AwardList;     // eight; the first is the golden one
  int onePrice = 0, fivePrice = 0;  // diamonds

  void Fields(engine::Fields& f) { f(FIELDS(AwardList, onePrice, fivePrice)); }
};
