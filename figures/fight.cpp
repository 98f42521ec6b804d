// Figures of a full fight (the hero walks among 40 monsters, with 300 bullets in flight and 20 effects), and of an
// ordinary room.
#include "app/driver.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/object.h"
#include "engine/resources.h"
#include "figures/figures.h"
#include "tests/battle/allocations.h"
#include "tests/harness/empty_room.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

using namespace engine;

namespace {

// The monsters fire until so many fly.
void Fire(size_t count) {
  constexpr int kBall = 1005;
  static float heading = 0;
  BulletManager& pool = GameLogic::Release()->Bullet();
  const EntityManager::List& monsters = GameLogic::Release()->Entity().GetEntities();
  for (size_t i = 0; pool.Flying() < count; ++i) {
    EntityBase* monster = monsters[i % monsters.size()].get();
    if (!monster) continue;
    heading += 37;
    BulletBase* bullet = GameLogic::CreateBullet(monster, kBall, With(monster->position(), Axis::Y, 0.5f), heading);
    if (bullet) bullet->SetTarget(GameLogic::Self());
  }
}

void Place(int monsters) {
  constexpr int kKinds[] = {3001, 3002, 3008, 3005, 3011, 3015};
  for (int i = 0; i < monsters; ++i) {
    GameLogic::Release()->MapCreatorCtrl().CreateEntity(
        {.entityid = kKinds[i % 6], .x = float(i % 7) * 1.4f - 4.2f, .y = 1 + float(i / 7)});
  }
}

}  // namespace

void FightFigures() {
  EngineOptions options;
  options.content = Resources::UsualFolder();
  Driver play(options);
  play.Frames(2);
  if (!BeginRun(play)) return;
  EnterEmptyRoom(play);

  play.Slide({360, 300}, {360, 390}, 5, false);  // who walks does not shoot: all stay alive
  Place(8);
  constexpr int kSecond = 60;
  double second = BestMs(10, [&] {
    for (int i = 0; i < kSecond; ++i) Fire(30), play.Frames(1);
  });
  Print("room_speedup", 1000 / second, "times life");

  Place(34);
  for (int i = 0; i < 20; ++i)
    GameLogic::EffectGet("Effect/Fire")->SetPosition({float(i % 5) * 2 - 4, 0, float(i / 5)});
  for (int i = 0; i < 120; ++i) Fire(300), play.Frames(1);

  constexpr int kFrames = 600;
  std::vector<double> times;
  std::vector<size_t> taken;
  for (int i = 0; i < kFrames; ++i) {
    size_t before = Allocations();
    times.push_back(BestMs(1, [&] { Fire(300), play.Frames(1); }));
    taken.push_back(Allocations() - before);
  }
  std::nth_element(taken.begin(), taken.begin() + kFrames / 2, taken.end());
  double sum = 0;
  for (double time : times) sum += time;
  Print("fight_frame_mean_ms", sum / kFrames, "ms");
  Print("fight_frame_worst_ms", *std::max_element(times.begin(), times.end()), "ms");
  Print("fight_allocations", double(taken[kFrames / 2]), "a frame");
}
