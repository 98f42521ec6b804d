#include "actors/model_utils.h"

#include "battle/body_mask.h"
#include "core/game_tools.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/template.h"
#include "media/resource_manager.h"

using engine::Object;
using engine::Template;

Object* Vyx::Util::ModelUtils::GenerateModel(std::string_view bodyPath, std::string_view weaponPath) {
  auto bodyTemplate = ResourceManager::Load<Template>(bodyPath);
  if (!bodyTemplate) return nullptr;
  Object& body = bodyTemplate->Instantiate();
  auto weaponTemplate = weaponPath.empty() ? nullptr : ResourceManager::Load<Template>(weaponPath);
  auto* rig = body.GetBelow<BodyMask>();
  if (!weaponTemplate || !rig || !rig->LeftWeapon) return &body;
  Object& weapon = weaponTemplate->Instantiate();
  GameTools::SetParentNormal(weapon, *rig->LeftWeapon);
  auto* drawn = weapon.GetBelow<engine::MeshRenderer>();
  if (drawn && drawn->SharedMaterial() && drawn->SharedMaterial()->Has("_Factor")) {
    drawn->OwnMaterial().SetFloat("_Factor", 0);  // no outline of its own
  }
  return &body;
}
