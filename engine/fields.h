// Public fields. A class or record lists them once; loading, cloning, printing and checking use that one list:
//
//   class Door : public Panel {
//    public:
//     float width = 2;
//     Ref<Object> Handle;        // finds the child "Handle" by itself
//     std::vector<Prize> prizes;
//     void Fields(engine::Fields& f) { Panel::Fields(f), f(FIELDS(width, Handle, prizes)); }
//   };
//
// Who is read by another name than its own is written out: f("Life Beam", line_)("Crown", crown_, Need::Optional).
// It is an ordinary member: a class without fields of its own has its base's.
// A field's kind tells how values of its type are read, copied and printed. New kinds specialise FieldKindOf.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "engine/live.h"
#include "engine/math.h"
#include "engine/node.h"
#include "engine/parts.h"

namespace engine {

class Object;
class Component;

// Anything that is loaded by its path and shared by everybody who loads it.
class Asset {
 public:
  virtual ~Asset() = default;
  std::string path;
};

Object* FindBelow(Object& root, std::string_view nameOrPath);
template <class T>
T* GetComponent(Object& object);

// What reading a field may ask for.
class FieldReader {
 public:
  virtual ~FieldReader() = default;
  virtual void Fault(const Node& at, const std::string& text) = 0;
  // A reference is filled once the whole tree stands. `set` answers false when the object has no such component.
  virtual void LaterObject(const Node& at, std::function<bool(Object&)> set) = 0;
  virtual std::shared_ptr<Asset> LoadAsset(const Node& at, const std::type_info& kind) = 0;
};

// From originals to their copies while a tree is cloned; everything outside the tree stays what it is.
using CloneMap = std::unordered_map<const Live*, Live*>;

struct FieldList;

struct FieldKind {
  // False when the text cannot be read as this kind; the value is unchanged then.
  bool (*read)(void* value, const Node& source, FieldReader& reader) = nullptr;
  void (*copy)(void* to, const void* from, const CloneMap& map) = nullptr;
  std::string (*print)(const void* value) = nullptr;
  bool plain = false;      // can be copied without a clone map
  bool reference = false;  // an object or component: looked up by the field's own name when not given
  // For references: fills an empty one with what bears its name; false when it stays empty.
  bool (*find)(void* value, Object& root, const std::string& name) = nullptr;
  const FieldList* (*record)() = nullptr;  // for records
};

struct Field {
  std::string name;
  ptrdiff_t offset;  // from the Component (or record) to the value
  const FieldKind* kind;
  bool optional = false;

  void* In(void* owner) const { return static_cast<char*>(owner) + offset; }
  const void* In(const void* owner) const { return static_cast<const char*>(owner) + offset; }
};

// A function that a message by name may call: void Method(const std::string&).
struct MessageMethod {
  const char* name;
  std::function<void(Component&, const std::string&)> call;
};

struct FieldList {
  std::vector<Field> fields;
  std::vector<MessageMethod> methods;
  const Field* Find(std::string_view name) const;
};

template <class T, class = void>
struct FieldKindOf;  // static const FieldKind& Get()

enum class Need { Required, Optional };

// Members that are read by their own names.
#define FIELDS(...) engine::FieldNames{#__VA_ARGS__}, __VA_ARGS__
struct FieldNames {
  std::string_view list;
};

class Fields {
 public:
  // `base` is one made object of the class, as a Component or record: it shows where the fields lie.
  Fields(void* base, FieldList& list) : base_(static_cast<char*>(base)), list_(list) {}

  template <class T>
  Fields& operator()(std::string name, T& value, Need need = Need::Required) {
    list_.fields.push_back(
        {std::move(name), reinterpret_cast<char*>(&value) - base_, &FieldKindOf<T>::Get(), need == Need::Optional});
    return *this;
  }
  template <class... T>
  Fields& operator()(FieldNames names, T&... values) {
    ((*this)(std::string(Trimmed(TakePart(names.list, ','))), values), ...);
    return *this;
  }
  template <class Owner>
  Fields& Method(const char* name, void (Owner::*method)(const std::string&)) {
    list_.methods.push_back(
        {name, [method](Component& self, const std::string& text) { (static_cast<Owner&>(self).*method)(text); }});
    return *this;
  }

 private:
  char* base_;
  FieldList& list_;
};

// The fields of a plain record with a Fields function.
template <class R>
const FieldList& RecordFields() {
  static const FieldList& list = []() -> FieldList& {
    auto* made = new FieldList;
    R sample{};
    Fields fields(&sample, *made);
    sample.Fields(fields);
    return *made;
  }();
  return list;
}

// Reads all members of a record or component from `source`; unknown names are faults.
void ReadFields(void* owner, const FieldList& list, const Node& source, FieldReader& reader);
void CopyFields(void* to, const void* from, const FieldList& list, const CloneMap& map);

// --- the kinds ---

namespace detail {
template <class T>
bool ReadPlain(void* value, const Node& source, FieldReader&);  // defined for the types below
template <class T>
std::string PrintPlain(const void* value);
template <class T>
const FieldKind& PlainKind() {
  static const FieldKind kind{
      &ReadPlain<T>,
      [](void* to, const void* from, const CloneMap&) { *static_cast<T*>(to) = *static_cast<const T*>(from); },
      &PrintPlain<T>, true};
  return kind;
}
template <class T>
T* Remap(T* from, const CloneMap& map) {
  auto found = map.find(static_cast<const Live*>(from));
  return found == map.end() ? from : static_cast<T*>(found->second);
}
std::string NameOf(const Live* target);
}  // namespace detail

std::vector<Node> SplitItems(const Node& list);  // "a|b|c"

// The types whose whole value is one text; a rotation is written as Euler degrees.
#define ENGINE_PLAIN_TYPES(For)                                                                                       \
  For(bool) For(int) For(int64_t) For(uint32_t) For(float) For(double) For(std::string) For(Vec2) For(Vec3) For(Vec4) \
      For(Colour) For(Quat)

#define ENGINE_PLAIN_FIELD(Type)                                        \
  template <>                                                           \
  struct FieldKindOf<Type> {                                            \
    static const FieldKind& Get() { return detail::PlainKind<Type>(); } \
  };
ENGINE_PLAIN_TYPES(ENGINE_PLAIN_FIELD)
#undef ENGINE_PLAIN_FIELD

// Enums are written by name; the enum says its names with: constexpr const char* EnumNames(Align) { return
// "Left|Right"; }
template <class E>
struct FieldKindOf<E, std::enable_if_t<std::is_enum_v<E>>> {
  static const FieldKind& Get() {
    static const FieldKind kind{
        &Read, [](void* to, const void* from, const CloneMap&) { *static_cast<E*>(to) = *static_cast<const E*>(from); },
        &Print, true};
    return kind;
  }

 private:
  static bool Read(void* value, const Node& source, FieldReader&) {
    std::string_view names = EnumNames(E{}), wanted = source.text;
    for (int i = 0; !names.empty(); ++i) {
      size_t end = names.find('|');
      if (names.substr(0, end) == wanted) return *static_cast<E*>(value) = E(i), true;
      names = end == names.npos ? std::string_view() : names.substr(end + 1);
    }
    return false;
  }
  static std::string Print(const void* value) {
    std::string_view names = EnumNames(E{});
    for (int i = int(*static_cast<const E*>(value)); i > 0 && !names.empty(); --i) {
      size_t end = names.find('|');
      names = end == names.npos ? std::string_view() : names.substr(end + 1);
    }
    return std::string(names.substr(0, names.find('|')));
  }
};

// An object or component of the same tree, written as a name or slash path.
template <class T>
struct FieldKindOf<Ref<T>> {
  static const FieldKind& Get() {
    static const FieldKind kind = [] {
      FieldKind k;
      k.read = [](void* value, const Node& source, FieldReader& reader) {
        reader.LaterObject(source, [value](Object& found) { return Set(value, &found); });
        return true;
      };
      k.copy = [](void* to, const void* from, const CloneMap& map) {
        *static_cast<Ref<T>*>(to) = detail::Remap(static_cast<const Ref<T>*>(from)->get(), map);
      };
      k.print = [](const void* value) { return detail::NameOf(static_cast<const Ref<T>*>(value)->get()); };
      k.reference = true;
      k.find = [](void* value, Object& root, const std::string& name) {
        return *static_cast<Ref<T>*>(value) || Set(value, FindBelow(root, name));
      };
      return k;
    }();
    return kind;
  }

 private:
  static bool Set(void* value, Object* found) {
    auto& ref = *static_cast<Ref<T>*>(value);
    if constexpr (std::is_same_v<T, Object>) {
      ref = found;
    } else {
      ref = found ? GetComponent<T>(*found) : nullptr;
    }
    return bool(ref);
  }
};

// An asset, written as its path.
template <class A>
struct FieldKindOf<std::shared_ptr<A>, std::enable_if_t<std::is_base_of_v<Asset, A>>> {
  static const FieldKind& Get() {
    static const FieldKind kind{[](void* value, const Node& source, FieldReader& reader) {
                                  auto asset = reader.LoadAsset(source, typeid(A));
                                  *static_cast<std::shared_ptr<A>*>(value) = std::static_pointer_cast<A>(asset);
                                  return true;
                                },
                                [](void* to, const void* from, const CloneMap&) {
                                  *static_cast<std::shared_ptr<A>*>(to) = *static_cast<const std::shared_ptr<A>*>(from);
                                },
                                [](const void* value) {
                                  auto& asset = *static_cast<const std::shared_ptr<A>*>(value);
                                  return asset ? asset->path : std::string();
                                },
                                true};
    return kind;
  }
};

// A nested record.
template <class R>
struct FieldKindOf<R, std::void_t<decltype(&R::Fields)>> {
  static const FieldKind& Get() {
    static const FieldKind kind = [] {
      FieldKind k;
      k.read = [](void* value, const Node& source, FieldReader& reader) {
        ReadFields(value, RecordFields<R>(), source, reader);
        return true;
      };
      k.copy = [](void* to, const void* from, const CloneMap& map) { CopyFields(to, from, RecordFields<R>(), map); };
      k.print = [](const void*) { return std::string("{...}"); };
      k.record = [] { return &RecordFields<R>(); };
      return k;
    }();
    return kind;
  }
};

// Lists: one child element an item, or plain values in one attribute with "|" between them.
template <class T>
struct FieldKindOf<std::vector<T>> {
  static const FieldKind& Get() {
    static const FieldKind kind{&Read, &Copy, &Print};
    return kind;
  }

 private:
  static bool Read(void* value, const Node& source, FieldReader& reader) {
    std::vector<Node> parts;  // the items' own elements, or the pieces of one text
    if (source.members.empty() && !source.text.empty()) parts = SplitItems(source);
    const std::vector<Node>& items = parts.empty() ? source.members : parts;
    auto& target = *static_cast<std::vector<T>*>(value);
    target.assign(items.size(), T{});  // first the room: references are filled in place later
    bool good = true;
    for (size_t i = 0; i < items.size(); ++i) good &= FieldKindOf<T>::Get().read(&target[i], items[i], reader);
    return good;
  }
  static void Copy(void* to, const void* from, const CloneMap& map) {
    auto& target = *static_cast<std::vector<T>*>(to);
    auto& origin = *static_cast<const std::vector<T>*>(from);
    target.assign(origin.size(), T{});
    for (size_t i = 0; i < origin.size(); ++i) FieldKindOf<T>::Get().copy(&target[i], &origin[i], map);
  }
  static std::string Print(const void* value) {
    std::string text;
    for (auto& item : *static_cast<const std::vector<T>*>(value)) {
      text += (text.empty() ? "" : "|") + FieldKindOf<T>::Get().print(&item);
    }
    return text;
  }
};

}  // namespace engine
