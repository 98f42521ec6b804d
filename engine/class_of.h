// How a ClassInfo is made; the end of object.h.
#pragma once

#include "engine/object.h"

namespace engine {

// Builds the single ClassInfo of a component class from its type at compile time and answers casts
// from a cache kept in it. ClassOf fills in names, maker and steps on first use, but leaves the
// field list to a function that runs when Fields() is first asked. Cast goes by the component's
// own Class(), so what it learns from one object serves the others of that class.
class Drawable;

namespace detail {
// A hook that T does not write still belongs to Component.
template <class T, class M>
constexpr bool Writes(M) {
  // An inherited member's pointer has the type of the class that declares it, so a hook written by
  // a base between T and Component counts as well.
  return !std::is_same_v<M, void (Component::*)()>;
}
template <class T>
void ListFields(FieldList& list) {
  // Fields are listed by a live sample, so a class that cannot be made without arguments gets an
  // empty list.
  if constexpr (std::is_default_constructible_v<T>) {
    Keep<T> sample(new T);
    Fields fields(static_cast<Component*>(sample.get()), list);
    sample->Fields(fields);
  }
}
}  // namespace detail

template <class T>
const ClassInfo& ClassOf() {
  static const ClassInfo& info = []() -> const ClassInfo& {
    auto* made = new ClassInfo;
    made->name = ReadableName(typeid(T));
    // Without a colon rfind gives npos, and adding 1 wraps to 0: the whole name stays.
    made->shortName = made->name.substr(made->name.rfind(':') + 1);
    if constexpr (std::is_default_constructible_v<T>) made->make = []() -> Component* { return new T; };
    made->steps[kFixedStep] = detail::Writes<T>(&T::FixedStep);
    made->steps[kFrameStep] = detail::Writes<T>(&T::FrameStep);
    made->steps[kMotionStep] = detail::Writes<T>(&T::MotionStep);
    made->steps[kAfterFrameStep] = detail::Writes<T>(&T::AfterFrameStep);
    made->firstRun = detail::Writes<T>(&T::FirstRun);
    made->draws = std::is_base_of_v<Drawable, T>;
    made->list_ = [] {
      auto* list = new FieldList;
      detail::ListFields<T>(*list);
      return static_cast<const FieldList*>(list);
    };
    return *made;
  }();
  return info;
}

template <class T>
T* Cast(Component* component) {
  // Its address stands for T; the value does not matter.
  static const char key = 0;
  const ClassInfo& info = component->Class();
  for (const ClassInfo::CastEntry& entry : info.casts_) {
    if (entry.to != &key) continue;
    return entry.derives ? reinterpret_cast<T*>(reinterpret_cast<char*>(component) + entry.offset) : nullptr;
  }
  T* found = dynamic_cast<T*>(component);
  ptrdiff_t offset = found ? reinterpret_cast<char*>(found) - reinterpret_cast<char*>(component) : 0;
  // Failures are remembered too, so a repeated miss costs no dynamic_cast either.
  info.casts_.push_back({&key, offset, found != nullptr});
  return found;
}

}  // namespace engine
