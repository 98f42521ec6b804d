// Figures of the battle yard at work: the hero walks among 40 monsters, with 300 bullets in flight and 20 effects.
#include "app/driver.h"
#include "app/yard/battle_yard.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/object.h"
#include "engine/resources.h"
#include "figures/figures.h"
#include "tests/battle/allocations.h"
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

}  // namespace

void FightFigures() {
  EngineOptions options;
  options.content = Resources::UsualFolder();
  Driver play(options);
  play.Frames(2);
  BattleYard::Enter();
  play.Frames(30);
  play.Tap("Open");
  play.Frames(2);
  for (int i = 0; i < 6; ++i) play.Tap("Monsters");
  if (!GameLogic::Self()) return;
  for (int i = 0; i < 20; ++i)
    GameLogic::EffectGet("Effect/Fire")->SetPosition({float(i % 5) * 2 - 4, 0, float(i / 5)});
  play.Slide({360, 300}, {360, 390}, 5, false);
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
