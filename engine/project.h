// What this game calls its layers, and where it starts: content/project.xml. Empty when there is no such file.
//
//   <project start="Scene/Start">
//     <layers><layer name="Default"/><layer name="UI"/> ...</layers>      0 to 31, in this order
//     <contacts>
//       <pair between="Entity2Stone" and="Stone" pushes="true"/>          solid: the first gives way
//       <pair between="Player Fly" and="Player Fly"/>                      only reported
//     </contacts>
//     <sorting><layer name="Default"/> ...</sorting>                       back to front
//   </project>
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/service.h"

namespace engine {

class Project : public Service<Project> {
 public:
  static constexpr int kLayers = 32;

  Project() = default;
  // Takes over what the text says and answers its faults, one a line: "12: ..."; empty when all is well.
  std::string Read(std::string_view xml);

  int Layer(std::string_view name) const;  // physics and camera layer, -1 when unknown
  std::string_view LayerName(int layer) const;
  uint32_t Mask(std::string_view names) const;    // of layers, with blanks between them; unknown ones are left out
  int SortingLayer(std::string_view name) const;  // its place from the back, -1 when unknown

  std::string startScene;
  std::vector<std::string> layers;
  std::vector<std::string> sortingLayers;
  std::array<uint32_t, kLayers> contacts{};  // by layer: with which others contacts are reported
  std::array<uint32_t, kLayers> pushedBy{};  // by layer: which others push it out
};

}  // namespace engine
