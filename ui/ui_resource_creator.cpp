/*
 * Builds scene objects from templates by path; the named makers are short forms of Get with a
 * fixed path and, for two of them, a component type.
 */
#include "ui/ui_resource_creator.h"

#include <stdexcept>

#include "core/game_tools.h"
#include "engine/template.h"
#include "media/resource_manager.h"
#include "ui/prop_one.h"
#include "ui/ui_line_ctrl.h"

namespace UIResourceCreator {

engine::Object& Get(std::string_view path, engine::Object* parent) {
  engine::Object* object = engine::MakeFrom(path);
  // Thrown here because the function returns a reference and so has no way to say "none".
  if (!object) throw std::runtime_error("there is no template \"" + std::string(path) + "\"");
  if (parent) GameTools::SetParentNormal(*object, *parent);
  return *object;
}

PropOneEquip* GetPropOneEquip(engine::Object* parent) {
  return Get<PropOneEquip>("UIPanel/CharUI/EquipPropOne", parent);
}
UILineCtrlOne* GetUILineOne(engine::Object* parent) { return Get<UILineCtrlOne>("UIPanel/ACommon/UILineOne", parent); }
engine::Object& GetEquipOne_UP(engine::Object* parent) { return Get("UIPanel/CharUI/Equip_Up", parent); }

}  // namespace UIResourceCreator
