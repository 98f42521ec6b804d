// Lists that may hold a thing more than once.
#pragma once

#include <algorithm>
#include <functional>

namespace core {

// Takes out the first element that equals `value`, or whose `part` does. False when there is none.
template <class List, class Value, class Part = std::identity>
bool EraseFirst(List& list, const Value& value, Part part = {}) {
  auto found = std::find_if(list.begin(), list.end(), [&](auto& one) { return std::invoke(part, one) == value; });
  if (found == list.end()) return false;
  list.erase(found);
  return true;
}

}  // namespace core
