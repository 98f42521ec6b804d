// Skills at work in a real room, against real monsters.
#include <map>

#include "battle/battle_module_data.h"
#include "battle/entity_call_base.h"
#include "save/equip_one.h"
#include "save/equips.h"
#include "skills/classes.h"
#include "skills/skill_base.h"
#include "tables/rooms.h"
#include "tables/skills.h"
#include "tables/weapons.h"
#include "tests/ai/arena.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

using namespace engine;

namespace {

// Measures what a skill changes in a running fight: the health enemies lose, how long bullets fly,
// or a value of the hero. Skills adds to the room sturdy targets, whose loss is read off their
// full health, and a timed fight whose fallen are replaced. Skills that have a row are added to
// the hero by number, bare effects are installed through Given for as long as it lives. One hero
// serves a whole test, so a skill is taken off and the room cleared before the next measure, or
// the one would count in the other's number.
struct Skills : Arena {
  Skills() { LetShoot(true); }
  static void LetShoot(bool may) {
    // A new challenge replaces the whole old one, so a call sets both rules again, whatever was
    // there before.
    auto rules = MakeOwn<battle::Challenge>();
    rules->rules.AttackEnable = may;
    rules->rules.DropExp = false;  // it stays as strong as it is
    BattleModuleData::Get().SetChallenge(std::move(rules));
  }
  static EntityData& Data() { return *Hero().m_EntityData; }
  EntityBase& Sturdy(Vec3 place) {
    EntityBase& one = Monster(3001, place);
    // MaxHP goes up together with CurrentHP, so the target starts whole and LostBy starts at 0.
    // LostBy subtracts from kSturdy and is therefore right only for those made here.
    one.m_EntityData->MaxHP = one.m_EntityData->CurrentHP = kSturdy;
    return one;
  }
  static int64_t LostBy(const EntityBase& one) { return kSturdy - one.m_EntityData->CurrentHP; }
  static constexpr int64_t kSturdy = 1'000'000;

  // What so many enemies lose in so many seconds. The fallen are replaced. Each fight has the same luck.
  double Fight(int seconds, size_t count, int64_t hp) {
    // With the same seed two fights differ by what the hero has, not by the luck of the dice.
    Random::Get().Seed(1);
    // The places start empty and with 0 as health before, so the branch that replaces the fallen
    // also fills them in the first frame and adds nothing to the sum.
    std::vector<std::pair<Ref<EntityBase>, int64_t>> crowd(count);
    double lost = 0;
    for (int frame = 0; frame < 60 * seconds; ++frame) {
      for (size_t i = 0; i < count; ++i) {
        auto& [one, before] = crowd[i];
        if (!one || one->GetIsDead()) {
          // Only the health it still had counts, not the force of the last blow: one with 270 that
          // takes three blows of 100 adds 100, 100 and then 70.
          lost += double(before);
          // Five of them stand at x -3, -1, 1, 3 and 5, by turns at z 1 and 3.
          one = &Monster(3001, {float(i) * 2 - 3, 0, 1 + float(i % 2) * 2});
          one->m_EntityData->MaxHP = one->m_EntityData->CurrentHP = before = hp;
        }
        int64_t now = one->m_EntityData->CurrentHP;
        // One that heals lowers the sum by what it gained.
        lost += double(before - now);
        before = now;
      }
      Frames(1);
    }
    Clear();
    return lost;
  }
};

// A skill that no row has yet.
struct Given {
  Given(EntityBase& owner, int effect, std::vector<std::string> args) {
    row.SkillID = 7, row.Effects = {effect}, row.Args = std::move(args);
    skill->Install(owner, row, {});
  }
  // The effect ends with the scope, so braces around a Given decide how long it works.
  ~Given() { skill->Uninstall(); }
  // Declared before the skill and so destroyed after it: the row outlasts the skill that was
  // installed from it.
  TableTool::Skill_skill row;
  Own<SkillBase> skill = MakeOwn<SkillBase>();
};

// None weakens the hero, as two weapons did, and none wins a run alone. TOLVANE_WORTH=1 prints what each is worth, in
// shares of what the hero does without it: against a crowd, and against a single strong one.
TEST_F(Skills, AreWorthTheirChoice) {
  auto& tables = Tables();
  // Only the keys matter later: a skill that several tables offer is still tried once, and the ids
  // come out in rising order.
  std::map<int, int> offered;
  for (auto& row : tables.Skill_slotin().GetAllBeans()) ++offered[row.SkillID];
  for (auto& row : tables.Skill_slotfirst().GetAllBeans()) ++offered[row.SkillID];
  for (auto& row : tables.Room_eventangelskill().GetAllBeans()) ++offered[row.GetID];
  for (auto& row : tables.Room_eventdemontext2skill().GetAllBeans()) ++offered[row.GetID];
  const int weapon = Hero().m_Weapon->m_Data->WeaponID;
  // With an attack of 100 the weak ones have 270, so blows of 100 fell them at the third. The
  // strong one outlasts its fight, which leaves the pure rate of harm.
  const int64_t weak = Data().GetAttack(0) * 27 / 10, strong = kSturdy;
  double crowd = Fight(60, 5, weak), single = Fight(30, 1, strong);
  // Whoever has learnt to raise helpers goes on doing it: they come last, each beside those before it.
  auto raises = [&](int id) {
    const auto& effects = tables.Skill_skill().GetBeanById(id)->Effects;
    return std::any_of(effects.begin(), effects.end(), [](int effect) { return effect >= 1033 && effect <= 1035; });
  };
  std::vector<int> ids;
  for (auto& [id, times] : offered) ids.push_back(id);
  // Those that raise nobody come first, and within both groups the order of the ids stays.
  std::stable_partition(ids.begin(), ids.end(), [&](int id) { return !raises(id); });
  for (int id : ids) {
    // Helpers learnt from earlier skills still fight along, so what the hero does alone is
    // measured again. With the old number this skill would be credited with their blows too.
    if (raises(id)) crowd = Fight(60, 5, weak), single = Fight(30, 1, strong);
    Hero().AddSkill(id);
    // These fights are shorter than those they are compared with, so the loss is stretched to the
    // same time: 800 in 40 seconds make 1200 in 60, and against 1000 without the skill that is
    // 1.2.
    double many = Fight(40, 5, weak) * 60 / 40 / crowd, one = Fight(20, 1, strong) * 30 / 20 / single;
    Hero().RemoveSkill(id);
    // A skill can leave another weapon in the hero's hand, and all later skills would be measured
    // with it.
    if (Hero().m_Weapon->m_Data->WeaponID != weapon) Hero().ChangeWeapon(weapon);
    if (std::getenv("TOLVANE_WORTH")) std::printf("%d: crowd %.2f, single %.2f\n", id, many, one);
    // The better of the two counts, so a skill may be of use against a crowd only. The upper
    // bounds hold for each fight by itself.
    EXPECT_GT(std::max(many, one), 0.9) << id;
    EXPECT_LT(many, 2.4) << id;
    EXPECT_LT(one, 2) << id;
  }
}

// They only coloured the shots.
TEST_F(Skills, ShotsCarryTheirElements) {
  struct {
    int skill;
    bool burns, slows, jumpsOn;
  } cases[] = {{1000015, true, false, false},
               {1000016, false, false, true},
               {1000017, false, true, false},
               {1000018, true, false, false}};
  for (auto& [skill, burns, slows, jumpsOn] : cases) {
    LetShoot(true);
    Hero().AddSkill(skill);
    EntityBase& struck = Sturdy({0, 0, -2});
    EntityBase& beside = Sturdy({0, 0, 1});
    ASSERT_TRUE(play.Until(300, [&] { return LostBy(struck) > 0; }));
    // From here on no new shot may add to the loss, or a shot could pass for a burn.
    LetShoot(false);
    Frames(40);  // those that still fly land
    // Taken after the last shots have landed: what is lost beyond this in the next 80 frames comes
    // from the fire.
    int64_t lost = LostBy(struck);
    EXPECT_EQ(struck.m_EntityData->attribute.MoveSpeed.ValuePercent() < 0, slows) << skill;
    EXPECT_EQ(LostBy(beside) > 0, jumpsOn) << skill;
    Frames(80);
    EXPECT_EQ(LostBy(struck) > lost, burns) << skill;
    Hero().RemoveSkill(skill);
    Clear();
  }
}

// Each is more with its skill, and as before without it.
TEST_F(Skills, DoWhatTheySay) {
  LetShoot(false);
  auto bullet = [](EntityBase& owner, Vec3 from, float heading) {
    // The hero shoots with what it holds, so a skill that changes its bullets shows; whoever else
    // shoots gets weapon 1001.
    int weapon = &owner == &Hero() ? Hero().m_Weapon->m_Data->WeaponID : 1001;
    BulletBase* made = GameLogic::CreateBullet(&owner, weapon, from + Vec3{0, 1, 0}, heading, false);
    return Ref<BulletBase>(made);
  };
  auto flies = [&](const Ref<BulletBase>& one) {  // frames
    // A bullet still under way after 400 frames counts as 400. One that is gone altogether ends
    // the count as well, since the Ref is then empty.
    int frames = 0;
    while (frames < 400 && one && !one->Ended()) Frames(1), ++frames;
    return double(frames);
  };
  struct {
    int skill;
    std::function<double()> number;
  } cases[] = {
      {1000012,
       [&] {
         return flies(bullet(Hero(), {4, 0, 0}, 90));
       }},  // from wall to wall
      {1000020,
       [&] {  // shots that did not come to the hero
         EntityBase& enemy = Sturdy({0, 0, 4});
         int hits = 0;
         Hero().OnHitted.Add({&enemy, [&](EntityBase*, int64_t) { ++hits; }});
         for (int i = 0; i < 24; ++i) bullet(enemy, Hero().position() + Vec3{0, 0, 4}, 180), Frames(37);
         // Turned round, so that more is better here too: 20 hits of 24 give 4, 15 give 9.
         return 24. - hits;
       }},
      {1000025,
       [&] {  // what an enemy loses while the hero runs at it
         LetShoot(true);
         EntityBase& enemy = Sturdy({-2, 0, 4});
         Hero().SetPosition({-2, 0, -5});
         Frames(5);
         play.Slide({360, 300}, {360, 400}, 2, false);
         Frames(60);
         // Before the stick is let go: a hero that stands would shoot, and that loss is not the
         // skill's.
         LetShoot(false);
         play.LetGo();
         return double(LostBy(enemy));
       }},
      {1000026,
       [&] {
         EntityBase& enemy = Sturdy({0, 0, 3});
         Frames(40);
         GameLogic::SendHit_Body(&Hero(), &enemy, -5);
         Frames(3);
         return enemy.m_EntityData->IsDizzy() ? 1. : 0;
       }},
      {1000027,
       [&] {
         EntityBase& enemy = Monster(3001);
         Data().CurrentHP = Data().MaxHP / 2;
         GameLogic::SendHit_Body(&enemy, &Hero(), -kSturdy);
         play.Frames(10);
         return double(Data().CurrentHP);
       }},
      {1000028,
       [&] {
         Hero().OnMiss();
         Frames(3);
         double quick = double(Data().attribute.AttackSpeed.Value());
         // The quicker attack has to wear off first, or the next measure would begin with it.
         Frames(600);
         return quick;
       }},
      {1000029,
       [&] {
         // From a full 500 this takes 300 and leaves 200. The attack is read there, and again when
         // healed, where it must not be higher.
         Hero().ChangeHP(nullptr, -Data().MaxHP * 3 / 5);
         double weak = double(Data().GetAttack(0));
         Hero().ChangeHP(nullptr, Data().MaxHP);
         EXPECT_LE(double(Data().GetAttack(0)), weak);
         return weak;
       }},
      {1000041, [&] { return double(Data().attribute.ExtraSkill.Value()); }},
      {1000044,
       [&] {
         // Back to level 1 with nothing gathered, so each measure starts from the same place and
         // reads only what these 3 became.
         Data().SetCurrentExpLevel(0, 1);
         Data().ExcuteAttributes("Exp", 3);
         return double(Data().Exp);
       }},
      {1000051,
       [&] {  // an enemy's shot past the hero
         EntityBase& enemy = Sturdy({4, 0, 6});
         return flies(bullet(enemy, Hero().position() + Vec3{1.5f, 0, 5}, 180));
       }},
      {1000040, [&] { return double(Data().attribute.RebornCount.Value()); }},
  };
  for (auto& [skill, number] : cases) {
    // The number gets a name of its own in the capture, because before C++20 a lambda cannot
    // capture a structured binding.
    auto measure = [&, &number = number] {
      double result = number();
      Clear();
      Frames(60);
      return result;
    };
    double without = measure();
    Hero().AddSkill(skill);
    EXPECT_GT(measure(), without) << skill;
    Hero().RemoveSkill(skill);
    // Two parts in a hundred are allowed: 100 frames may come back as 98 to 102. Where the first
    // measure was 0, it must be exactly 0 again.
    EXPECT_NEAR(measure(), without, without / 50) << skill << " is still there";
  }
  // Who has another life rises by itself.
  Hero().AddSkill(1000040);
  GameLogic::SendHit_Skill(&Hero(), -Data().MaxHP * 2);
  play.Frames(300);
  EXPECT_FALSE(Hero().GetIsDead());
  EXPECT_GE(Data().GetHPPercent(), 0.5f);
}

// They found nobody.
TEST_F(Skills, HarmReachesWhoStandsNear) {
  LetShoot(false);
  EntityBase& near = Sturdy({1, 0, -3});
  {
    Given aura(Hero(), 1067, {"4", "1014"});
    Frames(60);
    EXPECT_GT(LostBy(near), 0);
  }
  // Time for what the aura left behind to run out, before the loss is noted for the second effect.
  Frames(180);
  int64_t before = LostBy(near);
  Given revenge(Hero(), 1064, {"4", "1014"});
  // An ordinary monster and not a sturdy one, so the blow fells it, and the hero is named as the
  // one who did it.
  Monster(3001, near.position() + Vec3{1, 0, 0}).ChangeHP(&Hero(), -kSturdy);
  Frames(60);
  EXPECT_GT(LostBy(near), before);
}

TEST_F(Skills, PetsFollowShootAndHeal) {
  auto item = std::make_shared<LocalSave::EquipOne>(LocalSave::GetNewEquipByID(1060201, 1));
  Hero().AddSkillBaby(1060201, {.pet = item});
  Hero().AddSkill(1000043);
  ASSERT_EQ(Data().mBabies.size(), 2u) << "one, and its twin";
  EntityBase& enemy = Sturdy({0, 0, 3});
  std::map<EntityBase*, int> hits;
  enemy.OnHitted.Add({&enemy, [&](EntityBase* source, int64_t) { ++hits[source]; }});
  Frames(600);
  for (auto& pet : Data().mBabies) {
    // A pet that never struck has no entry, and asking for it gives 0, so it fails here as it
    // should.
    EXPECT_GT(hits[pet.get()], 2);
    EXPECT_LT((pet->position() - Hero().position()).Length(), 9);
  }
  {
    Given heals(*Data().mBabies[0], 1083, {"100", "5"});
    Data().CurrentHP = Data().MaxHP / 10;
    Data().Modify_Invincible(true);  // or the enemy takes as much again
    // With a MaxHP of 800 the hero starts at 80 and has to pass 100.
    EXPECT_TRUE(play.Until(300, [&] { return Data().CurrentHP > Data().MaxHP / 8; }));
    Data().Modify_Invincible(false);
  }
  Hero().RemoveSkill(1000043);
  Hero().UnInstallAllSkills();
  EXPECT_TRUE(Data().mBabies.empty());
}

TEST_F(Skills, HelpersStrike) {
  for (int id = 1801; id <= 1807; ++id) {
    int hits = 0;
    for (int effect : {1033, 1034, 1035}) {
      Given helps(Hero(), effect, {"CallID + " + std::to_string(id), "Time + 9000", "Weight + 100"});
      EntityBase& fallen = Monster(3001, {1, 0, 1});
      EntityBase& enemy = Sturdy({0, 0, 3});
      enemy.OnHitted.Add(Bound(&enemy, [&](EntityBase* source, int64_t) {
        // Only blows from helpers count, since the hero is allowed to shoot at the same enemy.
        if (source && source->Type() == EntityType::PartBody) ++hits;
      }));
      // The death is only announced to the hero; the monster itself was not struck for it.
      Hero().OnMonsterDeadAction(&fallen);
      Frames(500);
      Clear();
      Frames(60);
    }
    // The hits of all three effects are added up: a helper passes if it strikes under one of them.
    EXPECT_GT(hits, 0) << id;
  }
}

TEST_F(Skills, MeteorsFallWithAttacks) {
  const int64_t weak = Data().GetAttack(0) * 27 / 10;
  double alone = Fight(60, 5, weak);
  Given meteors(Hero(), 1070, {"3036", "100", "3"});
  // The seed and the enemies' health are those of the fight before, so a tenth more has to come
  // from the meteors.
  EXPECT_GT(Fight(60, 5, weak), 1.1 * alone);
}

// The hero gets one of them today; all must be ready.
TEST_F(Skills, SuperSkills) {
  LetShoot(false);
  struct {
    int id;
    size_t struck;  // of nine
    std::function<double()> number;
  } cases[] = {
      {1001, 6, {}},
      {1002, 3, {}},
      {1003, 1, {}},
      {1004, 3, {}},
      {1005, 3, {}},
      {1006, 0, [] { return double(Data().GetAttack(0)); }},
      {1007, 0, [] { return double(Data().CurrentHP); }},
      {1008, 0, [] { return double(Data().attribute.AttackSpeed.Value()); }},
      {1009, 2, {}},
      {1010, 0, [] { return double(Data().attribute.Damage_Resistance.Value()); }},
  };
  for (auto& [id, least, number] : cases) {
    Own<battle::SuperSkill> skill = MakeSuperSkill(id);
    skill->Init(Hero());
    std::vector<EntityBase*> enemies;
    for (float x : {-2.f, 0.f, 2.f}) {
      for (float z : {-3.f, 0.f, 4.f}) enemies.push_back(&Sturdy({x, 0, z}));
    }
    Hero().eulerAngles.y = 0;
    // A skill with a number is judged by the hero alone. Half its health leaves room for healing
    // to show. The pointers in enemies must not be used after this Clear, and that branch does not
    // read them.
    if (number) Clear(), Data().CurrentHP = Data().MaxHP / 2;
    double before = number ? number() : 0;
    // Whoever struck while the hero still came down from its change struck the air.
    Vec3 stands = Hero().position();
    if (!number) Hero().SetPosition(stands + Vec3{0, 12, 0});
    skill->UseSkill();
    play.Frames(130);
    Hero().SetPosition(stands);
    if (id == 1009) {
      EXPECT_GE(GameLogic::Release()->Bullet().Flying(), 4u) << "they bounce off the walls";
    }
    if (number) {
      EXPECT_GT(number(), before) << id;
    } else {
      size_t struck = size_t(std::count_if(enemies.begin(), enemies.end(), [](auto* one) { return LostBy(*one) > 0; }));
      EXPECT_GE(struck, least) << id;
    }
    skill->DeInit();
    Clear();
    // A buff that still ran would raise the value from which the next skill starts.
    Frames(600);  // until its buff is over
  }
}

}  // namespace
