// What a player has must outlive the process at any moment.
#include "tests/harness/killed.h"

#include "tables/config.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

struct KilledTest : PlayerTest {};

TEST_F(KilledTest, WhatWasSavedIsThereAndWhatBelongsTogetherAgrees) {
  int64_t known = 0;
  for (int round = 0; round < 40 || (known <= 5 && round < 400); ++round) {  // a busy machine takes more
    std::string told = test::RunAndKill(3000 + round * 1000, [&](test::Tell tell) {
      Start();
      for (int64_t value = GetGold() + 1;; ++value) {
        Modify_Gold(1, true);
        Modify_Diamond(1, true);
        EquipLevelUp(*GetPropByID(1010201));
        if (!player->thread.Flush()) return;
        tell(std::to_string(value) + " ");
      }
    });
    for (size_t end = told.find(' '); end != std::string::npos; end = told.find(' ')) {
      known = std::stoll(told.substr(0, end));
      told.erase(0, end + 1);
    }
    Start();
    ASSERT_GE(GetGold(), known) << "round " << round;
    ASSERT_EQ(GetGold(), GetDiamond());
    ASSERT_GE(GetPropByID(1010201)->Level, int(GetGold())) << "equipment is written first";
    ASSERT_EQ(player->equips.list.size(), 1u);
    ASSERT_TRUE(reports.Take().empty());
    player.reset();
  }
  EXPECT_GT(known, 5);
}

}  // namespace
}  // namespace LocalSave
