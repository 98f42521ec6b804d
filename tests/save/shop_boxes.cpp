// The boxes that the shop sells: what an opening takes, and that it is paid once.
#include "save/shop_boxes.h"

#include "core/game_time.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

constexpr auto kChest = BoxChoose_DiamondNormal, kLarge = BoxChoose_DiamondLarge, kCards = BoxChoose_FicheNormal;

// Plays a shop with small tables. A single chest costs 60 diamonds, then 100, and ten cost 720;
// the second box table has no first price, and its drop 12 has probability 0. Quality stands in
// the last column of the equipment table.
struct ShopBoxTest : PlayerTest, core::Answers<GameServer> {
  core::ServerClock server;
  void SendSystemOpen(int) override {}

  ShopBoxTest()
      : PlayerTest(
            Csv({{"Equip_equip",
                  "Id,PropType,Overlying,Quality\n1010201,0,0,1\n1020101,0,0,2\n2010103,3,0,3\n10003,2,1,0\n"
                  "10004,2,1,0\n10010,2,1,0\n10011,2,1,0\n"},
                 {"Box_SilverNormalBox", "ID,Price1,Price2,SingleDrop\n1,60|100,720,11\n"},
                 {"Box_SilverBox", "ID,Price1,Price2,SingleDrop\n1,,2700,12\n"},
                 {"Drop_Drop",
                  "DropID,DropType,Prob,Rand1\n11,1,10000,\"3,1010201,1,1,1|3,1020101,1,1,1\"\n"
                  "12,1,0,\"3,1020101,1,1,1\"\n1308,1,10000,\"3,2010103,1,1,1\"\n1309,1,10000,\"3,2010103,1,1,1\"\n"},
                 {"Stage_Level_chapter1", "RoomID\n1\n"}})) {
    Start();
    now = 1000;
  }
  // Counts only what does not stack. Tickets are things of the player too, but they stack, so
  // spending them does not disturb the count.
  static size_t Pieces() {
    return size_t(std::ranges::count_if(Player::Get().equips.list, [](auto& one) { return !one->Overlying(); }));
  }
  // Sets tickets, free boxes and diamonds to known amounts, whatever the case before has left. The
  // free count comes after the tickets, so a gift of tickets cannot leave a free box behind.
  static void Own(int tickets, TimeBoxType type, int diamonds) {
    SetDiamondExtraCount(type, 0);
    if (tickets) Modify_DiamondExtraCount(type, tickets);
    UsserInfo_SetTimeBoxCount(type, 0);
    UserInfo_SetDiamond(diamonds);
  }
};

TEST_F(ShopBoxTest, AreFreeElseTakeTicketsElseDiamonds) {
  // `free`, `tickets` and `diamonds` are what the player owns, and `paid` is how many boxes were
  // already bought, which picks the price: 0 gives 60 (500 - 60 = 440), while 1 and 7 both give
  // 100, the last price in the list. Without `videos` the free box is passed over and stays. Ten
  // at once never use the free box: 1000 - 720 = 280, with nine tickets untouched. For kCards ten
  // are nine pieces, and nine tickets are taken for them.
  struct Case {
    TimeBoxType type;
    bool many;
    int free, tickets, diamonds, paid;
    bool videos;
    BoxPay shown;
    int things, freeLeft, ticketsLeft, diamondsLeft;  // no things: refused
  } cases[] = {
      {kChest, false, 1, 3, 500, 0, true, BoxPay::Free, 1, 0, 3, 500},
      {kChest, false, 1, 3, 500, 0, false, BoxPay::Tickets, 1, 1, 2, 500},
      {kChest, false, 1, 0, 500, 0, false, BoxPay::Diamonds, 1, 1, 0, 440},
      {kChest, false, 0, 1, 0, 0, true, BoxPay::Tickets, 1, 0, 0, 0},
      {kChest, false, 0, 0, 500, 0, true, BoxPay::Diamonds, 1, 0, 0, 440},
      {kChest, false, 0, 0, 500, 1, true, BoxPay::Diamonds, 1, 0, 0, 400},
      {kChest, false, 0, 0, 500, 7, true, BoxPay::Diamonds, 1, 0, 0, 400},
      {kChest, false, 0, 0, 59, 0, true, BoxPay::Diamonds, 0, 0, 0, 59},
      {kChest, true, 1, 9, 1000, 0, true, BoxPay::Diamonds, 10, 1, 9, 280},
      {kChest, true, 0, 10, 0, 0, true, BoxPay::Tickets, 10, 0, 0, 0},
      {kCards, true, 0, 10, 0, 0, true, BoxPay::Tickets, 9, 0, 1, 0},
      {kCards, true, 0, 9, 720, 0, true, BoxPay::Diamonds, 9, 0, 0, 720},  // the tickets go first
      {kCards, true, 0, 9, 719, 0, true, BoxPay::Diamonds, 0, 0, 9, 719},
      {kLarge, false, 0, 0, 9000, 0, true, BoxPay::Diamonds, 0, 0, 0, 9000},  // no price in the table
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(testing::Message() << "case " << &one - cases);
    Own(one.tickets, one.type, one.diamonds);
    UsserInfo_SetTimeBoxCount(one.type, one.free);
    const size_t before = Pieces();
    BoxOffer offer = NextBox(one.type, one.many, one.paid, one.videos);
    EXPECT_EQ(offer.pay, one.shown);
    // What the button would allow and what the opening does must agree, also for the refused
    // cases.
    EXPECT_EQ(CanOpenBox(offer), one.things > 0);
    auto opened = OpenBox(one.type, one.many, offer);
    EXPECT_EQ(opened ? int(opened->list.size()) : 0, one.things);
    // The pieces must have reached the player, not just the returned list.
    EXPECT_EQ(Pieces() - before, size_t(one.things));
    EXPECT_EQ(GetTimeBoxCount(one.type), one.freeLeft);
    EXPECT_EQ(GetDiamondExtraCount(one.type), one.ticketsLeft);
    EXPECT_EQ(GetDiamond(), one.diamondsLeft);
  }
}

TEST_F(ShopBoxTest, WhatWasPromisedForAVideoHolds) {
  Own(0, kChest, 500);
  UsserInfo_SetTimeBoxCount(kChest, 1);
  // The offer is made while a free box is there. The count then drops to 0 before the opening,
  // which still costs nothing and does not push the count below 0.
  BoxOffer promised = NextBox(kChest, false);
  UsserInfo_SetTimeBoxCount(kChest, 0);
  EXPECT_TRUE(OpenBox(kChest, false, promised));
  EXPECT_EQ(GetDiamond(), 500);
  EXPECT_EQ(GetTimeBoxCount(kChest), 0);
}

TEST_F(ShopBoxTest, ThatHoldNothingStayShut) {
  Own(1, kLarge, 0);
  // Drop 12 yields nothing, so the opening is refused before the ticket is taken, and one report
  // tells of it.
  EXPECT_FALSE(OpenBox(kLarge, false, NextBox(kLarge, false)));
  EXPECT_EQ(GetDiamondExtraCount(kLarge), 1);
  EXPECT_EQ(reports.Take().size(), 1u);
}

TEST_F(ShopBoxTest, AreFreeAgainAfterAWhileOnceTheyComeAtAll) {
  // RefillBox gives the seconds still to wait, or nothing when no wait is running: before the
  // system is open, and while a free box lies ready.
  EXPECT_FALSE(RefillBox(kCards));
  EXPECT_EQ(GetTimeBoxTime(kCards), TimeBoxOne::kNotStarted) << "the player has not won one yet";
  mGuideData().system_open(GAME_SYSTEM_DIAMONDBOX);  // the server knows it, a new phone does not
  EXPECT_EQ(RefillBox(kCards), 300);
  now += 299;
  EXPECT_EQ(RefillBox(kCards), 1);
  EXPECT_EQ(GetTimeBoxCount(kCards), 0);
  EXPECT_EQ(FreeBoxes(kCards), 0);
  // 299 + 3601 s are thirteen waits of 300 s, but no more than one box gathers. FreeBoxes notices
  // the finished wait by itself, without RefillBox before it.
  now += 3601;
  EXPECT_EQ(FreeBoxes(kCards), 1);
  EXPECT_FALSE(RefillBox(kCards));
  EXPECT_EQ(GetTimeBoxCount(kCards), 1) << "one waits, however long nobody looked";
  now += 50;
  EXPECT_TRUE(OpenBox(kCards, false, NextBox(kCards, false)));
  EXPECT_EQ(RefillBox(kCards), 300) << "the wait begins when it is opened";
  now -= 1'000'000;  // somebody sets the clock
  // The beginning now lies in the future; the wait starts over at 300 instead of lasting a million
  // seconds longer.
  EXPECT_EQ(RefillBox(kCards), 300);
}

// Diamonds and pieces lie in different files.
TEST_F(ShopBoxTest, ArePaidAndGotOrNeitherWheneverTheGameIsKilled) {
  // 600,000 diamonds pay for 10,000 boxes, so that the rounds do not run out of money.
  constexpr int kOwned = 600'000, kPrice = 60, kRounds = 30;
  UserInfo_SetDiamond(kOwned);
  EXPECT_TRUE(player->thread.Flush());
  const size_t begins = Pieces();
  size_t before = begins;
  player.reset();
  for (int round = 0; round < kRounds; ++round) {
    KillAmongDeeds(round * 1000, [] { OpenBox(kChest, false, NextBox(kChest, false)); });
    Start();
    // Each new piece must have cost exactly 60 diamonds. A piece without its payment, or a payment
    // without its piece, breaks the equation, whichever file was written last.
    ASSERT_EQ(GetDiamond(), kOwned - kPrice * int64_t(Pieces() - begins)) << "round " << round;
    // Compares with the round before and remembers the new count in one step. Without growth, the
    // equation above would also hold for a game that saved nothing.
    ASSERT_GT(Pieces(), std::exchange(before, Pieces())) << "round " << round;
    player.reset();
  }
}

TEST_F(ShopBoxTest, SayWhatTheyHold) {
  // The lowest and highest quality in the drop: 11 holds pieces of quality 1 and 2.
  EXPECT_EQ(BoxQualities(kChest), std::pair(1, 2));
  EXPECT_EQ(BoxQualities(kCards), std::pair(3, 3));
}

}  // namespace
}  // namespace LocalSave
