// Helpers for scene objects, interface rectangles and lists.
#pragma once

#include <string_view>
#include <vector>

#include "core/chance.h"
#include "engine/object.h"

namespace GameTools {

// Hangs it under `parent`: at its origin, unturned, at scale 1.
void SetParentNormal(engine::Object& child, engine::Object& parent);
// Hangs a rectangle on an edge of its parent; other objects stay as they are.
void SetLeft(engine::Object& object);
void SetLeftTop(engine::Object& object);
void SetTop(engine::Object& object);

// Takes each element out in turn and puts it back anywhere but last. The order of draws decides what drops.
template <class T>
void RandomSort(std::vector<T>& list) {
  for (size_t i = 0, count = list.size(); i < count; ++i) {
    T element = std::move(list[i]);
    list.erase(list.begin() + long(i));
    list.insert(list.begin() + GameLogic::Random(0, int(list.size())), std::move(element));
  }
}

// On everything below the object, but not on itself.
template <class T>
std::vector<T*> GetComponentsInChildrens(const engine::Object& object) {
  std::vector<T*> found = object.GetAllBelow<T>();
  std::erase_if(found, [&](T* component) { return &component->GetObject() == &object; });
  return found;
}

}  // namespace GameTools

namespace GameUtility {

// By name or path, in the object itself before its branches; none when there is no such child.
inline engine::Object* FindDeepChild(const engine::Object& root, std::string_view name) { return root.FindDeep(name); }
template <class T>
T* FindDeepChild(const engine::Object& root, std::string_view name) {
  engine::Object* found = root.FindDeep(name);
  return found ? found->Get<T>() : nullptr;
}
void AddChildToTarget(engine::Object& target, engine::Object& child);  // as SetParentNormal, and on the target's layer
inline void ChangeChildLayer(engine::Object& object, int layer) { object.SetLayerBelow(layer); }

}  // namespace GameUtility
