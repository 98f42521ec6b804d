// The hero's other form: its energy, its way there and back, and what it takes along.
#include "actors/entity_hero.h"
#include "save/battle_in.h"
#include "skills/classes.h"
#include "tests/battle/fight.h"

namespace {

struct Forms : Fight {
  Forms()
      : Fight({},
              {{"Buff_alone",
                "BuffID,Attributes,Effects,Time\n1,Attack + 10|AttackSpeed% + 20|Invincible + 1|HPRecover + 5,,9000\n"
                "1003,,,1000\n"},
               {"Skill_super", "SkillID,CD\n1004,10\n"},
               {"Skill_skill",
                "SkillID,SkillIcon,Effects,Args\n2,2\n3,3\n"
                "4,4,1033,CallID + 1801|Time + 500|Weight + 40\n5,5,1070,3036|40|1\n"},
               {"Skill_alone", "SkillID\n1033\n1070\n"},
               {"Shop_item", "ItemID,EffectArgs\n7,Attack + 30|HPRecover + 100\n"},
               {"Goods_food", "GoodID,Values\n3001,Defence + 4|Exp + 10\n"}}) {
    GameLogic::SelfAttribute().attribute.Excute("HPMax + 1000");
    GameLogic::SelfAttribute().attribute.Excute("Attack + 100");
    AddTemplate("Effect/Battle/Divide", "<object name='x'/>");
    engine::Object& object = engine::Object::Make("hero", GameNode::m_Battle);
    object.Add<engine::CapsuleCollider>();
    object.Add<HitEdit>();
    hero = &object.Add<EntityHero>();
    hero->Init(1001);
    // As the display does it.
    energy.action = {&energy, &ChangeEnergyManager::ChangeHuman};
  }
  EntityData& Data() { return *hero->m_EntityData; }

  SkillServices skills;
  ChangeEnergyManager& energy = ChangeEnergyManager::Get();
  engine::Ref<EntityHero> hero;
};

TEST_F(Forms, HitsFillTheBar) {
  for (int i = 0; i < 29; ++i) energy.AddEnergy(ChangeEnergyManager::DAMAGE);
  energy.AddEnergy(ChangeEnergyManager::ATTACK);
  EXPECT_EQ(energy.Energy, 118);
  EXPECT_FALSE(energy.CanChange());
  energy.ChangeZorvik();
  EXPECT_FALSE(energy.IsChangeState());
  energy.AddEnergy(ChangeEnergyManager::DAMAGE);
  EXPECT_EQ(energy.Energy, 120);
  EXPECT_TRUE(energy.CanChange());
}

TEST_F(Forms, ThereAndBack) {
  hero->ChangeHP(nullptr, 300 - Data().CurrentHP);
  int64_t max = Data().MaxHP;
  energy.AddEnergy(ChangeEnergyManager::FULL);
  energy.ChangeZorvik();
  energy.ChangeZorvik();  // a second tap, while the bar is still full: the way back healed the human completely
  ASSERT_TRUE(energy.IsChangeState());
  EXPECT_EQ(Data().CurrentHP, Data().MaxHP);
  int64_t other = Data().MaxHP;
  energy.AddEnergy(ChangeEnergyManager::DAMAGE);
  Frames(2);
  EXPECT_EQ(energy.Energy, 116);
  hero->ChangeHP(nullptr, -50);
  Frames(60 * 28);
  EXPECT_TRUE(energy.IsChangeState());
  Frames(62);
  EXPECT_FALSE(energy.IsChangeState());
  EXPECT_EQ(Data().CurrentHP, 300);
  EXPECT_EQ(Data().MaxHP, max);

  energy.AddEnergy(ChangeEnergyManager::FULL);
  energy.ChangeZorvik();
  EXPECT_EQ(Data().MaxHP, other);
  // Going home and staying after all left the hero in its other body for good.
  energy.LeaveBattle();
  EXPECT_FALSE(energy.IsChangeState());
  EXPECT_EQ(Data().CurrentHP, 300);
  EXPECT_EQ(energy.Energy, 0);
}

// A buff that ran through the change took away at its end what the new body had never got.
TEST_F(Forms, BuffsGoAlong) {
  int64_t attack = Data().attribute.AttackValue.Value();
  float speed = Data().attribute.AttackSpeed.Value();
  GameLogic::SendBuff(hero.get(), nullptr, 1);
  Data().CurrentHP = 200;
  energy.AddEnergy(ChangeEnergyManager::FULL);
  energy.ChangeZorvik();
  EXPECT_TRUE(Data().GetInvincible());
  energy.LeaveBattle();
  EXPECT_EQ(Data().CurrentHP, 200) << "it heals once";
  EXPECT_EQ(Data().attribute.AttackValue.Value(), attack + 10);
  EXPECT_FLOAT_EQ(Data().attribute.AttackSpeed.Value(), speed + 0.2f);
  Frames(60 * 9 + 5);
  EXPECT_EQ(Data().attribute.AttackValue.Value(), attack);
  EXPECT_FLOAT_EQ(Data().attribute.AttackSpeed.Value(), speed);
  EXPECT_FALSE(Data().GetInvincible());
}

// Potions paid with gold, food, and skills learned from wheels and videos were gone at the first change.
TEST_F(Forms, WhatTheRunHasGivenStays) {
  LocalSave::BattleIn_Init();
  LocalSave::BattleIn_UpdatePotions(7);
  hero->GetGoods(3001);
  hero->LearnSkill(2);
  hero->LearnExtraSkill(3);
  float exp = Data().Exp;
  int64_t defence = Data().attribute.DefenceValue.Value(), attack = Data().attribute.AttackValue.Value();
  Data().ExcuteAttributes("Attack + 30");  // as the potion did when it was drunk
  energy.AddEnergy(ChangeEnergyManager::FULL);
  energy.ChangeZorvik();
  energy.LeaveBattle();
  EXPECT_EQ(Data().attribute.AttackValue.Value(), attack + 30);
  EXPECT_EQ(Data().attribute.DefenceValue.Value(), defence);
  EXPECT_EQ(Data().Exp, exp);
  EXPECT_EQ(hero->GetSkillList(), (std::vector<int>{2, 3}));
}

// Each change added their chances again: 40 %, 120 %, 200 %.
TEST_F(Forms, HelpersAndMeteorsComeAsOftenAsBefore) {
  struct : core::Answers<battle::Bullets> {
    void CreateSlopeBullet(EntityBase&, int, engine::Vec3, engine::Vec3, int64_t) override { ++fallen; }
    int fallen = 0;
  } bullets;
  AddTemplate("Game/PartBody/PartBodyNode1801",
              "<object name='x'><CapsuleCollider/><HitEdit/><EntityPartBodyBase/></object>");
  EntityBase& dead = Make<TestMonster>(3001);
  LocalSave::BattleIn_Init();
  hero->LearnSkill(4);
  hero->LearnSkill(5);
  for (int i = 0; i < 2; ++i) {
    energy.AddEnergy(ChangeEnergyManager::FULL);
    energy.ChangeZorvik();
    energy.LeaveBattle();
  }
  const auto& things = GameNode::m_Battle->Children();
  size_t before = things.size();
  ints = {40};
  hero->OnMonsterDeadAction(&dead);
  EXPECT_EQ(things.size(), before);
  ints = {39};
  hero->OnMonsterDeadAction(&dead);
  EXPECT_EQ(things.size(), before + 1);
  floats = {41};
  hero->Event_OnAttack();
  EXPECT_EQ(bullets.fallen, 0);
  floats = {39};
  hero->Event_OnAttack();
  EXPECT_EQ(bullets.fallen, 1);
}

// The way back made a dead hero whole, who was then asked to pay for rising.
TEST_F(Forms, TheDeadKeepTheirsUntilTheyRise) {
  hero->ChangeHP(nullptr, 10 - Data().CurrentHP);
  energy.AddEnergy(ChangeEnergyManager::FULL);
  energy.ChangeZorvik();
  Frames(60 * 28 + 5);
  ASSERT_EQ(energy.Energy, 4);
  Data().mDeadRecover = 0;
  BattleModuleData::Get().SetRebornCount(1);
  hero->ChangeHP(nullptr, -Data().MaxHP);
  Frames(120);  // time runs slowly at first
  EXPECT_TRUE(hero->GetIsDead());
  energy.LeaveBattle();  // and stays after all
  EXPECT_TRUE(hero->GetIsDead());
  EXPECT_TRUE(energy.IsChangeState());
  hero->DoRebornInternal();
  Frames(70);
  EXPECT_FALSE(energy.IsChangeState());
  EXPECT_EQ(Data().CurrentHP, Data().MaxHP) << "who was bought a life had 10 again";
}

// Its button said "ready" after 5 seconds, took the tap, and nothing happened.
TEST_F(Forms, TheSuperSkillNeedsTheOtherForm) {
  Make<TestMonster>(3001);
  Frames(60 * 5 + 5);
  EXPECT_FALSE(energy.CanUseSuperSkill());
  energy.AddEnergy(ChangeEnergyManager::FULL);
  energy.ChangeZorvik();
  EXPECT_TRUE(energy.CanUseSuperSkill());
  hero->OnDoubleClick();
  energy.CloseOnClick();
  energy.SetSuperSkillTime();
  EXPECT_EQ(energy.Energy, 120);
  Frames(60 * 5);
  EXPECT_EQ(reports.Take().size(), 1u) << "there are no bullets here";
  EXPECT_FALSE(energy.CanUseSuperSkill());
  EXPECT_NEAR(energy.SuperSkillCollTime(), 5, 0.02);
  EXPECT_NEAR(energy.currrentTimeFillOut(), 0.5, 0.01);
  Frames(60 * 5 + 2);
  EXPECT_TRUE(energy.CanUseSuperSkill());
}

}  // namespace
