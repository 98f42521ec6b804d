/*
 * Makes each object from its template and, when a parent is given, lets SetParentNormal attach it.
 */
#include "battle/battle_resource_creator.h"

#include "core/game_tools.h"
#include "engine/resources.h"
#include "engine/template.h"

using engine::Object;

namespace BattleResourceCreator {
namespace {

Object* Make(std::string_view path, Object* parent) {
  Object* made = engine::MakeFrom(path, parent);
  if (made && parent) GameTools::SetParentNormal(*made, *parent);
  return made;
}

}  // namespace

Object* Get3097Base(Object* parent) {
  Object* base = Make("Effect/Monster/3097_base", parent);
  // Done after attaching, because that may move the object. Only the world height becomes 0; x and
  // z stay. Without a parent the template's own height is kept.
  if (base && parent) base->SetPosition(With(base->Position(), engine::Axis::Y, 0));
  return base;
}
Object* GetFootCircle(Object* parent) { return Make("Game/Player/FootCircle", parent); }
Object* GetFoodEquipEffect_Equip(Object* parent) { return Make("Game/Food/effect_equip", parent); }
Object* GetFoodEquipEffect_EquipExp(Object* parent) { return Make("Game/Food/effect_equipexp", parent); }

}  // namespace BattleResourceCreator
