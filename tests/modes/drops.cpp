// What monsters leave behind.
#include "battle/battle_drop_data.h"
#include "engine/random.h"
#include "save/equips.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tests/modes/runs.h"

namespace {

using battle::Drops;
using enum battle::Drops::Rule;

// Asks battle::Drops directly what a monster leaves, without a fight: a drop object is made for a
// rule, initialised with a row of the soldier table and a health, and then questioned. The first
// two tests repeat the question after a death and judge how often equipment comes, which also
// depends on what the run already holds. The third keeps one drop object through several hits,
// since it remembers how much has fallen.
struct Left : Runs {
  static const TableTool::Soldier_soldier& Row(int id) { return *Tables().Soldier_soldier().GetBeanById(id); }
  static engine::Own<battle::DropBase> Of(int id, Drops::Rule rule, int64_t health) {
    auto drop = core::Ask<Drops>().Make(rule);
    drop->Init(Row(id), health);
    return drop;
  }
};

TEST_F(Left, BossesLeaveAPieceMostlyOthersSeldom) {
  constexpr int kStone = 30105, kTimes = 300;
  Begin(GameMode::eLevel);
  State().AddEquip(LocalSave::GetNewEquipByID(1020101, 1));  // the first piece of a run has a rule of its own
  auto pieces = [](int id) {
    int times = 0;
    for (int i = 0; i < kTimes; ++i) {
      auto list = Of(id, DropDefault, 100)->GetDropDead();
      // An entry may carry no equipment, so the pointer is tested before its EquipID is read.
      times += std::ranges::any_of(list, [](auto& one) { return one.equip && one.equip->EquipID != kStone; });
    }
    return times;
  };
  EXPECT_GT(pieces(5001), kTimes / 2);
  int seldom = pieces(3001);
  // Of 300 kills 1 to 36 may leave a piece: 300 / 8 is 37 in whole numbers, and the bound is
  // excluded.
  EXPECT_TRUE(seldom > 0 && seldom < kTimes / 8) << seldom;
  Leave();
}

// Who found a scroll first found nothing to wear in the whole tutorial.
TEST_F(Left, ANewPlayerFindsAPieceToWearHoweverManyScrollsCameFirst) {
  constexpr int kKills = 15;  // one in three leaves one
  Begin(GameMode::eLevel);
  // Fifteen kills at one in three would still leave nothing about twice in a thousand tries, so
  // the seed is fixed.
  engine::Random::Get().Seed(1);
  auto worn = [](auto& one) { return one.equip && !one.equip->Overlying(); };
  for (int scrolls = 0; scrolls < 3; ++scrolls) {
    bool found = false;
    for (int kill = 0; kill < kKills && !found; ++kill) {
      found = std::ranges::any_of(Of(3001, DropDefault, 100)->GetDropDead(), worn);
    }
    EXPECT_TRUE(found) << "after " << scrolls;
    State().AddEquip(LocalSave::GetNewEquipByID(30101, 1));
  }
  Leave();
}

TEST_F(Left, GoldFallsAsHealthFalls) {
  size_t all = Of(3001, DropGold, 100)->GetHittedList(-100).size(), fallen = 0;
  ASSERT_GT(all, 1u);
  auto drop = Of(3001, DropGold, 100);
  fallen += drop->GetHittedList(-50).size();
  // The odd piece falls early: of 5, half the health brings down 5 - 2 = 3.
  EXPECT_EQ(fallen, all - all / 2);
  EXPECT_TRUE(drop->GetHittedList(20).empty()) << "healed";
  // Health goes 100, 50, 70, 50, 0, so the first of these hits only undoes the healing.
  for (int64_t hit : {-20, -50}) fallen += drop->GetHittedList(hit).size();
  EXPECT_EQ(fallen, all) << "no piece is lost, none falls twice";
}

}  // namespace
