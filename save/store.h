// What all stores of the main save file share. A store is a plain record: its Columns are what is saved, everything
// else lives in memory only.
#pragma once

#include <limits>
#include <type_traits>

namespace LocalSave {

// A damaged file may hold any number: counts stop at their bounds and never turn from very many into less than none.
template <class T>
void AddTo(T& count, std::type_identity_t<T> amount) {
  using Limits = std::numeric_limits<T>;
  if (__builtin_add_overflow(count, amount, &count)) count = amount > 0 ? Limits::max() : Limits::min();
}

struct LocalSaveBase {
  void Refresh() const;  // after each change that is to be kept: marks the main save file
};

}  // namespace LocalSave
