// What drops, what boxes and shops hold, with scripted draws.
#include <deque>

#include "core/error_reports.h"
#include "core/player_prefs.h"
#include "core/run_doors.h"
#include "engine/files.h"
#include "engine/random.h"
#include "engine/settings.h"
#include "tables/doors.h"
#include "tables/drops.h"
#include "tables/pack.h"
#include "tables/registry.h"
#include "tables/shop.h"

namespace TableTool {
namespace {

// The fixture plays the running game: it answers the questions of the code under test from its own
// plain fields. A test sets those fields, queues the draws it wants, calls a model and compares
// the text of the result, and where the order of rolling matters also the ranges in asked.
struct Drop : testing::Test,
              core::Answers<core::BattleState>,
              core::Answers<core::RunState>,
              core::Answers<core::GiftLists>,
              core::Answers<Player> {
  // With hasRooms false the gold amounts stay as written in the table;
  // GoldInBattleGrowsWithTheRoom turns it on.
  bool challenge = false, hasRooms = false;
  int room = 1, stage = 1, best = 0;
  MysticShopData shop;
  bool Challenge() const override { return challenge; }
  bool HasRooms() const override { return hasRooms; }
  int GetCurrentRoomID() const override { return room; }
  // Ids and counts differ for all five gifts, so the result shows which was picked: "74:4" is the
  // fourth.
  std::vector<Gift> giftX() const override { return {{71, 1}, {72, 2}, {73, 3}, {74, 4}, {75, 5}}; }
  int Stage_GetStage() const override { return stage; }
  int MaxLevel() const override { return best; }
  MysticShopData GetMysticShop() const override { return shop; }
  // Stores the state back into the field, so a test can read the rate after a call and the next
  // call starts from it.
  void SetMysticShop(const MysticShopData& data) override { shop = data; }

  // Members are built in the order they are declared: settings takes its path from files, and
  // tables further down is built from drops.
  engine::Files files{""};
  engine::Settings settings{files.Path("settings.xml")};
  engine::Random random;
  core::CaughtReports reports;
  // What the next draws answer, counted from their least value; then always the least.
  std::deque<int64_t> draws;
  // The upper bound is exclusive, so a count from 10 to 20 appears as 10-21.
  std::string asked;  // "0-10000 0-3 "

  // Row 1 has two groups with their own chances, row 2 hands out its Fixed list, and row 6 puts
  // the weapon 21 before 11. Rows 3, 5 and 8 lack a chance, lack entries or are garbled, and row 4
  // has a type that cannot be used.
  std::string drops =
      "DropID,DropType,Prob,Rand1,Rand2,Fixed\n"
      "1,1,10000|50%,\"3,11,1,1,1|3,12,2,5,99\",\"1,1,7\",\n"
      "2,2,,,,\"3,1001,1|1,2001,10,20,0\"\n"
      "3,1,,\"3,11,1\",,\n4,3,,,,\n5,1,10000,,,\n"
      "6,1,10000,\"3,21,1|3,11,1\",,\n7,1,10000,\"40x3,11,1\",,\n8,1,x%,\"1,1,x,2|1\",,\n";
  // Each table holds just the rows the tests need, and some gaps are deliberate: Box_ChapterBox
  // has no row 4, and row 3 of Shop_MysticShopShow has one room where the others have two.
  LocalModelManager tables{
      TablesFromCsv({{"Drop_Drop", drops},
                     {"Equip_equip", "Id,Position\n11,2\n21,1\n"},
                     {"Box_SilverNormalBox", "ID,SingleDrop\n1,6\n2,4\n"},
                     {"Box_SilverBox", "ID,SingleDrop\n1,6\n"},
                     {"Box_ChapterBox", "ID,Chapter,Reward\n1,5,\"1,1,100|3,30101,2\"\n2,10,\n3,20,\n5,30,\n"},
                     {"Drop_Gold", "ID,GoldDropLevel\n1,\"1,10,1,1|3,90,5,9\"\n2,\"1,0,1,1\"\n"},
                     {"Stage_Level_chapter1", "RoomID,Attributes\n1,GoldDrop% + 0.5\n{2..25},\n"},
                     {"Shop_Shop", "ID,Price\n101,19.9\n"},
                     {"Shop_Gold", "ID,Level,Price\n1,1,10\n2,10,20\n3,30,30\n"},
                     {"Shop_MysticShop", "ID,Stage,ShopType,Position,Weights\n1,1|2,4,1|2,5\n2,1,4,3,5\n3,1,1,1,5\n"},
                     {"Shop_MysticShopShow",
                      "ID,ShowProb,AddProb,ShowRoom,ShopTypeProb\n1,500,1000,2|9,0|0|0|7\n2,100,1,2|9,\n"
                      "3,1,1,2,\n"}})};
  Drop_DropModel& model = tables.Drop_Drop();

  Drop() {
    // Replaces the generator's answer by the least value plus the queued number: for 2-6 a queued
    // 3 gives 5. The number is not held within the range, so a test has to queue one that fits.
    random.scriptedLong = [this](int64_t min, int64_t max) {
      asked += std::to_string(min) + "-" + std::to_string(max) + " ";
      int64_t draw = draws.empty() ? 0 : draws.front();
      if (!draws.empty()) draws.pop_front();
      return min + draw;
    };
  }
  static std::string Text(const Drops& list) {
    std::string text;
    for (const DropData& drop : list) text += drop.ToString();
    return text;
  }
};

TEST_F(Drop, GroupsRollInOrderAndDrawAlways) {
  // The 0 passes the chance of the first group, the 5 goes to the draw by weight, the 1 picks the
  // second entry and the 3 makes its count 2 + 3 = 5. The last 50 misses the second group, whose
  // chance covers 0 to 49. Outside a challenge the draw by weight is made but does not decide.
  draws = {0, 5, 1, 3, 50};
  EXPECT_EQ(Text(model.GetDropList(1, 1)), "12:5!") << "50% is 50 in ten thousand";
  EXPECT_EQ(asked, "0-10000 0-100 0-2 2-6 0-10000 ");
  // Two rounds run group by group: the first group gives 12:2 and 11:1, then the second group hits
  // with 49 and misses with 50.
  draws = {0, 5, 1, 0, 0, 0, 0, 0, 49, 0, 0, 50};
  EXPECT_EQ(Text(model.GetDropList(1, 2)), "12:2!11:1!1:7!");
  asked.clear();
  // A row of type 2 gives its Fixed list once, however many rounds are asked for, and draws even a
  // count that can only be 1.
  EXPECT_EQ(Text(model.GetDropList(2, 9)), "1001:1!2001:10!");
  EXPECT_EQ(asked, "1-2 10-21 ");

  challenge = true;  // now the weights count
  // In a challenge the plain pick falls away, so one draw fewer is queued. The weights are 1 and
  // 99: a 0 falls to item 11, and a 1 below already to item 12.
  draws = {0, 0, 0, 50};
  EXPECT_EQ(Text(model.GetDropList(1, 1)), "11:1!");
  draws = {0, 1, 0, 50};
  EXPECT_EQ(Text(model.GetDropList(1, 1)), "12:2!");
  EXPECT_TRUE(reports.Take().empty());

  challenge = false;
  // Rows that give nothing are no mistake and stay silent, while an unusable type or a missing row
  // is reported once per call.
  for (int nothing : {3, 5, 8}) EXPECT_EQ(Text(model.GetDropList(nothing, 3)), "") << nothing;
  EXPECT_TRUE(reports.Take().empty());
  for (int unusable : {4, 99}) EXPECT_EQ(Text(model.GetDropList(unusable, 1)), "") << unusable;
  EXPECT_EQ(reports.Take().size(), 2u);
}

TEST_F(Drop, BossesGiveTwiceOrAGift) {
  EXPECT_EQ(Text(model.Modify_GetDropList(6, 5000)), "21:1!");
  // The second argument decides: 5000 is still an ordinary drop, and 5001 gives the row twice.
  EXPECT_EQ(Text(model.Modify_GetDropList(6, 5001)), "21:1!21:1!");
  challenge = true;
  draws = {0, 0, 0, 3};
  // In a challenge the extra comes from giftX, here its fourth and its first entry.
  EXPECT_EQ(Text(model.Modify_GetDropList(1, 5001)), "74:4!11:1!71:1!");
  // The entries of row 6 carry no weight, so nothing can be drawn once weights count, and at 5000
  // there is no gift either.
  EXPECT_EQ(Text(model.Modify_GetDropList(6, 5000)), "");
}

TEST_F(Drop, GoldInBattleGrowsWithTheRoom) {
  hasRooms = true;
  asked.clear();
  // Room 1 has GoldDrop% + 0.5, which turns 10 to 20 into 15 to 30. Room 2 has no bonus and asks
  // for the plain range.
  model.GetDropList(2, 1);
  room = 2;
  model.GetDropList(2, 1);
  room = 1;  // never back within a run
  model.GetDropList(2, 1);
  // Forgets the room reached so far, so room 1 counts again with its bonus.
  model.ClearGoldDrop();
  model.GetDropList(2, 1);
  EXPECT_EQ(asked, "1-2 15-31 1-2 10-21 1-2 10-21 1-2 15-31 ");
}

TEST_F(Drop, TheFirstBoxDoesNotBeginWithAWeapon) {
  // A roll of row 6 takes four draws: chance, weight, pick and count. The eleventh number is
  // therefore the pick of the third roll, which at last takes item 11 instead of the weapon 21.
  draws = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1};
  EXPECT_EQ(Text(model.GetDiamondBoxNormal(1)), "11:1!") << "rolled again twice";
  EXPECT_EQ(Text(model.GetDiamondBoxLarge(1)), "21:1!") << "both boxes share the rule";
  EXPECT_TRUE(PlayerPrefsEncrypt::HasKey("GetDiamondBox1_FirstGet_0"));
  EXPECT_TRUE(reports.Take().empty());

  // Without the stored mark the next box would count as the first again. The queue is empty now,
  // so each roll picks the weapon, and rolling on until something else came would not end.
  PlayerPrefsEncrypt::DeleteAll();
  EXPECT_EQ(Text(model.GetGiftWeapon()), "21:1!") << "nothing but weapons once rolled for ever";
  PlayerPrefsEncrypt::DeleteAll();
  stage = 2;
  // Stage 2 leads to drop row 4, which cannot be used, and stage 3 below has no row in
  // Box_SilverBox. Each adds one report.
  EXPECT_EQ(Text(model.GetDiamondBoxNormal(1)), "");
  EXPECT_FALSE(PlayerPrefsEncrypt::HasKey("GetDiamondBox1_FirstGet_0")) << "an empty box is no first box";
  stage = 3;
  EXPECT_EQ(Text(model.GetDiamondBoxLarge(1)), "");
  EXPECT_EQ(reports.Take().size(), 2u);
}

TEST_F(Drop, ListsAreSummedJoinedAndShuffled) {
  Drops list = Drop_DropModel::GetDropDatas({"1,1,5", "3,11,1", "1,1,6", "1,2,3", "3,12,1", "5,101,1"});
  // Gold is type 1 with id 1, so 5 + 6 = 11; diamonds are type 1 with id 2.
  EXPECT_EQ(Drop_DropModel::GetDropGold(list), 11);
  EXPECT_EQ(Drop_DropModel::GetDropDiamond(list), 3);
  EXPECT_EQ(Text(Drop_DropModel::GetDropEquips(list)), "11:1!12:1!");
  // Equal equipment is added up, 12:1 and 12:4 becoming 12:5. The entry "3,1,1" shares its id with
  // gold but not its type, so it is appended instead of joined.
  Drop_DropModel::GetDiamondBox_ExcuteHave(list, Drop_DropModel::GetDropDatas({"3,12,4", "3,1,1"}));
  EXPECT_EQ(Text(list), "1:5!11:1!1:6!2:3!12:5!101:1!1:1!");
  // With an empty queue the shuffle has one fixed result, which can be compared; all seven entries
  // must still be there.
  Drop_DropModel::RandomList(list);
  EXPECT_EQ(Text(list), "1:1!12:5!11:1!101:1!2:3!1:6!1:5!");
  EXPECT_TRUE(reports.Take().empty());
  Drop_DropModel::GetDropData("1,1");
  EXPECT_EQ(reports.Take().size(), 1u);
}

TEST_F(Drop, BoxesAlongTheRoadOpenByRoom) {
  auto& boxes = tables.Box_ChapterBox();
  struct {
    int room, opened, count;
  } cases[] = {{4, 0, 0}, {5, 0, 1}, {12, 0, 2}, {20, 0, 3}, {40, 0, 3}, {4, 1, 0}, {5, 1, 0}, {12, 1, 1}, {20, 1, 2}};
  // The count is the boxes whose Chapter has been reached less those already opened, and not below
  // zero: at 12 two are reached, so with one opened one is left, while at 4 with one opened the
  // answer is 0.
  for (auto& [layer, opened, count] : cases) EXPECT_EQ(boxes.GetOpenCount(layer, opened), count) << layer;
  EXPECT_EQ(boxes.GetCurrentList().size(), 3u) << "box 5 comes after a gap";
  EXPECT_EQ(Text(boxes.GetDrops(1)), "1:100!30101:2!");
  // The row with ID 4 is missing, so there is no next level; asking for its drops is reported.
  EXPECT_EQ(boxes.GetNextLevel(4), INT32_MAX);
  boxes.GetDrops(4);
  EXPECT_EQ(reports.Take().size(), 1u);
}

TEST_F(Drop, GoldFallsInPiles) {
  // The weights are 10 and 90, so a 10 is just past the first entry and takes the second: three
  // piles of 5 to 9. The draws 0, 4 and 2 make them 5, 9 and 7.
  draws = {10, 0, 4, 2};
  EXPECT_EQ(tables.Drop_Gold().GetDropList(1), (std::vector<int>{5, 9, 7}));
  for (int nothing : {2, 3}) EXPECT_TRUE(tables.Drop_Gold().GetDropList(nothing).empty());
  EXPECT_EQ(reports.Take().size(), 2u);
}

TEST_F(Drop, TheMysticShopGetsLikelierUntilItStands) {
  auto& mystic = tables.Shop_MysticShop();
  // The stored state belongs to another stage, so its rate of 9999 must not count for stage 1. The
  // calls below are refused for the room, outside 2 to 9, or for the type, and leave the state
  // alone.
  shop = {7, 9999};
  for (auto [at, type] : std::initializer_list<std::pair<int, int>>{{1, 1}, {10, 1}, {0, 1}, {5, 3}}) {
    EXPECT_FALSE(mystic.RandomShop(1, at, type));
  }
  EXPECT_EQ(shop.rate, 9999) << "no draw, no change";
  // The chance starts at 500 and grows by 1000 with each miss. A 500 misses 500, a 1500 misses
  // 1500, and 2499 is just under 2500, so the shop appears and the rate falls back to 500.
  draws = {500, 1500, 2499};
  EXPECT_FALSE(mystic.RandomShop(1, 2, 1));
  EXPECT_EQ(shop.rate, 1500);
  EXPECT_FALSE(mystic.RandomShop(1, 3, 1));
  EXPECT_TRUE(mystic.RandomShop(1, 9, 1));
  EXPECT_EQ(shop.rate, 500);
  mystic.AddRatio(1);
  EXPECT_EQ(shop.rate, 1500);
  EXPECT_TRUE(reports.Take().empty());
  // Stage 3 has no complete room range and stage 4 no row, so both are refused with a report.
  EXPECT_FALSE(mystic.RandomShop(3, 2, 1));
  EXPECT_FALSE(mystic.RandomShop(4, 2, 1));
  EXPECT_EQ(reports.Take().size(), 2u);

  // The first three types have weight 0, so the fourth is the one that can come. Types count from
  // one.
  EXPECT_EQ(mystic.GetRandomShopType(), 4);
  std::string products;
  // One product per position: row 1 fills the first and second, row 2 the third.
  for (auto* row : mystic.GetListByStage(1, 4)) products += std::to_string(row->ID);
  EXPECT_EQ(products, "112");
  EXPECT_TRUE(reports.Take().empty());
  EXPECT_TRUE(mystic.GetListByStage(1, 6).empty());
  EXPECT_EQ(mystic.GetListByStage(2, 4).size(), 2u) << "a slot without products stays empty";
  EXPECT_EQ(reports.Take().size(), 2u);
}

TEST_F(Drop, GoldHasAPriceByProgress) {
  for (auto [level, price] :
       std::initializer_list<std::pair<int, int>>{{0, 10}, {9, 10}, {10, 20}, {29, 20}, {99, 30}}) {
    // The price comes from the last row whose Level has been reached; below the first Level, as at
    // 0, the first row still applies.
    best = level;
    EXPECT_EQ(tables.Shop_Gold().GetDiamond2Gold(), price) << level;
  }
  // The price of 19.9 is cut to 19, not rounded. An index without a row, negative ones included,
  // costs 0.
  EXPECT_EQ(tables.Shop_Shop().get_buy_gold_diamond(0), 19);
  EXPECT_EQ(tables.Shop_Shop().get_buy_gold_diamond(3), 0);
  EXPECT_EQ(tables.Shop_Shop().get_buy_gold_diamond(-1), 0);
}

}  // namespace
}  // namespace TableTool
