// The kinds of values, the attribute set, and what a hero brings from outside a run.
#include "battle/self_attribute_data.h"
#include "core/const_string.h"
#include "core/error_reports.h"
#include "core/run_doors.h"
#include "engine/random.h"
#include "save/stage.h"
#include "tables/characters.h"
#include "tables/equipment.h"
#include "tables/pack.h"
#include "tables/registry.h"
#include "tables/skills.h"
#include "tests/save/player.h"

namespace {

using Set = EntityAttributeBase;

TEST(Values, PassThroughOneRoundedFloat) {
  struct {
    // Percent counts ten-thousandths on top of the whole: 1000 with 500 is 1000 x 1.05 = 1050.
    // Fractions are cut towards zero: 999 x 1.1234 = 1122.28 gives 1122, and -7 x 1.5 = -10.5
    // gives -10. 26845 x 10000 has no 32-bit float of its own; the nearest is 268449984, a
    // ten-thousandth of which is cut to 26844.
    int64_t count, percent, value;
  } cases[] = {{1000, 500, 1050},
               {999, 1234, 1122},
               {-7, 5000, -10},
               {26844, 0, 26844},
               {26845, 0, 26844},  // the price of 32 bits, and balanced on
               {INT64_MAX, 10000, INT64_MAX / 10000}};
  for (auto& [count, percent, value] : cases) {
    // The largest value is allowed to be off by 1e9, since a float keeps 24 bits of it; the others
    // have to be exact.
    EXPECT_NEAR(double(ValueBase(count, percent).Value()), double(value), count == INT64_MAX ? 1e9 : 0) << count;
  }
  EXPECT_EQ(ValueTime(3000).Value(), 3.f);
}

TEST(Values, SharesAddUpOrScale) {
  // A share with percents alone adds them up: 0.5 + 1 = 1.5. Once there is a count, percents scale
  // it: 0.5 x (1 + 1) = 1.
  ValueFloatBase percents, counted;
  percents.UpdateValuePercent(5000);
  counted.UpdateValueCount(5000);
  EXPECT_EQ(percents.Value(), 0.5f);
  EXPECT_EQ(counted.Value(), 0.5f);
  percents.UpdateValuePercent(10000);
  counted.UpdateValuePercent(10000);
  EXPECT_EQ(percents.Value(), 1.5f);
  EXPECT_EQ(counted.Value(), 1.f);
  EXPECT_EQ(ValueFloatBase(500, 2000).ValueLong(), 600);
  ValueFloatBase emptied(500, 2000);
  emptied.UpdateValueCount(-500);
  EXPECT_EQ(emptied.Value(), 0.f) << "it was set up with a count, so percents alone are nothing";
}

TEST(Values, ChancesFactorsAndRangesAreTakenBackExactly) {
  ValueReduce chances;
  chances.UpdateValue(1000);
  chances.UpdateValue(2000);
  // The chance that at least one of two comes true: 1 - 0.9 x 0.8 = 0.28. Taking out the 0.1
  // leaves 0.2, and -3000 changes nothing as no 3000 was put in.
  EXPECT_FLOAT_EQ(chances.Value(), 0.28f);
  chances.UpdateValue(-3000);  // never added
  chances.UpdateValue(-1000);
  EXPECT_FLOAT_EQ(chances.Value(), 0.2f);

  ValueMult factor;
  std::vector<int64_t> steps;
  // Taking back divides by the factor: 14400 / 1.2 = 12000. Multiplying by 0.8 would give 11520
  // and not come back to 10000.
  for (int change : {2000, 2000, 0, -2000, -2000}) {
    factor.UpdateValue(change);
    steps.push_back(factor.ValueLong());
  }
  EXPECT_EQ(steps, (std::vector<int64_t>{12000, 14400, 14400, 12000, 10000}));

  engine::Random random;
  ValueRange range;
  range.UpdateMin(1);
  range.UpdateMax(2);
  // Without a count the range gives 0, although its ends are 1 and 2. With one, both ends can come
  // up.
  EXPECT_EQ(range.Value(), 0);
  range.UpdateCount(2);
  std::set<int> seen;
  for (int i = 0; i < 100; ++i) seen.insert(range.Value());
  EXPECT_EQ(seen, (std::set{1, 2}));
}

TEST(AttributeSet, EveryNameOfModifiersIsKnownOrElsewhere) {
  // These are handled where the entity, the run or the map is at hand.
  std::set<std::string_view> elsewhere{"HPRecover",
                                       "HPRecover%",
                                       "HPRecoverBase%",
                                       "HPRecoverFixed",
                                       "HPRecoverFixed%",
                                       "AllSpeed%",
                                       "BulletSpeed%",
                                       "MaxLevel",
                                       "Exp",
                                       "Gold",
                                       "Invincible",
                                       "BabyArgs",
                                       "Att_Thunder",
                                       "Att_Fire",
                                       "Att_Ice",
                                       "Att_Poison",
                                       "AttackSpeed%_Buff",
                                       "AttackParentAttack%",
                                       "BodyHitParentAttack%"};
  Set set;
  for (std::string_view name : ConstString::GoodsType::All) {
    // Two bools that must differ: a name is either handled by the set or listed as handled
    // elsewhere, not both and not neither.
    EXPECT_NE(set.Excute(name, 1), elsewhere.contains(name) || name.starts_with("Global_")) << name;
  }
  EXPECT_FALSE(set.Excute("hpmax", 1));
  EXPECT_EQ(Set::Entries().size(), 93u);
}

TEST(AttributeSet, ChangesTellWhatFollowsFromThem) {
  Set set;
  std::vector<int64_t> told;
  auto tell = [&](int64_t value) { told.push_back(value); };
  set.Excute("HPMax + 400");
  set.OnHPUpdate.Add(tell);
  // Three listeners write to one list. Attack + 150 leaves no trace in it; the percents after it
  // tell 150 x 1.1 = 165.
  set.OnAttackUpdate.Add(tell);
  set.Shield_ValueAction.Add(tell);
  set.Excute("HPMax + 600");  // the old most hit points
  set.Excute("Attack + 150");
  set.Excute("Attack% + 10");  // the new attack
  set.Excute("AddShieldValue + 30");
  set.Excute("AddShieldValue + 20");  // what was added
  EXPECT_EQ(told, (std::vector<int64_t>{400, 165, 30, 20}));

  set.Excute("HPMax% + 50");
  // 5 percent of the plain 1000 hit points is 50; of the raised 1500 it would be 75.
  set.Excute("HitVampire% + 5");
  EXPECT_EQ(set.HPValue.Value(), 1500);
  EXPECT_EQ(set.HitVampireResult, 50) << "percents of the hit points do not count";

  set.Excute("KillMonsterLessHP% + 30");
  set.Excute("KillMonsterLessHP% + 20");
  set.Excute("KillMonsterLessHP% - 30");
  EXPECT_EQ(set.KillMonsterLessHP.Value(), 0.3f);

  EXPECT_FALSE(set.GetCanReborn());
  set.Excute("RebornCount + 1");
  // Asking uses up the one rebirth, so the same question is answered with false the next time.
  EXPECT_TRUE(set.GetCanReborn());
  EXPECT_FALSE(set.GetCanReborn());
}

TEST(AttributeSet, HandsOnWhatItComesTo) {
  Set from, to;
  for (const char* text :
       {"HPMax + 1000", "HPMax% + 50", "HPAdd + 10", "HPAdd% + 50", "DamageResist% + 20", "CritRate% + 20",
        "MissRate% + 10", "HitVampire% + 5", "BulletForward + 2", "RebornHP% + 30"}) {
    from.Excute(text);
  }
  from.AttributeTo(to);
  // Percents are worked in before they are handed on: 1000 x 1.5 arrives as a count of 1500, and
  // 10 x 1.5 as 15, with no percent left to be applied twice.
  EXPECT_EQ(to.HPValue.ValueCount(), 1500);
  EXPECT_EQ(to.HPAdd.Value(), 15);
  EXPECT_EQ(to.HPAddPercent.Value(), 0.f);
  EXPECT_FLOAT_EQ(to.MissRate.Value(), 0.1f);
  EXPECT_EQ(to.HitVampireResult, 50);
  EXPECT_EQ(to.Bullet_Forward.Value(), 1) << "bullets stay";
  EXPECT_FLOAT_EQ(to.RebornHPPercent.Value(), 0.3f);
  // The 20 percent of DamageResist came over as a count, which further percents scale: 0.2 x 1.1 =
  // 0.22. CritRate adds instead: 0.2 + 0.1 = 0.3.
  to.Excute("DamageResist% + 10");
  to.Excute("CritRate% + 10");
  EXPECT_FLOAT_EQ(to.Damage_Resistance.Value(), 0.22f);
  EXPECT_FLOAT_EQ(to.CritRate.Value(), 0.3f);
}

TEST(AttributeSet, BeginsWithTheCharactersRow) {
  core::CaughtReports reports;
  TableTool::LocalModelManager tables(TableTool::TablesFromCsv(
      {{"Character_Char", "CharID,HP,Speed,RotateSpeed,BodyAttack\n5001,100,300,7,9\n8000,1,,,\n"},
       {"Changlle_Boss", "CharID,HP\n5001,900\n8000,900\n"}}));
  struct : core::Answers<core::BattleState> {
    bool challenge = false;
    bool Challenge() const override { return challenge; }
  } state;
  Set boss(5001);
  EXPECT_EQ(boss.HPValue.Value(), 100);
  EXPECT_EQ(boss.MoveSpeed.Value(), 300);
  EXPECT_EQ(boss.RotateSpeed.Value(), 7);
  EXPECT_EQ(boss.BodyHit.Value(), 9);
  // In a challenge 5001 takes its 900 from Changlle_Boss. 8000 keeps the 1 of its own row although
  // it has a row there too.
  state.challenge = true;
  EXPECT_EQ(Set(5001).HPValue.Value(), 900);
  EXPECT_EQ(Set(8000).HPValue.Value(), 1);
  EXPECT_TRUE(reports.Take().empty());
  EXPECT_EQ(Set(77).HPValue.Value(), 0);
  EXPECT_EQ(reports.Take().size(), 1u);
}

struct SelfAttributes : LocalSave::PlayerTest {
  void SetUp() override {
    TableTool::Equip_equip weapon;
    weapon.Id = 1010201;
    weapon.Position = 1;
    weapon.MaxLevel = 10;
    weapon.Attributes = {"Attack + 151"};
    weapon.AttributesUp = {0};
    TableTool::Equip_equip other = weapon;
    other.Id = 1010301;
    Fill<TableTool::Equip_equip>(tables.Equip_equip(), {weapon, other});
    TableTool::Skill_slotout card;
    // The four attributes take different ways in the test below: the first raises equipment,
    // LevelUp is kept as text, Defence counts at once, and the unknown name changes nothing.
    // AddAttributes has one number for each.
    card.GroupID = 101;
    card.BaseAttributes = {"Global_UP_EquipAll% + 20", "LevelUp:Attack + 5", "Defence + 3", "Nonsense + 3"};
    card.AddAttributes = {0, 0, 0, 0};
    Fill<TableTool::Skill_slotout>(tables.Skill_slotout(), {card});
    TableTool::Character_Char hero;
    hero.CharID = 1001;
    hero.HP = 100;
    Fill<TableTool::Character_Char>(tables.Character_Char(), {hero});
    Start();
  }
};

TEST_F(SelfAttributes, GatherCharacterCardsAndEquipment) {
  SelfAttributeData self;
  self.Init();
  EXPECT_EQ(self.attribute.HPValue.Value(), 100 + 9999) << "a beginner with one weapon";
  SelfAttributeData shown;
  shown.InitShown(0);
  EXPECT_EQ(shown.attribute.HPValue.Value(), 100 + 600) << "the second thing that they find makes nobody weaker";
  EXPECT_EQ(self.attribute.AttackValue.Value(), 150 + 151);
  LocalSave::mStage().MaxLevel = 12;
  self.Init();
  EXPECT_EQ(self.attribute.HPValue.Value(), 100 + 600) << "no beginner: a whole chapter was won with it";

  LocalSave::AddCard(101, 1);
  // The second piece has the same attributes as the weapon but adds nothing: if it counted too,
  // attack would be 150 + 181 + 181.
  LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(1010301, 1));
  self.Init();
  EXPECT_EQ(self.attribute.HPValue.Value(), 100 + 600);
  EXPECT_EQ(self.attribute.AttackValue.Value(), 150 + 181) << "151 x 1.2, cut off";
  EXPECT_EQ(self.attribute.DefenceValue.Value(), 3);
  EXPECT_EQ(self.levelups, (std::vector<std::string>{"LevelUp:Attack + 5"}));
  EXPECT_EQ(self.GetUpPercent(0), 0.f);
  EXPECT_EQ(self.GetUpPercent(3), 0.f);
  EXPECT_EQ(self.Value("AttackValue"), 331);

  // The second Init since the card was added, and each puts its 0.2 on top. ClearBattle sets the
  // sum back, so one Init gives 0.2 again.
  self.Init();
  EXPECT_FLOAT_EQ(self.GetUpPercent(6), 0.4f) << "bonuses add up until the next battle";
  self.ClearBattle();
  self.Init();
  EXPECT_FLOAT_EQ(self.GetUpPercent(6), 0.2f);
}

}  // namespace
