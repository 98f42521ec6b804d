// Heroes come by chapters or by events, and grow for energy stones.
#include "save/growth.h"
#include "save/heroes.h"
#include "save/stage.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

constexpr int kStone = 30105;

// Hero 1001 is there from the start, while 1002 with GetWay 1 waits for a chapter and 1003 with
// GetWay 3 for an event. All of them end at level 3.
struct HeroGrowth : PlayerTest {
  HeroGrowth()
      : PlayerTest(Csv({{"Equip_equip", "Id,PropType,Overlying,Position\n1010201,0,0,1\n30105,1,1,0\n"},
                        {"Hero_hero",
                         "HeroID,Unlock,MaxLevel,CurrentLevel,GetWay\n1001,1,3,1,1\n1002,0,3,1,1\n"
                         "1003,0,3,1,3\n"}})) {
    Start();
    mHeroData().Init();
  }
};

TEST_F(HeroGrowth, AFirstChapterOpensThoseWhoWaitBehindIt) {
  EXPECT_EQ(CanUnlockHero(1001), Refusal::Highest) << "there from the start";
  EXPECT_EQ(CanUnlockHero(1002), Refusal::Chapter);
  EXPECT_EQ(CanUnlockHero(1003), Refusal::Event);
  EXPECT_EQ(CanUnlockHero(1009), Refusal::Gone);
  EXPECT_FALSE(UnlockHero(1002));
  mStage().CurrentStage = 2;
  EXPECT_EQ(CanUnlockHero(1003), Refusal::Event);
  EXPECT_TRUE(UnlockHero(1002));
  EXPECT_TRUE(mHeroData().IsUnlock(1002));
  EXPECT_FALSE(UnlockHero(1002)) << "once";
}

TEST_F(HeroGrowth, AFriendJoinsThoseOfTheSecondLevel) {
  // The order matters: level 3 shows that having passed the second level is not enough, and the
  // second 2 comes when 1002 has already joined.
  for (auto [level, joins] : {std::pair(1, false), {3, false}, {2, true}, {2, false}}) {
    SetLevel(level);
    EXPECT_EQ(JoinHero(), joins) << level;
  }
  EXPECT_TRUE(mHeroData().IsUnlock(1002));
}

TEST_F(HeroGrowth, ALevelCostsTwiceAsManyStonesAsTheHeroHas) {
  EXPECT_EQ(CanRaiseHero(1002), Refusal::Gone) << "it has not come yet";
  Give({Thing(kStone, 1)});
  EXPECT_EQ(CanRaiseHero(1001), Refusal::Price);
  EXPECT_FALSE(RaiseHero(1001));
  EXPECT_EQ(Owned(Thing(kStone, 1)), 1);
  // Makes 7 stones: leaving level 1 takes 2 and leaves 5, leaving level 2 takes 4 and leaves 1.
  Give({Thing(kStone, 6)});
  EXPECT_TRUE(RaiseHero(1001));
  EXPECT_EQ(Owned(Thing(kStone, 1)), 5);
  EXPECT_TRUE(RaiseHero(1001));
  EXPECT_EQ(Owned(Thing(kStone, 1)), 1);
  // Stones are plentiful now, so only the highest level can refuse, and the refusal must take
  // none.
  Give({Thing(kStone, 100)});
  EXPECT_EQ(CanRaiseHero(1001), Refusal::Highest);
  EXPECT_FALSE(RaiseHero(1001));
  EXPECT_EQ(mHeroData().GetHero(1001)->currentLevel, 3);
  EXPECT_EQ(Owned(Thing(kStone, 1)), 101);
}

}  // namespace
}  // namespace LocalSave
