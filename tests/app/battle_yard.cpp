// A battle played by fingers: the hero among stones, water and monsters.
#include "app/yard/battle_yard.h"
#include "actors/entity_hero.h"
#include "battle/entity_call_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/game_node.h"
#include "core/run_doors.h"
#include "engine/device.h"
#include "engine/graphics/graphics.h"
#include "engine/numbers.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/template.h"
#include "tables/characters.h"
#include "tables/registry.h"
#include "tests/harness/game.h"
#include "ui/window_ui.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/entity_attack.h"
#include "weapons/shot_pattern.h"

using namespace engine;

namespace {

// Plays the battle yard through the screen: the stick is pulled, buttons are tapped by name, and
// the result is read from the hero, the monsters and the room. Each test starts in a freshly
// entered yard, after the main window is closed and some frames have passed. Walk and Do carry the
// input, and frames have to run after it before anything is checked. Where the hero or the
// monsters would disturb a measure with their own attacks, the test first takes these away.
struct BattleYardTest : GameTest {
  BattleYardTest() {
    play.Frames(2);
    WindowUI::CloseWindow(WindowID_Main);
    BattleYard::Enter();
    play.Frames(30);
  }
  // Needs a living hero: after it has died for good Self is empty and this must not be called.
  static EntityHero& Hero() { return dynamic_cast<EntityHero&>(*GameLogic::Self()); }
  static Vec3 At() { return GameLogic::Self()->position(); }
  // Pulls the stick that way for so many frames.
  void Walk(Vec2 way, int frames) {
    // A way of {1, 0} pulls the finger from 360 to 450. It stays down while the frames run, and so
    // the hero keeps walking until LetGo.
    play.Slide({360, 300}, Vec2{360, 300} + way * 90, 5, false);
    play.Frames(frames);
    play.LetGo();
  }
  void Do(const char* deed) {
    EXPECT_TRUE(play.Tap(deed)) << deed;
    play.Frames(2);
  }
};

TEST_F(BattleYardTest, WallsStonesAndWaterStopTheHeroAndTheBridgeDoesNot) {
  Hero().SetPosition({-4, 0, -0.6f});  // before the bridge
  Walk({1, 0}, 130);
  EXPECT_GT(At().x, 2) << "over the bridge";
  EXPECT_EQ(At().y, 0);
  // The same walk in another lane: at z -0.6 the bridge carries the hero across, at 1.6 there is
  // water in the way.
  Hero().SetPosition({-4, 0, 1.6f});
  Walk({1, 0}, 130);
  EXPECT_LT(At().x, -1.5f) << "the water";
  Hero().SetPosition({-4.6f, 0, -4.9f});
  Walk({1, 0}, 130);
  EXPECT_LT(At().x, -3.5f) << "a stone";
  // Goes on from the stone where the last walk ended, and the wall has to hold for all the frames
  // that are left.
  Walk({-1, 0}, 150);
  EXPECT_GT(At().x, -5.5f) << "the wall";
}

TEST_F(BattleYardTest, TheHeroIsHurtDiesRevivesAndDiesForGood) {
  ASSERT_TRUE(play.Tap("Open"));
  play.Frames(2);
  // A reference into the hero, so it shows each change without being fetched again. After the
  // second kill the hero is gone, and it is not read any more.
  const EntityData& data = *Hero().m_EntityData;
  int64_t whole = data.MaxHP;
  ASSERT_GT(whole, 0);
  Do("Hurt me");
  EXPECT_LT(data.CurrentHP, whole);
  Do("Heal me");
  EXPECT_GT(data.CurrentHP, whole * 3 / 4);
  play.Frames(40);
  Do("Shield");
  int64_t before = data.CurrentHP;
  Do("Hurt me");
  EXPECT_EQ(data.CurrentHP, before) << "the shield takes it";
  play.Frames(40);
  auto kill = [&] {
    for (int i = 0; i < 3 && !Hero().GetIsDead(); ++i) {  // one that is nearly dead is spared once
      Do("Kill me");
      play.Frames(40);
    }
    EXPECT_TRUE(Hero().GetIsDead());
    play.Frames(120);
  };
  kill();
  ASSERT_TRUE(play.Tap("Revive"));
  play.Frames(2);
  EXPECT_EQ(data.CurrentHP, data.MaxHP);
  Vec3 from = At();
  play.Frames(60);
  Walk({1, 0}, 30);
  EXPECT_GT((At() - from).Length(), 0.5f) << "the stick is back";

  // The revival is used up, so this time nobody is asked: the hero disappears and the main window
  // opens by itself.
  kill();
  EXPECT_FALSE(GameLogic::Self());
  EXPECT_TRUE(play.Until(200, [] { return WindowUI::IsWindowOpened(WindowID_Main); }));
  EXPECT_FALSE(GameLogic::InGame());
}

TEST_F(BattleYardTest, APausedFightStandsStillAlsoWhenTheGameIsPutAway) {
  play.Slide({360, 300}, {360, 390}, 5, false);
  play.Frames(20);
  play.LetGo();
  Device::Get().SetPaused(true);
  // Coming back does not resume the fight. It stays paused until somebody taps GoOn.
  Device::Get().SetPaused(false);
  play.Frames(30);
  EXPECT_TRUE(GameLogic::Paused());
  Vec3 from = At();
  Walk({0, -1}, 30);
  // Exactly the same place, not nearly: in a pause not even a small step may get through.
  EXPECT_EQ(At(), from);
  ASSERT_TRUE(play.Tap("GoOn"));
  Walk({0, -1}, 30);
  EXPECT_LT(At().z, from.z - 0.5f);
}

TEST_F(BattleYardTest, MonstersStrollHurtByTouchAndLeaveThingsBehind) {
  Hero().m_AttackCtrl = nullptr;  // it would shoot them all
  Ref<EntityBase> one = GameLogic::Release()->Entity().GetEntities()[0];
  Vec3 from = one->position();
  EXPECT_TRUE(play.Until(400, [&] { return (one->position() - from).Length() > 0.3f; })) << "it stays where it is";
  int64_t before = Hero().m_EntityData->CurrentHP;
  EXPECT_TRUE(play.Until(120, [&] {
    // The monster strolls on, so the hero is set beside it again in each frame until the touch has
    // hurt.
    Hero().SetPosition(one->position() + Vec3{0, 0, -0.3f});
    return Hero().m_EntityData->CurrentHP < before;
  }));
  // Counted just before the blow, so that what is more afterwards was left by the fallen one. When
  // the 150 frames are over the room must hold as many as before.
  size_t things = GameNode::m_Room->Children().size();
  GameLogic::SendHit_Skill(one.get(), -1'000'000'000);
  EXPECT_GT(GameNode::m_Room->Children().size(), things);
  play.Frames(150);
  EXPECT_EQ(GameNode::m_Room->Children().size(), things);
}

size_t Flying(const EntityBase& shooter) {
  size_t count = 0;
  for (BulletBase* bullet : Scene::Get().FindComponents<BulletBase>()) {
    // Only bullets in use and of this shooter count; one that has been through DeInit may still be
    // found in the scene.
    count += bullet->GetInit() && bullet->m_Entity == &shooter;
  }
  return count;
}

TEST_F(BattleYardTest, TheHeroShootsTheNearestByItselfWhileItStands) {
  auto& all = GameLogic::Release()->Entity();
  // Chosen while the hero stands where it entered, so it is the same one at which the hero aims by
  // itself.
  EntityBase* nearest = all.GetNearTarget(Hero());
  int64_t before = nearest->m_EntityData->CurrentHP;
  EXPECT_TRUE(play.Until(120, [&] { return nearest->m_EntityData->CurrentHP < before; }));
  play.Slide({360, 300}, {360, 390}, 5, false);
  play.Frames(90);  // what was under way has landed
  EXPECT_EQ(Flying(Hero()), 0u) << "it shoots while it runs";
  play.LetGo();
  EXPECT_TRUE(play.Until(60, [] { return Flying(Hero()) > 0; }));
}

// Every pattern that content/ has, with the real rows and bullets.
TEST_F(BattleYardTest, EveryWeaponShoots) {
  Hero().m_AttackCtrl = nullptr;
  for (auto& one : GameLogic::Release()->Entity().GetEntities()) {  // nobody has plans of his own
    // A monster with plans could shoot in between, and its bullet would pass for one of the weapon
    // under test.
    if (battle::Mind* mind = dynamic_cast<EntityCallBase&>(*one).GetAI()) mind->DeInit();
  }
  EntityBase* monster = GameLogic::Release()->Entity().GetEntities()[0].get();
  int weapons = 0;
  for (const std::string& path : Resources::Get().PathsOf<ShotPattern>()) {
    // The number follows the word: "Weapon1001" gives 1001.
    int id = ParseNumber(std::string_view(path).substr(strlen("Weapon")), 0);
    if (id > 1'000'000 || (id >= 8001 && id <= 8004)) continue;  // the hero's
    // The hero is the target of one weapon after another and would not live to see the last.
    Hero().m_EntityData->CurrentHP = Hero().m_EntityData->MaxHP;
    // Lets an attack that still runs come to its end, for 200 frames at most. Nothing is expected
    // of it, it only clears the way.
    play.Until(200, [&] { return !monster->m_AttackCtrl->GetAttacking(); });
    auto attack = MakeAttack();
    attack->Init(*monster, id);
    EXPECT_TRUE(play.Until(120, [&] { return Flying(*monster) > 0; })) << path;
    attack->UnInstall();
    for (BulletBase* bullet : Scene::Get().FindComponents<BulletBase>()) {
      // Bullets left over would make Flying true at once for the next weapon, even if that one
      // never shot.
      if (bullet->GetInit()) bullet->DeInit();
    }
    ++weapons;
  }
  // Without this the test would also pass if no pattern were found and the loop never ran.
  EXPECT_GT(weapons, 150);
}

// With the real rows, templates and bodies.
TEST_F(BattleYardTest, EveryKindOfMonsterIsMade) {
  using TableTool::LocalModelManager;
  int made = 0;
  for (auto& row : LocalModelManager::Get().Soldier_soldier().GetAllBeans()) {
    int id = row.CharID;
    bool tower = id > 8000;
    // The number decides the family: 8001 is a tower, 5001 a boss, 3001 a soldier, whose path is
    // then "Game/Soldier/SoldierNode3001".
    std::string family = tower ? "Game/Tower/Tower" : id > 5000 ? "Game/Boss/Boss" : "Game/Soldier/Soldier";
    std::string path = family + "Node" + ToText(id);
    auto node = Resources::Get().Load<Template>(path);
    auto* monster = node ? node->Instantiate(GameNode::m_Monster).Get<EntityCallBase>() : nullptr;
    ASSERT_TRUE(monster) << path;
    monster->Init(id);
    // Towers are the exception: their collider has to be off, that of all others on.
    EXPECT_TRUE(monster->m_Body && monster->GetColliderEnable() != tower && monster->GetBossHP() > 0) << path;
    play.Frames(1);
    monster->DeInit();
    ++made;
  }
  EXPECT_GT(made, 150);
}

TEST_F(BattleYardTest, MonstersTakeHitsAndElementsAndFall) {
  ASSERT_TRUE(play.Tap("Open"));
  play.Frames(2);
  auto& all = GameLogic::Release()->Entity();
  ASSERT_EQ(all.GetActiveEntityCount(), 6);
  Ref<EntityBase> one = all.GetEntities()[0];
  int64_t before = one->m_EntityData->CurrentHP;
  for (const char* deed : {"Shot", "Touch", "Burn", "Freeze"}) {
    Do(deed);
    EXPECT_LT(one->m_EntityData->CurrentHP, before) << deed;
    // Each deed is measured against what the one before it left, so every single one has to hurt.
    before = one->m_EntityData->CurrentHP;
  }
  for (int i = 0; i < 12; ++i) Do("Shot");
  EXPECT_EQ(all.GetActiveEntityCount(), 0);
  play.Frames(120);
  // The Ref has become empty by itself, so the fallen monster was really removed and not only
  // hidden.
  EXPECT_FALSE(one);
  Do("Monsters");
  EXPECT_EQ(all.GetActiveEntityCount(), 6);
  ASSERT_TRUE(play.Tap("Pause"));
  play.Frames(30);
  ASSERT_TRUE(play.Tap("Leave"));
  play.Frames(2);
  WindowUI::CloseWindow(WindowID_Main);
  // A second entry in the same run shows that leaving took everything along: there are six again,
  // not twelve.
  BattleYard::Enter();  // and once more
  play.Frames(30);
  EXPECT_EQ(GameLogic::Release()->Entity().GetActiveEntityCount(), 6);
}

}  // namespace

// The picture is taken right after the yard is entered, before any input, so it depends only on
// the frames that the fixture lets pass.
TEST_F(BattleYardTest, TheFightLooksAsBefore) {
  EXPECT_TRUE(LooksAsBefore(Graphics::Get().TakePicture(360, 640), "battle"));
}
