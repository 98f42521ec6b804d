/*
 * Checks that keys and gold bought for diamonds are either paid for exactly or refused with
 * nothing changed. The fixture fills the price table before it starts the player. The one test
 * then takes a single purse through refusals and purchases, so later checks rely on the balance
 * that earlier ones left.
 */
#include "save/exchange.h"

#include "save/extra.h"
#include "tables/config.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

struct ExchangeTest : PlayerTest {
  ExchangeTest() : PlayerTest(Csv({{"Daily_Task", "ID,Type,Amount,Desp\n3,3,1000000,a\n"}})) {
    Fill<TableTool::Config_config>(tables.Config_config(),
                                   {{{}, 1001, "", 20}, {{}, 1002, "", 720}, {{}, 1043, "", 60}});
    Start();
    mDailyTasks().tasks = {{{DailyTasks::GoldGained}}};
  }
};

TEST_F(ExchangeTest, WhatIsMissingIsPaidInFullOrNotSold) {
  UserInfo_SetKey(3);
  UserInfo_SetGold(100);
  const int64_t price = PriceOfGold(740)[0].count;
  UserInfo_SetDiamond(59);
  EXPECT_FALSE(BuyKeys());
  EXPECT_EQ(GetKey(), 3);
  // Covers exactly the 60 for the keys and the quoted price of 740 gold, so a balance of 0 shows
  // both charges.
  UserInfo_SetDiamond(60 + price);
  ASSERT_TRUE(BuyKeys());
  EXPECT_EQ(GetKey(), 23) << "also above the most";
  EXPECT_TRUE(BuyGold(740));
  EXPECT_EQ(GetGold(), 840) << "never what the diamonds would be worth";
  EXPECT_EQ(GetDiamond(), 0);
  EXPECT_FALSE(BuyGold(1));
  EXPECT_FALSE(BuyGold(0));
  EXPECT_FALSE(BuyGold(-5));
  EXPECT_EQ(GetGold(), 840);
  EXPECT_EQ(mDailyTasks().tasks[0].progress, 0) << "it has only changed its form";
}

}  // namespace
}  // namespace LocalSave
