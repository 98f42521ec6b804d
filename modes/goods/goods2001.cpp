/*
 * Moves a blade to and fro between the place it had when SetEndPosition was called and the end
 * given there, and hurts a hero who touches it unless he flies.
 */
#include "modes/goods/goods2001.h"

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "engine/physics.h"
#include "tables/config.h"

void Goods2001::SetEndPosition(engine::Vec3 end) {
  startpos_ = GetObject().LocalPosition();
  endpos_ = end;
}

void Goods2001::UpdateProcess() {
  engine::Vec3 way = endpos_ - startpos_, at = GetObject().LocalPosition();
  if (way == engine::Vec3{}) return;
  // Measured from the end it has left, so it turns once it has gone the whole way, and a small
  // overshoot does not turn it again.
  if ((at - (returns_ ? endpos_ : startpos_)).Length() < way.Length()) {
    float step = speed * engine::Clock::Get().Delta() * (returns_ ? -1.f : 1.f);
    GetObject().SetLocalPosition(at + way.Normalized() * step);
  } else {
    returns_ = !returns_;
    if (trapEntity) trapEntity->SetLocalEuler({0, returns_ ? 180.f : 0.f, 0});
  }
}

void Goods2001::TriggerBegin(const engine::Contact& contact) {
  EntityBase* hero = GameLogic::Self();
  if (!hero || &contact.object != &hero->GetObject() || hero->GetFlying()) return;
  GameLogic::SendHit_Trap(hero, -GameConfig::MapGood().GetTrapHit());
}
