// The text form is our own. RapidJSON was measured with all tables and kept saves: the same bytes, but 40 % slower to
// read and up to 25 % to write, and it refuses a whole file for one name that was cut inside a character ("\ud83d").
// simdjson only reads, and refuses that name too.
#include "engine/json.h"

#include <charconv>
#include <cmath>

namespace engine {

const char* Json::KindName() const {
  static const char* names[] = {"null",     "a truth value", "a whole number", "a whole number", "a number",
                                "a number", "a text",        "a list",         "an object"};
  return names[value_.index()];
}

const std::string& Json::Text() const {
  static const std::string none;
  auto* text = std::get_if<std::string>(&value_);
  return text ? *text : none;
}

const Json::List& Json::Items() const {
  static const List none;
  auto* items = std::get_if<List>(&value_);
  return items ? *items : none;
}

const Json::Object& Json::Members() const {
  static const Object none;
  auto* members = std::get_if<Object>(&value_);
  return members ? *members : none;
}

const Json* Json::Find(std::string_view name) const {
  const Object& members = Members();
  for (size_t i = members.size(); i-- > 0;) {
    if (members[i].first == name) return &members[i].second;
  }
  return nullptr;
}

static const Json kNull;

const Json& Json::operator[](std::string_view name) const {
  const Json* member = Find(name);
  return member ? *member : kNull;
}

const Json& Json::operator[](size_t index) const {
  const List& items = Items();
  return index < items.size() ? items[index] : kNull;
}

Json& Json::Set(std::string_view name, Json value) {
  if (IsNull()) value_ = Object();
  if (auto* members = std::get_if<Object>(&value_)) {
    if (const Json* member = Find(name)) {
      *const_cast<Json*>(member) = std::move(value);
    } else {
      members->emplace_back(name, std::move(value));
    }
  }
  return *this;
}

Json& Json::Add(Json value) {
  if (IsNull()) value_ = List();
  if (auto* items = std::get_if<List>(&value_)) items->push_back(std::move(value));
  return *this;
}

bool Json::operator==(const Json& other) const {
  if (IsNumber() && other.IsNumber() && value_.index() != other.value_.index()) return Number() == other.Number();
  return value_ == other.value_;
}

// --- Reading ---

namespace {

constexpr size_t kLongestText = 64 << 20;
constexpr size_t kMostValues = 4'000'000;
constexpr int kDeepest = 200;

class Parser {
 public:
  explicit Parser(std::string_view text) : begin_(text.data()), at_(begin_), end_(begin_ + text.size()) {}

  std::optional<Json> Parse(std::string* error) {
    Json json;
    if (size_t(end_ - at_) > kLongestText) {
      problem_ = "the text is too long";
    } else {
      if (std::string_view(at_, size_t(end_ - at_)).starts_with("\xef\xbb\xbf")) at_ += 3;
      if (Value(json, 0) && Peek() != 0) Fail("more text after the end");
      if (problem_.empty() && at_ != end_) Fail("more text after the end");
    }
    if (problem_.empty()) return json;
    if (error) {
      size_t line = 1;
      for (const char* c = begin_; c < at_; ++c) line += *c == '\n';
      *error = "line " + std::to_string(line) + ": " + problem_;
    }
    return std::nullopt;
  }

 private:
  bool Fail(std::string_view problem) {
    if (problem_.empty()) problem_ = problem;
    return false;
  }

  // The next character that is no blank; 0 at the end.
  char Peek() {
    while (at_ < end_ && (*at_ == ' ' || *at_ == '\n' || *at_ == '\r' || *at_ == '\t')) ++at_;
    return at_ < end_ ? *at_ : '\0';
  }

  bool Word(std::string_view word, Json value, Json& json) {
    if (!std::string_view(at_, size_t(end_ - at_)).starts_with(word)) return Fail("a value is missing or misspelt");
    at_ += word.size();
    json = std::move(value);
    return true;
  }

  bool Value(Json& json, int depth) {
    if (++values_ > kMostValues) return Fail("too many values");
    switch (Peek()) {
      case '{':
        return Members(json, depth + 1);
      case '[':
        return Items(json, depth + 1);
      case '"': {
        std::string text;
        if (!Text(text)) return false;
        json = Json(std::move(text));
        return true;
      }
      case 't':
        return Word("true", true, json);
      case 'f':
        return Word("false", false, json);
      case 'n':
        return Word("null", nullptr, json);
      default:
        return Number(json);
    }
  }

  bool Items(Json& json, int depth) {
    if (depth > kDeepest) return Fail("nested too deeply");
    Json::List items;
    ++at_;
    if (Peek() == ']') {
      ++at_;
    } else {
      while (true) {
        if (!Value(items.emplace_back(), depth)) return false;
        char next = Peek();
        if (next != ',' && next != ']') return Fail("',' or ']' expected");
        ++at_;
        if (next == ']') break;
      }
    }
    json = Json(std::move(items));
    return true;
  }

  bool Members(Json& json, int depth) {
    if (depth > kDeepest) return Fail("nested too deeply");
    Json::Object members;
    ++at_;
    if (Peek() == '}') {
      ++at_;
    } else {
      while (true) {
        if (Peek() != '"') return Fail("a name in quotes expected");
        auto& [name, value] = members.emplace_back();
        if (!Text(name)) return false;
        if (Peek() != ':') return Fail("':' expected");
        ++at_;
        if (!Value(value, depth)) return false;
        char next = Peek();
        if (next != ',' && next != '}') return Fail("',' or '}' expected");
        ++at_;
        if (next == '}') break;
      }
    }
    json = Json(std::move(members));
    return true;
  }

  bool Text(std::string& text) {
    ++at_;
    while (true) {
      const char* plain = at_;
      while (at_ < end_ && *at_ != '"' && *at_ != '\\' && (unsigned char)(*at_) >= ' ') ++at_;
      text.append(plain, at_);
      if (at_ == end_ || (unsigned char)(*at_) < ' ') return Fail("a text does not end on its line");
      if (*at_++ == '"') return true;
      if (!Escape(text)) return false;
    }
  }

  bool Escape(std::string& text) {
    static constexpr std::string_view kLetters = "\"\\/bfnrt", kMeanings = "\"\\/\b\f\n\r\t";
    char letter = at_ < end_ ? *at_++ : '\0';
    if (letter != 'u') {
      size_t which = kLetters.find(letter);
      if (letter == '\0' || which == kLetters.npos) return Fail("unknown sign after '\\'");
      text += kMeanings[which];
      return true;
    }
    uint32_t code = 0;
    if (!Hex(code)) return false;
    if (code >= 0xd800 && code < 0xdc00 && end_ - at_ >= 6 && at_[0] == '\\' && at_[1] == 'u') {
      const char* back = at_;
      at_ += 2;
      uint32_t low = 0;
      if (!Hex(low)) return false;
      if (low >= 0xdc00 && low < 0xe000) {
        code = 0x10000 + ((code - 0xd800) << 10) + (low - 0xdc00);
      } else {
        at_ = back;
      }
    }
    if (code >= 0xd800 && code < 0xe000) code = 0xfffd;  // half of a pair is no character
    if (code < 0x80) {
      text += char(code);
    } else if (code < 0x800) {
      text += {char(0xc0 | code >> 6), char(0x80 | (code & 63))};
    } else if (code < 0x10000) {
      text += {char(0xe0 | code >> 12), char(0x80 | (code >> 6 & 63)), char(0x80 | (code & 63))};
    } else {
      text += {char(0xf0 | code >> 18), char(0x80 | (code >> 12 & 63)), char(0x80 | (code >> 6 & 63)),
               char(0x80 | (code & 63))};
    }
    return true;
  }

  bool Hex(uint32_t& code) {
    if (end_ - at_ < 4 || std::from_chars(at_, at_ + 4, code, 16).ptr != at_ + 4)
      return Fail("four hex digits expected");
    at_ += 4;
    return true;
  }

  bool Number(Json& json) {
    const char* start = at_;
    auto digits = [&] {
      const char* first = at_;
      while (at_ < end_ && *at_ >= '0' && *at_ <= '9') ++at_;
      return at_ > first;
    };
    auto take = [&](std::string_view any) { return at_ < end_ && any.find(*at_) != any.npos && ++at_; };
    bool whole = true;
    take("-");
    const char* first = at_;
    if (!digits()) return Fail("a value is missing or misspelt");
    if (*first == '0' && at_ - first > 1) return Fail("a number begins with 0");
    if (take(".")) {
      whole = false;
      if (!digits()) return Fail("digits expected after '.'");
    }
    bool small = false;
    if (take("eE")) {
      whole = false;
      small = at_ < end_ && *at_ == '-';
      take("+-");
      if (!digits()) return Fail("digits expected in the exponent");
    }
    if (whole) {
      int64_t integer = 0;
      uint64_t large = 0;
      if (std::from_chars(start, at_, integer).ec == std::errc()) return json = Json(integer), true;
      if (*start != '-' && std::from_chars(start, at_, large).ec == std::errc()) return json = Json(large), true;
    }
    double number = 0;
    if (std::from_chars(start, at_, number).ec != std::errc()) {
      if (!small) return Fail("a number is too large");
      number = 0;
    }
    json = Json(number);
    return true;
  }

  const char* begin_;
  const char* at_;
  const char* end_;
  size_t values_ = 0;
  std::string problem_;
};

}  // namespace

std::optional<Json> ParseJson(std::string_view text, std::string* error) { return Parser(text).Parse(error); }

// --- Writing ---

class JsonWriter {
 public:
  explicit JsonWriter(bool indented) : indented_(indented) {}

  void Write(const Json& json) {
    std::visit([&](const auto& value) { Write(value); }, json.value_);
  }
  std::string text;

 private:
  void Write(std::monostate) { text += "null"; }
  void Write(bool value) { text += value ? "true" : "false"; }
  template <class T>
  requires std::is_arithmetic_v<T>
  void Write(T value) {
    if constexpr (std::is_floating_point_v<T>) {
      if (!std::isfinite(value)) return Write(std::monostate());
    }
    char digits[40];
    text.append(digits, std::to_chars(digits, digits + sizeof(digits), value).ptr);
  }
  void Write(const std::string& value) {
    static constexpr std::string_view kSigns = "\"\\\b\f\n\r\t", kLetters = "\"\\bfnrt";
    text += '"';
    size_t plain = 0;
    for (size_t i = 0; i < value.size(); ++i) {
      unsigned char c = (unsigned char)(value[i]);
      if (c >= ' ' && c != '"' && c != '\\') continue;
      text.append(value, plain, i - plain);
      plain = i + 1;
      if (size_t which = kSigns.find(char(c)); which != kSigns.npos) {
        text += {'\\', kLetters[which]};
      } else {
        text += {'\\', 'u', '0', '0', "01"[c >> 4], "0123456789abcdef"[c & 15]};
      }
    }
    text.append(value, plain);
    text += '"';
  }
  void Write(const Json::List& items) {
    Group('[', ']', items, [&](const Json& item) { Write(item); });
  }
  void Write(const Json::Object& members) {
    Group('{', '}', members, [&](const auto& member) {
      Write(member.first);
      text += indented_ ? ": " : ":";
      Write(member.second);
    });
  }

  void Group(char open, char close, const auto& parts, auto&& write) {
    text += open;
    ++depth_;
    const char* comma = "";
    for (const auto& part : parts) {
      text += comma;
      comma = ",";
      NewLine();
      write(part);
    }
    --depth_;
    if (!parts.empty()) NewLine();
    text += close;
  }
  void NewLine() {
    if (indented_) text.append(1, '\n').append(size_t(depth_) * 2, ' ');
  }

  bool indented_;
  int depth_ = 0;
};

std::string WriteJson(const Json& json, JsonStyle style) {
  JsonWriter writer(style == JsonStyle::Indented);
  writer.Write(json);
  return std::move(writer.text);
}

// --- Records ---

namespace json_detail {

void AddPlace(std::vector<std::string>& problems, size_t first, std::string_view where) {
  for (size_t i = first; i < problems.size(); ++i) {
    const char* between = problems[i].starts_with('[') || problems[i].starts_with(':') ? "" : ".";
    problems[i] = std::string(where) + between + problems[i];
  }
}

void AddProblem(std::vector<std::string>* problems, const Json& json, const char* wanted) {
  if (problems) problems->push_back(std::string(": ") + json.KindName() + " where " + wanted + " belongs");
}

bool ReadKey(const std::string& name, int64_t& key) {
  auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), key);
  return error == std::errc() && end == name.data() + name.size();
}

}  // namespace json_detail

}  // namespace engine
