/*
 * Runs the hunt for wanted bosses and hands out their prizes. Hunt remembers a boss without
 * spending a try; Begin spends it and starts the run. Finished sets the boss's bit in Boss_Killed,
 * which opens the next boss and lets Take give the prize.
 */
#include "save/wanted.h"

#include "core/text.h"
#include "engine/settings.h"
#include "save/local_save.h"

namespace LocalSave {

WantedData& mWanted() { return Data().mWanted; }

// --- the board ---

int WantedData::Next() const {
  // Ends at kBosses at the latest, since IsBeaten is false for a boss outside the board.
  int boss = 0;
  while (IsBeaten(boss)) ++boss;
  return boss;
}

Drops WantedData::Prize(int boss) const {
  const auto* manager = WantedManager::Instance();
  if (!manager || boss < 0 || size_t(boss) >= manager->awardOnesList.size()) return {};
  const auto& award = manager->awardOnesList[size_t(boss)];
  Drops prize;
  for (auto [id, count] : {std::pair(TableTool::DiamondBoxNormal, award.commonkey),
                           {TableTool::DiamondBoxLarge, award.superkey},
                           {TableTool::Diamond, award.daiom}}) {
    if (count > 0) prize.push_back(Currency(id, count));
  }
  return prize;
}

Got WantedData::Take(int boss, bool again) {
  if (!CanTake(boss, again)) return {};
  (again ? Boss_AdGetAward : Boss_getAward) |= 1u << boss;
  Refresh();
  return Give(Prize(boss));
}

// --- the hunt ---

bool WantedData::Hunt(int boss) {
  if (!IsOpen(boss) || ChallengesMake.Left(kTries) == 0) return false;
  hunted_ = boss;
  return true;
}

bool WantedData::Begin() {
  if (!ChallengesMake.Use(kTries)) return false;
  challgenRebornTimes = kRevives;
  mPaidRun().Begin({.hunt = true});
  engine::Settings::Get().SetInt("challenge", 1);  // it cannot be taken up again after the game has ended
  return true;
}

void WantedData::Finished(bool killed) {
  if (!killed) return;
  // Must come before the bit is set, or a first win would look like a repeat.
  if (!IsBeaten(hunted_)) justBeaten = hunted_;
  Boss_Killed |= 1u << hunted_;
  currentBossID = std::min(hunted_ + 1, kBosses - 1);
  Refresh();
}

std::string WantedData::GetbossRoomID() const { return Vyx::Util::Utils::FormatString("boss{0:D2}B", hunted_ + 1); }

int WantedData::currentDropID() const {
  constexpr int kDrops[] = {1301, 1304, 1305, 1306, 1307};
  // Boss 7 is in group (7 + 2) / 5 = 1 and leaves 1304; boss 8 is in group 2 and leaves 1305.
  return kDrops[Group(hunted_)];
}

}  // namespace LocalSave
