// A table in memory: its rows in the order of the file, and one of them by key. Rows live as long as the table.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "tables/record.h"

namespace TableTool {

// What all tables share; the readers, the writers and the tools work on this.
class TableModel {
 public:
  TableModel() = default;
  TableModel(const TableModel&) = delete;
  TableModel& operator=(const TableModel&) = delete;
  virtual ~TableModel() = default;

  const std::vector<Column>& Columns() const { return columns_; }
  size_t Size() const { return size_; }
  const void* Row(size_t index) const { return rows_ + index * stride_; }
  void* Row(size_t index) { return rows_ + index * stride_; }

  // Filling a table: room for `capacity` rows, each taken when it is complete.
  virtual void Start(size_t capacity) = 0;
  void* NextRow() { return rows_ + size_ * stride_; }
  void TakeRow() { ++size_; }
  virtual void ArrangeBeans() = 0;  // makes the rows reachable by key

  // Builds what a table derives from its rows. The registry calls it once, when the table has loaded.
  virtual void Init() {}

 protected:
  std::vector<Column> columns_;
  char* rows_ = nullptr;
  size_t size_ = 0, stride_ = 0;
};

// Rows by key, whatever they are: few types, so that this is compiled twice and not once a table.
template <class Key>
class KeyedModel : public TableModel {
 public:
  const std::vector<Key>& GetBeanKeyList() const { return keys_; }  // one for every row, in order
  void ArrangeBeans() final;

 protected:
  const void* Find(Key key) const {
    auto found = byKey_.find(key);
    return found == byKey_.end() ? nullptr : found->second;
  }

 private:
  std::unordered_map<Key, const void*> byKey_;
  std::vector<Key> keys_;
};
extern template class KeyedModel<int>;
extern template class KeyedModel<std::string_view>;

// What runs once a table is marked cold: there are 85 of them, and compiling each for speed takes seconds.
template <class T>
class LocalModel : public KeyedModel<typename T::Key> {
 public:
  [[gnu::cold]] LocalModel() {
    T row;
    ColumnList list(&row);
    row.Columns(list);
    this->columns_ = list.Take();
    this->stride_ = sizeof(T);
  }

  std::span<const T> GetAllBeans() const { return {beans_.get(), this->size_}; }
  // None when there is no such row. Of several with one key the last counts.
  const T* GetBeanById(typename T::Key key) const { return static_cast<const T*>(this->Find(key)); }

  [[gnu::cold]] void Start(size_t capacity) final {
    beans_ = std::make_unique<T[]>(capacity);
    this->rows_ = reinterpret_cast<char*>(beans_.get());
    this->size_ = 0;
  }

 protected:
  std::unique_ptr<T[]> beans_;
};

bool IsUtf8(std::string_view text);

// The two stored forms. Reading answers what is wrong, empty for nothing; the rows before the fault stay.
std::string ReadBinary(std::string_view bytes, TableModel& table);
std::string ReadJson(std::string_view text, TableModel& table);
std::string WriteBinary(const TableModel& table);
std::string WriteJson(const TableModel& table);

// A single float with exactly the bits of 2 reads back as 1, and tuned tables rely on it. The binary form stores the
// next one up where 2 is meant.
constexpr float kStoredTwo = 2.00000024f;

}  // namespace TableTool
