/*
 * Swaps a room's monsters for a guest, keeps the hero alive and pictures the frame with the most
 * enemy shots. Come is called once a frame: it resets itself as a room begins, lets the next guest
 * in, heals, and then hands over to TakePeak and the film. The guest's id, its first frame and the
 * highest count so far carry over from frame to frame.
 */
#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "battle/release_manager.h"
#include "modes/map_creator.h"
#include "tools/runs/film.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

void Guests::Come(Driver& play, const TestPlayer::Room& room, int frame, Film& film) {
  EntityManager& all = GameLogic::Release()->Entity();
  if (frame <= 1) now = 0, most_ = 0;
  if (now == 0 && room.id > 1 && frame > 1 && next < ids.size() && !all.GetEntities().empty()) {
    // A copy from before the guest exists, so that the loop below removes the natives and not the
    // newcomer.
    auto natives = all.GetEntities();
    engine::Vec3 place = natives[0]->position();
    now = ids[next], next += step, since_ = frame, most_ = 0;
    GameLogic::Release()->MapCreatorCtrl().CreateEntityOneWorld({.entityid = now, .x = place.x, .y = place.z});
    for (auto& one : natives) all.Remove(*one);
  }
  EntityBase* hero = GameLogic::Self();
  auto heal = [](EntityBase& one) { one.m_EntityData->CurrentHP = one.m_EntityData->MaxHP; };
  if (hero && !hero->GetIsDead()) heal(*hero);
  // With lasts at 40, a guest who came at frame 2 is healed up to frame 2401. After that the list
  // is empty and it can die.
  for (auto& one : now > 0 && frame < since_ + lasts * 60 ? all.GetEntities() : EntityManager::List()) {
    if (one && !one->GetIsDead()) heal(*one);
  }
  if (peaks && (now > 0 || ids.empty())) {
    TakePeak(play, "peak_" + (now > 0 ? std::to_string(now) : "room" + std::to_string(room.id)) + ".png");
  }
  if (now > 0 && film.begin > 0) film.Take(play, frame - since_, std::to_string(now));
}

void Guests::TakePeak(Driver& play, const std::string& path) {
  constexpr float kSeen = 2;  // what just begins still hides the others
  size_t flying = 0;
  for (auto& bullet : GameLogic::Release()->Bullet().All()) {
    EntityBase* by = bullet && !bullet->Ended() ? bullet->GetEntity() : nullptr;
    if (!by || GameLogic::IsSameTeam(by, GameLogic::Self())) continue;
    flying += (bullet->GetObject().Position() - by->position()).Length() > kSeen;
  }
  // Only a higher count takes a new picture, which replaces the one at the same path; with no
  // shots there is none.
  if (flying <= most_) return;
  most_ = flying;
  Save(path, play.TakePicture());
}
