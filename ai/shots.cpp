/*
 * Turns a monster's wish to shoot into bullets. Callers pick a start place with Muzzle, Above or
 * Away and a heading, and the bullets themselves come from GameLogic; Use goes through the
 * entity's weapon instead, and Brace only plays a sign of the coming shot. Body parts and weapons
 * are tested before use, so an entity without them shoots from its own position or not at all.
 */
#include "ai/shots.h"

#include "battle/entity_base.h"
#include "core/game_tools.h"
#include "core/heading.h"
#include "engine/state_machine.h"
#include "weapons/bullets/bullet_base.h"
#include "weapons/bullets/bullet_manager.h"

using engine::Object;
using engine::Vec3;

namespace ai {

Vec3 Muzzle(const EntityBase& entity) {
  return entity.m_Body && entity.m_Body->LeftBullet ? entity.m_Body->LeftBullet->Position() : entity.position();
}
Vec3 Above(const EntityBase& entity, float lift) { return entity.position() + Vec3{0, lift, 0}; }
Vec3 Away(float heading, float distance) { return Vyx::Util::Utils::GetDirection(heading) * distance; }

void Shoot(EntityBase& entity, int bullet, Vec3 from, float heading) {
  GameLogic::CreateBullet(&entity, bullet, from, heading);
}
void ShootAt(EntityBase& entity, int bullet, Vec3 from, EntityBase& target) {
  if (BulletBase* made = GameLogic::CreateBullet(&entity, bullet, from, 0)) made->SetTarget(&target);
}
void Ring(EntityBase& entity, int count, int bullet, Vec3 from, float first) {
  // Reckoned in floats, so seven bullets lie about 51.4 degrees apart; a count of 0 makes none and
  // never divides.
  for (int i = 0; i < count; ++i) Shoot(entity, bullet, from, first + float(i) * 360 / float(count));
}
void Drop(EntityBase& entity, int bullet, Vec3 place) {
  GameLogic::CreateSlopeBullet(&entity, bullet, place + Vec3{0, 20, 0}, place);
}
void RingAround(EntityBase& entity, int count, int bullet) {
  Object* from = entity.m_Body ? entity.m_Body->EffectMask.get() : nullptr;
  for (int i = 0; i < count; ++i) {
    float heading = float(i) * 360 / float(count);
    BulletBase* made = GameLogic::CreateBullet(&entity, bullet, from ? from->Position() : entity.position(), heading);
    if (made) made->GetObject().SetParent(&entity.GetObject());
  }
}
void Carry(EntityBase& entity, int bullet) {
  Object* hand = entity.m_Body ? entity.m_Body->LeftWeapon.get() : nullptr;
  // Without a hand no bullet is made, so none is left lying unattached.
  BulletBase* made = hand ? GameLogic::CreateBullet(&entity, bullet) : nullptr;
  if (!made) return;
  made->SetBulletAttribute(BulletTransmit(&entity, bullet, true));
  GameTools::SetParentNormal(made->GetObject(), *hand);
}

void Brace(EntityBase& entity) {
  Object* body = entity.m_Body ? entity.m_Body->Body.get() : nullptr;
  if (auto* squash = body ? body->Get<engine::StateMachine>() : nullptr) squash->Play("shoots_soon");
}

void Use(EntityBase& entity, int weapon) {
  entity.ChangeWeapon(weapon);
  // Asked after the change, since ChangeWeapon may have put another weapon there.
  if (entity.m_Weapon) entity.m_Weapon->Attack();
}

}  // namespace ai
