// Hits from their sender to what they leave behind.
#include "tests/battle/fight.h"

namespace {

using enum HitType;
using enum HitSourceType;

// Writes down what reaches an entity.
struct Recorder : EntityCtrlBase {
  // Keeps every action, but a hit only when the data holds one, so the two lists need not have the
  // same length or match by index.
  void ExcuteCommend(EBattleAction action, const BattleData& data) override {
    actions.push_back(action);
    if (auto* hit = std::get_if<HitStruct>(&data)) hits.push_back(*hit);
  }
  std::vector<EBattleAction> actions;
  std::vector<HitStruct> hits;
};

TEST_F(Fight, EverySenderHasItsRules) {
  EntityBase& hero = MakeHero();
  EntityBase& soldier = Make<TestMonster>(3001);
  soldier.m_EntityData->Modify_Invincible(true);
  // A reference to the list inside the controller, so what is sent later appears in it too.
  auto& sent = soldier.AddController<Recorder>().hits;
  auto& answered = hero.AddController<Recorder>().hits;

  // A positive value is a heal, whatever the type says. By touch, neither 0 nor a positive value
  // is sent at all.
  GameLogic::SendHit_Bullet(&soldier, &hero, 50, Crit, Bullet(1), 7);
  GameLogic::SendHit_Body(&soldier, &hero, 0);
  GameLogic::SendHit_Body(&soldier, &hero, 10);
  GameLogic::SendHit_Body(&soldier, &hero, -10);
  GameLogic::Send_Recover(&soldier, -5);
  // Without a target nothing happens, and nothing is added to the list.
  GameLogic::SendHit_Skill(nullptr, -5);
  ASSERT_EQ(sent.size(), 3u) << "a touch never heals";
  EXPECT_EQ(sent[0].type, Add) << "whatever the sender says";
  EXPECT_EQ(sent[0].soundid, 7);
  EXPECT_EQ(sent[1].type, Normal);
  EXPECT_EQ(sent[1].soundid, 4100001);
  EXPECT_EQ(sent[2].type, Add);
  EXPECT_EQ(sent[2].before_hit, -5);

  // A copy, so that the changed value leaves the recorded hit alone. The rebound keeps the source
  // of the hit it answers.
  HitStruct hit = sent[1];
  hit.before_hit = -30;
  GameLogic::SendHit_Rebound(&hero, &soldier, hit);
  ASSERT_EQ(answered.size(), 1u);
  EXPECT_EQ(answered[0].type, Rebound);
  EXPECT_EQ(answered[0].sourcetype, eBody);
  EXPECT_EQ(hero.m_EntityData->CurrentHP, 970) << "a rebound is not defended";
}

// Each case gives a hit, the names both sides have and the draws it uses. Flat values come before
// percentages, (100 + 20) x 1.5 = 180, and the result is rounded away from zero, so 99.5 becomes
// 100. A reduction greater than the hit still leaves 1.
TEST_F(Fight, DamageIsExact) {
  struct {
    const char* what;
    std::initializer_list<const char*> attacker, target;
    HitSourceType kind;
    int64_t hit;
    // For the miss a low draw lands. For the others a draw below the chance means that it happens:
    // 50 % less 20 % leaves 0.3, so 0.29 is critical and 0.3 is not. A super critical hit skips
    // the last draw.
    std::deque<float> draws;  // miss, block, super critical, critical
    int64_t damage;
    HitType type;
  } cases[] = {
      {"plain", {}, {}, eBullet, -100, {}, -100, Normal},
      {"rounded away from zero", {}, {"BulletReduce% + 0.5"}, eBullet, -100, {}, -100, Normal},
      {"at least 1", {}, {"BodyHittedReduce + 50"}, eBody, -30, {}, -1, Normal},
      {"flat and percent", {"HitToGround + 20", "HitToGround% + 50"}, {}, eBullet, -100, {}, -180, Normal},
      {"not against who flies not", {"HitToFly + 20", "HitToFar + 20"}, {}, eBullet, -100, {}, -100, Normal},
      {"near", {"HitToNear + 10"}, {}, eBullet, -100, {}, -110, Normal},
      {"missed", {"HitRate% - 50"}, {}, eBullet, -100, {0.5f}, 0, Miss},
      {"one in twenty always lands", {}, {"MissRate% + 99"}, eBullet, -100, {0.04f}, -100, Normal},
      {"blocked", {}, {"BlockRate% + 10"}, eBullet, -100, {0, 0.05f}, -50, Block},
      {"critical", {"CritRate% + 50"}, {"CritDefRate% + 20"}, eBody, -100, {0, 1, 0, 0.29f}, -200, Crit},
      {"critical resisted", {"CritRate% + 50"}, {"CritDefRate% + 20"}, eBody, -100, {0, 1, 0, 0.3f}, -100, Normal},
      {"super critical", {"CritSuperRate% + 50", "CritSuperValue% + 200"}, {}, eBody, -100, {0, 1, 0}, -300, Crit},
      {"blocked and critical", {"CritRate% + 100"}, {"BlockRate% + 100"}, eBody, -100, {0, 0, 0, 0}, -100, Crit},
      {"resisted", {}, {"DamageResist% + 25"}, eBullet, -100, {}, -75, Normal},
      {"a trap",
       {"HitToGround + 20"},
       {"TrapHittedReduce + 20", "TrapHittedReduce% + 50", "DamageResist% + 50"},
       eTrap,
       -100,
       {},
       -40,
       Normal},
      {"a skill", {}, {"DamageResist% + 50"}, eSkill, -100, {}, -100, Normal},
  };
  for (auto& [what, attacker, target, kind, before, draws, damage, type] : cases) {
    // New entities for every case, since the changes stay with them.
    EntityBase& one = Make<TestMonster>(3002);
    EntityBase& other = Make<TestMonster>(3001);
    Change(one, attacker);
    Change(other, target);
    floats = draws;
    // The trap ignores what its sender has and the general resistance, and uses only its own
    // reductions: (100 - 20) x 0.5 = 40. A skill passes that resistance as well.
    HitStruct hit = other.m_EntityData->GetHurt({.source = &one, .before_hit = before, .sourcetype = kind});
    EXPECT_EQ(hit.real_hit, damage) << what;
    EXPECT_EQ(hit.type, type) << what;
    // Something left over would mean that a roll was skipped, and the draws after it would have
    // been taken for the wrong question.
    EXPECT_TRUE(floats.empty()) << what;
  }
}

// Bonuses count by what the other side is. Against one that flies only the 20 apply, not the 5 for
// the ground; against a boss it is (100 + 20) x 1.5 = 180. A boss that strikes a soldier gains
// nothing from its own bonus against bosses.
TEST_F(Fight, WhoFliesAndWhoIsABossCounts) {
  constexpr int kSoldier = 3001, kBoss = 5001;
  struct {
    const char* what;
    int attacker, target;
    bool attackerFlies, targetFlies;
    std::initializer_list<const char*> attackerHas, targetHas;
    int64_t damage;
  } cases[] = {
      {"at one that flies", kSoldier, kSoldier, false, true, {"HitToFly + 20", "HitToGround + 5"}, {}, -120},
      {"by one that flies", kSoldier, kSoldier, true, false, {}, {"HitFromFly% + 20"}, -80},
      {"by one that does not", kSoldier, kSoldier, false, false, {}, {"HitFromFly% + 20"}, -100},
      {"at a boss", kSoldier, kBoss, false, false, {"HitToBoss + 20", "HitToBoss% + 50"}, {}, -180},
      {"by a boss", kBoss, kSoldier, false, false, {"HitToBoss + 20"}, {"HitFromBoss% + 20"}, -80},
  };
  for (auto& [what, attacker, target, attackerFlies, targetFlies, attackerHas, targetHas, damage] : cases) {
    EntityBase &one = Make<TestMonster>(attacker), &other = Make<TestMonster>(target);
    Change(one, attackerHas);
    Change(other, targetHas);
    one.SetFlying(attackerFlies);
    other.SetFlying(targetFlies);
    HitStruct hit{.source = &one, .before_hit = -100, .sourcetype = eBullet};
    EXPECT_EQ(other.m_EntityData->GetHurt(hit).real_hit, damage) << what;
  }
}

TEST_F(Fight, TheHeroDefendsAndBulletsCarryTheirElement) {
  EntityBase& hero = MakeHero({"HPMax + 1000", "Defence + 100"});
  EntityBase& soldier = Make<TestMonster>(3001);
  HitStruct hit{.source = &soldier, .before_hit = -100};
  EXPECT_EQ(hero.m_EntityData->GetHurt(hit).real_hit, -50) << "100 / (100 + 100)";
  // The same hit with another source: defence is left out and the full 100 arrive.
  hit.sourcetype = eTrap;
  EXPECT_EQ(hero.m_EntityData->GetHurt(hit).real_hit, -100) << "not against traps";

  Change(soldier, {"Att_Fire_Resist + 20", "Att_Fire_Resist% + 50"});
  auto& buffs = soldier.AddController<Recorder>().actions;
  HitStruct fire{.source = &hero, .before_hit = -100, .bulletdata = Bullet(2)};
  // The second bullet brings fire, which the soldier resists: (100 - 20) x 0.5 = 40. Working out
  // the hit also sends the buff. The first bullet has no such element and does its full damage.
  EXPECT_EQ(soldier.m_EntityData->GetHurt(fire).real_hit, -40);
  EXPECT_EQ(buffs, (std::vector{EBattleAction::EBattle_Action_Add_Buff}));
  fire.bulletdata = Bullet(1);
  EXPECT_EQ(soldier.m_EntityData->GetHurt(fire).real_hit, -100);
}

// The hero fights until it is rescued, revives, and dies.
TEST_F(Fight, ADuelToTheEnd) {
  EntityBase& hero = MakeHero({"HPMax + 1000", "RebornCount + 1", "RebornHP + 50", "RebornHP% + 20"});
  EntityBase& soldier = Make<TestMonster>(3001);
  EntityData& data = *hero.m_EntityData;
  auto& commands = hero.AddController<Recorder>().actions;
  std::string story;
  // The three callbacks write into one string, so it shows their order as well as what was called.
  hero.OnWillDead = {[&] { story += "will die "; }};
  hero.OnHitted = {
      [&](EntityBase* by, int64_t value) { story += by == &soldier ? std::to_string(value) + " " : "? "; }};
  soldier.OnKillAction = {[&](EntityBase* dead, engine::Vec3) { story += dead == &hero ? "killed " : "? "; }};
  // Strikes the hero by touch and returns what is left, so each check reads as damage and
  // remaining points.
  auto hit = [&](int64_t damage) {
    GameLogic::SendHit_Body(&hero, &soldier, -damage);
    return data.CurrentHP;
  };

  EXPECT_EQ(hit(900), 100);
  // 49 lies below the 50 needed for the rescue, and 30 is what the hero keeps.
  ints = {49, 30};  // the first death is forgiven in 50 of 100 cases; with so many hit points
  EXPECT_EQ(hit(350), 30) << "a quarter of its hit points too much";
  EXPECT_EQ(hit(30), 250) << "revived: 50 + 20 %";
  // The full damage is reported, not just the points that were left. The rescue is no death and
  // announces none, while the revival does.
  EXPECT_EQ(story, "-900 -350 -30 will die ");
  // The revival slows the time, which is back at its usual pace within 91 frames.
  Frames(30);
  float slow = engine::Clock::Get().TimeScale();
  EXPECT_TRUE(slow > 0.2f && slow < 0.9f) << slow;
  Frames(61);
  EXPECT_EQ(engine::Clock::Get().TimeScale(), 1.f);

  TimeFlow& time = BattleHub::Get().time;
  time.Slow(0.5f, [](float) { return 0.5f; });
  // A shorter slowing does not replace one that has longer to go.
  time.Slow(0.1f, [](float) { return 0.1f; });
  EXPECT_EQ(engine::Clock::Get().TimeScale(), 0.5f) << "the longer moment goes on";
  // Time stands still for as long as this is kept, and letting go of it sets time free.
  auto held = GameLogic::HoldTime();
  Frames(60);
  EXPECT_EQ(engine::Clock::Get().TimeScale(), 0);
  held.reset();
  EXPECT_EQ(engine::Clock::Get().TimeScale(), 0.5f) << "it waited";
  // The hold lasted longer than the half second of slowing, yet none of that was used up. It takes
  // 30 more frames.
  Frames(31);
  EXPECT_EQ(engine::Clock::Get().TimeScale(), 1);

  // Neither the rescue nor the revival sent the command to die.
  EXPECT_EQ(std::count(commands.begin(), commands.end(), EBattleAction::EBattle_Action_Dead), 0);
  story.clear();
  EXPECT_EQ(hit(1000), 0);
  EXPECT_EQ(story, "-1000 will die killed ");
  // The story stays the same: a dead hero is not hit, does not die again, and gives no second
  // kill.
  EXPECT_EQ(hit(1000), 0);
  EXPECT_EQ(story, "-1000 will die killed ") << "nobody hits the dead";
}

TEST_F(Fight, ARevivalHealsWhereHealingIsForbidden) {
  auto fast = engine::MakeOwn<battle::Challenge>();
  // Forbids ordinary recovery, which is why the heal at the end changes nothing.
  fast->rules.RecoverHP = false;
  BattleModuleData::Get().SetChallenge(std::move(fast));
  EntityBase& hero = MakeHero({"HPMax + 1000", "RebornCount + 2"});
  auto& commands = hero.AddController<Recorder>().actions;
  GameLogic::SendHit_Skill(&hero, -2000);
  // No points for a revival were given, so the hero comes back with the least it can live with.
  EXPECT_EQ(hero.m_EntityData->CurrentHP, 1);
  EXPECT_EQ(hero.m_EntityData->attribute.RebornCount.Value(), 1) << "one death took all revivals";
  EXPECT_EQ(commands.size(), 1u) << "it was told to die, and lived on";
  GameLogic::Send_Recover(&hero, 100);
  EXPECT_EQ(hero.m_EntityData->CurrentHP, 1);
}

TEST_F(Fight, ShieldsReboundsAndTheLastPoints) {
  EntityBase& hero = MakeHero({"HPMax + 1000", "ReboundHit + 7", "ReboundTarget% + 10"});
  EntityBase& soldier = Make<TestMonster>(3001);
  EntityBase& boss = Make<TestMonster>(5001);
  EntityData& data = *hero.m_EntityData;
  // Always strikes the hero. The attacker matters for what is thrown back at it.
  auto hit = [&](EntityBase& by, int64_t damage) {
    GameLogic::SendHit_Body(&hero, &by, -damage);
    return data.CurrentHP;
  };
  // Each count swallows one whole hit whatever its size. A heal must not use one up.
  data.AddShieldCount(2);
  EXPECT_EQ(hit(soldier, 100), 1000);
  GameLogic::Send_Recover(&hero, 10);
  EXPECT_EQ(data.Shield_CurrentCount, 1) << "hearts once burst it";
  EXPECT_EQ(hit(soldier, 100), 1000);
  Change(hero, {"AddShieldValue + 40"});
  // The counts are gone, so the shield of 40 points takes its part and 60 get through.
  EXPECT_EQ(hit(soldier, 100), 940);
  // Thrown back are 7 and 10 % of the attacker's 500 points. This happened once, so the two hits
  // that the counts swallowed threw nothing back.
  EXPECT_EQ(soldier.m_EntityData->CurrentHP, 500 - 7 - 50);
  hit(boss, 100);
  EXPECT_EQ(boss.m_EntityData->CurrentHP, 5000 - 7) << "no share of a boss";

  EXPECT_EQ(hit(soldier, 832), 8);
  data.HittedInterval = 0.5f;
  // Longer than the half second in which no further hit counts, so the next one is really judged.
  Frames(40);
  EXPECT_EQ(hit(soldier, 100), 8) << "spared once";
  // 9 would kill at 8 points, but it falls within the interval. After the wait the same hit is
  // deadly, as the sparing is used up.
  EXPECT_EQ(hit(soldier, 9), 8) << "and not struck again at once";
  Frames(40);
  EXPECT_EQ(hit(soldier, 9), 0);
}

TEST_F(Fight, SomeBulletsKillOutright) {
  EntityBase& hero =
      MakeHero({"HPMax + 1000", "HeadShot% + 10", "KillMonsterLessHP% + 30", "KillMonsterLessHPRatio% + 50"});
  auto shoot = [&](EntityBase& target, int64_t damage) {
    GameLogic::SendHit_Bullet(&target, &hero, -damage, Normal, Bullet(1, &hero));
    return target.m_EntityData->CurrentHP;
  };
  EntityBase& lucky = Make<TestMonster>(3001);
  floats = {0.5f, 1, 1, 1, 0.2f};  // lands, no block, not critical; no headshot, now and for ever
  // Leaves 100 of 500, which is 20 % and below the limit of 30 %.
  EXPECT_EQ(shoot(lucky, 400), 100);
  // The fifth draw now decides the finishing blow, at a chance of one half. The headshot has been
  // decided for this target and draws nothing.
  floats = {0.5f, 1, 1, 1, 0.4f};  // below 30 %: finished
  EXPECT_EQ(shoot(lucky, 1), 0);

  EntityBase& soldier = Make<TestMonster>(3001);
  // The first draw misses and the second is below the 10 % for a headshot, which is therefore
  // rolled even without a landed hit.
  floats = {1, 0.05f};
  Change(soldier, {"MissRate% + 50"});
  EXPECT_EQ(shoot(soldier, 1), 0) << "even by a bullet that missed";

  EntityBase& boss = Make<TestMonster>(5001);
  floats = {};
  // Only 2 % are left, but a boss is neither finished nor killed by a headshot. The next shot
  // takes just its 1 point.
  EXPECT_EQ(shoot(boss, 4900), 100);
  EXPECT_EQ(shoot(boss, 1), 99);
}

}  // namespace
