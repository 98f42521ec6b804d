// The one scene and the order of its steps. Engine::Frame (engine.h) calls them.
//
// Every phase walks over the components as they were when it began and skips what has died or was switched off since.
// An error that escapes a hook is logged as an exception and ends that call only.
#pragma once

#include <string_view>
#include <vector>

#include "engine/class_info.h"
#include "engine/log.h"
#include "engine/object.h"
#include "engine/service.h"

namespace engine {

class Scene : public Service<Scene> {
 public:
  Scene();
  ~Scene();
  void Clear();  // ends everything, while those are there on whom it relies

  const std::vector<Own<Object>>& Roots() const { return root_->Children(); }
  // Exact names, switched-off objects included. A path may begin at any object: "InGame/Tips" lies somewhere below
  // "UIRoot". The first match, depth first, or none.
  Object* Find(std::string_view nameOrPath) const { return root_->FindDeep(nameOrPath); }
  // The first live component of a type, and whether there are more.
  template <class T>
  T* FindComponent(bool* several = nullptr) const {
    auto all = root_->GetAllBelow<T>();
    std::erase_if(all, [](T* one) { return one->Doomed(); });
    if (several) *several = all.size() > 1;
    return all.empty() ? nullptr : all.front();
  }
  template <class T>
  std::vector<T*> FindComponents() const {
    return root_->GetAllBelow<T>();
  }
  // Calls `method` with `text` on every component that offers it, on the first object of that exact name.
  void Message(std::string_view object, std::string_view method, const std::string& text);

  // --- phases ---
  void RunFirstRuns();
  void RunSteps(Step kind);
  void MoveNewcomers();  // what was shown after the motion step is not seen as it rests, for one picture
  void Sweep();          // the destroy step, until nothing is marked
  template <class F>
  void ForEachActive(F&& call);  // every active component, in tree order; for app events

 private:
  friend class Object;
  friend class Component;
  friend Object& Clone(Object&, Object*);
  friend void Destroy(Object*);
  friend void Destroy(Component*);

  void Join(Component& component);   // became active
  void Leave(Component& component);  // no longer is

  Own<Object> root_;  // never seen from outside: its children are the scene's roots
  std::vector<Ref<Component>> firstRuns_;
  std::vector<Component*> steps_[kStepKinds];  // gaps are none and closed after each walk
  bool walking_[kStepKinds] = {};
  std::vector<Ref<Component>> unmoved_;  // joined since the last motion step began
  std::vector<Ref<Object>> doomedObjects_;
  std::vector<Ref<Component>> doomedComponents_;
};

template <class F>
void Scene::ForEachActive(F&& call) {
  std::vector<Ref<Component>> all;
  for (Component* component : root_->GetAllBelow<Component>(Object::Which::OnlyActive)) all.push_back(component);
  for (auto& component : all) {
    if (!component || !component->Active()) continue;
    Keep<Component> keep(component);
    Guarded(keep->Class().shortName, [&] { call(*keep); });
  }
}

}  // namespace engine
