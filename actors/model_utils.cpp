/*
 * Builds a body from its template and hangs a weapon on its left hand, falling back to the body
 * alone when the weapon cannot be made or held.
 */
#include "actors/model_utils.h"

#include "battle/body_mask.h"
#include "core/game_tools.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/template.h"

using engine::Object;

Object* Vyx::Util::ModelUtils::GenerateModel(std::string_view bodyPath, std::string_view weaponPath) {
  Object* body = engine::MakeFrom(bodyPath);
  auto* rig = body && !weaponPath.empty() ? body->GetBelow<BodyMask>() : nullptr;
  // Without a hand the weapon is never made, so none is left over.
  Object* weapon = rig && rig->LeftWeapon ? engine::MakeFrom(weaponPath) : nullptr;
  if (!weapon) return body;
  GameTools::SetParentNormal(*weapon, *rig->LeftWeapon);
  auto* drawn = weapon->GetBelow<engine::MeshRenderer>();
  if (drawn && drawn->SharedMaterial() && drawn->SharedMaterial()->Has("_Factor")) {
    drawn->OwnMaterial().SetFloat("_Factor", 0);  // no outline of its own
  }
  return body;
}
