// What a player has must outlive the process at any moment.
#include "save/purse.h"

#include "tables/config.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

// Every kind of progress here grows by one per frame, so after a kill the numbers found on disk
// need only be compared with one another.
struct KilledTest : PlayerTest {
  // A new weapon has Level 1, so Level - 1 is how often it was raised: 50 raises leave Level 51
  // and give 50, the same as the gold.
  int64_t Piece() { return GetPropByID(1010201)->Level - 1; }
  // Reads the run's own file and not the player's memory, so it sees what the killed process left
  // there.
  int64_t Run() {
    BattleInBase run;
    utils.GetXml(BattleInFile(), run);
    return int64_t(run.gold);
  }
};

// Pieces, gold and the run lie in three files. Of 298 games killed while heroes were raised, 113 had paid and got
// nothing for it.
TEST_F(KilledTest, PaidAndGotOrNeither) {
  int64_t known = 0, before = 0;
  int moved = 0;
  // Round 0 is killed after 8000 microseconds, round 39 after 47000, and round 80 begins again at
  // 16000 because the factor is then 2.
  for (int round = 0; round < 80 || (moved < 10 && round < 800); ++round) {  // a busy machine takes more
    std::string told = PlayAndKill((8000 + round % 40 * 1000) * (1 + round / 80), [&](test::Tell tell) {
      BattleIn_CheckInit();
      for (int frame = 1;; ++frame) {
        Wait(0.016);
        Modify_Gold(1);
        EquipLevelUp(*GetPropByID(1010201));
        BattleIn_UpdateGold(float(GetGold()));
        // The save is asked for between the gold and the diamond, so a copy taken in the middle of
        // a frame would show as unequal numbers below.
        player->thread.Soon();
        Modify_Diamond(1);
        usleep(100);
        // Only a number that a successful Flush has covered is told, so each one is a promise that
        // the next start must keep.
        if (frame % 50) continue;
        if (!player->thread.Flush()) return;
        tell(std::to_string(GetGold()) + " ");
      }
    });
    // The space ends a number. One that was cut off by the kill has none and is left alone: "50
    // 10" gives 50.
    for (size_t end = told.find(' '); end != std::string::npos; end = told.find(' ')) {
      known = std::stoll(told.substr(0, end));
      told.erase(0, end + 1);
    }
    Start();
    int64_t gold = GetGold();
    // More than was told is fine, as later frames may have been saved without being told.
    ASSERT_GE(gold, known) << "round " << round;
    ASSERT_EQ(GetDiamond(), gold);
    ASSERT_EQ(Piece(), gold);
    ASSERT_EQ(Run(), gold);
    ASSERT_EQ(player->equips.list.size(), 1u);
    ASSERT_TRUE(reports.Take().empty());
    player.reset();
    // Counts the rounds whose gold differs from the round before, so that kills too early to save
    // anything cannot pass the test.
    moved += std::exchange(before, gold) != gold;
  }
  EXPECT_GE(moved, 10);
}

// That half began anew, and the next save replaced its backup.
TEST_F(KilledTest, OneMainFileThatIsMissingComesBackFromItsBackup) {
  constexpr const char *kMain = "localsave.txt", *kEquips = "localequip.txt";
  struct Case {
    std::vector<const char*> removed;
    int64_t gold, piece;
  };
  // After two saves the files hold 2 and their backups 1, so a file that comes from its backup is
  // one step behind the other. With both gone, the backups are not used.
  for (auto& [removed, gold, piece] : {Case{{kMain}, 1, 2}, Case{{kEquips}, 2, 1}, Case{{kMain, kEquips}, 0, 0}}) {
    for (const char* name : {kMain, kEquips}) {
      for (const char* ending : {"", ".backup"}) {
        ASSERT_FALSE(engine::DeleteFile(utils.GetFullPath(name) + ending));
      }
    }
    Start();
    for (int i = 0; i < 2; ++i) {
      Modify_Gold(1);
      EquipLevelUp(*GetPropByID(1010201));
      ASSERT_TRUE(player->thread.Flush());
    }
    player.reset();
    for (const char* name : removed) ASSERT_FALSE(engine::DeleteFile(utils.GetFullPath(name)));
    Start();
    EXPECT_EQ(GetGold(), gold);
    EXPECT_EQ(Piece(), piece);
    EXPECT_EQ(reports.Take().size(), gold ? 1u : 0u) << "who removes both wants to begin anew";
    player.reset();
  }
}

// The table has 9000 achievements of one gold each, so the gold must equal the number of marks.
struct KilledClaims : PlayerTest {
  KilledClaims() : PlayerTest(Csv({{"Achieve_Achieve", "ID,Stage,CondTypeArgs,Rewards\n{1..9000},1,0,1:1\n"}})) {}
};

TEST_F(KilledClaims, APrizeIsPaidAndMarkedOrNeither) {
  auto taken = [&] {
    return std::ranges::count_if(player->data.mAchieveData.list, [](auto& one) { return one.second.isgot; });
  };
  int64_t before = 0;
  for (int round = 0; round < 40; ++round) {
    // Claims go in the order of the IDs, so the number already taken plus one is the next that can
    // be claimed.
    KillAmongDeeds(round * 1000, [&] { Achieve_Claim(int(taken()) + 1); });
    Start();
    ASSERT_EQ(GetGold(), taken()) << "round " << round;
    // The killing time counts from a deed that is already on disk, so each round must leave at
    // least one claim more than the last.
    ASSERT_GT(taken(), std::exchange(before, taken()));
    player.reset();
  }
}

}  // namespace
}  // namespace LocalSave
