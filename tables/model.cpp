/*
 * Records where each column lies in its row and builds the lookup by key, which has to be built
 * anew after the rows change.
 */
#include "tables/model.h"

namespace TableTool {

ColumnList& ColumnList::Add(const char* name, const char* json, const void* field, Kind kind, bool list, As as) {
  columns_.push_back({name, json ? json : name, uint32_t(static_cast<const char*>(field) - row_), kind, list, as});
  return *this;
}

template <class Key>
void KeyedModel<Key>::ArrangeBeans() {
  using Field = std::conditional_t<std::is_same_v<Key, int>, int, std::string>;
  byKey_.clear();
  byKey_.reserve(size_);
  keys_.clear();
  keys_.reserve(size_);
  for (size_t i = 0; i < size_; ++i) {
    keys_.push_back(columns_.front().template In<Field>(Row(i)));
    byKey_.insert_or_assign(keys_.back(), Row(i));
  }
}
template class KeyedModel<int>;
template class KeyedModel<std::string_view>;

}  // namespace TableTool
