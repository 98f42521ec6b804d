// Buffs: how long they last, what they strike and change, and how they end.
#include "skills/classes.h"
#include "tests/battle/fight.h"

namespace {

// Buffs are sent to monsters or a hero, frames are run, and the health and attributes left over
// show what the buffs did. The table gives Time in milliseconds and the tests count frames, 60 to
// a second, so row 1 with 3000 ends after 180. In Effects, "FixedDamage - 1000/50" strikes for 50
// once in 1000 ms. Most tests stop a few frames before or after the expected moment.
struct Buffs : Fight {
  Buffs()
      : Fight({}, {{"Buff_alone",
                    "BuffID,FxId,OverType,BuffType,DizzyChance,Attribute,FirstEffects,Effects,Attributes,Args,Time,"
                    "Delay_time\n"
                    "1,0,0,0,0,,FixedDamage - 7,FixedDamage - 1000/50,Attack + 10,,3000,0\n"
                    "2,0,0,1,100,,FixedDamage - 5,,,,2000,0\n"
                    "3,0,0,1,0,,FixedDamage - 5,FixedDamage - 500/5,Attack + 10,,2000,0\n"
                    "4,0,0,0,0,Att_Ice,,,MoveSpeed% - 50,,2000,0\n"
                    "5,0,1,0,0,,,FixedDamage - 1000/10,Attack + 10,,2500,0\n"
                    "6,0,0,0,0,,,FixedDamage - 1000/10,Attack + 10,,3000,2\n"
                    "7,0,0,0,0,Att_Fire,,FixedDamage - 1000/20,,,1500,0\n"
                    "8,0,0,0,0,Att_Thunder,SelfFixedDamage - 40|OtherFixedDamage - 20|Range + 4,,,,100,0\n"
                    "9,0,0,0,0,,,FixedDamage - 1000/10,Attack + 10,,0,0\n"
                    "10,0,0,0,0,,FixedDamage - 9999,,Attack + 10,,1000,0\n"
                    "11,0,0,0,0,,FixedDamage|Nonsense - 5,FixedDamage - 5,,,1000,0\n"
                    "1006,0,0,0,0,,,FixedDamage - 1000/40,,,1500,0\n"
                    "1009,0,0,0,0,,,FixedDamage - 1000/1,,3,1500,0\n"
                    "1010,0,0,0,0,,,,Attack + 3,,1000,0\n"
                    "1016,0,0,0,0,,,FixedDamage - 1000/1,,6|10|20,1500,0\n"}}) {}

  SkillServices skills;
  static int64_t Attack(EntityBase& entity) { return entity.m_EntityData->attribute.AttackValue.Value(); }
  // What it has lost since the last call.
  int64_t Lost(EntityBase& entity) {
    // Each call stores the present health as the next starting point. The first call for an entity
    // finds 0 in the map and returns 0, so a test has to call this once before the damage it wants
    // to measure. A negative result means that the entity was healed.
    int64_t now = entity.m_EntityData->CurrentHP, before = std::exchange(hp_[&entity], now);
    return before == 0 ? 0 : before - now;
  }

 private:
  std::map<EntityBase*, int64_t> hp_;
};

TEST_F(Buffs, StrikeChangeAndEnd) {
  auto& soldier = Make<TestMonster>(3001);
  Lost(soldier);
  GameLogic::SendBuff(&soldier, nullptr, 1);
  EXPECT_EQ(Lost(soldier), 7);
  EXPECT_EQ(Attack(soldier), 10);
  // 121 frames hold the ticks at 60 and 120, twice 50.
  Frames(121);
  EXPECT_EQ(Lost(soldier), 100);
  GameLogic::SendBuff(&soldier, nullptr, 1);
  EXPECT_EQ(Lost(soldier), 0) << "sent again, it only lasts longer";
  EXPECT_EQ(Attack(soldier), 10);
  // The second sending at frame 121 moves the end from 180 to about 301. Frame 296 is still
  // inside, frame 306 is not. The ticks at 180, 240 and 300 make the 150 below.
  Frames(175);
  EXPECT_EQ(Attack(soldier), 10);
  Frames(10);
  EXPECT_EQ(Attack(soldier), 0);
  EXPECT_EQ(Lost(soldier), 150) << "in the old rhythm, the last one as it ends";
  Frames(100);
  EXPECT_EQ(Lost(soldier), 0);
}

TEST_F(Buffs, StunsDoNotGrow) {
  auto& soldier = Make<TestMonster>(3001);
  Frames(200);  // so long after the last one nobody is stunned again
  Lost(soldier);
  // Row 3 has BuffType 1 and a DizzyChance of 0. Its first strike of 5 lands, but neither its
  // Attack + 10 nor its ticks of 100 come through, which is why 60 frames cost just 5.
  GameLogic::SendBuff(&soldier, nullptr, 3);
  EXPECT_FALSE(soldier.m_EntityData->IsDizzy()) << "it never stuns";
  EXPECT_EQ(Attack(soldier), 0);
  Frames(60);
  EXPECT_EQ(Lost(soldier), 5);
  GameLogic::SendBuff(&soldier, nullptr, 2);
  Frames(90);
  // Sent 90 frames into a stun of 120, this one neither strikes nor lengthens it: the stun is over
  // at frame 122, where a renewed one would run to 210, and the loss is a single 5.
  GameLogic::SendBuff(&soldier, nullptr, 2);
  EXPECT_TRUE(soldier.m_EntityData->IsDizzy());
  Frames(32);
  EXPECT_FALSE(soldier.m_EntityData->IsDizzy());
  EXPECT_EQ(Lost(soldier), 5);
}

TEST_F(Buffs, IceIsShorterOnBosses) {
  // The same 2000 ms of ice hold monster 3001 for 120 frames and 5002 for 60. Each is looked at 5
  // frames before and 5 after its end.
  for (auto [id, seconds] : {std::pair{3001, 2}, {5002, 1}}) {
    auto& monster = Make<TestMonster>(id);
    GameLogic::SendBuff(&monster, nullptr, 4);
    Frames(60 * seconds - 5);
    EXPECT_EQ(monster.m_EntityData->attribute.MoveSpeed.Value(), 100) << id;
    Frames(10);
    EXPECT_EQ(monster.m_EntityData->attribute.MoveSpeed.Value(), 200) << id;
  }
}

TEST_F(Buffs, SomeAddUpAndSomeWait) {
  auto& soldier = Make<TestMonster>(3001);
  Lost(soldier);
  // With OverType 1 every sending counts for itself: three times Attack + 10 makes 30. The removal
  // below leaves such a buff alone, while it does take away row 9 at the end of this test.
  for (int i = 0; i < 3; ++i) GameLogic::SendBuff(&soldier, nullptr, 5);
  auto remove = [&](int id) {
    soldier.ExcuteCommend(EBattleAction::EBattle_Action_Remove_Buff, BattleStruct::BuffStruct{&soldier, id, {}});
  };
  remove(5);
  EXPECT_EQ(Attack(soldier), 30);
  // The 2500 ms are over at frame 150, after the ticks at 60 and 120: two ticks of 10 from three
  // buffs make 60.
  Frames(155);
  EXPECT_EQ(Attack(soldier), 0);
  EXPECT_EQ(Lost(soldier), 60);

  // Delay_time 2 holds back the ticks and not the attributes: Attack rises at once, nothing is
  // lost by frame 115, and the first loss has come by frame 125.
  GameLogic::SendBuff(&soldier, nullptr, 6);
  EXPECT_EQ(Attack(soldier), 10);
  Frames(115);
  EXPECT_EQ(Lost(soldier), 0);
  Frames(10);
  EXPECT_GT(Lost(soldier), 0);
  Frames(180);
  EXPECT_EQ(Attack(soldier), 0);

  GameLogic::SendBuff(&soldier, nullptr, 9);
  Frames(600);
  EXPECT_EQ(Attack(soldier), 10) << "without a time it stays until it is taken away";
  remove(9);
  EXPECT_EQ(Attack(soldier), 0);
}

TEST_F(Buffs, SourcesStrengthenThem) {
  EntityBase& hero = MakeHero();
  auto& soldier = Make<TestMonster>(3001);
  Change(hero, {"Att_Fire_Add + 10", "Att_Fire_Add% + 50"});
  Lost(soldier);
  GameLogic::SendBuff(&soldier, &hero, 7);
  Frames(62);
  // The fire bonuses of the sender apply to the tick of 20 as (20 + 10) * 1.5 = 45. The buff ends
  // at frame 90, before a second tick, so it adds nothing to the next measurement.
  EXPECT_EQ(Lost(soldier), 45);
  float half[] = {0.5f};
  // The number sent along scales the damage, 40 * 0.5 = 20. Row 1006 names no Attribute, so the
  // fire bonuses stay out of it.
  GameLogic::SendBuff(&soldier, &hero, 1006, half);
  Frames(62);
  EXPECT_EQ(Lost(soldier), 20);
}

TEST_F(Buffs, ThunderJumpsToThoseAround) {
  EntityBase& hero = MakeHero();
  auto &first = Make<TestMonster>(3001), &near = Make<TestMonster>(3001), &far = Make<TestMonster>(3001);
  // Row 8 has Range + 4, so 3 lies inside it and 5 outside.
  near.SetPosition({3, 0, 0});
  far.SetPosition({5, 0, 0});
  for (EntityBase* one : {&hero, static_cast<EntityBase*>(&first), static_cast<EntityBase*>(&near)}) Lost(*one);
  Lost(far);
  AddTemplate("Effect/Attributes/ThunderLine", "<object name='x'/>");
  GameLogic::SendBuff(&first, &hero, 8);
  EXPECT_EQ(Lost(first), 40);
  EXPECT_EQ(Lost(near), 20);
  EXPECT_EQ(Lost(far), 0);
}

TEST_F(Buffs, SpreadAndDrain) {
  EntityBase& hero = MakeHero();
  auto &near = Make<TestMonster>(3001), &far = Make<TestMonster>(3001);
  near.SetPosition({2, 0, 0});
  far.SetPosition({5, 0, 0});
  // Row 1009 ticks at frame 60 and gives row 1010, Attack + 3, to the monster 2 away but not to
  // the one 5 away. Row 1010 lasts 60 frames, so it is still there at frame 62.
  GameLogic::SendBuff(&hero, nullptr, 1009);
  Frames(62);
  EXPECT_EQ(Attack(near), 3);
  EXPECT_EQ(Attack(far), 0);

  Frames(100);
  // The drain heals the hero, and that shows only if health is missing.
  hero.ChangeHP(nullptr, -500);
  AddTemplate("Effect/Attributes/LifeLine", "<object name='x'/>");
  Lost(near), Lost(hero);
  GameLogic::SendBuff(&hero, nullptr, 1016);
  Frames(62);
  EXPECT_EQ(Lost(near), 20) << "a fifth of its attack";
  EXPECT_EQ(Lost(hero), -100) << "a tenth of its health";
}

// The buff of a dying carrier went on changing it, and ticked on a controller that was gone.
TEST_F(Buffs, EndWithTheirCarrier) {
  auto &first = Make<TestMonster>(3001), &second = Make<TestMonster>(3001);
  GameLogic::SendBuff(&first, nullptr, 9);
  // The first strike of 9999 kills the carrier. Both the lasting Attack + 10 of row 9 and that of
  // row 10 have to be gone afterwards.
  GameLogic::SendBuff(&first, nullptr, 10);
  EXPECT_TRUE(first.GetIsDead());
  EXPECT_EQ(Attack(first), 0);
  // This leaves 5 health, so the first of three ticks of 10 due at frame 60 kills, while the other
  // two buffs are still on the carrier.
  second.ChangeHP(nullptr, -second.m_EntityData->CurrentHP + 5);
  for (int i = 0; i < 3; ++i) GameLogic::SendBuff(&second, nullptr, 5);
  Frames(70);
  EXPECT_TRUE(second.GetIsDead());
  EXPECT_EQ(Attack(second), 0);
}

TEST_F(Buffs, WhatCannotBeUsedIsToldOnce) {
  auto& soldier = Make<TestMonster>(3001);
  for (int i = 0; i < 3; ++i) {
    GameLogic::SendBuff(&soldier, nullptr, 99);
    GameLogic::SendBuff(&soldier, nullptr, 11);
    // Row 11 lasts 60 frames, so after 70 the next round begins it anew instead of lengthening it.
    // Three rounds still give three reports in all, not three for each round.
    Frames(70);
  }
  EXPECT_EQ(reports.Take().size(), 3u);
}

}  // namespace
