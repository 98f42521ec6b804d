// What a weapon shoots: by its owner's skills, and by a pattern.
#include "skills/change_energy_manager.h"
#include "weapons/classes.h"
#include "weapons/entity_attack.h"
#include "weapons/red_lines.h"
#include "weapons/thunder.h"
#include "weapons/weapon_base.h"

#include "engine/scene.h"
#include "tests/weapons/range.h"

using engine::Vec3;

namespace {

// The fixture for weapons. A test arms an entity through one of the Arm overloads, calls Attack,
// and looks at the bullets in flight through Flying and Angles. Whatever is logged above Info
// gathers in faults.
struct Weapons : Range {
  Armoury armoury;
  ChangeEnergyManager form;
  std::vector<std::string> faults;
  // The listener writes to faults, so it is declared after it, and it holds this, so the
  // destructor has to remove it.
  int listener = engine::AddLogListener([this](std::string_view text, std::string_view, engine::LogKind kind, bool) {
    if (kind != engine::LogKind::Info) faults.emplace_back(text);
  });
  EntityBase& monster = MakeMonster({0, 0, 5});

  Weapons() {
    AddWeaponClasses(engine::Classes::Get());
    AddBullet(1);
    for (int id : {1, 2}) {
      auto* row = const_cast<TableTool::Weapon_weapon*>(tables.Weapon_weapon().GetBeanById(id));
      // At a speed of 1 a bullet moves 1/60 a frame and would need 100 seconds to end, so those
      // counted later are still there.
      row->Speed = 1, row->Distance = 100, row->AttackSpeed = 1;
    }
  }
  ~Weapons() override { engine::RemoveLogListener(listener); }

  WeaponBase& Arm(EntityBase& owner) {
    owner.ChangeWeapon(1);
    auto& weapon = dynamic_cast<WeaponBase&>(*owner.m_Weapon);
    // The hero aims at the monster, and everybody else aims at the hero.
    weapon.SetTarget(&owner == &hero ? &monster : &hero);
    return weapon;
  }
  // The weapon 1, of the monster unless somebody else is named, with this pattern.
  WeaponBase& Arm(const std::string& inside) { return Arm(monster, inside); }
  WeaponBase& Arm(EntityBase& owner, const std::string& inside) {
    static int number = 0;
    // The text continues an open tag, so it starts with attributes or with the closing bracket and
    // must end the weapon element. The static number differs for each call, also from one test to
    // the next.
    engine::Resources::Get().AddFile({"Weapon1", "weapon", "<weapon name='Weapon1'" + inside, "w.xml", ++number});
    return Arm(owner);
  }
  static std::vector<BulletBase*> Flying() {
    std::vector<BulletBase*> all;
    for (BulletBase* bullet : engine::Scene::Get().FindComponents<BulletBase>()) {
      if (bullet->GetInit()) all.push_back(bullet);
    }
    return all;
  }
  // Where they fly, seen from their owner.
  std::vector<int> Angles(const EntityBase& owner) {
    std::vector<int> angles;
    for (BulletBase* bullet : Flying()) {
      // Brings the difference to more than -180 and at most 180: a bullet at 300 with its owner at
      // 30 gives 270 and then -90.
      int angle = int(std::lround(bullet->bulletAngle - owner.eulerAngles.y)) % 360;
      angles.push_back(angle > 180 ? angle - 360 : angle <= -180 ? angle + 360 : angle);
    }
    std::sort(angles.begin(), angles.end());
    return angles;
  }
};

TEST_F(Weapons, ShootAsTheOwnersSkillsSay) {
  struct {
    std::vector<const char*> modifiers;
    std::vector<int> angles;
    float aside;  // between two neighbours
  } const cases[] = {
      {{}, {0}, 0},
      {{"BulletForward + 2"}, {0, 0, 0}, 0.7f},
      {{"BulletForSide + 2"}, {-60, -30, 0, 30, 60}, 0},
      {{"BulletBackward + 1", "BulletSide + 1"}, {-90, 0, 90, 180}, 0},
  };
  for (auto& one : cases) {
    // A new owner for each case keeps the modifiers of one from adding to the next.
    EntityBase& owner = MakeMonster({0, 0, 0});
    for (const char* modifier : one.modifiers) owner.m_EntityData->ExcuteAttributes(modifier);
    Arm(owner).Attack();
    EXPECT_EQ(Angles(owner), one.angles);
    if (one.aside > 0) {
      // The shots are measured before a frame runs, so this is the distance at which they leave.
      EXPECT_NEAR((Flying()[0]->GetObject().Position() - Flying()[1]->GetObject().Position()).Length(), one.aside,
                  1e-4);
    }
    for (BulletBase* bullet : Flying()) bullet->DeInit();
    owner.DeInit();
  }
}

TEST_F(Weapons, VolleysFollowUntilTheWeaponIsTakenAway) {
  monster.m_EntityData->ExcuteAttributes("BulletContinue + 3");
  WeaponBase& weapon = Arm(monster);
  weapon.Attack();
  Frames(10);
  // Of the volleys two have left by now; taking the weapon away has to stop the others.
  EXPECT_EQ(Flying().size(), 2u);
  weapon.UnInstall();
  Frames(60);
  EXPECT_EQ(Flying().size(), 2u);
  monster.SetPosition({0, 1.5f, 5});  // in the middle of a jump
  weapon.Attack();
  EXPECT_EQ(Flying().size(), 2u);
}

TEST_F(Weapons, AStunTakesTheWeaponAway) {
  std::string clip = monster.m_AniCtrl->GetString("AttackPrev");
  Arm("><repeat times='5' wait='0.1'><shots/></repeat></weapon>").Attack();
  // The stun comes before the first frame. Five repeats 0.1 s apart would be over within the 60
  // frames, so none may still be on its way.
  monster.m_EntityData->UpdateDizzy(1);
  Frames(60);
  EXPECT_TRUE(Flying().empty());
  EXPECT_EQ(monster.m_AniCtrl->GetString("AttackPrev"), clip);
}

// A wall took one of two arrows from who walked along it.
TEST_F(Weapons, OfSeveralShotsNoneBeginsInAWall) {
  MakeWall({0.9f, 0.5f, 0}, {0.8f, 3, 40}, "Bullet2Map");
  hero.m_EntityData->ExcuteAttributes("BulletForward + 2");
  Arm(hero).Attack();
  // The wall spans 0.5 to 1.3, and the outer one of three arrows 0.7 apart would begin at 0.7,
  // inside it. It has to start elsewhere and fly on.
  EXPECT_EQ(Flying().size(), 3u);
  Frames(60);
  EXPECT_EQ(Flying().size(), 3u);
}

TEST_F(Weapons, SeveralShotsOverAStoneLeaveSideBySide) {
  MakeWall({0, 0.5f, 0}, {3, 3, 3}, "Bullet2Map");
  hero.SetFlyStone(true);
  hero.m_EntityData->ExcuteAttributes("BulletForward + 1");
  Arm(hero).Attack();
  Frames(60);
  auto shots = Flying();
  ASSERT_EQ(shots.size(), 2u);
  float apart = shots[0]->GetObject().Position().x - shots[1]->GetObject().Position().x;
  // Standing inside a stone must not draw the shots together: they keep their distance of 0.7.
  EXPECT_NEAR(std::fabs(apart), 0.7f, 0.1f);
}

// One stun took it for the rest of the run.
TEST_F(Weapons, TheHerosWeaponBringsBackAfterAStunWhatItBrought) {
  auto attack = [&] { return hero.m_EntityData->attribute.AttackModify.Value(); };
  float before = attack();
  WeaponBase& weapon = Arm(hero, " attack='-25'><shots/></weapon>");
  float armed = attack();
  EXPECT_NE(armed, before);
  // Twice, since the second stun shows whether the first one gave back everything it took.
  for (int i = 0; i < 2; ++i) {
    hero.m_EntityData->UpdateDizzy(1);
    EXPECT_EQ(attack(), before);
    hero.m_EntityData->UpdateDizzy(-1);
    EXPECT_EQ(attack(), armed);
  }
  hero.m_EntityData->UpdateDizzy(1);
  // The end of a stun may bring back only what belongs to a weapon still held, so nothing returns
  // after this.
  weapon.UnInstall();  // it takes another one meanwhile
  hero.m_EntityData->UpdateDizzy(-1);
  EXPECT_EQ(attack(), before);
}

TEST_F(Weapons, ShootByTheirPattern) {
  struct {
    const char* pattern;
    std::vector<int> angles;
  } const cases[] = {
      {"><shots angles='-45|0|45'/></weapon>", {-45, 0, 45}},
      {"><shots count='9' spread='160'/></weapon>", {-80, -60, -40, -20, 0, 20, 40, 60, 80}},
      {"><repeat times='4' wait='0.05'><shots turn='-90'/></repeat></weapon>", {-90, 0, 90, 180}},
      {"><shots count='4' step='90' axes='Room'/></weapon>", {-120, -30, 60, 150}},  // it looks to 30 degrees
      {"><beside><shots from='10'/><wait time='0.1'/><shots from='20'/></beside><shots/></weapon>", {0, 10, 20}},
      {"><either><shots from='5'/><shots from='6'/></either></weapon>", {5}},
      {"><elite><shots from='7'/></elite></weapon>", {0}},
      {"><shots at='Enemy' places='0 0|3 3'/></weapon>", {0, 0}},
  };
  monster.eulerAngles = {0, 30, 0};
  for (auto& one : cases) {
    Arm(one.pattern).Attack();
    Frames(60);
    EXPECT_EQ(Angles(monster), one.angles) << one.pattern;
    for (BulletBase* bullet : Flying()) bullet->DeInit();
  }
  // The message is only built on failure, so faults[0] is not touched while the list is empty.
  EXPECT_TRUE(faults.empty()) << faults[0];
}

TEST_F(Weapons, MistakesInAPatternAreNamedAndLeftOut) {
  // Each count is within the allowed 100, but together they make 100 * 100 * 100 steps.
  std::string many = "><repeat times='100'><repeat times='100'><repeat times='100'><shots/></repeat></repeat></repeat>";
  struct {
    std::string pattern;
    const char* fault;
    size_t shots;
  } const cases[] = {
      {"><throws/><shots/></weapon>", "does not know <throws>", 1},
      {"><shots angel='3'/></weapon>", "no field \"angel\"", 1},
      {"><shots count='0'/></weapon>", "1 to 100 shots", 1},
      {"><repeat times='-1'><shots/></repeat></weapon>", "repeats 1 to 100 times", 1},
      {many + "</weapon>", "more than 1000 steps", 1},  // its owner's skills say what is left
  };
  for (auto& one : cases) {
    WeaponBase& weapon = Arm(one.pattern);
    // The fault is told when the weapon is armed, before it attacks, and only once.
    ASSERT_EQ(faults.size(), 1u) << one.pattern;
    EXPECT_NE(faults[0].find(one.fault), std::string::npos) << faults[0];
    faults.clear();
    weapon.Attack();
    Frames(5);
    EXPECT_EQ(Flying().size(), one.shots) << one.pattern;
    for (BulletBase* bullet : Flying()) bullet->DeInit();
  }
}

// A blade that is thrown ends the attack when it is back, and the follow-through is over: in either order.
TEST_F(Weapons, AThrownWeaponEndsTheAttackWhenItIsBack) {
  for (bool bladeFirst : {true, false}) {
    int ends = 0;
    WeaponBase& weapon = Arm(" returns='true'><shots/></weapon>");
    weapon.Event_EntityAttack_AttackEnd = [&] { ++ends; };
    weapon.Attack();
    ASSERT_EQ(Flying().size(), 1u);
    if (bladeFirst) Flying()[0]->DeInit();
    // One of the two conditions at most is met here, so the attack must still be going on.
    EXPECT_EQ(ends, 0);
    weapon.OnAttackEndEndAction();
    EXPECT_EQ(ends, bladeFirst ? 1 : 0);
    if (!bladeFirst) Flying()[0]->DeInit();
    EXPECT_EQ(ends, 1);
  }
}

struct Attacks : Weapons {
  Attacks() {
    monster.m_AttackCtrl = engine::MakeOwn<AttackControl>();
    monster.m_AttackCtrl->Init(monster);
    // The monster now looks along +z, away from the hero, which lets the test tell aiming from
    // looking.
    monster.m_AttackCtrl->SetRotate(0);
    AddTemplate("Game/Bullet/Bullet1007_RedLine",
                "<object name='x'><BulletRedLineCtrl/><object name='line1'>"
                "<SpriteRenderer size='1 0.1'/></object></object>");
  }
  static size_t Lines() {
    size_t count = 0;
    // Lines that are done with may stay in the scene inactive, so only active ones count.
    for (auto* line : engine::Scene::Get().FindComponents<BulletRedLineCtrl>()) count += line->GetObject().Active();
    return count;
  }
};

TEST_F(Attacks, ShootAtTheTargetOrWhereTheMonsterLooks) {
  for (bool aims : {true, false}) {
    auto attack = MakeAttack();
    attack->SetRotate(aims);
    attack->Init(monster, 1);
    // The attack object is done as soon as it has handed over to the monster's AttackControl,
    // which goes on attacking through wind-up and shot.
    EXPECT_TRUE(attack->GetIsEnd());
    EXPECT_TRUE(monster.m_AttackCtrl->GetAttacking());
    EXPECT_FLOAT_EQ(monster.m_AttackCtrl->Direction().z, aims ? -1 : 1);
    Frames(70);  // a wind-up without a clip takes a second
    EXPECT_EQ(Flying().size(), 1u);
    Frames(70);
    EXPECT_FALSE(monster.m_AttackCtrl->GetAttacking());
    for (BulletBase* bullet : Flying()) bullet->DeInit();
  }
}

TEST_F(Attacks, WarnWithLinesAndHoldTheShotBack) {
  auto attack = MakeSpecialAttack(1078);
  attack->Init(monster, 1);
  EXPECT_EQ(Lines(), 3u);
  EXPECT_EQ(monster.m_AniCtrl->GetString("Skill"), "AttackPrevReady");
  Frames(45);
  // The lines vanish first, a short pause follows, and only then does the attack begin with its
  // own wind-up.
  EXPECT_EQ(Lines(), 0u);
  EXPECT_FALSE(attack->GetIsEnd());
  Frames(10);
  EXPECT_TRUE(attack->GetIsEnd());
  EXPECT_TRUE(monster.m_AttackCtrl->GetAttacking());
  EXPECT_EQ(monster.m_AniCtrl->GetString("Skill"), "Skill");
  Frames(70);
  EXPECT_EQ(Flying().size(), 1u);
}

// The pose of an attack that was cut short stayed, and the next one took it for the monster's own.
TEST_F(Attacks, CutShortLeaveNothingBehind) {
  auto attack = MakeSpecialAttack(1007);
  attack->Init(monster, 1);
  Frames(10);
  attack->UnInstall();
  EXPECT_EQ(Lines(), 0u);
  EXPECT_EQ(monster.m_AniCtrl->GetString("Skill"), "Skill");
  // Long enough for the warning and the wind-up that would have followed, so a shot still pending
  // would show.
  Frames(120);
  EXPECT_TRUE(Flying().empty());
  EXPECT_FALSE(MakeSpecialAttack(77));
}

// A killing shot is one of another kind, and so are all that follow from this weapon.
TEST_F(Weapons, ShootToKillOnceToldSo) {
  form.releaseWillKill = true;
  constexpr int kKillingBullet = 5100;
  WeaponBase& weapon = Arm(hero);
  EXPECT_EQ(weapon.BulletID, 1);
  for (int i = 0; i < 2; ++i) {
    weapon.Attack();
    // The first attack switches the weapon to the other bullet, and it stays so for later ones.
    // The row itself is unchanged, as a newly armed weapon begins with 1 again.
    EXPECT_EQ(weapon.BulletID, kKillingBullet);
  }
  EXPECT_FALSE(reports.Take().empty()) << "there is no such bullet here";
  EXPECT_EQ(Arm(hero).BulletID, 1);
}

TEST_F(Weapons, ThunderFallsStrikeAfterStrikeUntilItIsTakenBack) {
  AddTemplate("Game/PrevEffect/BulletPrev_1083", "<object name='x'><SpriteRenderer/></object>");
  auto marks = [] {
    size_t count = 0;
    for (auto* mark : engine::Scene::Get().FindComponents<engine::SpriteRenderer>()) count += mark->Active();
    return count;
  };
  // Four strikes of bullet 1 follow 0.2 s apart, and they last only as long as this handle is
  // held.
  auto thunder = ThunderContinueMgr::GetThunderContinue({&monster, 1, 4, 0.2f});
  Frames(60);
  EXPECT_EQ(marks(), 4u);
  EXPECT_EQ(Flying().size(), 0u);
  Frames(45);  // 1.4 s after its mark each
  // The strikes are due at 1.4, 1.6, 1.8 and 2.0 s, and 105 frames make 1.75 s.
  EXPECT_EQ(Flying().size(), 2u);
  thunder = nullptr;
  Frames(60);
  // The two strikes still due are dropped together with their marks.
  EXPECT_EQ(Flying().size(), 2u);
  EXPECT_EQ(marks(), 0u);
}

TEST_F(Weapons, RedLinesEndAtWallsAndBounce) {
  MakeWall({0, 0, 10}, {20, 3, 1});
  using RayCastManager::CastMinDistance;
  EXPECT_NEAR(CastMinDistance({0, 0.5f, 0}, Vec3{0, 0, 1}, false).distance, 9.5f, 1e-3);
  // Nothing stands on this side, so the result is the greatest length.
  EXPECT_NEAR(CastMinDistance({0, 0.5f, 0}, Vec3{0, 0, -1}, false).distance, 40, 1e-3);
  MakeWall({0.4f, 0, 5}, {0.2f, 3, 0.2f}, "Bullet2Map");  // only one side of a broad shot meets it
  // A width of 0.8 puts the edges at -0.4 and 0.4. The right one meets the stone at 4.9, while a
  // line through the middle would pass it, and the shortest counts.
  EXPECT_NEAR(CastMinDistance({0, 0.5f, 0}, 0, 0.8f, false), 4.9f, 1e-3);
  // With the last argument true the stone is passed over and the wall behind it counts.
  EXPECT_NEAR(CastMinDistance({0, 0.5f, 0}, 0, 0.8f, true), 9.5f, 1e-3);
}

}  // namespace
