/*
 * Holds the object tree and, for each kind of step, a flat list of the components that take part
 * in it. Join and Leave keep these lists in agreement with the index that each component stores,
 * and RunSteps walks one list and closes the gaps that Leave made meanwhile. A hook may add or end
 * components at any point, so the walks go by index, hold weak references or keep what they call.
 * Sweep carries out the destruction that was marked earlier.
 */
#include "engine/scene.h"

#include "engine/log.h"

namespace engine {

Scene::Scene() : root_(new Object) {
  root_->scene_ = this;
  root_->active_ = true;
}

Scene::~Scene() { Clear(); }
void Scene::Clear() {
  while (!root_->Children().empty()) DestroyNow(root_->Children().back().get());
}

void Scene::Message(std::string_view object, std::string_view method, const std::string& text) {
  Object* found = nullptr;
  auto search = [&](auto& self, const Object& at) -> void {
    for (auto& child : at.Children()) {
      // A doomed object is passed over, yet its children are still searched. Once something is
      // found neither test passes again, so the first match in tree order stays.
      if (!found && child->name == object && !child->Doomed()) found = child.get();
      if (!found) self(self, *child);
    }
  };
  search(search, *root_);
  if (!found) return;
  std::vector<Ref<Component>> all;
  for (auto& component : found->Components()) all.push_back(component.get());
  for (auto& component : all) {
    if (!component) continue;
    for (const MessageMethod& one : component->Class().Fields().methods) {
      // Tested again for each method, since the one called before may have ended the component.
      if (one.name != method || !component) continue;
      Keep<Component> keep(component);
      Guarded(component->Class().shortName + "::" + one.name, [&] { one.call(*keep, text); });
    }
  }
}

void Scene::Join(Component& component) {
  if (!component.firstRunDone_) firstRuns_.push_back(&component);
  if (component.class_->steps[kMotionStep]) unmoved_.push_back(&component);
  for (int kind = 0; kind < kStepKinds; ++kind) {
    if (!component.class_->steps[kind]) continue;
    component.steps_[kind] = int(steps_[kind].size());
    steps_[kind].push_back(&component);
  }
}

void Scene::Leave(Component& component) {
  for (int kind = 0; kind < kStepKinds; ++kind) {
    int place = std::exchange(component.steps_[kind], -1);
    if (place < 0) continue;
    auto& list = steps_[kind];
    // Moving the last entry here during a walk could put it behind the walker, and it would miss
    // its step.
    if (walking_[kind]) {
      list[size_t(place)] = nullptr;  // closed when the walk has ended
      continue;
    }
    // The last entry fills the gap: when B leaves A B C D, D moves to index 1 and stores 1. If the
    // leaving one is itself last, its index must stay -1.
    list[size_t(place)] = list.back();
    if (list[size_t(place)] != &component) list[size_t(place)]->steps_[kind] = place;
    list.pop_back();
  }
}

void Scene::RunFirstRuns() {
  // What a first run brings into the scene waits for the next call.
  size_t due = firstRuns_.size();
  for (size_t i = 0; i < due; ++i) {
    Component* component = firstRuns_[i].get();
    // An inactive component drops out of the list here; Join enters it again, as its first run is
    // still due.
    if (!component || !component->active_ || component->firstRunDone_) continue;
    component->firstRunDone_ = true;
    if (!component->class_->firstRun) continue;
    Keep<Component> keep(component);
    try {
      component->FirstRun();
    } catch (...) {
      ReportCurrentException(component->class_->shortName + "::FirstRun");
    }
  }
  firstRuns_.erase(firstRuns_.begin(), firstRuns_.begin() + long(due));
}

void Scene::RunSteps(Step kind) {
  static constexpr void (Component::*kSteps[])() = {&Component::FixedStep, &Component::FrameStep,
                                                    &Component::MotionStep, &Component::AfterFrameStep};
  static constexpr const char* kNames[] = {"::FixedStep", "::FrameStep", "::MotionStep", "::AfterFrameStep"};
  auto& list = steps_[kind];
  if (kind == kMotionStep) unmoved_.clear();
  walking_[kind] = true;
  size_t due = list.size();  // what joins meanwhile starts next time
  for (size_t i = 0; i < due; ++i) {
    Component* component = list[i];
    // The motion step does not wait for the first run; the other kinds do.
    if (!component || (!component->firstRunDone_ && kind != kMotionStep)) continue;
    Keep<Component> keep(component);
    try {
      (component->*kSteps[kind])();
    } catch (...) {
      ReportCurrentException(component->class_->shortName + kNames[kind]);
    }
  }
  walking_[kind] = false;
  // Moves the survivors together in their order, those that joined during the walk included, and
  // renews their indexes.
  size_t kept = 0;
  for (size_t i = 0; i < list.size(); ++i) {
    if (!list[i]) continue;
    list[i]->steps_[kind] = int(kept);
    list[kept++] = list[i];
  }
  list.resize(kept);
}

void Scene::MoveNewcomers() {
  // The size is read anew each time, so what a motion step brings in is moved in the same call.
  for (size_t i = 0; i < unmoved_.size(); ++i) {
    Keep<Component> component(unmoved_[i].get());
    if (component && component->active_) Guarded("MotionStep", [&] { component->MotionStep(); });
  }
  unmoved_.clear();
}

void Scene::Sweep() {
  while (!doomedComponents_.empty() || !doomedObjects_.empty()) {
    // Both lists are taken out first, so what is marked during destruction lands in fresh ones and
    // gets another round.
    auto components = std::exchange(doomedComponents_, {});
    auto objects = std::exchange(doomedObjects_, {});
    for (auto& ref : components) {
      Component* component = ref.get();
      if (component) component->GetObject().RemoveComponent(*component);
    }
    for (auto& ref : objects) DestroyNow(ref.get());
  }
}

}  // namespace engine
