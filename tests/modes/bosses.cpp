// What ends with a boss: it is celebrated and counted once, whatever comes out of it and whoever stands beside it.
#include "battle/animator_base.h"
#include "battle/battle_hub.h"
#include "core/game_node.h"
#include "engine/audio/audio_source.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/resources.h"
#include "engine/scene.h"
#include "engine/state_machine.h"
#include "engine/template.h"
#include "maps/room_map.h"
#include "modes/food_base.h"
#include "modes/run_prize.h"
#include "save/daily_tasks.h"
#include "save/stage.h"
#include "save/wanted.h"
#include "tables/characters.h"
#include "tests/modes/runs.h"
#include "weapons/bullets/bullet_manager.h"

namespace {

struct Bosses : Runs {
  // Walks through the whole scene and counts the objects whose name contains BossFalls. A hidden
  // object is left out together with all below it.
  static int Celebrated() {
    int all = 0;
    auto count = [&](auto&& self, engine::Object& object) -> void {
      if (!object.ActiveSelf()) return;
      all += object.name.find("BossFalls") != std::string::npos;
      for (auto& child : object.Children()) self(self, *child);
    };
    for (auto& root : engine::Scene::Get().Roots()) count(count, *root);
    return all;
  }
  // Leaves the hero in the fifth room with its boss dead and the door open, a quiet place where
  // tests can put bosses of their own.
  void ClearFirstBoss() {
    Begin(GameMode::eLevel);
    for (int room = 1; room <= 5; ++room) {
      GoOn();
      KillAll();
      ASSERT_TRUE(play.Until(120, [] { return Rooms().IsDoorOpen(); }));
    }
  }
};

TEST_F(Bosses, EndOnceHoweverManyPartsTheyHave) {
  ClearFirstBoss();
  EXPECT_EQ(State().GetKillBoss(), 1) << "the one of the fifth room";
  auto& task = LocalSave::mDailyTasks().tasks[0];
  for (int boss : {5001, 5004, 5014, 5018, 5027}) {
    SCOPED_TRACE(boss);
    // Gives the last celebration time to vanish, or it would be counted for the next boss.
    play.Frames(200);
    task = {.id = LocalSave::DailyTasks::BossesKilled};
    int all = State().GetKillBoss(), these = State().GetKillBoss(boss);
    auto& maps = GameLogic::Release()->MapCreatorCtrl();
    // A common monster stands beside the boss, and its death must not be celebrated or counted.
    maps.CreateEntityOneWorld({.entityid = 3001, .x = 3});
    maps.CreateEntityOneWorld({.entityid = boss});
    play.Frames(30);
    // A kill reaches those who are there now. What comes out of them needs another round, and as
    // long as somebody stands there must be no celebration.
    for (int wave = 0; wave < 10 && Monsters() > 0; ++wave) {
      EXPECT_EQ(Celebrated(), 0);
      Kill();
      play.Frames(1);
    }
    EXPECT_EQ(Celebrated(), 1);
    EXPECT_EQ(task.progress, 1);
    // One more, however many parts had to be killed.
    EXPECT_EQ(State().GetKillBoss(boss), these + 1);
    EXPECT_EQ(State().GetKillBoss(), all + 1);
  }
  Leave();
}

// Those that split left up to a hundred shots in the air, and the camera stayed with the hero. What was cleared in the
// air set the floor on fire.
TEST_F(Bosses, HurtNobodyAfterTheirEnd) {
  constexpr int kShots[] = {1018, 5039, 5040, 1042, 1019};
  ClearFirstBoss();
  for (int boss : {5001, 5004, 5014, 5018, 5019, 5027}) {
    SCOPED_TRACE(boss);
    play.Frames(200);
    // Hero and boss stand far apart, so the camera has a way to go that can be measured.
    Hero().SetPosition({0, 0, -8});
    GameLogic::Release()->MapCreatorCtrl().CreateEntityOneWorld({.entityid = boss, .y = 3});
    play.Frames(120);
    auto& shots = GameLogic::Release()->Bullet();
    for (int wave = 0; wave < 10 && Monsters() > 0; ++wave) {
      // The newest entity fires, which after the first round is one that came out of the boss.
      EntityBase* owner = GameLogic::Release()->Entity().GetEntities().back().get();
      for (int shot : kShots) GameLogic::CreateBullet(owner, shot, {0, 2, 4}, 0);
      EXPECT_GE(shots.Flying(), std::size(kShots));
      Kill();
      // After the last kill no frame passes, so the first look below sees the air at the very
      // moment of the end.
      if (Monsters() > 0) play.Frames(1);
    }
    const engine::Object& camera = CameraControlM::Instance()->GetObject();
    float before = camera.Position().z, furthest = before;
    for (int i = 0; i < 100; ++i) {
      EXPECT_EQ(shots.Flying(), 0u);
      play.Frames(1);
      // The camera may be on its way back by the last frame, so its furthest point is what counts.
      furthest = std::max(furthest, camera.Position().z);
    }
    EXPECT_GT(furthest, before + 0.5f) << "nobody looks there";
  }
  Leave();
}

// Whoever hears it rise knows when to dodge: it stops with the dip, and the blow comes after four silent
// frames or a few more.
TEST_F(Bosses, AreHeardBeforeTheyStrikeAndWhenTheyFall) {
  Begin(GameMode::eLevel);
  GoOn();
  GameLogic::Release()->MapCreatorCtrl().CreateEntityOneWorld({.entityid = 5001});
  play.Frames(5);
  EntityBase& boss = *GameLogic::Release()->Entity().GetEntities().back();
  // Being in the scene is not enough, since a source may be there without playing.
  auto heard = [](std::string_view name) {
    auto all = engine::Scene::Get().FindComponents<engine::AudioSource>();
    return std::any_of(all.begin(), all.end(),
                       [&](auto* one) { return one->GetObject().name == name && one->IsPlaying(); });
  };
  auto gathers = [&] { return heard("Sound/monster/gather"); };
  ASSERT_TRUE(play.Until(900, gathers));
  ASSERT_TRUE(play.Until(120, [&] { return !gathers(); }));
  EXPECT_TRUE(boss.m_AniCtrl->IsCurrentState("AttackPrev"));
  // Three frames of silence and then up to eight more: the blow falls between the fourth and the
  // eleventh frame after the sound has stopped.
  play.Frames(3);
  EXPECT_FALSE(heard("Sound/monster/crack"));
  EXPECT_TRUE(play.Until(8, [&] { return heard("Sound/monster/crack"); }));

  // A factor on the music: 1 leaves it as it is, and less makes it quieter.
  auto music = [] { return GameNode::BackgroundMusic->Get<engine::AudioSource>()->softened; };
  Kill();
  EXPECT_LT(music(), 0.3f);
  EXPECT_TRUE(heard("Sound/battlespecial/swells"));
  // While something holds the time, the music is back at full strength. Letting go brings the end
  // of the boss back, and the music is soft again.
  auto held = GameLogic::HoldTime();
  EXPECT_EQ(music(), 1);
  held.reset();
  play.Frames(40);
  EXPECT_LT(music(), 0.3f);
  EXPECT_FALSE(heard("Sound/dead/boss4200003")) << "it has not burst yet";
  // The burst comes between 40 and 50 frames after the kill, and with it the music returns.
  play.Frames(10);
  EXPECT_TRUE(heard("Sound/dead/boss4200003"));
  EXPECT_EQ(music(), 1);
  // A second boss is killed so that the run is left while the music is still soft.
  GameLogic::Release()->MapCreatorCtrl().CreateEntityOneWorld({.entityid = 5001});
  play.Frames(5);
  Kill();
  EXPECT_LT(music(), 0.3f);
  Leave();
  EXPECT_EQ(music(), 1) << "the menu's would stay so soft";
}

// It lay in walls, and came out of a body that still stood there.
TEST_F(Bosses, LeaveTheirLootWhereItCanBeTaken) {
  Begin(GameMode::eLevel);
  GoOn();
  auto loot = [] { return GameLogic::Release()->Mode().goodsParent->GetAllBelow<FoodBase>(); };
  const RoomMap& map = GameLogic::Map();
  auto& maps = GameLogic::Release()->MapCreatorCtrl();
  // Two opposite corners, where loot thrown in any direction would soonest end up in a wall.
  for (Cell corner : {Cell{0, 0}, Cell{map.Width() - 1, map.Height() - 1}}) {
    engine::Vec3 at = map.GetWorldPosition(corner);
    // The y of a new entity is the depth of the room, so it takes the z of the world position.
    maps.CreateEntityOneWorld({.entityid = 5002, .x = at.x, .y = at.z});
    play.Frames(5);
    EntityBase& boss = *GameLogic::Release()->Entity().GetEntities().back();
    GameLogic::SendHit_Body(&boss, &Hero(), -boss.m_EntityData->MaxHP * 2);
    ASSERT_TRUE(boss.GetIsDead());
    play.Frames(30);
    // This holds for the second corner too because the loot of the first has been absorbed.
    EXPECT_TRUE(loot().empty()) << "it has not burst yet";
    play.Frames(100);
    EXPECT_FALSE(loot().empty());
    for (FoodBase* one : loot()) {
      engine::Vec3 place = one->GetObject().Position();
      EXPECT_GE(map.ToOuterWall(place, {1, 0, 0}), 0);
      EXPECT_TRUE(map.IsEmpty(map.GetRoomXY(place)));
      one->AbsorbNow();
    }
  }
  Leave();
}

// What came out of a guard took hit points off the bar that it had never brought: the bar was gone before the boss.
TEST_F(Bosses, ShareTheirBarWithAllThatComesOutOfTheirGuards) {
  ClearFirstBoss();
  // Stands in for a boss that is still to come: its 1000 points must be left when the guards are
  // gone.
  State().AddBossMaxHP(1000);  // the boss
  for (int guard : {3008, 3009, 3019, 3020, 3058, 3059, 3061, 3073, 3089}) {
    SCOPED_TRACE(guard);
    GameLogic::Release()->MapCreatorCtrl().CreateEntityOneWorld({.entityid = guard});
    // A guard adds its own points to the bar. Whatever comes out of it has to add its share as
    // well, or killing it would pull the bar below 1000.
    EXPECT_GT(State().GetBossCurrentHP(), 1000);
    KillAll();
    EXPECT_EQ(State().GetBossCurrentHP(), 1000);
  }
  Leave();
}

TEST_F(Bosses, WaitOnAStageThatBearsTheirMark) {
  Begin(GameMode::eLevel);
  // Looked up anew on every call, as the stage belongs to the current room.
  auto stage = [] { return GameLogic::Release()->Mode().RoomGenerate()->GetRoomCtrl()->GetObject().Find("Stage"); };
  for (int room = 1; room <= 5; ++room) {
    GoOn();
    EXPECT_EQ(stage()->ActiveSelf(), room == 5);
    // The boss has to stay alive for the checks after the loop.
    if (room == 5) break;
    KillAll();
    ASSERT_TRUE(play.Until(120, [] { return Rooms().IsDoorOpen(); }));
  }
  ASSERT_TRUE(play.Until(300, [] { return State().GetBossHPPercent() > 0; }));
  play.Frames(200);
  EntityBase& boss = *GameLogic::Release()->Entity().GetEntities().at(0);
  auto* motion = stage()->Get<engine::StateMachine>();
  auto mark = engine::Resources::Get().Load<engine::Template>("Room/Mark/" + std::to_string(boss.ClassID));
  ASSERT_TRUE(mark);
  EXPECT_EQ(stage()->Find("Mark")->Get<engine::SpriteRenderer>()->sprite,
            mark->Original().Get<engine::SpriteRenderer>()->sprite);
  EXPECT_EQ(motion->CurrentState(), "Burn");
  // Six tenths of its points are taken, so 1000 would leave 400, and it must rage with less than
  // half left.
  GameLogic::SendHit_Body(&boss, &Hero(), -boss.m_EntityData->MaxHP * 6 / 10);
  play.Frames(5);
  EXPECT_EQ(motion->CurrentState(), "Rage");
  KillAll();
  EXPECT_EQ(motion->CurrentState(), "Fallen");
  Leave();
}

// Number 22 had 87 times as many hit points in the last chapter as in the first, and in the third nobody came at all.
TEST_F(Bosses, WantedOnesAreAsStrongForEverybody) {
  LocalSave::mStage().CurrentStage = 6;
  LocalSave::mWanted().Boss_Killed = ~0u;
  for (int boss : {0, 10, 22}) {
    // Three chapters put their hit points in here, and equal ones fall together, so a single entry
    // means that the chapter makes no difference.
    std::set<int64_t> health;
    for (int chapter : {1, 3, 6}) {
      SCOPED_TRACE(chapter);
      State().SetLevel_CurrentStage(chapter);
      BattleHub::Get().challenge = LocalSave::mWanted().Hunt(boss);
      Begin(GameMode::eLevel);
      GoOn();
      EntityBase* one = nullptr;
      for (auto& foe : GameLogic::Release()->Entity().GetEntities()) {
        // The boss numbers count from kFirst, and its guards are in the same list, so it is found
        // by its class.
        if (foe->ClassID == LocalSave::WantedData::kFirst + boss) one = foe.get();
      }
      ASSERT_TRUE(one);
      health.insert(one->m_EntityData->MaxHP);
      EXPECT_EQ(State().BossID, one->ClassID) << "the bar does not name its guards";
      Leave();
    }
    EXPECT_EQ(health.size(), 1u) << boss;
  }
}

TEST_F(Bosses, NobodyIsBeatenInTheEntrance) {
  BattleHub::Get().challenge = LocalSave::mWanted().Hunt(0);
  Begin(GameMode::eLevel);
  // Nobody stands in the entrance, but that must not pass for a boss that has been beaten.
  EXPECT_FALSE(PayRun()->killed);
  EXPECT_FALSE(LocalSave::mWanted().IsBeaten(0));
  Leave();
}

// What it has called fights on.
TEST_F(Bosses, AHuntIsWonWhenNobodyStands) {
  // In the first round the boss dies and the called one lives on, in the second both die. This
  // order matters: the hunt is still open for the second round because the first has not won it.
  for (bool alone : {false, true}) {
    ASSERT_TRUE(LocalSave::mWanted().Hunt(0));
    BattleHub::Get().challenge = true;
    Begin(GameMode::eLevel);
    GoOn();
    ASSERT_GT(Monsters(), 0);
    GameLogic::Release()->MapCreatorCtrl().CreateEntityOneWorld({.entityid = 3001, .x = 3});
    play.Frames(5);
    // A list of its own, so that deaths during the loop cannot change what is being walked
    // through.
    auto all = GameLogic::Release()->Entity().GetEntities();
    for (auto& one : all) {
      const bool boss = one && one->ClassID >= TableTool::kFirstBoss;
      if (one && (alone || boss)) GameLogic::SendHit_Body(one.get(), &Hero(), -1'000'000'000);
    }
    // The boss itself is counted in both rounds, even when the hunt is not yet won.
    EXPECT_GT(State().GetKillBoss(), 0);
    EXPECT_EQ(PayRun()->killed, alone);
    EXPECT_EQ(LocalSave::mWanted().IsBeaten(0), alone);
    Leave();
    // Switched off again, so that no later run starts as a hunt.
    BattleHub::Get().challenge = false;
  }
}

}  // namespace
