// The rules beside the tables: modifiers, configuration, what items and cards give, levels, curves.
#include "core/attribute_doors.h"
#include "core/const_string.h"
#include "core/error_reports.h"
#include "core/run_doors.h"
#include "engine/random.h"
#include "tables/characters.h"
#include "tables/config.h"
#include "tables/doors.h"
#include "tables/equipment.h"
#include "tables/pack.h"
#include "tables/registry.h"
#include "tables/reward.h"
#include "tables/skills.h"
#include "tables/weapons.h"

namespace TableTool {
namespace {

using Strings = std::vector<std::string>;
using Ints = std::vector<int>;

// A text that cannot be parsed leaves an empty type and 0, hence the " 0" expected below.
std::string Stored(std::string_view text) {
  auto data = Goods_goods::GetGoodData(text);
  return data.goodType + " " + std::to_string(data.value) + (data.percent ? " %" : "");
}
std::string Shown(std::string_view text) { return Goods_goods::GetGoodShowData(text).ToString(); }

TEST(Modifiers, AreStoredAsWholeNumbers) {
  core::CaughtReports reports;
  EXPECT_EQ(Stored("Attack + 100"), "Attack 100");
  // Percentages are kept in hundredths, so 5 becomes 500. Fractions beyond that are cut toward
  // zero, and 16777217 loses its last 1 because a float cannot hold it.
  EXPECT_EQ(Stored("Crit% + 5"), "Crit% 500 %");
  EXPECT_EQ(Stored("Crit% + 0.29"), "Crit% 29 %") << "in doubles it would be 28";
  EXPECT_EQ(Stored("Attack - 1.9"), "Attack -1");
  EXPECT_EQ(Stored("Attack * 5"), "Attack 0");
  EXPECT_EQ(Stored("Attack + 16777217"), "Attack 16777216");
  // Take empties the list, so each check counts the reports since the last one.
  EXPECT_TRUE(reports.Take().empty());
  EXPECT_EQ(Stored("Attack + 3 more"), "Attack 3");
  EXPECT_EQ(reports.Take().size(), 1u);
  for (const char* bad : {"", "Attack", "Attack +", "Attack + many", "Attack  + 3"}) {
    EXPECT_EQ(Stored(bad), " 0") << bad;
    EXPECT_EQ(reports.Take().size(), 1u) << bad;
  }
  EXPECT_EQ(Shown("Crit% + 7.5"), "Attr_Crit% + 7.5%");
  EXPECT_EQ(Shown("HP - 50"), "Attr_HP - 50");
  EXPECT_EQ(Shown("HP + 0"), "Attr_HP - 0");
}

TEST(Reward, EntriesKnowWhatTheyAre) {
  EXPECT_EQ(DropData(PropType::eCurrency, Diamond, 50).ToString(), "2:50!");
  EXPECT_TRUE(DropData(PropType::eCurrency, Key, 1).can_fly());
  EXPECT_FALSE(DropData(PropType::eCurrency, Reborn, 1).can_fly());
  EXPECT_TRUE(DropData(PropType::eEquip, 30104, 1).is_equipexp());
  EXPECT_FALSE(DropData(PropType::eEquip, 30105, 1).is_equipexp());
}

// Position 1, where item 1001 belongs, gets 20 percent more and the others nothing.
struct Bonus : core::AttributeSet, core::Answers<core::Attributes> {
  float GetUpPercent(int position) const override { return position == 1 ? 0.2f : 0; }
  std::shared_ptr<core::AttributeSet> SelfAttributeShow() const override { return std::make_shared<Bonus>(*this); }
};

TEST(Equipment, GrowsByLevelAndShowsTheHeroesBonus) {
  LocalModelManager tables(TablesFromCsv({{"Equip_equip",
                                           "Id,PropType,Overlying,Position,Quality,MaxLevel,Attributes,AttributesUp,"
                                           "AdditionSkills,Skills\n"
                                           "1001,0,0,1,1,10,Attack + 100|Crit% + 5,20|1,1003|HPMax + 3,7\n"
                                           "1002,0,0,6,1,10,HP + 10|EquipBaby:Attack + 5,1,,\n"
                                           "10003,2,1,0,3,1,,,,\n30101,1,1,0,2,1,,,,\n"
                                           "30102,3,0,6,5,1,HP + 1,,,\n"}}));
  Bonus bonus;
  auto& equip = tables.Equip_equip();
  auto values = [&](int level) {
    std::vector<int64_t> list;
    for (auto& data : equip.GetEquipAttributes(1001, level)) list.push_back(data.value);
    return list;
  };
  EXPECT_EQ(values(1), (std::vector<int64_t>{100, 500}));
  // Each level after the first adds one step of AttributesUp: 100 + 4 * 20 = 180, and in
  // hundredths 500 + 4 * 100 = 900.
  EXPECT_EQ(values(5), (std::vector<int64_t>{180, 900}));

  auto shown = [&](int id, int level, bool book) {
    Strings texts;
    for (auto& show : equip.GetEquipShowAttrs(id, level, book ? 0 : equip.GetUpPercent(id)))
      texts.push_back(show.ToString());
    return texts;
  };
  // The bonus goes on top of the grown value, 180 * 1.2 = 216. Level 12 counts as the row's
  // MaxLevel of 10: 100 + 9 * 20 = 280, here without the bonus.
  EXPECT_EQ(shown(1001, 5, false), (Strings{"Attr_Attack + 216", "Attr_Crit% + 10.8%"}));
  EXPECT_EQ(shown(1001, 12, true), (Strings{"Attr_Attack + 280", "Attr_Crit% + 14%"})) << "not above the last level";
  EXPECT_EQ(shown(1002, 1, true), (Strings{"Attr_BabyParentContent Attr_HP + 10", "Attr_EquipBaby:Attack + 5"}));
  EXPECT_EQ(equip.GetEquipAttributesNext(1001, 5, 0.2f), (Strings{"+ 24", "+ 1%"}));
  EXPECT_EQ(equip.GetEquipAttributesNext(1002, 1, 0), (Strings{"+ 1", ""})) << "what a level does not raise";

  // AdditionSkills mixes two kinds: a bare number is a skill, other text a modifier. The 7 under
  // Skills plays no part here.
  EXPECT_EQ(equip.GetSkills(1001), Ints{1003});
  EXPECT_EQ(equip.GetEquipAddAttributes(1001), Strings{"HPMax + 3"});
  EXPECT_EQ(equip.GetEquipShowAddAttributes(1001), (Strings{"技能描述1003", "Attr_HPMax + 3"}));
  EXPECT_EQ(equip.GetAttributeAllCount(1001), 3);
  EXPECT_EQ(equip.GetFiches(eFiche, 5), Ints{30102});

  engine::Random random;
  for (int i = 0; i < 20; ++i) EXPECT_EQ(equip.RandomEquipExp(), 30101) << "monsters dropped chest tickets";
  EXPECT_EQ(equip.RandomByQuality(2), 0) << "counted items have no quality list";
  EXPECT_TRUE(equip.GetEquipAttributes(5, 1).empty() && equip.GetEquipShowAttrs(5, 1, 0).empty());
}

TEST(Skills, CardsGrowAndPoolsHoldEachSkillOnce) {
  LocalModelManager tables(TablesFromCsv({{"Skill_slotout",
                                           "GroupID,BaseAttributes,AddAttributes\n101,Crit% + 5|Attack + 100,1.5|12.7\n"
                                           "102,HP + 1,\n"},
                                          {"Skill_slotin", "SkillID,UnlockStage\n1,3\n2,3\n3,3\n4,2\n"},
                                          {"Skill_skill", "SkillID,SkillIcon\n1,50\n2,50\n4,60\n"}}));
  core::CaughtReports reports;
  auto& cards = tables.Skill_slotout();
  // Steps lose their fraction before they are multiplied: 12.7 becomes 12, and level 3 gives 100 +
  // 2 * 12 = 124. Crit% counts in hundredths, so its 1.5 stays whole as 150.
  EXPECT_EQ(cards.GetAttributes(101, 3), (Strings{"Crit% + 8", "Attack + 124"}));
  EXPECT_EQ(cards.GetAttributes(101, 1), (Strings{"Crit% + 5", "Attack + 100"}));
  // An unknown group gives an empty list silently, while a base without its step gives one and a
  // report. The attributes must stand left of && so that they are asked before the reports are
  // taken.
  EXPECT_TRUE(cards.GetAttributes(7, 1).empty() && reports.Take().empty());
  EXPECT_TRUE(cards.GetAttributes(102, 1).empty() && reports.Take().size() == 1);
  // Skills 1 and 2 share icon 50, so the first stands for both. Skill 3 has no row in Skill_skill
  // and stays in the pool.
  EXPECT_EQ(tables.Skill_slotin().GetSkillsByStage(3), (Ints{1, 3}));
}

TEST(Weapons, FlagsComeFromOneNumber) {
  Weapon_weapon row;
  auto flags = [&](int special) {
    row.SpecialAttribute = special;
    std::string text;
    for (bool flag : {row.bCache(), row.bThroughWall(), row.bThroughEntity(), row.bThroughInsideWall(), row.bMoreHit()})
      text += flag ? '1' : '0';
    return text + std::to_string(int(row.GetLayer()));
  };
  EXPECT_EQ(flags(5), "101000");
  EXPECT_EQ(flags(1), "101000") << "what is cached flies through entities";
  EXPECT_EQ(flags(10), "010102");
  EXPECT_EQ(flags(8), "000101");
  EXPECT_EQ(flags(40), "111112");
  // As bits, -1 has all of them set, so a negative number has to be caught before the bits are
  // tested.
  EXPECT_EQ(flags(-1), "000000");
}

struct Config : testing::Test, core::Answers<core::RunState> {
  std::string game;
  int room = 1, forgotten = 0;
  std::unique_ptr<LocalModelManager> tables;

  void Start(const std::string& rows) {
    TableFiles files = TablesFromCsv({{"Config_config", "ID,Value\n" + rows}});
    // The text in game is read when the manager asks, so a test may still set it after Start.
    files.downloaded = [this](const std::string&, const std::string& name) {
      return name == "game_config.json" ? std::optional(game) : std::nullopt;
    };
    files.forgetDownload = [this](const std::string& name) { forgotten += name.ends_with("json"); };
    // Without this line the new manager would be built while the old one still lived, and
    // GameConfig's static calls cannot say which they mean.
    tables = nullptr;
    tables = std::make_unique<LocalModelManager>(std::move(files));
  }
  int GetCurrentRoomID() const override { return room; }
  Strings GetMapAttributes() const override { return {"HPAdd% + 20", "TrapHit% + 50", "Attack + 3"}; }
  int64_t GetMapStandardDefence() const override { return 70; }
};

TEST_F(Config, NumbersRoundAndKeysHaveOverrides) {
  Start("1003,2.5\n91,2\n1001,5\n");
  EXPECT_EQ(GameConfig::GetModeLevelKey(), 2);
  EXPECT_EQ(GameConfig::GetRebornCount(), 2) << "2 survives its way through the file";
  EXPECT_EQ(GameConfig::GetMaxKeyCount(), 5);
  EXPECT_EQ(GameConfig::GetMaxKeyStartCount(), 10);
  EXPECT_EQ(GameConfig::GetHarvestMaxDay(), 0);

  Start("1001,5\n1002,720\n");
  // An override of the right kind beats the table, 8 over 5. The text "soon" is no number, so 720
  // from row 1002 answers and the file is kept.
  game = R"({"key_max": 8, "key_recover_second": "soon"})";
  EXPECT_EQ(GameConfig::GetMaxKeyCount(), 8);
  EXPECT_EQ(GameConfig::GetMaxKeyStartCount(), 10);
  EXPECT_EQ(GameConfig::GetKeyRecoverTime(), 720) << "an override of the wrong kind failed every question";
  EXPECT_EQ(forgotten, 0);

  Start("1001,5\n");
  game = "[1, 2]";
  EXPECT_EQ(GameConfig::GetMaxKeyCount(), 5);
  EXPECT_EQ(forgotten, 1);
}

TEST_F(Config, TheMapChangesHealingAndTraps) {
  Start("2001,100\n");
  MapGoodData& map = GameConfig::MapGood();
  // Init starts from nothing each time; if it added up, the second round would find 0.4 and 200.
  for (int again : {1, 2}) {
    map.Init();
    EXPECT_FLOAT_EQ(map.GetHPAddPercent(), 0.2f) << again;
    EXPECT_EQ(map.GetTrapHit(), 150);
    EXPECT_EQ(map.GetStandardDefence(), 70);
  }
  room = 0;
  map.Init();
  // One sum stands for three checks: 100 is the plain trap hit, so healing and defence have to be
  // 0 although the fixture still offers both.
  EXPECT_EQ(map.GetHPAddPercent() + float(map.GetTrapHit() + map.GetStandardDefence()), 100);
}

TEST(Characters, LevelsCurvesAndBeatenPlayers) {
  struct : core::Answers<Player> {
    int level = 2;
    int GetLevel() const override { return level; }
    int64_t GetExp() const override { return 5; }
  } player;
  LocalModelManager tables(TablesFromCsv({{"Character_Level", "ID,Exp\n1,10\n2,20\n3,30\n"},
                                          {"Beat_beat", "ID,Score,Rate\n0,0,0\n1,10,0.5\n2,20,0.9\n"},
                                          {"Curve_curve", "ID,Values\n1,\"0,0,0,0|1,2,0,0\"\n"}}));
  auto& levels = tables.Character_Level();
  // Levels without a row cost 1. The player holds 5, so 14 more make 19, one short of the 20 for
  // level 2. Two billion pay 20 and 30 for two levels, and each point left buys one more, which
  // has to be calculated rather than counted in a loop.
  EXPECT_EQ(levels.GetExp(9), 1);
  EXPECT_EQ(levels.GetLevelUpCount(14), 0);
  EXPECT_EQ(levels.GetLevelUpCount(15), 1);
  EXPECT_EQ(levels.GetLevelUpCount(2'000'000'000), 2 + 2'000'000'005 - 50) << "past the last row, at once";
  player.level = 50;
  EXPECT_EQ(levels.GetLevelUpCount(10), 15);

  // Rates run straight between the rows: 15 lies midway between 0.5 and 0.9. Beyond the last row
  // the slope goes on, 0.9 + 10 * 0.04 = 1.3.
  for (auto [layer, text] : std::initializer_list<std::pair<int, const char*>>{
           {0, "0.1%"}, {5, "25%"}, {15, "70%"}, {20, "90%"}, {30, "130%"}})
    EXPECT_EQ(tables.Beat_beat().GetBeat(layer), text);
  EXPECT_EQ(Beat_beatModel().GetBeat(300), "100%");

  core::CaughtReports reports;
  // Two keys, 0 at time 0 and 2 at time 1, both with flat tangents, give 1 halfway. The table has
  // no row for the sine curve, which answers 0 and costs the one report.
  EXPECT_FLOAT_EQ(tables.Curve_curve().GetCurve(1).At(0.5f), 1);
  EXPECT_EQ(tables.Curve_curve().GetSin().At(0.5f), 0);
  EXPECT_EQ(reports.Take().size(), 1u);
}

}  // namespace
}  // namespace TableTool
