#include "engine/layers.h"

#include "engine/log.h"

namespace engine {

void Layers::Set(const LayerTable& table) {
  names_ = {};
  touching_ = {};
  pushedOutOf_ = {};
  for (size_t i = 0; i < std::min(table.names.size(), names_.size()); ++i) names_[i] = table.names[i];
  if (table.names.size() > names_.size()) Report(LogKind::Error, "more than 32 layers: the rest is left out");
  for (const LayerPair& pair : table.pairs) {
    int first = Number(pair.first), second = Number(pair.second);
    if (first < 0 || second < 0) {
      Report(LogKind::Error, "no layer \"" + (first < 0 ? pair.first : pair.second) + "\" for a pair that touches");
      continue;
    }
    if (pair.touch == LayerTouch::Nothing) continue;
    touching_[size_t(first)] |= 1u << second;
    touching_[size_t(second)] |= 1u << first;
    if (pair.touch == LayerTouch::PushOut) pushedOutOf_[size_t(first)] |= 1u << second;
  }
}

int Layers::Number(std::string_view name) const {
  for (size_t i = 0; i < names_.size(); ++i) {
    if (names_[i] == name && !name.empty()) return int(i);
  }
  return -1;
}

uint32_t Layers::Mask(std::initializer_list<std::string_view> names) const {
  uint32_t mask = 0;
  for (std::string_view name : names) {
    int layer = Number(name);
    if (layer >= 0) mask |= 1u << layer;
  }
  return mask;
}

}  // namespace engine
