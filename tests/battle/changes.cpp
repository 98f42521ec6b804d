// What names do to an entity that lives.
#include "core/ask.h"
#include "save/purse.h"
#include "tables/characters.h"
#include "tests/battle/fight.h"

namespace {

using Changes = Fight;

// The maximum is 1000 doubled to 2000, and every heal starts from 800 points. The ordinary
// recoveries gain from the flat 10, the 50 % and the share of missing points. The one of the base
// leaves out that last factor, and the fixed ones take no bonus at all. A negative recovery heals
// nothing and does not hurt.
TEST_F(Changes, HealsKnowEveryBonus) {
  EntityBase& hero = MakeHero({"HPMax + 1000", "HPMax% + 100"});  // all of them are its base
  EntityData& data = *hero.m_EntityData;
  Change(hero, {"HPAdd + 10", "HPAdd% + 50", "HP2HPAdd% + 100"});
  ASSERT_EQ(data.MaxHP, 2000);
  struct {
    const char* modifier;
    int64_t heal;
  } cases[] = {
      {"HPRecover + 20", 312},      // (20 + 10 + 5 % of the base) x 1.5 x 1.6
      {"HPRecover% + 5", 264},      // (100 + 10) x 1.5 x 1.6
      {"HPRecoverBase% + 5", 165},  // ((100 + 10) x 1.5: of the copied base
      {"HPRecoverFixed + 20", 20}, {"HPRecoverFixed% + 5", 100}, {"HPRecoverFixed - 20", 0}, {"HPRecover - 500", 0},
  };
  for (auto& [modifier, heal] : cases) {
    // Set anew for each case, since the missing share enters the result: 1200 of 2000 is 60 %,
    // which makes the factor 1.6.
    data.CurrentHP = 800;  // 60 % are missing
    Change(hero, {modifier});
    EXPECT_EQ(data.CurrentHP - 800, heal) << modifier;
  }
}

TEST_F(Changes, SomeNamesReachFurther) {
  EntityBase& hero = MakeHero();
  EntityData& data = *hero.m_EntityData;
  auto speed = [&](const char* state) { return hero.m_AniCtrl->GetAnimationSpeed(state); };
  Change(hero, {"AttackSpeed% + 20"});
  EXPECT_FLOAT_EQ(speed("AttackEnd"), 1.2f);
  // The buff is a factor of its own: 1.2 x 0.5 = 0.6. Added to the first bonus it would have given
  // 0.7.
  Change(hero, {"AttackSpeed%_Buff - 50"});
  EXPECT_FLOAT_EQ(speed("AttackPrev"), 0.6f);
  Change(hero, {"MoveSpeed + 100", "AllSpeed% + 50"});
  EXPECT_FLOAT_EQ(speed("Run"), 1.5f);
  EXPECT_EQ(data.GetSpeed(), 1.5f);

  Change(hero, {"BulletSpeed% + 20", "MaxLevel + 1", "Invincible + 1"});
  EXPECT_FLOAT_EQ(data.BulletSpeed, 1.2f);
  EXPECT_EQ(data.MaxLevel, 12);
  EXPECT_TRUE(data.GetInvincible());
  // The value is set, not added, so + 0 switches off what + 1 switched on.
  Change(hero, {"Invincible + 0"});
  EXPECT_FALSE(data.GetInvincible());

  auto* capsule = hero.Get<engine::CapsuleCollider>();
  Change(hero, {"BodyScale% + 50"});
  EXPECT_FLOAT_EQ(capsule->Radius(), 0.75f);
  // Percentages are summed before they scale the first radius: 0.5 x 1.5 = 0.75, then back to 0.5.
  // Scaling the present radius again would leave 0.375.
  Change(hero, {"BodyScale% - 50"});
  EXPECT_FLOAT_EQ(capsule->Radius(), 0.5f) << "sizes multiplied for ever";

  Change(hero, {"Global_InGameExp% + 50", "Global_InGameExp% - 20", "Exp + 10"});
  EXPECT_FLOAT_EQ(BattleModuleData::Get().GetGold(), 30) << "what the run gives is not taken back";
}

TEST_F(Changes, PetsTakeOverWhatTheirOwnerHasForThem) {
  EntityBase& hero = MakeHero();
  auto& pet = Make<EntityBabyBase>(2001);
  // The pet must know its owner and be on the owner's list before names beginning with Baby: can
  // reach it.
  pet.SetParent(&hero);
  hero.m_EntityData->AddBaby(pet);
  ValueBase& attack = pet.m_EntityData->attribute.AttackValue;
  Change(pet, {"Attack + 100"});
  // Flat values come first, then the percentage: (100 + 50) x 1.2 = 180. The 900 for EquipBaby
  // pass this pet by.
  Change(hero, {"Baby:Attack% + 20", "Baby:Attack + 50", "EquipBaby:Attack + 900"});
  EXPECT_EQ(attack.Value(), 180);
  // Both ways of writing a loss count: (150 - 50 - 10) x 1.2 = 108. The owner's own attack stays
  // at 100 throughout.
  Change(hero, {"Baby:Attack + -50", "Baby:Attack - 10"});
  EXPECT_EQ(attack.Value(), 108);
  EXPECT_EQ(hero.m_EntityData->attribute.AttackValue.Value(), 100);

  // The pet's attack now is 30 % of its owner's 100, in place of the 108 it had.
  Change(pet, {"AttackParentAttack% + 30"});
  EXPECT_EQ(attack.Value(), 30);
  // 10 % for each pet, and there is one: 100 becomes 110.
  Change(hero, {"BabyCountAttack% + 10"});
  EXPECT_EQ(hero.m_EntityData->attribute.AttackValue.Value(), 110);

  GameLogic::SendHit_Skill(&pet, -50);
  EXPECT_EQ(pet.m_EntityData->CurrentHP, 100) << "nobody hurts a pet";
}

TEST_F(Changes, MissingHitPointsAndStandingStillChangeTheBody) {
  EntityBase& hero = MakeHero({"HPMax + 1000"});
  EntityData& data = *hero.m_EntityData;
  auto speed = [&] { return hero.m_AniCtrl->GetAnimationSpeed("AttackPrev"); };
  // Both bonuses grow with the missing share. At 500 of 1000 that is a half, so 100 % gives 0.5
  // and 50 % gives 0.25, and full health takes both back.
  Change(hero, {"HP2AttackSpeed% + 100", "HP2Miss% + 50"});
  hero.ChangeHP(nullptr, -500);
  EXPECT_FLOAT_EQ(data.attribute.AttackSpeed.Value(), 0.5f);
  EXPECT_FLOAT_EQ(data.attribute.MissRate.Value(), 0.25f);
  EXPECT_EQ(speed(), 1.5f);
  hero.ChangeHP(nullptr, 500);
  EXPECT_EQ(speed(), 1.f);
  EXPECT_EQ(data.attribute.MissRate.Value(), 0.f);

  Change(hero, {"StaticReduce% + 30"});
  auto reduced = [&](bool move) {
    // Standing still grants the reduction once, however often it is reported, and moving takes it
    // away. 30 % reads as 3000 here.
    hero.OnMoveEvent(move);
    return data.attribute.Damage_Resistance.ValueLong();
  };
  EXPECT_EQ(reduced(false), 3000);
  EXPECT_EQ(reduced(false), 3000);
  EXPECT_EQ(reduced(true), 0);
  EXPECT_EQ(reduced(false), 3000);
  // Changed while the hero stands and the bonus is in force, so the next reading must have
  // followed: 3000 - 1000.
  Change(hero, {"StaticReduce% - 10"});
  EXPECT_EQ(reduced(false), 2000);
}

TEST_F(Changes, TheMostHitPointsTakeTheOthersAlong) {
  EntityBase& soldier = Make<TestMonster>(3001);
  EntityData& data = *soldier.m_EntityData;
  // 300 of 500. A higher maximum adds its gain to the current points.
  data.CurrentHP = 300;
  Change(soldier, {"HPMax + 50"});
  EXPECT_EQ(data.CurrentHP, 350);
  // The maximum falls from 550 to 150 and only cuts the current points down to it. Taking 400 from
  // them as well would have killed.
  Change(soldier, {"HPMax - 400"});
  EXPECT_EQ(data.CurrentHP, 150);
  Change(soldier, {"HPMax - 400"});
  // 150 - 400 would be below zero, and the maximum stops at 1.
  EXPECT_EQ(data.MaxHP, 1);
}

TEST_F(Changes, ShieldsAndElementsShow) {
  // The effect of the shield is made from this template, and its body is what gets counted under
  // the mask.
  AddTemplate("Effect/Battle/Shield", "<object name='x'/>");
  EntityBase& hero = MakeHero();
  EntityData& data = *hero.m_EntityData;
  auto shown = [&] { return hero.m_Body->EffectMask->Children().size(); };
  Change(hero, {"AddShieldValue + 20"});
  EXPECT_EQ(shown(), 1u);
  // Returns what the shield takes of the hit: 20 of 30, after which it is empty and its effect
  // goes. A reset fills it again.
  EXPECT_EQ(data.GetShieldHitValue(30), 20);
  EXPECT_EQ(shown(), 0u);
  EXPECT_EQ(data.GetShieldHitValue(30), 0);
  data.ResetShieldHitValue();
  EXPECT_EQ(data.Shield_CurrentHitValue, 20);

  using enum EElementType;
  data.AddElement(ePoison);
  data.AddElement(eIce);
  // Poison and ice colour the trail, and the earlier one holds it until it is removed. Fire and
  // thunder belong to the head, where both together make a kind of their own.
  EXPECT_EQ(data.ArrowTrailType, ePoison);
  EXPECT_EQ(data.ArrowHeadType, eNone);
  data.AddElement(eThunder);
  EXPECT_EQ(data.ArrowHeadType, eThunder);
  data.AddElement(eFire);
  EXPECT_EQ(data.ArrowHeadType, eThunderFire);
  data.RemoveElement(ePoison);
  EXPECT_EQ(data.ArrowTrailType, eIce);
}

TEST_F(Changes, StunsAreCountedAndWait) {
  EntityBase& soldier = Make<TestMonster>(3001);
  EntityData& data = *soldier.m_EntityData;
  // Two stuns and one release leave one stun in force, so each source must give back exactly what
  // it added.
  data.UpdateDizzy(1);
  data.UpdateDizzy(1);
  data.UpdateDizzy(-1);
  EXPECT_TRUE(data.IsDizzy());
  float before = soldier.AliveTime;
  Frames(3);
  EXPECT_EQ(soldier.AliveTime, before) << "its own clock stands still";
  EXPECT_TRUE(soldier.m_AniCtrl->IsCurrentState("Dizzy"));
  data.UpdateDizzy(-1);
  EXPECT_TRUE(soldier.m_AniCtrl->IsCurrentState("Idle"));
  EXPECT_FALSE(data.GetCanDizzy());
  Frames(180);
  EXPECT_NEAR(soldier.AliveTime - before, 3, 0.05);
  // Asking changes the answer. After three seconds the first question gets a yes and uses it up,
  // so the second gets a no.
  EXPECT_TRUE(data.GetCanDizzy());
  EXPECT_FALSE(data.GetCanDizzy());
}

TEST_F(Changes, LevelsCountAtOnceAndTheBarFollows) {
  EntityBase& hero = MakeHero();
  EntityData& data = *hero.m_EntityData;
  data.InitExp();
  std::string shown;
  // Called as the bar moves in later frames, not by AddExp, which is why nothing has been written
  // right after the first gain.
  data.exp_data.SetUpdate([&](const ProgressAniManager::ProgressTransfer& at) {
    if (at.islevelup) shown += "level " + std::to_string(at.currentlevel) + " ";
    if (at.isend) shown += engine::ToText(at.currentvalue) + " ";
  });
  // 10 points fill the first level and 5 remain, kept as 500. The next 15 fill the second level,
  // which takes 20, without a rest.
  data.AddExp(15);
  EXPECT_EQ(data.Level, 2);
  EXPECT_EQ(data.Exp, 500.f);
  EXPECT_EQ(shown, "");
  Frames(30);
  data.AddExp(15);  // while the bar is still on its way
  EXPECT_EQ(data.Level, 3);
  EXPECT_NEAR(data.Exp, 0, 0.1);
  Frames(200);
  // Only the first 16 characters are compared, the two levels in their order, as the value at the
  // end of the run follows them.
  EXPECT_EQ(shown.substr(0, 16), "level 2 level 3 ");
  data.MaxLevel = 4;
  // Far more than the last level takes: the surplus must not lift the level past its maximum.
  data.AddExp(1000);
  EXPECT_EQ(data.Level, 4);
  data.AddExp(5);
  EXPECT_EQ(data.Level, 4);
}

// 5599.9995 of 5600 waited for the next kill, once in the next room.
TEST_F(Changes, ALevelThatIsFilledExactlyIsGained) {
  EntityBase& hero = MakeHero();
  EntityData& data = *hero.m_EntityData;
  // Different pauses catch the running bar at different points of its way, each with its own
  // rounding.
  for (int frames = 1; frames < 40; ++frames) {
    data.SetCurrentExpLevel(0, 3);
    for (float exp : {0.3f, 7.1f, 2.7f, 11.3f, 8.6f}) {  // 30 together
      // Checked before every gain, so that a tolerance for rounding cannot grant the level too
      // early.
      EXPECT_EQ(data.Level, 3);
      data.AddExp(exp);
      Frames(frames);
    }
    EXPECT_EQ(data.Level, 4) << frames;
  }
}

TEST_F(Changes, ExtraAttacksFallFromTheSky) {
  // Stands in for the maker of bullets as long as it exists. Nobody passes it on, so it has to be
  // there before the attacks.
  struct : core::Answers<battle::Bullets> {
    void CreateSlopeBullet(EntityBase&, int bullet, engine::Vec3 from, engine::Vec3, int64_t attack) override {
      told += std::to_string(bullet) + " from " + engine::ToText(from.y) + " with " + std::to_string(attack) + " ";
    }
    std::string told;
  } bullets;
  EntityBase& hero = MakeHero({"HPMax + 10", "Attack + 101"});
  hero.Event_OnAttack();
  // Bullet 5 with half the attack, at a chance of 30 in 100: a draw of 31 brings nothing, a draw
  // of 30 does. Half of 101 is rounded up to 51.
  hero.m_EntityData->AddAttackMeteorite({5, 0.5f, 30});
  floats = {31};
  hero.Event_OnAttack();
  floats = {30};
  hero.Event_OnAttack();
  EXPECT_EQ(bullets.told, "5 from 21 with 51 ");
}

// More hit points at most woke the dead, who then had no bar and could not be hit.
TEST_F(Changes, TheDeadStayDead) {
  EntityBase& hero = MakeHero();
  hero.ChangeHP(nullptr, -10 * hero.m_EntityData->MaxHP);
  ASSERT_TRUE(hero.GetIsDead());
  Change(hero, {"HPMax + 500"});
  EXPECT_TRUE(hero.GetIsDead());
}

// After one hop over everything a walker crossed stones and water for good.
TEST_F(Changes, AHopLeavesAWalkerOnTheGround) {
  EntityBase& walker = Make<TestMonster>(3001);
  EntityBase& flyer = Make<TestMonster>(3002);
  flyer.SetFlying(true);
  for (EntityBase* one : {&walker, &flyer}) {
    one->SetObstacleCollider(false);
    // Without its obstacle collider even a walker counts as flying. Switching it on again must
    // restore what each was before, not simply clear it.
    EXPECT_TRUE(one->GetFlying());
    one->SetObstacleCollider(true);
  }
  EXPECT_FALSE(walker.GetFlying());
  EXPECT_TRUE(flyer.GetFlying());
}

// The gain that was still being shown counted again after a new start: 3 points, then 1, were 7.
TEST_F(Changes, AProgressBeginsClean) {
  ProgressAniManager progress;
  progress.Init(1, 0, {{1, 100}, {2, 100}});
  progress.Play(3, 2);
  Frames(1);
  // Begins anew while the first gain is still being shown. That gain has to be dropped, or it
  // would be added to the next.
  progress.Init(1, 0, {{1, 100}, {2, 100}});
  progress.Play(1, 2);
  // Values are kept in hundredths, so the one point is 100.
  EXPECT_EQ(progress.currentvalue, 100);
}

// In another form the hero has the level and the points that the bar is still on its way to.
TEST_F(Changes, AProgressGoesOnWhereItWasGoingTo) {
  ProgressAniManager progress;
  int levels = 0;
  progress.SetUpdate([&](const ProgressAniManager::ProgressTransfer& at) { levels += at.islevelup; });
  progress.Init(1, 0, {{1, 100}, {2, 100}});
  progress.Play(130, 3);
  Frames(10);
  // Level and value are already those at the end of the run: 130 points fill the first level and
  // leave 30. Beginning again from them must neither lose the rise nor report it twice.
  progress.Init(progress.currentlevel, progress.currentvalue, {{1, 100}, {2, 100}});
  Frames(100);
  EXPECT_EQ(levels, 1);
}

}  // namespace
