// Figures of a full fight (the hero walks among 40 monsters, with 300 bullets in flight and 20 effects), and of an
// ordinary room.
#include <numeric>

#include "app/driver.h"
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "engine/graphics/graphics.h"
#include "engine/object.h"
#include "engine/resources.h"
#include "figures/figures.h"
#include "player/empty_room.h"
#include "props/allocations.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

using namespace engine;

namespace {

// The monsters fire until so many fly.
void Fire(size_t count, float& heading) {
  constexpr int kBall = 1005;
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

struct Fight {
  double second = 1e9;         // of the ordinary room, in ms
  std::vector<double> frames;  // of the full one
  std::vector<size_t> allocations;
};

void Fill(Driver& play, float& heading) {
  for (int i = 0; i < 20; ++i)
    GameLogic::EffectGet("Effect/Fire")->SetPosition({float(i % 5) * 2 - 4, 0, float(i / 5)});
  for (int i = 0; i < 120; ++i) Fire(300, heading), play.Frames(1);
}

Fight Play() {
  constexpr int kSecond = 60, kFrames = 600;
  Driver play({Resources::UsualFolder(), {}, false});
  play.Frames(2);
  Fight fight;
  if (!BeginRun(play)) return fight;
  EnterEmptyRoom(play);

  float heading = 0;
  play.Slide({360, 300}, {360, 390}, 5, false);  // who walks does not shoot: all stay alive
  Place(8);
  fight.second = BestMs(10, [&] {
    for (int i = 0; i < kSecond; ++i) Fire(30, heading), play.Frames(1);
  });

  Place(34);
  Fill(play, heading);
  for (int i = 0; i < kFrames; ++i) {
    size_t before = Allocations();
    fight.frames.push_back(BestMs(1, [&] { Fire(300, heading), play.Frames(1); }));
    fight.allocations.push_back(Allocations() - before);
  }
  return fight;
}

// With its map and the whole interface, as a player comes to it.
void PrintPicture() {
  constexpr int kPictures = 30;
  Driver play({Resources::UsualFolder(), {}, false, 720, 1280});
  play.Frames(60);
  if (!play.BeginRun()) throw std::logic_error("no way to play");
  play.Until(600, [] { return GameLogic::Release()->Game().roomState == RoomState::Runing; });
  EnterEmptyRoom(play);
  float heading = 0;
  play.Slide({360, 300}, {360, 390}, 5, false);
  Place(40);
  Fill(play, heading);
  Graphics::Figures worst;
  double best = 1e9;
  for (int i = 0; i < kPictures; ++i) {
    Fire(300, heading), play.Frames(1);
    if (play.TakePicture().pixels.empty()) return;  // no driver
    const Graphics::Figures& now = Graphics::Get().LastPicture();
    worst.drawCalls = std::max(worst.drawCalls, now.drawCalls);
    best = std::min(best, now.prepareMs);
  }
  Print("fight_prepare_ms", best, "ms");
  Print("fight_draw_calls", worst.drawCalls, "calls");
}

}  // namespace

// The same fight some times over. What disturbs the machine slows another frame each time; what is slow stays slow.
void FightFigures() {
  constexpr int kRounds = 5;
  Fight best = Play();
  if (best.frames.empty()) return;
  for (int round = 1; round < kRounds; ++round) {
    Fight again = Play();
    best.second = std::min(best.second, again.second);
    std::ranges::transform(best.frames, again.frames, best.frames.begin(), std::ranges::min);
  }
  Print("room_speedup", 1000 / best.second, "times life");
  Print("fight_frame_mean_ms",
        std::accumulate(best.frames.begin(), best.frames.end(), 0.0) / double(best.frames.size()), "ms");
  Print("fight_frame_worst_ms", std::ranges::max(best.frames), "ms");
  std::ranges::nth_element(best.allocations, best.allocations.begin() + best.allocations.size() / 2);
  Print("fight_allocations", double(best.allocations[best.allocations.size() / 2]), "a frame");
  PrintPicture();
}
