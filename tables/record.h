// What every row of a designers' table is made of. A record lists its columns once; reading, writing, checking and
// printing all go by that list:
//
//   struct Exp_exp : LocalBean {
//     int LevelID = 0;
//     std::string Notes;
//     int Exp = 0;
//     void Columns(ColumnList& c) { c("LevelID", LevelID)("Notes", Notes)("Exp", Exp); }
//   };
//
// The first column is the key; the order is that of the binary files. Records are plain values: copy them freely.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace TableTool {

enum class Kind : uint8_t { Int, Short, Long, Bool, Float, Double, Text };

// What the JSON form accepts for a column, where that differs from the usual.
enum class As : uint8_t {
  Usual,        // numbers round, texts and truth values count as numbers, none counts as 0; a text is any plain value
  Parsed,       // an integer as it would be written: no fraction, no truth value, not none
  Double,       // a float from all that counts as a number
  TextOrNone,   // empty for everything that is no text
  TextOrBlank,  // one blank for none
  IfGiven,      // may be missing
  Ten,          // exactly ten elements: missing ones are 0, more are an error
  Two,          // exactly two
  Unkept,       // must be there and right, but no field takes it
};

struct Column {
  const char* name;
  const char* json;  // its name in the JSON form
  uint32_t offset;   // of the field in the record
  Kind kind;
  bool list;
  As as;

  template <class T>
  T& In(void* row) const {
    return *reinterpret_cast<T*>(static_cast<char*>(row) + offset);
  }
  template <class T>
  const T& In(const void* row) const {
    return *reinterpret_cast<const T*>(static_cast<const char*>(row) + offset);
  }

  // Calls `work` with the field as what it is: int&, std::vector<std::string>& …
  template <class Row, class Work>
  void Field(Row* row, Work&& work) const {
    switch (kind) {
      case Kind::Int:
        return FieldOf<int>(row, work);
      case Kind::Short:
        return FieldOf<int16_t>(row, work);
      case Kind::Long:
        return FieldOf<int64_t>(row, work);
      case Kind::Bool:
        return FieldOf<bool>(row, work);
      case Kind::Float:
        return FieldOf<float>(row, work);
      case Kind::Double:
        return FieldOf<double>(row, work);
      case Kind::Text:
        return FieldOf<std::string>(row, work);
    }
  }

 private:
  template <class T, class Row, class Work>
  void FieldOf(Row* row, Work&& work) const {
    list ? work(In<std::vector<T>>(row)) : work(In<T>(row));
  }
};

class ColumnList {
 public:
  explicit ColumnList(const void* row) : row_(static_cast<const char*>(row)) {}

  template <class T>
  ColumnList& operator()(const char* name, T& field, As as = As::Usual, const char* json = nullptr) {
    return Add(name, json, &field, KindOf<T>(), IsList<T>::value, as);
  }
  // A truth value that the JSON form must have although nobody reads it.
  ColumnList& Unkept(const char* name) { return Add(name, nullptr, row_, Kind::Bool, false, As::Unkept); }

  std::vector<Column> Take() { return std::move(columns_); }

 private:
  template <class T>
  struct IsList : std::false_type {
    using Element = T;
  };
  template <class T>
  struct IsList<std::vector<T>> : std::true_type {
    using Element = T;
  };
  template <class T>
  static constexpr Kind KindOf() {
    using E = typename IsList<T>::Element;
    if constexpr (std::is_same_v<E, bool>) return Kind::Bool;
    if constexpr (std::is_same_v<E, int16_t>) return Kind::Short;
    if constexpr (std::is_same_v<E, int64_t>) return Kind::Long;
    if constexpr (std::is_same_v<E, float>) return Kind::Float;
    if constexpr (std::is_same_v<E, double>) return Kind::Double;
    if constexpr (std::is_same_v<E, std::string>) return Kind::Text;
    if constexpr (std::is_same_v<E, int>) return Kind::Int;
  }

  ColumnList& Add(const char* name, const char* json, const void* field, Kind kind, bool list, As as);

  const char* row_;
  std::vector<Column> columns_;
};

struct LocalBean {
  using Key = int;  // std::string_view where the first column is a text
};

}  // namespace TableTool
