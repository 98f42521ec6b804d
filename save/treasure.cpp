/*
 * Draws prizes on the wheel. Spin checks the prize list first, then takes the price or a free
 * draw, and picks all cells before the prizes are given together. DrawOne keeps the luck in the
 * saved TreasureData, and DrawCell turns a random number into a cell.
 */
#include "save/treasure.h"

#include <algorithm>

#include "core/chance.h"
#include "save/local_save.h"

namespace LocalSave {
namespace {

// The draw that would make luck more than full is the golden one, and luck begins anew.
int DrawOne(TreasureData& data) {
  // Luck of 99 becomes 100 and still draws by chance; the next draw would make 101, so it gives
  // cell 0.
  data.LuckyValue = data.Luck() + 1;
  if (data.LuckyValue <= TreasureData::kFullLuck) return DrawCell(GameLogic::Random(0, 100'000));
  data.LuckyValue = 0;
  return 0;
}

}  // namespace

TreasureData& mTreasure() { return Data().mTreasure; }

int TreasureData::Luck() const { return std::clamp(LuckyValue, 0, kFullLuck); }

int DrawCell(int chance) {
  // The limits add up, so a cell's share is the gap to the limit before it: chance 12 gives cell
  // 2, whose share is 5,000.
  constexpr struct {
    int below, cell;
  } kChances[] = {{1, 0}, {10, 4}, {5'010, 2}, {10'010, 6}, {25'010, 1}, {40'010, 5}, {70'010, 3}};
  for (auto& one : kChances) {
    if (chance < one.below) return one.cell;
  }
  return 7;
}

Drops SpinPrice(int times) {
  const auto* manager = TreasureManger::Instance();
  return {Diamonds(!manager ? 0 : times > 1 ? manager->fivePrice : manager->onePrice)};
}

std::optional<Spun> Spin(int times, bool free) {
  constexpr size_t kCells = 8;
  const auto* manager = TreasureManger::Instance();
  TreasureData& data = mTreasure();
  if (!manager || manager->AwardList.size() < kCells) return {};
  if (free ? !data.adtime.Use(data.kDraws) : !Pay(SpinPrice(times))) return {};
  Spun spun;
  Drops list;
  for (int i = 0; i < times; ++i) {
    int cell = DrawOne(data);
    const auto& award = manager->AwardList[size_t(cell)];
    spun.cells.push_back(cell);
    list.push_back(Thing(award.EquipID, award.Count));
  }
  data.Refresh();
  spun.got = Give(list);
  return spun;
}

}  // namespace LocalSave
