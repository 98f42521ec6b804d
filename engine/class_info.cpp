/*
 * Keeps component classes in a vector sorted by name, so that both adding and finding are binary
 * searches. An entry only points to its ClassInfo, which must therefore outlive the registry.
 */
#include "engine/class_info.h"

#include <cxxabi.h>

#include <cstdlib>

namespace engine {

std::string ReadableName(const std::type_info& type) {
  int fault = 0;
  char* text = abi::__cxa_demangle(type.name(), nullptr, nullptr, &fault);
  // On a fault the raw name serves instead; `text` is null then, which free accepts.
  std::string name = fault ? type.name() : text;
  std::free(text);
  return name;
}

void Classes::AddNamed(std::string_view name, const ClassInfo& info) {
  auto insert = [&](std::string_view key) {
    auto place = std::lower_bound(classes_.begin(), classes_.end(), key,
                                  [](auto& entry, std::string_view wanted) { return entry.first < wanted; });
    // The first class to take a name keeps it; a later one is silently passed over.
    if (place != classes_.end() && place->first == key) return;
    classes_.emplace(place, std::string(key), &info);
  };
  // A given name replaces both of the class's own: it is then not found under those.
  if (!name.empty()) return insert(name);
  insert(info.name);
  insert(info.shortName);
}

const ClassInfo* Classes::Find(std::string_view name) const {
  auto place = std::lower_bound(classes_.begin(), classes_.end(), name,
                                [](auto& entry, std::string_view wanted) { return entry.first < wanted; });
  return place != classes_.end() && place->first == name ? place->second : nullptr;
}

}  // namespace engine
