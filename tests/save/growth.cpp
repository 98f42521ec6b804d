// Pieces, talents and super skills grow for what they cost; heroes are in growth_heroes.cpp.
#include "save/growth.h"

#include <numeric>

#include "save/extra.h"
#include "save/heroes.h"
#include "save/super_skills.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

constexpr int kWeapon = 1010201, kRing = 1050101, kScroll = 30101, kStone = 30105;

struct GrowthTest : PlayerTest {
  // most limits the weapon and both cards: 3 can be reached in a test, 9999 is for KilledGrowth. A
  // range in braces stands for one row per number n. Ring 1050102 so gets quality 2 and BreakNeed
  // 3 * (2 < 3) = 3, ring 1050103 quality 3 and BreakNeed 0, which makes it the last of its line.
  // Likewise the first raise takes 100 gold and no scroll, later ones 100 gold and one scroll.
  explicit GrowthTest(const std::string& most = "3")
      : PlayerTest(Csv(
            {{"Equip_equip",
              "Id,Quality,PropType,Overlying,Position,MaxLevel,UpgradeNeed,BreakNeed\n1010201,1,0,0,1," + most +
                  ",30101,3\n1010202,2,0,0,1,9,30101,0\n{1050101..1050103},{n % 10},0,0,5,9,30101,{3 * (n % 10 < 3)}\n"
                  "30101,1,1,1,0,1,0,0\n30105,1,1,1,0,1,0,0\n"},
             {"Equip_Upgrade", "LevelId,UpMaterials,UpCoins\n{1..9999},{n > 1},100\n"},
             {"Daily_Task", "ID,Type,Amount,Desp\n{7..8},{n},9,a\n"},
             {"Config_config", "ID,Value\n{1051..1052},{10 * (n - 1050)}\n"},
             {"Skill_slotout", "GroupID,LevelLimit\n101," + most + "\n102," + most + "\n"},
             {"Skill_slotoutcost", "Id,LowerLimit,CoinCost,NeedLevel\n1,1,7,1\n2,9999,7,2\n"},
             {"Drop_Drop", "DropID,DropType,Prob,Rand1\n1,1,10000,\"5,101,1,1,1|5,102,1,1,1\"\n"},
             {"Drop_FakeDrop", "ID,DropID,RandNum,JumpDrop\n1001,1,9999,1001\n"},
             {"Hero_hero", "HeroID,Unlock,MaxLevel,CurrentLevel,GetWay\n1001,1,9999,1,1\n"},
             {"Skill_super",
              "SkillID,Unlock,UnlockType,UnlockPrice\n1,0,Currency_Gold,50\n{2..9},0,Currency_Diamond,50\n"}})) {
    Start();
    SetLevel(1);
  }
  static EquipRef Weapon() { return GetPropByID(kWeapon); }
  // Gives copies of the ids rather than references to the pieces, so the list can still be used
  // after a fusion has removed some.
  static std::vector<std::string> All(int id) {
    std::vector<std::string> ids;
    for (auto& one : GetHaveEquips(true)) {
      if (one->EquipID == id) ids.push_back(one->UniqueID);
    }
    return ids;
  }
  static int Owns(int id) { return int(Owned(Thing(id, 1))); }
};

TEST_F(GrowthTest, APieceRisesForGoldAndScrolls) {
  // This piece is made but not added to the player's own, and that is what refuses it.
  EXPECT_EQ(CanRaiseEquip(GetNewEquipByID(kWeapon, 1)), Refusal::Gone) << "somebody else's";
  EXPECT_EQ(CanRaiseEquip(*Weapon()), Refusal::Price);
  Give({Coins(299)});
  mDailyTasks().tasks[0] = {DailyTasks::EquipRaised};
  EXPECT_TRUE(RaiseEquip(Weapon()->UniqueID)) << "the first level takes no scroll";
  EXPECT_FALSE(RaiseEquip(Weapon()->UniqueID)) << "the second does";
  Give({Thing(kScroll, 9)});
  EXPECT_TRUE(RaiseEquip(Weapon()->UniqueID));
  // Gold is down to 299 - 200 = 99, short of another 100, and still the answer is Highest: the
  // limit goes before the price.
  EXPECT_EQ(CanRaiseEquip(*Weapon()), Refusal::Highest);
  EXPECT_FALSE(RaiseEquip(Weapon()->UniqueID));
  EXPECT_EQ(Weapon()->Level, 3);
  EXPECT_EQ(GetGold(), 99);
  EXPECT_EQ(Owns(kScroll), 8);
  EXPECT_EQ(mDailyTasks().tasks[0].progress, 2);
  EXPECT_FALSE(RaiseEquip("nobody's"));
  EXPECT_EQ(CanRaiseEquip(*GetPropByID(kScroll)), Refusal::Gone);
  EXPECT_EQ(SaveExtra().GetTransID(), 3u) << "each level has its number, refusals have none";
}

// Quality, materials and refund came seconds apart: who quit meanwhile kept the materials, or lost the fusion.
TEST_F(GrowthTest, ThreePiecesBecomeABetterOneAtOnce) {
  Give({Thing(kRing, 4)});
  std::vector<std::string> rings = All(kRing), three(rings.begin(), rings.begin() + 3);
  auto ring = [&](size_t i) { return GetEquipByUniqueID(rings[i]); };
  // The first id names the piece that lives on with its level 2; the others are used up. Reaching
  // level 3 is worth 100 gold, then 100 gold and a scroll, so ring 1 brings back 200 gold and one
  // scroll.
  ring(0)->Level = 2, ring(1)->Level = 3;
  EquipWear(*ring(0), 2), EquipWear(*ring(1), 3);
  mDailyTasks().tasks[0] = {DailyTasks::EquipFused};

  // The purse is empty, so the first case fails for its price. With free set the price is not
  // asked, which bares the other rules: exactly three different pieces with the same EquipID, all
  // of them owned.
  struct {
    std::vector<std::string> ids;
    bool free;
    Refusal why;
  } cases[] = {{three, false, Refusal::Price},
               {three, true, Refusal::None},
               {{}, true, Refusal::Gone},
               {{rings[0], rings[1]}, true, Refusal::Gone},
               {rings, true, Refusal::Gone},
               {{rings[0], rings[1], rings[1]}, true, Refusal::Gone},
               {{rings[0], rings[1], Weapon()->UniqueID}, true, Refusal::Gone},
               {{rings[0], rings[1], "nobody's"}, true, Refusal::Gone}};
  for (auto& one : cases) EXPECT_EQ(CanFuse(one.ids, one.free), one.why) << &one - cases;
  EXPECT_FALSE(Fuse(three, false));
  EXPECT_EQ(All(kRing).size(), 4u);

  Give({Coins(10)});
  bool bare = false;
  // Looks at slot 3 at each update during the fusion, because the state afterwards would not show
  // that it had been empty for a moment.
  Equip_AddUpdateAction([&] { bare |= player->equips.wears[3].empty(); });
  auto fused = Fuse(three, false);
  ASSERT_TRUE(fused);
  EXPECT_FALSE(bare) << "its power fell, and rose again";
  EXPECT_EQ(fused->before.EquipID, kRing);
  EXPECT_EQ(fused->now.EquipID, kRing + 1);
  EXPECT_EQ(fused->now.Level, 2);
  EXPECT_EQ(fused->now.WearIndex, 3) << "in the slot of the worn material";
  EXPECT_EQ(player->equips.wears[2], "");
  EXPECT_EQ(All(kRing).size(), 1u);
  // The 10 gold just given pay for the fusion, so the 200 are the refund alone.
  EXPECT_EQ(GetGold(), 200) << "what the levels of the worn material had cost";
  EXPECT_EQ(Owns(kScroll), 1);
  EXPECT_EQ(fused->back.list.size(), 2u);
  EXPECT_EQ(mDailyTasks().tasks[0].progress, 1);
  EXPECT_FALSE(Fuse(three, false));

  Give({Thing(kRing + 2, 3)});
  EXPECT_EQ(CanFuse(All(kRing + 2), true), Refusal::Highest);
}

TEST_F(GrowthTest, ACardIsDrawnBeforeItIsPaid) {
  EXPECT_EQ(CanDrawCard(), Refusal::Price);
  Give({Coins(20)});
  CardOne* card = DrawCard();
  ASSERT_TRUE(card);
  EXPECT_EQ(card->level, 1);
  EXPECT_EQ(GetGold(), 13);
  // The 13 gold left would pay another 7, but cards after the first need level 2.
  EXPECT_EQ(CanDrawCard(), Refusal::Level);
  EXPECT_FALSE(DrawCard());
  SetLevel(2);
  for (CardOne* one : GetCardsList()) one->level = 3;
  EXPECT_EQ(CanDrawCard(), Refusal::Highest);
  EXPECT_FALSE(DrawCard());
  EXPECT_EQ(GetGold(), 13);
}

TEST_F(GrowthTest, SuperSkillsCostWhatTheirPictureShows) {
  EXPECT_EQ(CanUnlockSuperSkill(10), Refusal::Gone);
  Give({Coins(60)});
  // Skill 2 costs 50 diamonds, so the 60 gold are no help.
  EXPECT_EQ(CanUnlockSuperSkill(2), Refusal::Price);
  EXPECT_TRUE(UnlockSuperSkill(1));
  EXPECT_EQ(GetGold(), 10);
  EXPECT_EQ(CanUnlockSuperSkill(1), Refusal::Highest);
  Give({Diamonds(50)});
  EXPECT_TRUE(UnlockSuperSkill(2));
  EXPECT_FALSE(UnlockSuperSkill(2));
  EXPECT_EQ(GetDiamond(), 0);
  EXPECT_EQ(mSuperSkillData().currentSuperSkillID, 0) << "it is not chosen by that";
}

struct KilledGrowth : GrowthTest {
  static constexpr int kGold = 500'000'000, kThings = 1'000'000'000;
  // Limits and means are high so that purchases go on round after round. Level 2 is needed for
  // cards after the first.
  KilledGrowth() : GrowthTest("9999") {
    SetLevel(2);
    Give({Coins(kGold), Diamonds(kGold), Thing(kScroll, kThings), Thing(kStone, kThings)});
    player.reset();
  }
};

// One after the other is bought, each in its own frame. Whatever the save then holds has been paid, and nothing else
// has.
TEST_F(KilledGrowth, PaidAndGotOrNeither) {
  // buy makes one purchase, count finds in the loaded save how many were made, and gold is what
  // each one took. The checks below need the three to agree, so a price changed in the tables must
  // change here too.
  struct Kind {
    const char* name;
    std::function<bool()> buy;
    std::function<int()> count;
    int gold;  // for one
  } const kinds[] = {
      {"levels of a piece", [] { return RaiseEquip(Weapon()->UniqueID); }, [] { return Weapon()->Level - 1; }, 100},
      {"fusions",
       [] {
         Give({Thing(kRing, 3)});
         std::vector<std::string> rings = All(kRing);
         // Raises one material without payment. The fusion gives back 100 for it and costs 10, so
         // gold grows by 90 each time. This first level is worth no scroll, which leaves the count
         // of scrolls alone.
         EquipLevelUp(*GetEquipByUniqueID(rings[1]));  // comes back
         return Fuse(rings, false).has_value();
       },
       [] { return int(All(kRing + 1).size()); }, 10 - 100},
      {"talents", [] { return DrawCard() != nullptr; },
       [] { return GetCardByID(101)->level + GetCardByID(102)->level; }, 7},
      {"levels of a hero", [] { return RaiseHero(1001); }, [] { return mHeroData().GetHero(1001)->currentLevel - 1; },
       0},
      {"super skills",  // there are but nine: one for twenty others
       [] {
         // Hero level 2 gives 1 and buys nothing, level 22 gives 2, level 42 gives 3, and so on to
         // 9 at level 162. An open skill is passed over, as the result stays the same for twenty
         // levels.
         int next = (mHeroData().GetHero(1001)->currentLevel + 18) / 20;
         return next < 2 || next > 9 || mSuperSkillData().SuperSkillOneIsUnlock(next) || UnlockSuperSkill(next);
       },
       [] { return int(std::ranges::count_if(mSuperSkillData().mList, [](auto& one) { return one.second.unlock; })); },
       0}};

  int before = 0;
  for (int round = 0; round < 60; ++round) {
    // The lambda keeps its own frame count, which starts at 0 in each round and picks the five
    // kinds in turn.
    KillAmongDeeds(round * 1000, [&, frame = size_t(0)]() mutable { kinds[frame++ % std::size(kinds)].buy(); });
    Start();
    // Counted from the very first sum, because the save goes on from round to round and the counts
    // cover all of them.
    int64_t gold = kGold;
    std::string owned;
    for (const Kind& kind : kinds) {
      gold -= int64_t(kind.count()) * kind.gold;
      owned += " " + std::to_string(kind.count()) + " " + kind.name;
    }
    int levels = Weapon()->Level - 1, hero = mHeroData().GetHero(1001)->currentLevel;
    ASSERT_EQ(GetGold(), gold) << "round " << round << owned;
    // The first level takes no scroll, so 4 levels take 3. max keeps 0 levels from adding one.
    ASSERT_EQ(Owns(kScroll), kThings - std::max(levels - 1, 0)) << owned;
    // Leaving level k takes 2k stones, so a hero at level 4 has used 2 + 4 + 6 = 12 = 4 * 3.
    ASSERT_EQ(Owns(kStone), kThings - hero * (hero - 1)) << owned;
    ASSERT_EQ(GetDiamond(), kGold - 50 * kinds[4].count()) << owned;
    ASSERT_EQ(Card_GetRandomCount(), kinds[2].count());
    // Rings are given and fused within one frame, so any left over would mean that the save held
    // half of it.
    ASSERT_TRUE(All(kRing).empty()) << owned;
    ASSERT_TRUE(reports.Take().empty());
    player.reset();
    // exchange hands out the levels of the last round while it stores the new ones, so every round
    // must have added some.
    ASSERT_GT(levels, std::exchange(before, levels)) << "round " << round;
  }
}

}  // namespace
}  // namespace LocalSave
