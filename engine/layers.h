// The 32 layers that objects, cameras and physics share: their names, and which pairs of them touch. Both are data of
// the project and set at start.
#pragma once

#include <array>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/fields.h"
#include "engine/service.h"

namespace engine {

enum class LayerTouch {
  Nothing,
  Report,   // contacts are reported to both sides
  PushOut,  // reported, and the body of `first` is moved out of `second`
};
constexpr const char* EnumNames(LayerTouch) { return "Nothing|Report|PushOut"; }

struct LayerPair {
  std::string first, second;
  LayerTouch touch = LayerTouch::Report;
  void Fields(engine::Fields& f) { f(FIELDS(first, second, touch)); }
};

struct LayerTable {
  std::vector<std::string> names;  // of layer 0, 1, ...
  std::vector<LayerPair> pairs;    // all others do nothing
  void Fields(engine::Fields& f) { f(FIELDS(names, pairs)); }
};

constexpr uint32_t kAllLayers = ~0u;

class Layers : public Service<Layers> {
 public:
  // Names that no layer has are reported and left out.
  void Set(const LayerTable& table);

  int Number(std::string_view name) const;  // -1 when no layer has this name
  const std::string& Name(int layer) const { return names_[size_t(layer & 31)]; }
  uint32_t Mask(std::initializer_list<std::string_view> names) const;  // unknown names add nothing

  // Which layers this one touches in any way, and which it is pushed out of.
  uint32_t Touching(int layer) const { return touching_[size_t(layer & 31)]; }
  uint32_t PushedOutOf(int layer) const { return pushedOutOf_[size_t(layer & 31)]; }

 private:
  std::array<std::string, 32> names_;
  std::array<uint32_t, 32> touching_{}, pushedOutOf_{};
};

}  // namespace engine
