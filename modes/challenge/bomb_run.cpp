/*
 * Holds the bombs of two challenges. BombRun follows the hero and the other fighters frame by
 * frame and lays a bomb under each one that stands still long enough, with a light and a progress
 * bar for the hero. BombRain drops a batch from above: Choose picks the cells so that one open
 * cell stays out of all blasts, and Throw turns them into falling bombs.
 */
#include "modes/challenge/bomb_run.h"

#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "core/chance.h"
#include "core/game_node.h"
#include "core/heading.h"
#include "core/updater.h"
#include "engine/template.h"
#include "maps/room_map.h"
#include "ui/progress_ctrl.h"
#include "weapons/bullets/area_bullets.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Vec3;
using Vyx::Util::Updater;

// --- laid ---

BombRun::BombRun(float seconds) : updatetime_(seconds) {
  undo_.EachFrame({this, &BombRun::Update});
  groundlight_ = engine::MakeFrom("Game/BombRun/groundlight", GameNode::m_Battle);
  progress_ = engine::MakeFrom("Game/BombRun/bomb_progress", GameNode::m_InGame);
  for (auto& shown : {groundlight_, progress_}) {
    if (!shown) continue;
    shown->SetActive(false);
    // Hidden until Step needs them, and destroyed through undo_, where the frame update is
    // registered too.
    undo_.Add(*shown, [object = shown.get()] { Destroy(object); });
  }
}

void BombRun::Update(float) {
  if (!GameLogic::Release()) return;
  // Has to come before the steps, which use the entity and its MoveCtrl without asking.
  std::erase_if(layers_, [](const Layer& layer) { return !layer.entity || layer.entity->GetIsDead(); });
  auto add = [this](EntityBase* entity) {
    // Also true for those that cannot take part: the dead, and whoever has no control for moving
    // or attacking. The search keeps the hero from getting a second layer if the list holds him as
    // well.
    bool known = !entity || entity->GetIsDead() || !entity->m_MoveCtrl || !entity->m_AttackCtrl ||
                 std::any_of(layers_.begin(), layers_.end(), [&](const Layer& one) { return one.entity == entity; });
    if (!known) layers_.push_back({entity});
  };
  add(GameLogic::Self());
  for (const auto& entity : GameLogic::Release()->Entity().GetEntities()) add(entity.get());
  for (Layer& layer : layers_) Step(layer);
}

void BombRun::Step(Layer& layer) {
  EntityBase& entity = *layer.entity;
  RoomMap& map = GameLogic::Map();
  // From world to cell and back, so that bomb, light and bar sit on the grid and not at the
  // entity's exact place.
  Vec3 bombpos = map.GetWorldPosition(map.GetRoomXY(entity.position()));
  float now = Updater::AliveTime();
  bool moves = entity.m_MoveCtrl->GetMoving(), hero = &entity == GameLogic::Self();
  // Standing is still the last frame's answer here, so the clock starts in the frame of the stop.
  // Whoever has not moved yet never counts as standing, and no bomb comes before a first step.
  if (!moves && !layer.stands) layer.starttime = now;
  layer.moved |= moves;
  layer.stands = layer.moved && !moves;
  bool empty = map.BombRun().BombRun_is_empty(entity.position());
  // An occupied cell keeps resetting the clock, so the full time runs from the moment it is free.
  if (layer.stands && !empty) layer.starttime = now;
  float part = layer.stands && empty ? std::clamp((now - layer.starttime) / updatetime_, 0.f, 1.f) : 0;
  if (hero && groundlight_) {
    groundlight_->SetActive(true);
    groundlight_->SetPosition(bombpos);
  }
  if (hero) ShowProgress(bombpos, part);
  if (part < 1) return;
  // With 2 seconds and a stop at 10, the part is 0.5 at 11 and the bomb falls due at 12. Moving
  // the start on by 2 keeps the next frame from laying another.
  layer.starttime += updatetime_;
  constexpr int kBomb = 3033, kAttack = 20;
  if (BulletBase* bomb = GameLogic::CreateBullet(nullptr, kBomb, bombpos, 0)) {
    bomb->SetTarget(nullptr);
    bomb->mBulletTransmit.SetAttack(kAttack);
  }
}

void BombRun::ShowProgress(Vec3 place, float part) {
  if (!progress_) return;
  progress_->SetActive(part > 0);
  if (part <= 0) return;
  constexpr float kBelow = 50;
  progress_->SetPosition(Vyx::Util::Utils::World2Screen(place) - Vec3{0, kBelow, 0});
  if (auto* bar = progress_->Get<ProgressCtrl>()) bar->SetValue(part);
}

// --- falling ---

namespace {

// Along its row and column, as far as the first wall.
void MarkBlast(CellGrid<int>& room, Cell bomb) {
  for (Cell way : {Cell{-1, 0}, Cell{1, 0}, Cell{0, -1}, Cell{0, 1}}) {
    // 0 is open and 1 is hit; anything above 1 is a wall and ends the way. Cells already hit are
    // passed through.
    for (Cell at = bomb; room.Has(at) && room[at] <= 1; at = at + way) room[at] = 1;
  }
}

}  // namespace

// May return fewer cells than asked, even none. In an open room of 2 by 2 one bomb leaves just the
// opposite corner, and any second bomb would reach it, so the answer is one cell.
std::vector<Cell> BombRain::Choose(const CellGrid<int>& room, int count) {
  constexpr int kDraws = 200;
  CellGrid<int> blasts = room;  // of those that are chosen
  std::vector<Cell> chosen;
  auto fits = [&](Cell c) {
    // Asks the room as it was, not the blasts, so a bomb may lie in the reach of another.
    if (room[c] != 0 || std::find(chosen.begin(), chosen.end(), c) != chosen.end()) return false;
    CellGrid<int> after = blasts;
    MarkBlast(after, c);
    bool left = false;
    after.ForEach([&](Cell one) { left |= after[one] == 0; });
    return left;
  };
  while (int(chosen.size()) < count) {
    std::optional<Cell> found;
    for (int i = 0; i < kDraws && !found; ++i) {
      int x = GameLogic::Random(0, room.Width()), y = GameLogic::Random(0, room.Height());
      if (fits({x, y})) found = Cell{x, y};
    }
    // Random draws can miss the few cells that still fit, so the whole room is searched in order
    // before giving up.
    if (!found) {
      room.ForEach([&](Cell c) {
        if (!found && fits(c)) found = c;
      });
    }
    if (!found) break;
    chosen.push_back(*found);
    MarkBlast(blasts, *found);
  }
  return chosen;
}

void BombRain::Throw(float percent) {
  constexpr int kBomb = 3034;
  constexpr float kHeight = 21, kOfTheHero = 0.35f;
  EntityBase* hero = GameLogic::Self();
  if (!hero) return;
  // At 0 the draw is between 5 and 8 bombs, at 1 between 20 and 32.
  float many = percent * 3 + 1;
  // Rounded up: a maximum of 101 gives 35.35 and so an attack of 36.
  auto attack = int64_t(std::ceil(float(hero->m_EntityData->MaxHP) * kOfTheHero));
  for (Cell cell : Choose(GameLogic::Map().GetRects(), int(GameLogic::Random(5 * many, 8 * many)))) {
    Vec3 place = GameLogic::Map().GetWorldPosition(cell);
    auto* bomb =
        dynamic_cast<BulletBombDodge*>(GameLogic::CreateBullet(nullptr, kBomb, place + Vec3{0, kHeight, 0}, 0));
    if (!bomb) return;
    bomb->SetEndPos(place);
    bomb->SetTarget(nullptr);
    bomb->mBulletTransmit.SetAttack(attack);
  }
}
