// Entities made from their rows: what they are, how they move, how they die.
#include "battle/layer_manager.h"
#include "core/ask.h"
#include "props/allocations.h"
#include "tables/characters.h"
#include "tables/skills.h"
#include "tests/battle/fight.h"

namespace {

using engine::Object;
using engine::Vec3;

// Follows entities made from table rows while they are hit, moved, hidden, changed into another
// form and killed. The fixture answers for battle::Room, so a death told there lands in dead.
// Tests hurt an entity through ChangeHP or a SendHit function, read what changes at once, then
// step Frames for what takes time, such as the removal of the object. A Ref shows that something
// is gone; a Keep lets it still be read.
struct Lives : Fight, core::Answers<battle::Room> {
  void MonsterDead(EntityBase& one) override { dead.push_back(one.ClassID); }
  std::vector<int> dead;
};

TEST_F(Lives, MadeFromTheirRows) {
  EntityBase& soldier = Make<TestMonster>(3001);
  EXPECT_EQ(soldier.Type(), EntityType::Soldier);
  EXPECT_EQ(soldier.m_EntityData->CurrentHP, 500);
  ASSERT_TRUE(soldier.m_Body);
  EXPECT_EQ(soldier.Child->Parent(), &soldier.GetObject());
  EXPECT_TRUE(soldier.GetObject().name.starts_with("Entity_Soldier_3001_")) << soldier.GetObject().name;
  const BattleModuleData& run = BattleModuleData::Get();
  EXPECT_EQ(run.GetBossHPPercent(), 0);
  EntityBase& boss = Make<TestMonster>(5001);
  EXPECT_EQ(run.GetBossHPPercent(), 1);
  boss.ChangeHP(nullptr, -100);
  EXPECT_FLOAT_EQ(run.GetBossHPPercent(), 0.98f);

  Object& object = Object::Make("nobody");
  auto& nobody = object.Add<TestMonster>();
  // No row has the id 77. That gives one report, taken here so that the fixture doesn't fail the
  // test for it, and leaves the object inactive.
  nobody.Init(77);
  EXPECT_EQ(reports.Take().size(), 1u);
  EXPECT_FALSE(object.Active());
  GameLogic::SendHit_Skill(&nobody, -10);
  EXPECT_TRUE(nobody.GetIsDead());
}

TEST_F(Lives, AreBossesInABossRoom) {
  struct Summoned : TestMonster {
    Summoned() { bCall = true; }
  };
  // Make calls Init at once, but the room type has to be set before it, so the entity is put
  // together by hand. The pointer argument only carries the type and is never read.
  auto type = [&]<class T>(T*) {
    T& entity = Object::Make("entity").Add<T>();
    entity.GetObject().template Add<HitEdit>();
    entity.SetRoomType(true);
    entity.Init(3001);
    return entity.Type();
  };
  EXPECT_EQ(type(static_cast<TestMonster*>(nullptr)), EntityType::Boss);
  EXPECT_EQ(type(static_cast<Summoned*>(nullptr)), EntityType::Soldier);
}

TEST_F(Lives, EndWithTheirLastClip) {
  EntityBase& hero = MakeHero({"HPMax + 100", "KillVampire + 5"});
  hero.ChangeHP(nullptr, -50);
  engine::Ref<EntityBase> soldier = &Make<TestMonster>(3001);
  engine::Ref<Object> body = soldier->Child;
  GameLogic::SendHit_Body(soldier.get(), &hero, -500);
  EXPECT_EQ(dead, (std::vector<int>{3001}));
  EXPECT_EQ(hero.m_EntityData->CurrentHP, 55) << "for the kill";
  EXPECT_TRUE(GameLogic::Release()->Entity().GetEntities().empty());
  // The object outlives the death by 45 to 55 frames, so another hit can still reach it.
  GameLogic::SendHit_Body(soldier.get(), &hero, -500);
  Frames(45);
  ASSERT_TRUE(soldier);
  Frames(10);
  EXPECT_FALSE(soldier);
  ASSERT_TRUE(body) << "kept for reuse";
  EXPECT_FALSE(body->Active());

  // Leaving the room takes the object away before its time.
  EntityBase& other = Make<TestMonster>(3001);
  GameLogic::SendHit_Body(&other, &hero, -500);
  // Keep holds the component readable after its object is destroyed; a Ref would be empty by then.
  engine::Keep<EntityBase> last = &other;
  Destroy(&other.GetObject());
  Frames(60);
  EXPECT_EQ(last->m_EntityData->MaxHP, 500) << "still to be read";
}

TEST_F(Lives, DeathTakesBuffsWhileItIsTold) {
  EntityBase& soldier = Make<TestMonster>(3001);
  struct Last : EntityCtrlBase {
    int dead = 0;
    void ExcuteCommend(EBattleAction action, const BattleData&) override {
      dead += action == EBattleAction::EBattle_Action_Dead;
    }
  };
  // Death removes the controller, which must hear of it first, and exactly once. Keep lets the
  // count be read afterwards.
  engine::Keep<Last> last = &soldier.AddController<Last>();
  soldier.ChangeHP(nullptr, -500);
  EXPECT_EQ(last->dead, 1);
  EXPECT_FALSE(last->Alive());
}

TEST_F(Lives, HidesNeedTheirShows) {
  struct Bar : HpSlider {
    int shown = 1;
    void ShowHP(bool show) override { shown += show ? 1 : -1; }
  };
  EntityBase& soldier = Make<TestMonster>(3001);
  Bar& bar = Object::Make("bar").Add<Bar>();
  soldier.m_HPSlider = &bar;
  auto show = [&](bool shown) {
    soldier.ShowEntity(shown);
    return std::tuple(bar.shown > 0, soldier.GetMeshShow(), soldier.GetColliderEnable());
  };
  // Hides are counted: after two of them one show changes nothing, and the second brings back bar,
  // mesh and collider.
  EXPECT_EQ(show(false), std::tuple(false, false, false));
  EXPECT_EQ(show(false), std::tuple(false, false, false));
  EXPECT_EQ(show(true), std::tuple(false, false, false));
  EXPECT_EQ(show(true), std::tuple(true, true, true));
}

TEST_F(Lives, CollidersFollowTheBody) {
  EntityBase& soldier = Make<TestMonster>(3001);
  auto& own = *soldier.Get<engine::CapsuleCollider>();
  Object* stone = soldier.GetObject().Find("Entity2Stone");
  ASSERT_TRUE(stone && stone->Get<engine::CapsuleCollider>());
  soldier.SetFlyStone(true);
  EXPECT_FALSE(stone->Get<engine::Collider>()->Enabled());
  soldier.SetCollider(true);
  EXPECT_FALSE(stone->Get<engine::Collider>()->Enabled()) << "who flies goes on flying";
  soldier.SetFlyStone(false);
  EXPECT_TRUE(stone->Get<engine::Collider>()->Enabled());

  soldier.mHitCtrl->SetBodyScale(1.5f);
  soldier.mHitCtrl->SetCollidersScale(2);
  EXPECT_FLOAT_EQ(own.Radius(), 1.5f);
  EXPECT_EQ(stone->LocalScale().x, 2.f);
  // Triggers are counted as well: two on and one off leave it on.
  soldier.mHitCtrl->SetTrigger(true);
  soldier.mHitCtrl->SetTrigger(true);
  soldier.mHitCtrl->SetTrigger(false);
  EXPECT_TRUE(own.Trigger());
}

TEST_F(Lives, StonesStopThem) {
  EntityBase& soldier = Make<TestMonster>(3001);  // half a unit wide
  Object& stone = Object::Make("stone");
  stone.SetLayer(LayerManager::Get().Stone);
  stone.Add<engine::BoxCollider>();
  stone.SetPosition({0, 0, 2});  // from 1.5 on
  // Each try starts from the origin. A blocked walk drops the part towards the stone and keeps the
  // 0.5 along it, a thrown body goes up to the stone, and a flying one passes to 2.
  auto move = [&](Vec3 way) {
    soldier.SetPosition({});
    soldier.SetPositionBy(way);
    return soldier.position();
  };
  EXPECT_EQ(move({1, 0, 0}), (Vec3{1, 0, 0}));
  EXPECT_EQ(move({0.5f, 0, 2}), (Vec3{0.5f, 0, 0})) << "goes along it";
  soldier.m_State = EntityState::Hitted;
  EXPECT_NEAR(move({0, 0, 2}).z, 1.12f, 0.01f) << "is thrown against it";
  soldier.SetFlyStone(true);
  EXPECT_EQ(move({0, 0, 2}), (Vec3{0, 0, 2}));
}

TEST_F(Lives, KnockedBackUnlessArmoured) {
  EntityBase& hero = MakeHero();
  EntityBase& soldier = Make<TestMonster>(3001);
  HitBulletStruct shot = Bullet(1, &hero);
  shot.bullet->GetObject().SetEuler({0, 90, 0});
  GameLogic::SendHit_Bullet(&soldier, &hero, -10, HitType::Normal, shot);
  EXPECT_NEAR(soldier.HittedX, 1, 1e-5) << "2 by the weapon, 0.5 by the body";
  EXPECT_NEAR(soldier.HittedY, 0, 1e-5);
  soldier.SetSuperArmor(true);
  // The first bullet was turned by 90 degrees and pushed along x. This one faces z, so a push
  // would change HittedX; the old value shows that none came through.
  shot.bullet->GetObject().SetEuler({0, 0, 0});
  GameLogic::SendHit_Bullet(&soldier, &hero, -10, HitType::Normal, shot);
  EXPECT_NEAR(soldier.HittedX, 1, 1e-5);

  // Half a second is 30 frames. Of two hits in one frame only the first counts, from 1000 to 990;
  // 31 frames later the next one does.
  hero.m_EntityData->HittedInterval = 0.5f;
  Frames(60);
  GameLogic::SendHit_Skill(&hero, -10);
  GameLogic::SendHit_Skill(&hero, -10);
  EXPECT_EQ(hero.m_EntityData->CurrentHP, 990) << "not twice at once";
  Frames(31);
  GameLogic::SendHit_Skill(&hero, -10);
  EXPECT_EQ(hero.m_EntityData->CurrentHP, 980);
}

TEST_F(Lives, FightTheNearestEnemy) {
  EntityBase& hero = MakeHero();
  EntityBase& near = Make<TestMonster>(3001);
  EntityBase& far = Make<TestMonster>(3001);
  near.SetPosition({1, 0, 0});
  far.SetPosition({2, 0, 0});
  EXPECT_EQ(near.GetHatredTarget(), &hero);
  EXPECT_EQ(hero.GetHatredTarget(), &near);
  near.ChangeHP(nullptr, -500);
  EXPECT_EQ(hero.GetHatredTarget(), &far);
  // near is dead by now, so far must drop it and turn to the hero, whom the loss of 990 leaves
  // alive with 10.
  far.SetHatredTarget(&near);
  hero.ChangeHP(nullptr, -990);
  EXPECT_EQ(far.GetHatredTarget(), &hero);
}

TEST_F(Lives, SplitGroupsAreOne) {
  auto& all = GameLogic::Release()->Entity();
  EntityBase& one = Make<TestMonster>(3001);
  EntityBase& other = Make<TestMonster>(3001);
  one.SetDivideID("7");
  // The first id stays: group 7 has two members and needs two removals, while 8 never got one and
  // so counts as dead.
  one.SetDivideID("8");
  other.SetDivideID("7");
  all.RemoveDivide("7");
  EXPECT_FALSE(all.GetDivideDead("7"));
  all.RemoveDivide("7");
  EntityType type{};
  EXPECT_TRUE(all.GetDivideDead("7", &type));
  EXPECT_EQ(type, EntityType::Soldier);
  EXPECT_TRUE(all.GetDivideDead("8"));

  one.DivideAction(5, 0);
  Frames(3);
  EXPECT_FLOAT_EQ(one.position().x, 3);
  Frames(10);
  EXPECT_FLOAT_EQ(one.position().x, 5);
}

// What the game stores through SetZorvikChangeMaxHp is kept in form and given back by the getter.
// The fixed 300 is the health the hero must have after changing back.
struct Change : Lives, core::Answers<battle::Transformation> {
  int64_t playerChangeHp() const override { return 300; }
  int64_t playerChangeMaxHp() const override { return 1000; }
  int64_t zorvikChangeMaxHp() const override { return form; }
  void SetZorvikChangeMaxHp(int64_t hp) override { form = hp; }
  int64_t form = 0;
};

TEST_F(Change, AnotherFormTakesNothingAlong) {
  EntityBase& hero = MakeHero();
  // Inside this fixture Change names the struct, so the helper needs Fight:: before it. The 20 put
  // on here must come off exactly once; a second time would give -20.
  Change::Fight::Change(hero, {"StaticReduce% + 20"});
  hero.OnMoveEvent(false);
  engine::Ref<Object> body = hero.Child;
  hero.BSInit(true);
  Frames(1);
  EXPECT_FALSE(body);
  ASSERT_TRUE(hero.Child);
  EXPECT_EQ(hero.Child->LocalScale().x, 1.5f);
  EXPECT_EQ(hero.m_EntityData->CurrentHP, 1000);
  EXPECT_EQ(hero.m_EntityData->attribute.Damage_Resistance.ValueLong(), 0) << "taken back twice";
  hero.BSInit(false);
  EXPECT_EQ(hero.m_EntityData->CurrentHP, 300);
  // Two changes of form must leave one listener; they would pile up if each change added one and
  // removed none.
  EXPECT_EQ(hero.OnMoveEvent.Size(), 1u);
}

TEST_F(Lives, ABattleEndsWhole) {
  EntityBase& hero = MakeHero();
  engine::Ref<EntityBase> one = &Make<TestMonster>(3001);
  const auto held = GameLogic::HoldTime();
  hero.PlayEffect(3100010);
  // The release comes while a hold on time and an effect are still open. Afterwards effects can be
  // fetched again.
  GameLogic::Release()->Release();
  Frames(1);
  EXPECT_FALSE(one);
  EXPECT_FALSE(GameLogic::Self());
  EXPECT_TRUE(GameLogic::Release()->Entity().GetEntities().empty());
  EXPECT_TRUE(GameLogic::EffectGet("Effect/Heal"));
}

TEST_F(Lives, ASteadyFightAllocatesNothing) {
  EntityBase& hero = MakeHero();
  hero.m_EntityData->ExcuteAttributes("HP2AttackSpeed%", 5000);
  EntityBase& boss = Make<TestMonster>(5001);
  auto exchange = [&] {
    GameLogic::SendHit_Body(&hero, &boss, -10);
    GameLogic::SendHit_Body(&boss, &hero, -1);
    hero.m_EntityData->ExcuteBuffs(&boss, 7, "Att_Fire", -3);
    hero.OnMoveEvent(true);
    hero.OnMoveEvent(false);
  };
  // The first exchange may allocate while lists grow; the ten after it may not. The hits are
  // small, 11 times 10 against the hero's 1000, so that no death comes in between.
  exchange();
  size_t before = Allocations();
  for (int i = 0; i < 10; ++i) exchange();
  EXPECT_EQ(Allocations(), before);
}

}  // namespace
