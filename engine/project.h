// How this game names its layers, and where it starts: content/project.xml. Its pairs of layers go to Layers.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/layers.h"

namespace engine {

struct ProjectNames {
  std::string start;                 // template of the scene that opens first
  LayerTable layers;                 // of cameras and physics
  std::vector<std::string> sorting;  // layers of drawing, back to front
  void Fields(engine::Fields& f) { f(FIELDS(start, layers, sorting)); }
};

class Project : public Service<Project> {
 public:
  ProjectNames names;
  int SortingLayer(std::string_view name) const;  // its place from the back; 0 when unknown
};

}  // namespace engine
