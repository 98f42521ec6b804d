// Effects of skills: whatever they begin ends with them.
#include <gmock/gmock.h>

#include <fstream>

#include "battle/layer_manager.h"
#include "skills/classes.h"
#include "skills/effects.h"
#include "skills/skill_objects.h"
#include "tests/battle/fight.h"
#include "weapons/bullets/bullet_manager.h"
#include "weapons/bullets/classes.h"

namespace {

// Arguments with which an effect does all that it can.
const std::map<int, const char*> kArguments{
    {1001, "1"},
    {1002, "1008"},
    {1003, "5|0.3|1|20"},
    {1005, "3"},
    {1012, "3|5|1"},
    {1016, "1016_1|0.5|1001"},
    {1021, "0.7"},
    {1022, "3"},
    {1023, "1"},
    {1028, "0.5"},
    {1029, "0.5"},
    {1030, "Attack + 5"},
    {1031, "0.5|3"},
    {1033, "CallID + 1801|Time + 500|Weight + 100"},
    {1034, "CallID + 1803|Time + 500|Weight + 100"},
    {1035, "CallID + 1801|Time + 500|Weight + 100|Attack + 5"},
    {1036, "0.2"},
    {1037, "0.2"},
    {1038, "2"},
    {1039, "100"},
    {1042, "0.3|1|20"},
    {1043, "0.3|1|1"},
    {1044, "0.3|1|1"},
    {1050, "100"},
    {1051, "2"},
    {1053, "0.5"},
    {1064, "20|1001"},
    {1065, "0.3|20|1001"},
    {1066, "1007"},
    {1067, "20|1004"},
    {1069, "101,a"},
    {1070, "3036|1|100"},
    {1071, "0.3|1"},
    {1072, "1"},
    {1073, "1073_1|0.5|1001"},
    {1076, "3002|0.3|1"},
    {1078, "3036|100|1"},
    {1079, "1004"},
    {1081, "50|Attack% + 20"},
    {1082, "0.3|1024"},
    {1084, "0.5|Attack% + 20"},
    {3001, "3"},
    {3002, "0.5|2000"},
    {3003, "2000"},
};
// Looks in kArguments first, then gives a shared "0.5|2" to a few listed effects and nothing to
// the rest: 1001 gets "1", 1014 gets "0.5|2". An effect that needs arguments has to be entered in
// one of the two places.
std::string ArgumentsOf(int id) {
  auto found = kArguments.find(id);
  if (found != kArguments.end()) return found->second;
  using Ids = std::set<int>;
  return Ids{1013, 1014, 1045, 1047, 1048, 1055, 1056, 1075, 1077, 1080}.count(id) ? "0.5|2" : "";
}
// Makes one skill for every effect, with the effect's number as its SkillID, so that the tests can
// name a skill by its effect. Each also carries two attributes and the buffs 1008 and 1001, which
// have to go away with the skill as well.
std::string SkillRows() {
  std::string rows = "SkillID,SkillIcon,Attributes,Effects,Args,Buffs,Debuffs\n";
  for (int id : skills::EffectIds()) {
    // The arguments are quoted because those of 1069 contain a comma, which would otherwise begin
    // the next column.
    rows += std::to_string(id) + ",1,Attack% + 10|HPMax + 50," + std::to_string(id) + ",\"" + ArgumentsOf(id) +
            "\",1008,1001\n";
  }
  return rows;
}

// With the game's own effects, and layers on which their objects touch monsters.
struct Effects : Fight {
  // Skills and weapons come from tables made here, the other four from the game's own files. The
  // weapon ranges in braces stand for one row per number, all with Speed 10 and Distance 8.
  Effects()
      : Fight(PACKED_CONTENT, {{"Skill_skill", SkillRows()},
                               {"Weapon_weapon", "WeaponID,Speed,Distance\n{1001..1060},10,8\n{3001..3036},10,8\n"},
                               Table("Skill_alone"),
                               Table("Buff_alone"),
                               Table("Fx_fx"),
                               Table("Sound_sound")}) {
    AddSkillClasses(engine::Classes::Get());
    AddBulletClasses(engine::Classes::Get());
    // First the names of the layers, then the pairs that touch each other. The tests about
    // touching put their monster on Player, which meets Player, Map, Fly and Bullet.
    layers.Set({{"Default", "Player", "Map", "Stone", "Waters", "MapOutWall", "Hide", "UI", "Fly", "Bullet",
                 "BulletResist", "Bullet2Map"},
                {{"Map", "Player"}, {"Player", "Player"}, {"Player", "Fly"}, {"Bullet", "Player"}}});
  }
  // It has to be static, since it is called for the arguments of the base constructor, when this
  // object does not exist yet. The path is relative to the working directory, and a file that
  // cannot be opened gives an empty table instead of an error.
  static std::pair<const std::string, std::string> Table(const std::string& name) {
    std::ifstream file("content/tables/" + name + ".csv");
    return {name, {std::istreambuf_iterator<char>(file), {}}};
  }

  SkillServices skills;

  // Everything that an effect may change on its owner, by name.
  static std::map<std::string, double> StateOf(EntityBase& entity) {
    // Everything becomes a double under a name, so that two states can be compared entry by entry.
    // A later entry overwrites an earlier one of the same name, so a new name must differ from
    // those here and from the attributes' own.
    std::map<std::string, double> state;
    EntityData& data = *entity.m_EntityData;
    for (auto& entry : EntityAttributeBase::Entries()) {
      auto numbers = entry.read(data.attribute);
      state[std::string(entry.name)] = double(numbers.value);
      state[std::string(entry.name) + "/percent"] = double(numbers.percent);
    }
    auto add = [&](const char* name, auto value) { state[name] = double(value); };
    add("max hit points", data.MaxHP), add("fly stone", data.IsFlyStone()), add("fly water", data.IsFlyWater());
    add("hides its bar", data.GetMissHP()), add("invincible", data.GetInvincible()), add("stunned", data.IsDizzy());
    add("second bullets", data.HitCreate2), add("through walls", data.BulletThroughCount);
    add("through enemies", data.ThroughEnemy), add("through ratio", data.ThroughRatio);
    add("lines", data.GetBulletLine()), add("splashes", data.BulletSputter), add("large", data.GetBulletScale());
    add("only demons", data.GetOnlyDemon()), add("front shield", data.GetFrontShield()),
        add("light", data.GetLight45());
    add("attack for health", data.HP2AttackRatio), add("spins", data.TurnTableCount);
    add("safe after a hit", data.HittedInterval), add("bullet speed", data.BulletSpeed);
    add("shield hits", data.Shield_Count), add("elements", data.GetElementCount());
    add("modifiers of pets", data.mBabyAttributes.size()), add("pets", data.mBabies.size());
    add("debuffs", entity.GetDebuffList().size()), add("skills", entity.GetSkillList().size());
    add("touchable", entity.GetColliderEnable()), add("flies", entity.GetFlying());
    // A handler that an effect forgets to disconnect changes no attribute, so the handlers of all
    // these events are counted. They are added up to one number, which tells that one was left
    // behind but not on which event.
    add("listeners", entity.Event_OnAttack.Size() + entity.OnMissAngel.Size() + entity.OnInBossRoom.Size() +
                         entity.OnMiss.Size() + entity.OnMoveEvent.Size() + entity.Shield_CountAction.Size() +
                         entity.OnChangeHPAction.Size() + entity.OnMonsterDeadAction.Size() + entity.OnLight45.Size() +
                         entity.OnHitted.Size() + entity.OnKillAction.Size() + entity.Event_PositionBy.Size() +
                         data.attribute.OnAttackUpdate.Size() + GameLogic::Release()->Game().OnGotoNextRoom.Size());
    return state;
  }

  // Things happen around the hero, for so many frames.
  void Live(EntityBase& hero, engine::Generator& chance, int frames) {
    // The hero walks on, one randomly chosen event is raised, and a few frames pass, until the
    // time is used up. The last step may go past the end by up to 11 frames. With 0 frames the
    // loop is skipped and the skill is taken away just after it was given.
    EntityBase& near = Make<TestMonster>(3001);
    near.SetPosition(hero.position() + engine::Vec3{1, 0, 1});
    while (frames > 0) {
      hero.SetPositionBy({0.4f, 0, 0});
      switch (chance.Int(0, 9)) {
        case 0:
          hero.OnMiss();
          break;
        case 1:
          hero.OnMonsterDeadAction(&near);
          break;
        case 2:
          hero.OnKillAction(&near, {1, 0, 0});
          break;
        case 3:
          hero.OnHitted(&near, -5);
          break;
        case 4:
          hero.Event_OnAttack();
          break;
        case 5:
          hero.OnMoveEvent(chance.Int(0, 2) == 0);
          break;
        case 6:
          GameLogic::Release()->Game().OnGotoNextRoom();
          break;
        case 7:
          hero.OnLight45(&near);
          break;
        case 8:
          // Health swings across the half, for effects that depend on it. A loss of 600 above the
          // half cannot kill as long as the maximum is at least 1200, and the test that uses this
          // gives its hero 1000 extra.
          hero.ChangeHP(nullptr, hero.m_EntityData->GetHPPercent() > 0.5f ? -600 : 9999);
          break;
      }
      int step = chance.Int(1, 12);
      Frames(step);
      frames -= step;
    }
    // Full health again and no monster left, so that what still differs afterwards comes from the
    // skill and not from the events played here.
    hero.ChangeHP(nullptr, 9999);
    GameLogic::Release()->Entity().Remove(near);
  }
};

// What each one is meant to leave behind is not looked at here: skills of pets, weapons, helpers, meteors.
TEST_F(Effects, LeaveTheirOwnerAsItWas) {
  EntityBase& hero = MakeHero({"HPMax + 1000", "Attack + 100", "MoveSpeed + 300"});
  hero.BattleInInitSkill(1016);  // the first touching object of a battle starts the list of them, which stays
  hero.RemoveSkill(1016);
  // The fixed seed makes every run play the same events. One generator serves all effects in turn,
  // so a new effect in the list changes what those after it go through.
  engine::Generator chance(7);
  // Taken once, after the object list exists, and compared with every later state. What one effect
  // leaves for good therefore shows under each number after it too: the first one reported is the
  // one to look at.
  auto before = StateOf(hero);
  for (int id : skills::EffectIds()) {
    for (int frames : {0, 25, 90}) {
      hero.BattleInInitSkill(id);
      Live(hero, chance, frames);
      hero.RemoveSkill(id);
      Frames(400);  // buffs and helpers that it has brought end by themselves
      auto after = StateOf(hero);
      for (auto& [name, value] : before)
        EXPECT_EQ(after[name], value) << id << " after " << frames << " frames: " << name;
    }
  }
  for (auto& report : reports.Take()) {  // one needs a worn pet, the other is a pet's
    EXPECT_THAT(report.title, testing::AnyOf("SkillAlone1027", "SkillAlone1083")) << report.message;
  }
}

TEST_F(Effects, WhatCirclesStrikes) {
  EntityBase& hero = MakeHero();
  EntityBase& near = Make<TestMonster>(3001);
  // On this layer the circling objects can touch it, by the pair of Player with Player set up in
  // the fixture.
  near.GetObject().SetLayer(LayerManager::Get().Player);
  near.SetPosition({3.5f, 0, 0});
  int64_t before = near.m_EntityData->CurrentHP;
  hero.BattleInInitSkill(1016);
  Frames(80);
  int64_t struck = near.m_EntityData->CurrentHP;
  EXPECT_LT(struck, before);
  hero.RemoveSkill(1016);
  Frames(400);  // it burns for a while
  // Measured again, since the burning has taken more after the skill was removed. From here on,
  // 200 frames must cost nothing.
  struck = near.m_EntityData->CurrentHP;
  Frames(200);
  EXPECT_EQ(near.m_EntityData->CurrentHP, struck);
}

TEST_F(Effects, TrailsStayWhereTheOwnerWalkedUntilTheRoomEnds) {
  EntityBase& hero = MakeHero();
  EntityBase& behind = Make<TestMonster>(3001);
  behind.GetObject().SetLayer(LayerManager::Get().Player);
  behind.SetPosition({2, 0, 0});
  hero.BattleInInitSkill(1014);  // ice
  // The speed before the walk, which the later checks compare with.
  int64_t speed = behind.m_EntityData->attribute.MoveSpeed.Value();
  // Twelve steps of 0.5 lead from 0 to 6, past the monster at 2, which is touched by what lies on
  // the ground and not by the hero standing near it.
  for (int i = 0; i < 12; ++i) hero.SetPositionBy({0.5f, 0, 0});
  Frames(3);
  EXPECT_LT(behind.m_EntityData->attribute.MoveSpeed.Value(), speed);
  hero.RemoveSkill(1014);
  Frames(60);
  EXPECT_LT(behind.m_EntityData->attribute.MoveSpeed.Value(), speed) << "it stays for its time";
  // Together with the 60 frames before, 300 have passed since the skill was taken away, time
  // enough for both the trail and the slowing it caused to end.
  Frames(240);
  EXPECT_EQ(behind.m_EntityData->attribute.MoveSpeed.Value(), speed);

  hero.BattleInInitSkill(1014);
  // Back from 6 to 0, so the new trail passes the monster at 2 again.
  for (int i = 0; i < 12; ++i) hero.SetPositionBy({-0.5f, 0, 0});
  Frames(3);
  GameLogic::Release()->Game().OnGotoNextRoom();
  // The trail goes with the room, but a slowing that has already begun may run out by itself,
  // hence the wait.
  Frames(100);
  EXPECT_EQ(behind.m_EntityData->attribute.MoveSpeed.Value(), speed);
}

// It burned on, wherever it came up again.
TEST_F(Effects, TrailsLetGoOfWhoBurrowsAway) {
  EntityBase& hero = MakeHero();
  EntityBase& mole = Make<TestMonster>(3001);
  mole.GetObject().SetLayer(LayerManager::Get().Player);
  mole.SetPosition({2, 0, 0});
  hero.BattleInInitSkill(1014);
  int64_t speed = mole.m_EntityData->attribute.MoveSpeed.Value();
  for (int i = 0; i < 12; ++i) hero.SetPositionBy({0.5f, 0, 0});
  Frames(3);
  // Without this the last check would prove nothing, as a monster that was not slowed has its full
  // speed anyway.
  ASSERT_LT(mole.m_EntityData->attribute.MoveSpeed.Value(), speed);
  // Switching the collider off ends the touch without any movement. The 3 frames let the trail
  // notice this before the monster comes up 9 units beside it, where it must not be slowed any
  // longer.
  mole.SetCollider(false);
  Frames(3);
  mole.SetPosition({2, 0, 9});
  mole.SetCollider(true);
  Frames(100);
  EXPECT_EQ(mole.m_EntityData->attribute.MoveSpeed.Value(), speed);
}

// Healing spends it too; a used one is whole again in the next room.
TEST_F(Effects, ShieldsStopHits) {
  EntityBase& hero = MakeHero();
  hero.BattleInInitSkill(1038);
  // Read after the skill was given, because the skill's own HPMax + 50 changes the health.
  int64_t full = hero.m_EntityData->CurrentHP;
  // The argument of 1038 is 2: two hits cost nothing and the third takes its full 50.
  for (int i = 0; i < 2; ++i) GameLogic::SendHit_Skill(&hero, -50);
  EXPECT_EQ(hero.m_EntityData->CurrentHP, full);
  GameLogic::SendHit_Skill(&hero, -50);
  EXPECT_EQ(hero.m_EntityData->CurrentHP, full - 50);
  GameLogic::Release()->Game().OnGotoNextRoom();
  // The next room has filled the shield again, so the loss stays at the 50 from before.
  GameLogic::SendHit_Skill(&hero, -50);
  EXPECT_EQ(hero.m_EntityData->CurrentHP, full - 50);
}

// How many bullets fly after so many frames.
TEST_F(Effects, Shoot) {
  EntityBase& hero = MakeHero();
  EntityBase& near = Make<TestMonster>(3001);
  // At 30 it is far beyond the Distance of 8 in the weapon table, so the bullets are not used up
  // on it before they are counted. Its great health keeps it alive through all cases.
  near.SetPosition({30, 0, 0});
  near.m_EntityData->MaxHP = near.m_EntityData->CurrentHP = 100000;
  struct {
    int effect;
    std::function<void()> happens;
    size_t bullets;
  } cases[] = {
      {1004, [&] { hero.OnMiss(); }, 4},         {1029, [&] { hero.OnKillAction(&near, {1, 0, 0}); }, 8},
      {1046, [&] { hero.Event_OnAttack(); }, 2}, {1052, [&] { hero.OnHitted(&near, -5); }, 8},
      {1072, [&] { hero.OnLight45(&near); }, 1}, {1078, [&] { hero.Event_OnAttack(); }, 1},
  };
  for (auto& [effect, happens, bullets] : cases) {
    BulletManager& pool = GameLogic::Release()->Bullet();
    // Takes back the bullets of the case before, which would otherwise be counted again.
    pool.CacheAll();
    hero.BattleInInitSkill(effect);
    happens();
    // Some frames pass between the event and the counting, so shots that come a little later are
    // counted too.
    Frames(34);
    EXPECT_EQ(pool.Flying(), bullets) << effect;
    // Several cases raise the same event. If 1046 stayed, its 2 bullets would join the single one
    // of 1078 at the next attack.
    hero.RemoveSkill(effect);
  }
}

}  // namespace
