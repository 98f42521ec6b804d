// Blows that come down or out of the floor, and seeds from which somebody grows: in rooms with stones.
#include "ai/shots.h"
#include "engine/collider.h"
#include "engine/graphics/particle_system.h"
#include "engine/scene.h"
#include "maps/room_map.h"
#include "modes/map_creator.h"
#include "save/stage.h"
#include "tables/config.h"
#include "tests/ai/arena.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"
#include "weapons/red_lines.h"

using namespace engine;

namespace {

struct Blows : Arena {
  // What stops shots, on all sides of a place but the far one.
  void Stones(Vec3 place) {
    for (Vec3 way : {Vec3{1, 0, 0}, Vec3{-1, 0, 0}, Vec3{0, 0, -1.23f}}) {
      Object& stone = Object::Make("stone", GameNode::m_Room);
      stone.SetLayer(LayerManager::Get().Bullet2Map);
      stone.SetPosition(place + way + Vec3{0, 0.5f, 0});
      stone.Add<BoxCollider>().SetSize({1, 2, 1.23f});
    }
  }
};

// Nine in ten of those who stood between stones were spared.
TEST_F(Blows, HurtWhoStandsBetweenStones) {
  Vec3 place{0, 0, -4};
  Stones(place);
  for (int id : {1003, 1009, 1021, 1037, 1057, 1072, 1083, 5045, 5054, 5057, 5060, 5106, 5126}) {
    EntityBase& monster = Monster(3016, {0, 0, 4});
    monster.m_EntityData->ExcuteAttributes("Attack + 100");
    Hero().SetPosition(place);
    bool thrown = id == 1003 || id == 1009 || id == 1057 || id == 1072 || id == 5057 || id == 5060;
    Vec3 from = thrown ? monster.position() + Vec3{0, 1, 0} : place;
    BulletBase* blow = GameLogic::CreateBullet(&monster, id, from, 180, false);
    ASSERT_TRUE(blow) << id;
    if (thrown) blow->SetTarget(&Hero(), 0);
    int64_t lost = 0;
    for (int frame = 0; frame < 200; ++frame) {
      Frames(1);
      Hero().SetPosition(place);
      lost += Hero().m_EntityData->MaxHP - Hero().m_EntityData->CurrentHP;
    }
    EXPECT_GT(lost, 0) << id;
    Clear();
  }
}

// Embers burnt whoever came once, and whoever had touched the hero went on hurting it after it had left by a pad.
TEST_F(Blows, FloorsHurtForAsLongAsOneStandsThere) {
  MapCreator& maps = GameLogic::Release()->MapCreatorCtrl();
  auto lost = [&](int frames) {
    Hero().m_EntityData->CurrentHP = Hero().m_EntityData->MaxHP;
    play.Frames(frames);
    return double(Hero().m_EntityData->MaxHP - Hero().m_EntityData->CurrentHP) / double(Hero().m_EntityData->MaxHP);
  };
  Cell cell{5, 5};
  ASSERT_TRUE(maps.CreateGoodExtra(1002, cell.x, cell.y));
  Hero().SetPosition(GameLogic::Map().GetWorldPosition(cell));
  EXPECT_NEAR(lost(155), 6 * 0.02, 0.001) << "at once, and each half second";
  Hero().SetPosition(GameLogic::Map().GetWorldPosition({5, 9}));
  play.Frames(30);
  EXPECT_EQ(lost(60), 0);

  for (Cell pad : {Cell{1, 2}, Cell{9, 14}}) ASSERT_TRUE(maps.CreateGoodExtra(1151, pad.x, pad.y));
  Vec3 from = GameLogic::Map().GetWorldPosition({1, 2}), to = GameLogic::Map().GetWorldPosition({9, 14});
  EntityBase& monster = Monster(3016, from + Vec3{0.5f, 0, 0});  // never moves
  monster.m_EntityData->ExcuteAttributes("BodyHit + 50");
  Hero().SetPosition(from + Vec3{1, 0, 0});
  EXPECT_GT(lost(10), 0);
  Hero().SetPosition(from);
  play.Slide({360, 1000}, {460, 1000}, 60, false);  // it went on walking while it was hidden, and out of the room
  play.Frames(30);
  play.LetGo();
  EXPECT_LT((Hero().position() - to).Length(), 0.1f);
  EXPECT_FALSE(monster.GetIsDead());
  EXPECT_EQ(lost(200), 0);
}

// They took 300 from heroes of two million.
TEST_F(Blows, VentsAndTurningArmsHurtInEveryChapter) {
  MapCreator& maps = GameLogic::Release()->MapCreatorCtrl();
  LocalSave::mStage().CurrentStage = 6;
  for (int chapter : {1, 6}) {
    BattleModuleData::Get().SetLevel_CurrentStage(chapter);
    GameConfig::MapGood().Init();
    const int64_t spikes = GameConfig::MapGood().GetTrapHit(), least = 300;
    for (auto [good, frames] : {std::pair(1003, 300), {1005, 200}}) {
      SCOPED_TRACE(good);
      Hero().m_EntityData->MaxHP = Hero().m_EntityData->CurrentHP = 10'000'000;
      Object* made = maps.CreateGoodExtra(good, 5, 5);
      ASSERT_TRUE(made);
      Hero().SetPosition(GameLogic::Map().GetWorldPosition({5, good == 1003 ? 5 : 6}));
      int64_t lost = 0;
      for (int i = 0; i < frames && !lost; ++i) {
        play.Frames(1);
        lost = Hero().m_EntityData->MaxHP - Hero().m_EntityData->CurrentHP;
      }
      EXPECT_EQ(lost, std::max(least, spikes / 2));
      Destroy(made);
      Clear();
    }
    EXPECT_EQ(spikes / 2 > 50'000, chapter == 6);
  }
}

// The second bomb began with the fire of the first: it burnt the whole column before anything was seen. And bombs that
// nobody had laid made no explosion.
TEST_F(Blows, BombsHurtWhereTheirFireIs) {
  auto explosions = [] {
    int found = 0;
    for (auto* one : Scene::Get().FindComponents<ParticleSystem>()) {
      bool explosion = false;
      for (Object* of = &one->GetObject(); of; of = of->Parent()) explosion |= of->name.ends_with("Explosion");
      found += explosion && one->Active();
    }
    return found;
  };
  int struck[2] = {};
  for (int& frame : struck) {
    BulletBase* bomb = GameLogic::CreateBullet(nullptr, 3033, Hero().position() + Vec3{0, 0, 4.5f}, 0);
    ASSERT_TRUE(bomb);
    bomb->SetTarget(nullptr);
    bomb->mBulletTransmit.SetAttack(20);
    int seen = 0;
    for (int i = 1; i < 120; ++i) {
      Frames(1);
      if (!frame && Hero().m_EntityData->CurrentHP < Hero().m_EntityData->MaxHP) frame = i;
      seen = std::max(seen, explosions());
    }
    EXPECT_GT(seen, 0);
    EXPECT_GT(frame, 75) << "it bursts after 60, and its fire has a way to go";
  }
  EXPECT_EQ(struck[0], struck[1]);
}

// Where monsters are hidden, what had once flown far away was never seen again.
TEST_F(Blows, ShotsThatWereHiddenAreSeenInTheirNextFlight) {
  auto rules = MakeOwn<battle::Challenge>();
  rules->rules.MonsterHide = true, rules->rules.MonsterHideRange = 4;
  BattleModuleData::Get().SetChallenge(std::move(rules));
  EntityBase& monster = Monster(3016, {0, 0, 6});
  BulletBase* far = GameLogic::CreateBullet(&monster, 1001, {4, 1, 6}, 90);
  Frames(2);
  EXPECT_EQ(far->GetObject().Layer(), LayerManager::Get().Hide);
  far->DeInit();
  BulletBase* near = GameLogic::CreateBullet(&monster, 1001, Hero().position() + Vec3{0, 1, 3}, 90);
  EXPECT_EQ(near, far);
  Frames(2);
  EXPECT_EQ(near->GetObject().Layer(), LayerManager::Get().Bullet);
}

// In a boss's room they looked like one for up to twelve seconds.
TEST_F(Blows, PartsOfABossDriftApart) {
  EntityBase* parts[] = {&Monster(3061), &Monster(3061)};
  for (EntityBase* part : parts) {
    part->SetEntityDivide(true);
    EXPECT_EQ(part->Type(), EntityType::Boss);
  }
  int together = 0;
  for (int frame = 0; frame < 90; ++frame) {
    Frames(1);
    together += (parts[0]->position() - parts[1]->position()).Length() < 0.3f;
  }
  EXPECT_LT(together, 25);
}

// All who chased the hero ended on one spot, and five looked like one.
TEST_F(Blows, WalkersKeepHalfACellBetweenThem) {
  for (int kind : {3075, 3086, 3001, 3018}) {
    std::vector<EntityBase*> walkers;
    for (int i = 0; i < 5; ++i) walkers.push_back(&Monster(kind, {0.2f * float(i), 0, 3}));
    Frames(150);
    int close = 0, all = 0;
    for (int frame = 0; frame < 300; ++frame) {
      Frames(1);
      for (size_t a = 0; a < walkers.size(); ++a) {
        for (size_t b = 0; b < a; ++b, ++all) {
          close += (walkers[a]->position() - walkers[b]->position()).Length() < 0.5f;
        }
      }
    }
    EXPECT_LT(close * 20, all) << kind;
    Clear();
  }
}

// Who stood at a wall shot through it: the wall behind the shot turned it round.
TEST_F(Blows, ShotsThatBounceStayInTheRoom) {
  constexpr int kBounces = 5038;
  auto& monster = Monster(5018);
  const RoomMap& map = GameLogic::Map();
  for (int side : {0, map.Width() - 1}) {
    Vec3 at = map.GetWorldPosition(Cell{side, map.Height() / 2});
    at += Vec3{side ? 0.35f : -0.35f, 1, 0};
    for (int eighth = 0; eighth < 8; ++eighth) ai::Shoot(monster, kBounces, at, 45 * float(eighth));
    float least = 0;
    for (int frame = 0; frame < 120; ++frame) {
      Frames(1);
      for (auto& bullet : GameLogic::Release()->Bullet().All()) {
        if (bullet && !bullet->Ended()) least = std::min(least, map.ToOuterWall(bullet->GetObject().Position(), {}));
      }
    }
    EXPECT_GT(least, -1) << side;
  }
}

TEST_F(Blows, LinesShowWhereLightningWillRun) {
  constexpr int kLightning = 1083, kColumns = 7;
  Monster(5038);
  int shown = 0, struck = 0;
  for (int frame = 1; frame < 3000 && !struck; ++frame) {
    Frames(1);
    int lines = 0;
    for (auto* line : Scene::Get().FindComponents<BulletRedLineCtrl>()) lines += line->GetObject().Active();
    shown = lines < kColumns ? 0 : shown ? shown : frame;
    for (auto& bullet : GameLogic::Release()->Bullet().All()) {
      if (bullet && !bullet->Ended() && bullet->BulletID == kLightning) struck = frame;
    }
  }
  ASSERT_GT(shown, 0);
  EXPECT_GE(struck - shown, 42);
}

// For months nobody came: what they shot was no seed.
TEST_F(Blows, SummonersSummon) {
  for (auto [summoner, summoned] : {std::pair{3100, 3074}, {5024, 3003}, {5025, 3005}}) {
    Monster(summoner);
    auto come = [&, id = summoned] {
      for (auto& one : All().GetEntities()) {
        if (one && one->ClassID == id) return true;
      }
      return false;
    };
    for (int second = 0; second < 60 && !come(); ++second) Frames(60);
    EXPECT_TRUE(come()) << summoner;
    Clear();
  }
}

// Each stun between the call and its shot counted as somebody who lives: after three nobody came any more.
TEST_F(Blows, StunsTakeNoSummonsAway) {
  auto& summoner = Monster(3100);
  int last = 0;
  for (int frame = 0; frame < 9000; ++frame) {
    if (frame % 137 == 0) summoner.m_EntityData->UpdateDizzy(1);
    if (frame % 137 == 30) summoner.m_EntityData->UpdateDizzy(-1);
    Frames(1);
    auto there = All().GetEntities();
    for (auto& one : there) {
      if (one && one->ClassID == 3074) All().Remove(*one), last = frame;
    }
  }
  EXPECT_GT(last, 6000);
}

}  // namespace
