/*
 * Turns the text of loaded nodes into field values and back, and applies this to whole records.
 * ReadFields matches the members of a node with a field list and calls the read function of each
 * field's kind; for plain types that leads through ReadPlain to a ReadValue overload. PrintPlain
 * reaches the PrintValue overloads in the same way. A ReadValue that fails leaves its target as it
 * was, and ReadFields reports the fault and goes on.
 */
#include "engine/fields.h"

#include <charconv>

#include "engine/numbers.h"
#include "engine/object.h"

namespace engine {
namespace {

// Up to N numbers with blanks or commas between them; the count, or -1 when something else stands there.
template <class T, size_t N>
int ReadNumbers(std::string_view text, T (&values)[N]) {
  size_t count = 0;
  const char* at = text.data();
  const char* end = at + text.size();
  for (;;) {
    while (at != end && (*at == ' ' || *at == ',')) ++at;
    if (at == end) return int(count);
    // from_chars takes no leading plus, so it is skipped here.
    if (*at == '+') ++at;
    // Something is left after N numbers. This also refuses "1.5" for an int: 1 is read, then ".5"
    // remains.
    if (count == N) return -1;
    auto [next, fault] = std::from_chars(at, end, values[count]);
    if (fault != std::errc() || next == at) return -1;
    ++count;
    at = next;
  }
}

// bool is an arithmetic type too; for it this plain function is preferred to the template below.
bool ReadValue(bool& value, std::string_view text) {
  if (text != "true" && text != "false" && text != "1" && text != "0") return false;
  value = text == "true" || text == "1";
  return true;
}
template <class T>
requires std::is_arithmetic_v<T>
bool ReadValue(T& value, std::string_view text) {
  // Read into a local first, so that the value stays unchanged on failure, as FieldKind::read
  // promises.
  T number[1];
  if (ReadNumbers(text, number) != 1) return false;
  value = number[0];
  return true;
}
bool ReadValue(std::string& value, std::string_view text) {
  value = text;
  return true;
}
bool ReadValue(Vec2& value, std::string_view text) {
  float n[2];
  if (ReadNumbers(text, n) != 2) return false;
  value = {n[0], n[1]};
  return true;
}
bool ReadValue(Vec3& value, std::string_view text) {  // one number serves all three axes
  float n[3];
  int count = ReadNumbers(text, n);
  // Two numbers are refused: n[2] would be unset.
  if (count != 1 && count != 3) return false;
  value = count == 1 ? Vec3{n[0], n[0], n[0]} : Vec3{n[0], n[1], n[2]};
  return true;
}
bool ReadValue(Vec4& value, std::string_view text) {  // here too
  float n[4];
  int count = ReadNumbers(text, n);
  if (count != 1 && count != 4) return false;
  value = count == 1 ? Vec4{n[0], n[0], n[0], n[0]} : Vec4{n[0], n[1], n[2], n[3]};
  return true;
}
bool ReadValue(Quat& value, std::string_view text) {
  // Goes through Vec3, so a single number turns about all three axes by the same angle.
  Vec3 degrees;
  if (!ReadValue(degrees, text)) return false;
  value = Quat::Euler(degrees);
  return true;
}
bool ReadValue(Colour& value, std::string_view text) {  // #rrggbb or #rrggbbaa
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return false;
  uint32_t bits = 0;
  auto [end, fault] = std::from_chars(text.data() + 1, text.data() + text.size(), bits, 16);
  if (fault != std::errc() || end != text.data() + text.size()) return false;
  float alpha = 1;
  // The alpha sits in the lowest byte: "#ff800080" gives 128 / 255, about 0.5, and the shift
  // leaves ff8000.
  if (text.size() == 9) {
    alpha = float(bits & 255) / 255;
    bits >>= 8;
  }
  value = Colour::Hex(bits).WithAlpha(alpha);
  return true;
}

std::string PrintValue(bool value) { return value ? "true" : "false"; }
template <class T>
requires std::is_arithmetic_v<T> std::string PrintValue(T value) {
  if constexpr (std::is_integral_v<T>) return ToText(value);
  if constexpr (!std::is_integral_v<T>) return ToExactText(value);
}
std::string PrintValue(const std::string& value) { return value; }
std::string PrintValue(Vec2 v) { return ToExactText(v.x) + " " + ToExactText(v.y); }
std::string PrintValue(Vec3 v) { return PrintValue(Vec2{v.x, v.y}) + " " + ToExactText(v.z); }
std::string PrintValue(Vec4 v) { return PrintValue(Vec3{v.x, v.y, v.z}) + " " + ToExactText(v.w); }
std::string PrintValue(Quat q) { return PrintValue(q.ToEuler()); }
std::string PrintValue(Colour c) {
  std::string text = "#";
  for (float part : {c.r, c.g, c.b, c.a}) {
    // Adding 0.5 rounds to the nearest byte: 0.5 becomes 128, written "80". Parts outside 0 to 1
    // are clamped. Alpha is written even when it is 1, so the text has nine characters, which
    // ReadValue accepts.
    int byte = int(Clamp01(part) * 255 + 0.5f);
    text += "0123456789abcdef"[byte >> 4];
    text += "0123456789abcdef"[byte & 15];
  }
  return text;
}

}  // namespace

namespace detail {

template <class T>
bool ReadPlain(void* value, const Node& source, FieldReader&) {
  return ReadValue(*static_cast<T*>(value), source.text);
}
template <class T>
std::string PrintPlain(const void* value) {
  return PrintValue(*static_cast<const T*>(value));
}

// The header only declares these two templates, so they are instantiated here for its list of
// plain types. A type added to that list needs a ReadValue and a PrintValue above.
#define ENGINE_PLAIN_FIELD(Type)                                   \
  template bool ReadPlain<Type>(void*, const Node&, FieldReader&); \
  template std::string PrintPlain<Type>(const void*);
ENGINE_PLAIN_TYPES(ENGINE_PLAIN_FIELD)
#undef ENGINE_PLAIN_FIELD

std::string NameOf(const Live* target) {
  // A null target fails both casts and gives an empty name, which is how an empty reference is
  // printed.
  if (auto* object = dynamic_cast<const Object*>(target)) return object->name;
  if (auto* component = dynamic_cast<const Component*>(target)) return std::string(component->Name());
  return {};
}

}  // namespace detail

const Field* FieldList::Find(std::string_view name) const {
  for (const Field& field : fields) {
    if (field.name == name) return &field;
  }
  return nullptr;
}

// `owner` must point to the same Component or record part from which the offsets were measured,
// because void* allows no adjustment. Fields that `source` does not mention keep their values and
// are not reported here.
void ReadFields(void* owner, const FieldList& list, const Node& source, FieldReader& reader) {
  for (const Node& member : source.members) {
    const Field* field = list.Find(member.name);
    // Of several members with one name only the one that Find returns is read; the others are
    // faults and overwrite nothing.
    if (source.Find(member.name) != &member) {
      reader.Fault(member, "\"" + member.name + "\" is given twice");
    } else if (!field) {
      reader.Fault(member, "no field \"" + member.name + "\" here");
    } else if (!field->kind->read(field->In(owner), member, reader)) {
      reader.Fault(member, "\"" + member.text + "\" is no value for \"" + member.name + "\"");
    }
  }
}

void CopyFields(void* to, const void* from, const FieldList& list, const CloneMap& map) {
  // The map must already hold the copies of the whole tree: a reference whose target is not in it
  // goes on pointing to the original.
  for (const Field& field : list.fields) field.kind->copy(field.In(to), field.In(from), map);
}

std::vector<Node> SplitItems(const Node& list) {
  std::vector<Node> items;
  std::string_view text = list.text;
  for (;;) {
    size_t end = text.find('|');
    // Items keep the name and line of the list, so that a fault in one can be located. Empty
    // pieces count: "a||b" gives three items, and an empty text gives one.
    items.push_back({list.name, std::string(text.substr(0, end)), list.line, list.element, {}});
    if (end == text.npos) return items;
    text.remove_prefix(end + 1);
  }
}

}  // namespace engine
