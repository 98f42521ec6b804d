/*
 * Hangs a particle effect on a strengthened body, turns trigger contacts into body hits and swaps
 * the texture of a mesh. The components share no state: each works on the entity or mesh that it
 * is given.
 */
#include "battle/monster_parts.h"

#include "battle/entity_base.h"
#include "battle/entity_manager.h"
#include "battle/game_logic.h"
#include "core/game_tools.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/particle_system.h"
#include "engine/physics.h"
#include "engine/resources.h"

// The entity must have a body. That is marked as strengthened even if no effect can be had and the
// result is null.
engine::Object* StrenghEffectCtrl::Show(EntityBase& entity) {
  entity.m_Body->SetStrengh();
  engine::Object* effect = GameLogic::EffectGet("Effect/Battle/effect_strengh");
  if (!effect) return nullptr;
  if (entity.m_Body->AnimatorBodyObj) GameTools::SetParentNormal(*effect, *entity.m_Body->AnimatorBodyObj);
  if (auto* control = effect->Get<StrenghEffectCtrl>()) control->InitMesh(entity);
  return effect;
}
void StrenghEffectCtrl::InitMesh(EntityBase& entity) {
  auto* particles = GetObject().GetBelow<engine::ParticleSystem>();
  if (particles && entity.m_Body) particles->EmitFromBody(entity.m_Body->Body.get());
}

void BossJumpHit5005::TriggerBegin(const engine::Contact& contact) {
  if (EntityBase* entity = EntityManager::GetEntityByChild(contact.object)) TriggerEnter(*entity);
}
void BossJumpHit5005::TriggerEnter(EntityBase& entity) {
  // args[0] is read below, so an empty list has to end here.
  if (!m_Entity || m_Entity->GetIsDead() || args.empty()) return;
  // A share of 1.5 and an attack of 200 give 300, sent as -300.
  int64_t damage = engine::ToLong(args[0] * float(m_Entity->m_EntityData->GetAttack(20)));
  GameLogic::SendHit_Body(&entity, m_Entity.get(), -damage);
}

void Entity3097BaseCtrl::SetTexture(const std::string& name) {
  auto texture = engine::Resources::Get().Load<engine::Texture>("Game/ModelsTexture/" + name);
  if (!mesh || !texture) return;
  // This comes first so that the new texture lands on a material of this mesh alone.
  mesh->OwnMaterial();
  mesh->SharedMaterial()->texture = std::move(texture);
}
void Entity3097BaseCtrl::Fields(engine::Fields& f) { f(FIELDS(mesh)); }
