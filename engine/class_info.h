// What the engine knows of a component class: its name, how one is made, which steps it writes, its public fields.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/fields.h"
#include "engine/service.h"

namespace engine {

class Component;

enum Step { kFixedStep, kFrameStep, kMotionStep, kAfterFrameStep, kStepKinds };

class ClassInfo {
 public:
  std::string name;       // with its namespaces
  std::string shortName;  // without
  Component* (*make)() = nullptr;
  bool steps[kStepKinds] = {};
  bool firstRun = false;
  bool draws = false;  // it is a Drawable

  const FieldList& Fields() const {
    if (!fields_) fields_ = list_();
    return *fields_;
  }

 private:
  template <class T>
  friend const ClassInfo& ClassOf();
  template <class T>
  friend T* Cast(Component* component);
  struct CastEntry {
    const void* to;
    ptrdiff_t offset;
    bool derives;
  };
  mutable std::vector<CastEntry> casts_;
  mutable const FieldList* fields_ = nullptr;
  const FieldList* (*list_)() = nullptr;
};

std::string ReadableName(const std::type_info& type);

// The one ClassInfo of T.
template <class T>
const ClassInfo& ClassOf();

// `component` as a T, or none. Also finds base classes and interfaces, without the price of a dynamic_cast.
template <class T>
T* Cast(Component* component);

// Component classes by the names that templates use. Rooms add theirs in one visible list each.
class Classes : public Service<Classes> {
 public:
  template <class T>
  void Add(std::string_view name = {}) {
    AddNamed(name, ClassOf<T>());
  }
  void AddNamed(std::string_view name, const ClassInfo& info);  // no name: the class's own, short and full
  const ClassInfo* Find(std::string_view name) const;           // none when unknown

 private:
  std::vector<std::pair<std::string, const ClassInfo*>> classes_;  // sorted
};

}  // namespace engine
