// Cards, the chains that drops follow, and what is won.
#include "core/attribute_doors.h"
#include "core/run_doors.h"
#include "core/screen_doors.h"
#include "net/equipment_item.h"
#include "tables/heroes.h"
#include "tests/save/player.h"

namespace LocalSave {
namespace {

// The fixture itself answers for the run and for the attributes, so a test picks the chapter
// through a field and changes the shown hero through the shared pointer.
struct CardTest : PlayerTest, core::Answers<core::RunState>, core::Answers<core::Attributes> {
  struct Hero : core::AttributeSet {
    int64_t attack = 0;
    int64_t Value(std::string_view name) const override { return name == "AttackValue" ? attack : 0; }
    int64_t ValuePercent(std::string_view name) const override { return name == "CritRate" ? 250 : 0; }
    int64_t ValueCount(std::string_view name) const override { return name == "KillVampirePercent" ? 199 : 0; }
  };
  std::shared_ptr<Hero> hero = std::make_shared<Hero>();
  std::shared_ptr<core::AttributeSet> SelfAttributeShow() const override { return hero; }
  int chapter = 1;
  int Level_CurrentStage() const override { return chapter; }

  // A row of Drop_FakeDrop gives its DropID RandNum times and then leads on to JumpDrop. The
  // cards' chain is 1001 three times, 1002 four times, then 1003, which leads to itself and ends
  // it. The chain of chapter 1 is 2001 twice, 2002 once, then 9999, which has no row. Cards 101
  // and 102 are full at level 2, card 108 at level 3.
  CardTest()
      : PlayerTest(
            Csv({{"Equip_equip", "Id,PropType,Overlying\n1010201,0,0\n30101,1,1\n1020101,0,0\n"},
                 {"Skill_slotout",
                  "GroupID,LevelLimit,BaseAttributes,AddAttributes\n5,1,,\n101,2,Attack + 12|Crit% + 5,6|0.5\n102,2,,\n"
                  "108,3,,\n"},
                 {"Skill_slotoutcost", "Id,LowerLimit,CoinCost,NeedLevel\n1,1,100,1\n2,2,200,2\n3,3,300,5\n"},
                 {"Drop_Drop",
                  "DropID,DropType,Fixed\n1,2,\"5,101,1\"\n2,2,\"5,102,1\"\n3,2,\n4,2,\"3,30101,2\"\n1301,2,\"3,30101,"
                  "1\"\n"},
                 {"Drop_FakeDrop",
                  "ID,DropID,RandNum,JumpDrop\n1001,1,3,1002\n1002,2,4,1003\n1003,3,0,1003\n"
                  "2001,4,2,2002\n2002,4,1,9999\n1201,4,1,1201\n"},
                 {"Drop_harvest", "ID,GoldDrop\n0,1\n1,7\n"},
                 {"Box_SilverBox", "ID,SingleDrop\n1,1201\n"},
                 {"Stage_Level_stagechapter", "ID,EquipDropID\n101,2001\n102,0\n103,9998\n"}})) {
    Start();
  }
};

TEST_F(CardTest, DrawsFollowTheChainAndRaiseCards) {
  EXPECT_EQ(GetCardsCount(), 3) << "rows up to 100 are no cards";
  EXPECT_TRUE(GetNoCard());
  EXPECT_FALSE(Card_GetHarvestAvailable());
  EXPECT_EQ(Card_GetHarvestGold(), 1);

  // The lowest number is always drawn, so the cards come in a fixed order.
  random.scriptedLong = [](int64_t min, int64_t) { return min; };
  std::string drawn;
  for (int i = 0; i < 4; ++i) {
    drawn += std::to_string(Card_GetRandomGold()) + ":";
    drawn += Card_GetRandom()->ToString() + " ";
    GetCardSucceed();
  }
  // Row 1001 drops 101, which is full after two draws, so the third falls to 102 but still counts
  // for the row. The fourth is therefore the first of row 1002, as the checks below say.
  EXPECT_EQ(drawn, "100:ID:101 200:ID:101 300:ID:102 300:ID:102 ") << "101 is full; the last price holds on";
  EXPECT_EQ(GetCardByID(101)->level, 2);
  EXPECT_EQ(Data().mDropCard.row, 1002);
  EXPECT_EQ(Data().mDropCard.count, 1);
  EXPECT_TRUE(reports.Take().empty());
  Restart();
  EXPECT_EQ(GetCardByID(101)->level, 2);
  EXPECT_EQ(Data().mDropCard.row, 1002);

  // Row 1002 has three draws left and drops 102, which is full by now, so 108 takes its place and
  // reaches level 3. That makes 4 + 3 = 7 draws.
  for (int i = 0; i < 3; ++i) EXPECT_EQ(Card_GetRandom()->CardID, 108) << "the row has nothing but full cards";
  EXPECT_TRUE(Card_GetAllMax());
  EXPECT_FALSE(Card_GetRandom());
  EXPECT_EQ(Card_GetRandomCount(), 7) << "nothing was counted for it";
}

TEST_F(CardTest, CardsShowTheirAttributesByLevel) {
  CardOne card{101, 3, 0};
  // At level 3 the next value is 12 + 2 * 6 = 24 and the current one is a step lower, 18. The
  // percent row goes the same way: 5 + 2 * 0.5 = 6, and 5.5 before it.
  EXPECT_EQ(card.GetNextAttribute(0), "24");
  EXPECT_EQ(card.GetCurrentAttribute(0), "18");
  EXPECT_EQ(card.GetNextAttribute(1), "6%");
  EXPECT_EQ(card.GetCurrentAttribute(1), "5.5%");
  EXPECT_EQ(card.GetTypeName(1), "Up_Crit%");
  EXPECT_EQ(CardOne::GetValue("1500f"), "1.5");
  EXPECT_EQ(CardOne::GetValue("fast"), "fast");
}

TEST_F(CardTest, TheServersCountLeadsToTheSamePlace) {
  struct {
    // 5 draws are the three of row 1001 and two of 1002; 7 use up both rows. Two thousand million
    // must end at 1003 as well, whose RandNum of 0 would never use up a count.
    int draws, row, count;
  } cases[] = {{0, 1001, 0}, {3, 1002, 0}, {5, 1002, 2}, {7, 1003, 0}, {2'000'000'000, 1003, 0}};
  for (auto& [draws, row, count] : cases) {
    DropCard_Init(draws);
    EXPECT_EQ(Data().mDropCard.row, row) << draws;
    EXPECT_EQ(Data().mDropCard.count, count) << draws;
  }
  Data().mFakeCardCost.InitCount(1);
  EXPECT_EQ(Card_GetRandomGold(), 200);
  GameProtocol::CEquipmentItem items[2];
  items[0].m_nEquipID = 108;
  items[0].m_nLevel = 1;
  items[1].m_nEquipID = 999;
  AddCard(101, 1);
  // Card_Set replaces what was there: 101 is gone and 999 has no row, so 108 alone is left. It
  // moves the harvest from row 0 to row 1, from 1 gold to 7.
  Card_Set(items);
  EXPECT_EQ(GetWearCards().size(), 1u);
  EXPECT_EQ(Card_GetHarvestGold(), 7);
}

TEST_F(CardTest, ChaptersDropEquipmentByTheirChains) {
  auto drop = [&] { return mFakeStageDrop().GetDropList().size(); };
  for (int i = 0; i < 3; ++i) EXPECT_EQ(drop(), 1u);
  // The third drop has moved the count on to 9999, but nothing is reported until the next drop
  // looks for that row.
  EXPECT_EQ(mFakeStageDrop().row, 9999);
  EXPECT_TRUE(reports.Take().empty());
  EXPECT_EQ(drop(), 1u) << "a lost row leads back to the first";
  EXPECT_EQ(reports.Take().size(), 1u);
  EXPECT_EQ(mFakeStageDrop().row, 2001);
  chapter = 2;
  EXPECT_EQ(drop(), 0u);
  EXPECT_EQ(mFakeStageDrop().stage, 1) << "a chapter without a chain leaves the count alone";
  EXPECT_EQ(mFakeStageDrop().Modfy_GetDropList(0).size(), 0u);
  EXPECT_EQ(mFakeStageDrop().Modfy_GetDropList(1001).size(), 1u);
  EXPECT_EQ(GetDropEquipRandom().size(), 1u);
  chapter = 1;
  mFakeStageDrop().Modfy_GetDropList(1001);
  EXPECT_EQ(drop(), 1u) << "both kinds of drops come in one run";
  EXPECT_TRUE(reports.Take().empty());
  // Chapter 3 begins with a row that does not exist, so there is no first one to go back to:
  // nothing drops and it is reported.
  chapter = 3;
  EXPECT_EQ(drop(), 0u);
  EXPECT_FALSE(reports.Take().empty());
}

TEST_F(CardTest, PowerSumsUpTheHero) {
  struct : core::Answers<core::Screens> {
    std::vector<std::pair<int, int>> shown;
    void ShowPowerUpdate(int before, int after) override { shown.emplace_back(before, after); }
  } window;
  EXPECT_EQ(UpdatePower(core::AttributeSet()), -1200);
  // The hero has 250 and 199 in hundredths of a percent. Each is cut to whole percents first, 2
  // and 1, and these count 10 apiece.
  EXPECT_EQ(player->originalPower, 10 * (2 + 1) - 1200);
  UpdateAttribute();
  hero->attack = 100;
  UpdateAttribute();
  UpdateAttribute();
  // 100 attack are worth 400, from -1170 to -770. The first and the third update change nothing
  // and must not open the window.
  EXPECT_EQ(window.shown, (std::vector<std::pair<int, int>>{{-1170, -770}}));
}

TEST_F(CardTest, HeroesBeginAsTheTableSays) {
  TableTool::Hero_hero row;
  row.HeroID = 1001;
  row.BaseAttack = 100;
  row.BaseLevelAttack = 10;
  row.BaseHp = 500;
  row.BaseLevelHp = 50;
  row.CurrentLevel = 1;
  row.Skills = {71, 72, 73};
  row.SkillsUnlock = {1, 3, 5};
  Fill<TableTool::Hero_hero>(tables.Hero_hero(), {row});
  mHeroData().Init();
  mHeroData().levelUp(1001);
  mHeroData().levelUp(1001);
  mHeroData().UnlockHero(1001);
  Restart();
  row.BaseAttack = 110;  // tuned meanwhile
  TableTool::Hero_hero another;
  another.HeroID = 1002;
  Fill<TableTool::Hero_hero>(tables.Hero_hero(), {row, another});
  mHeroData().Init();
  HeroOne& hero = *mHeroData().GetHero(0);
  EXPECT_EQ(hero.heroID, 1001);
  EXPECT_TRUE(hero.unlock);
  // Two steps above level 1 make level 3. Health is 500 + 2 * 50 = 600 and attack 110 + 2 * 10 =
  // 130, so the save keeps the level while the base values come from the table as it is now.
  // Skills 71 and 72 open at levels 1 and 3; 73 would need 5.
  EXPECT_EQ(hero.GetHeroPower(), 600 + 4 * 130);
  EXPECT_EQ(hero.GetHeroUnlockSkills(), (std::vector<int>{71, 72}));
  EXPECT_EQ(hero.GetCurrentUnLockSkill(), 72);
  EXPECT_EQ(mHeroData().GetHero(7), nullptr);
  EXPECT_FALSE(mHeroData().IsUnlock(1002));
  EXPECT_EQ(mHeroData().Getcount(), 2);
}

}  // namespace
}  // namespace LocalSave
