/*
 * Turns the name of a drawing layer into its index in the project's list.
 */
#include "engine/project.h"

#include <algorithm>

namespace engine {

int Project::SortingLayer(std::string_view name) const {
  auto found = std::find(names.sorting.begin(), names.sorting.end(), name);
  return found == names.sorting.end() ? 0 : int(found - names.sorting.begin());
}

}  // namespace engine
