// Makes the cells and marks that many windows show, under a parent or at the root of the scene.
#pragma once

#include <string_view>

#include "engine/object.h"

class PropOneEquip;
class UILineCtrlOne;

namespace UIResourceCreator {

engine::Object& Get(std::string_view path, engine::Object* parent = nullptr);  // throws when there is no such template
template <class T>
T* Get(std::string_view path, engine::Object* parent = nullptr) {
  return Get(path, parent).template Get<T>();
}

PropOneEquip* GetPropOneEquip(engine::Object* parent = nullptr);
UILineCtrlOne* GetUILineOne(engine::Object* parent = nullptr);
engine::Object& GetEquipOne_UP(engine::Object* parent = nullptr);

// Cells of rooms above: UIResourceCreator::Get<EquipOneCtrl>(UIResourceCreator::kEquip, parent)
inline constexpr const char* kEquip = "UIPanel/CharUI/EquipOne";             // EquipOneCtrl
inline constexpr const char* kBlackShopOne = "UIPanel/CharUI/BlackItemOne";  // BlackItemOnectrl
inline constexpr const char* kGuideNoMask = "UIPanel/GuideUI/guide_nomask";  // GuideNoMaskCtrl
inline constexpr const char* kEquipWear = "UIPanel/CharUI/equipwear";        // a word

}  // namespace UIResourceCreator
