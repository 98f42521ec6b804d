// A player's first hours with the real tables, ended by a dead battery.
#include "save/purse.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

struct StoryTest : PlayerTest {
  StoryTest() : PlayerTest(Content()) {}

  static constexpr int kPocketMoney = 10, kBox = 80;

  // Earns, buys a card and a box, and wears what was in it. Everything is paid: the pocket money stays.
  static void Day() {
    int price = Card_GetRandomGold();
    Modify_Gold(price + kPocketMoney);
    auto card = Card_GetRandomOnly();
    ASSERT_TRUE(card);
    Modify_Gold(-price);
    Card_ReceiveCard(*card);
    GetCardSucceed();

    Modify_Diamond(kBox);
    auto box = Tables().Drop_Drop().GetDiamondBoxNormal(1);
    ASSERT_EQ(box.size(), 1u);
    Modify_Diamond(-kBox);
    Give(box);
    EquipRef piece = GetPropByID(box[0].id);
    if (auto slot = Equip_GetCanWearIndex(*piece)) EquipWear(*piece, *slot);
  }
};

TEST_F(StoryTest, APlayerComesBackWhole) {
  int days = 0;
  for (int round = 0; round < 25 || (days <= 5 && round < 250); ++round) {  // a busy machine takes more
    std::string told = PlayAndKill(4000 + round * 2500, [&](test::Tell tell) {
      while (!Card_GetAllMax()) {
        Day();
        if (HasFatalFailure() || !player->thread.Flush()) return;
        tell(".");
      }
    });
    days += int(told.size());
    Start();
    int draws = Card_GetRandomCount(), levels = 0;
    for (CardOne* card : GetWearCards()) levels += card->level;
    ASSERT_GE(draws, days) << "round " << round;
    ASSERT_EQ(levels, draws) << "every paid card is there";
    ASSERT_EQ(GetGold(), draws * kPocketMoney);
    ASSERT_EQ(GetDiamond(), 0);
    ASSERT_EQ(int(GetHaveEquips(true).size()), draws + 1) << "and every paid box";
    ASSERT_TRUE(Equip_GetWeapon());
    days = draws;
    player.reset();
  }
  EXPECT_GT(days, 5);
  for (auto& report : reports.Take()) ADD_FAILURE() << report.title << ": " << report.message;
}

}  // namespace
}  // namespace LocalSave
