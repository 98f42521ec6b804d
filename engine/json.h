// JSON: a value to look into or to build, its text form, and records that read and write themselves.
//
//   struct Row {
//     int Level = 0;
//     float Exp = 0;
//     template <class C> void Columns(C& c) { c("Level", Level)("Exp", Exp); }
//   };
//   std::string text = WriteJson(JsonFrom(row));
//   if (auto json = ParseJson(text, &error)) ReadJson(*json, row);
#pragma once

#include <concepts>
#include <cstdint>
#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

namespace engine {

class Json {
 public:
  using List = std::vector<Json>;
  using Object = std::vector<std::pair<std::string, Json>>;  // in the order of the text

  Json() = default;  // null
  Json(std::nullptr_t) {}
  template <class T>
  requires std::is_arithmetic_v<T> Json(T value) {
    if constexpr (std::is_same_v<T, bool> || std::is_floating_point_v<T>) {
      value_ = value;
    } else if (std::in_range<int64_t>(value)) {
      value_ = int64_t(value);
    } else {
      value_ = uint64_t(value);
    }
  }
  Json(std::string text) : value_(std::move(text)) {}
  Json(std::string_view text) : value_(std::string(text)) {}
  Json(const char* text) : value_(std::string(text)) {}
  Json(List items) : value_(std::move(items)) {}
  Json(Object members) : value_(std::move(members)) {}

  bool IsNull() const { return value_.index() == 0; }
  bool IsBool() const { return Is<bool>(); }
  bool IsInteger() const { return Is<int64_t>() || Is<uint64_t>(); }
  bool IsNumber() const { return IsInteger() || Is<double>() || Is<float>(); }
  bool IsText() const { return Is<std::string>(); }
  bool IsList() const { return Is<List>(); }
  bool IsObject() const { return Is<Object>(); }
  const char* KindName() const;  // for messages: "a text"

  // The fallback answers when the value is of another kind, or does not fit.
  bool Bool(bool fallback = false) const { return As(fallback); }
  int Int(int fallback = 0) const { return As(fallback); }
  int64_t Long(int64_t fallback = 0) const { return As(fallback); }
  double Number(double fallback = 0) const { return As(fallback); }
  const std::string& Text() const;  // "" when it is no text
  const List& Items() const;        // none when it is no list
  const Object& Members() const;    // none when it is no object

  // A member or an item; null when there is none. Of two members with one name the last counts.
  const Json& operator[](std::string_view name) const;
  const Json& operator[](const char* name) const { return (*this)[std::string_view(name)]; }
  const Json& operator[](size_t index) const;
  const Json& operator[](int index) const { return (*this)[size_t(index)]; }
  const Json* Find(std::string_view name) const;

  // A null becomes an object or a list first; of other kinds nothing changes.
  Json& Set(std::string_view name, Json value);  // looks for the name: for long objects build Json::Object itself
  Json& Add(Json value);

  // A number of the wanted type; false and nothing changed when it is no number or does not fit.
  template <class T>
  requires std::is_arithmetic_v<T>
  bool To(T& target) const;

  // 1 and 1.0 are the same number.
  bool operator==(const Json& other) const;

 private:
  friend class JsonWriter;
  template <class T>
  bool Is() const {
    return std::holds_alternative<T>(value_);
  }
  template <class T>
  T As(T fallback) const {
    To(fallback);
    return fallback;
  }

  std::variant<std::monostate, bool, int64_t, uint64_t, double, float, std::string, List, Object> value_;
};

// None when the text is not JSON, is nested deeper than 200 levels, is longer than 64 MiB or holds more than four
// million values; the error then names the line.
std::optional<Json> ParseJson(std::string_view text, std::string* error = nullptr);

enum class JsonStyle { Compact, Indented };
// Numbers take the shortest form that reads back the same; what is no finite number is written as null.
std::string WriteJson(const Json& json, JsonStyle style = JsonStyle::Compact);

// --- Records ---
// A column is a scalar, an enum (as its number), a text, a list or std::array, a map with text or integer keys, a
// record, a Json, or an std::optional or std::unique_ptr of these (null when empty).

template <class T>
Json JsonFrom(const T& value);

// Members that the text does not have (or has as null) keep the record's values. One of the wrong kind does too, and
// adds a line to `problems`: "Equips[3].Level: a text where a number belongs".
template <class T>
bool ReadJson(const Json& json, T& target, std::vector<std::string>* problems = nullptr);

// ------------------------------------------------------------------------------------------------------------------

template <class T>
requires std::is_arithmetic_v<T>
bool Json::To(T& target) const {
  if constexpr (std::is_same_v<T, bool>) {
    if (!IsBool()) return false;
    target = std::get<bool>(value_);
    return true;
  } else {
    auto assign = [&](auto number) {
      if constexpr (std::is_floating_point_v<T>) {
        target = T(number);
        return true;
      } else if constexpr (std::is_floating_point_v<decltype(number)>) {
        // 12.0 is a whole number too. The upper bound itself is one too many, and exact in binary.
        constexpr double end = 2.0 * double(std::numeric_limits<T>::max() / 2 + 1);
        if (!(number >= double(std::numeric_limits<T>::min()) && number < end) || double(T(number)) != number)
          return false;
        target = T(number);
        return true;
      } else {
        if (!std::in_range<T>(number)) return false;
        target = T(number);
        return true;
      }
    };
    if (auto* i = std::get_if<int64_t>(&value_)) return assign(*i);
    if (auto* u = std::get_if<uint64_t>(&value_)) return assign(*u);
    if (auto* d = std::get_if<double>(&value_)) return assign(*d);
    if (auto* f = std::get_if<float>(&value_)) return assign(double(*f));
    return false;
  }
}

namespace json_detail {

struct AnyVisitor {
  template <class T>
  AnyVisitor& operator()(std::string_view, T&) {
    return *this;
  }
};
template <class T>
concept Record = requires(T& record, AnyVisitor& visitor) {
  record.Columns(visitor);
};
template <class T>
concept Map = requires {
  typename T::mapped_type;
};
template <class T>
concept FixedList = requires {
  std::tuple_size<T>::value;
}
&&requires(T& list) { list.begin(); };
template <class T>
concept Pointer = requires(T& pointer) {
  *pointer;
  pointer.reset();
};

struct Writer {
  Json::Object members;
  template <class T>
  Writer& operator()(std::string_view name, const T& value) {
    members.emplace_back(name, JsonFrom(value));
    return *this;
  }
};

// Problems found since `first` happened inside `where`.
void AddPlace(std::vector<std::string>& problems, size_t first, std::string_view where);
void AddProblem(std::vector<std::string>* problems, const Json& json, const char* wanted);
bool ReadKey(const std::string& name, int64_t& key);

template <class T>
bool ReadAt(const Json& json, T& target, std::vector<std::string>* problems, auto&& place) {
  size_t before = problems ? problems->size() : 0;
  bool good = ReadJson(json, target, problems);
  if (problems && problems->size() > before) AddPlace(*problems, before, place());
  return good;
}

struct Reader {
  const Json& json;
  std::vector<std::string>* problems;
  bool good = true;
  template <class T>
  Reader& operator()(std::string_view name, T& value) {
    if (const Json* member = json.Find(name)) good &= ReadAt(*member, value, problems, [&] { return name; });
    return *this;
  }
};

}  // namespace json_detail

template <class T>
Json JsonFrom(const T& value) {
  namespace detail = json_detail;
  if constexpr (std::is_enum_v<T>) {
    return Json(std::underlying_type_t<T>(value));
  } else if constexpr (std::is_constructible_v<Json, const T&> && !std::is_pointer_v<T>) {
    return Json(value);
  } else if constexpr (detail::Record<T>) {
    detail::Writer writer;
    const_cast<T&>(value).Columns(writer);  // a column list names its fields for readers and writers alike
    return Json(std::move(writer.members));
  } else if constexpr (detail::Pointer<T>) {
    return value ? JsonFrom(*value) : Json();
  } else if constexpr (detail::Map<T>) {
    Json::Object members;
    members.reserve(value.size());
    for (const auto& [key, item] : value) {
      if constexpr (std::is_convertible_v<decltype(key), std::string_view>) {
        members.emplace_back(key, JsonFrom(item));
      } else {
        members.emplace_back(std::to_string(int64_t(key)), JsonFrom(item));
      }
    }
    return Json(std::move(members));
  } else {
    Json::List items;
    items.reserve(value.size());
    for (const auto& item : value) items.push_back(JsonFrom<typename T::value_type>(item));
    return Json(std::move(items));
  }
}

template <class T>
bool ReadJson(const Json& json, T& target, std::vector<std::string>* problems) {
  namespace detail = json_detail;
  auto wrong = [&](const char* wanted) {
    detail::AddProblem(problems, json, wanted);
    return false;
  };
  if constexpr (std::is_same_v<T, Json>) {
    target = json;
    return true;
  } else if constexpr (detail::Pointer<T>) {
    if (json.IsNull()) {
      target.reset();
      return true;
    }
    std::remove_cvref_t<decltype(*target)> value{};
    if (!ReadJson(json, value, problems)) return false;
    if constexpr (std::is_constructible_v<T, decltype(value)&&>) {
      target = std::move(value);
    } else {
      target.reset(new decltype(value)(std::move(value)));
    }
    return true;
  } else if (json.IsNull()) {
    return true;
  } else if constexpr (std::is_enum_v<T>) {
    std::underlying_type_t<T> number{};
    if (!json.To(number)) return wrong("a whole number");
    target = T(number);
    return true;
  } else if constexpr (std::is_arithmetic_v<T>) {
    if (json.To(target)) return true;
    if (std::is_same_v<T, bool>) return wrong("true or false");
    return wrong(json.IsInteger() ? "a number in its range" : std::is_integral_v<T> ? "a whole number" : "a number");
  } else if constexpr (std::is_same_v<T, std::string>) {
    if (!json.IsText()) return wrong("a text");
    target = json.Text();
    return true;
  } else if constexpr (detail::Record<T>) {
    if (!json.IsObject()) return wrong("an object");
    detail::Reader reader{json, problems};
    target.Columns(reader);
    return reader.good;
  } else if constexpr (detail::Map<T>) {
    if (!json.IsObject()) return wrong("an object");
    bool good = true;
    target.clear();
    for (const auto& [name, member] : json.Members()) {
      typename T::mapped_type item{};
      auto place = [&]() -> std::string_view { return name; };
      if constexpr (std::is_same_v<typename T::key_type, std::string>) {
        good &= detail::ReadAt(member, item, problems, place);
        target.insert_or_assign(name, std::move(item));
      } else {
        int64_t key = 0;
        if (!detail::ReadKey(name, key) || int64_t(typename T::key_type(key)) != key) {
          good = wrong("whole numbers as the names of an object");
          continue;
        }
        good &= detail::ReadAt(member, item, problems, place);
        target.insert_or_assign(typename T::key_type(key), std::move(item));
      }
    }
    return good;
  } else {
    if (!json.IsList()) return wrong("a list");
    const Json::List& items = json.Items();
    bool good = true;
    auto read = [&](size_t i, auto& item) {
      good &= detail::ReadAt(items[i], item, problems, [&] { return "[" + std::to_string(i) + "]"; });
    };
    if constexpr (detail::FixedList<T>) {  // filled from the front; the rest keeps its values
      if (items.size() > target.size()) good = wrong("a shorter list");
      for (size_t i = 0; i < items.size() && i < target.size(); ++i) read(i, target[i]);
    } else {
      target.clear();
      if constexpr (requires { target.reserve(items.size()); }) target.reserve(items.size());
      for (size_t i = 0; i < items.size(); ++i) {
        typename T::value_type item{};
        read(i, item);
        target.insert(target.end(), std::move(item));
      }
    }
    return good;
  }
}

}  // namespace engine
