// Texts with arguments filled in, and small text helpers. From any thread.
//
//   FormatString("{0:D2}:{1:D2}", 5, 7)   05:07
#pragma once

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace core {

// One value to be filled in; refers to the texts it is made of.
class Argument {
 public:
  template <class T>
  requires(std::integral<T> || std::is_enum_v<T>) Argument(T value)
      : kind_(std::is_same_v<T, bool> ? Kind::Bool
              : std::is_unsigned_v<T> ? Kind::Unsigned
                                      : Kind::Signed),
        size_(sizeof(T)),
        whole_(int64_t(value)) {}
  Argument(char) = delete;  // a letter or a number?
  Argument(float value) : kind_(Kind::Float), real_(value) {}
  Argument(double value) : kind_(Kind::Double), real_(value) {}
  Argument(std::string_view text) : kind_(Kind::Text), text_(text) {}
  Argument(const std::string& text) : Argument(std::string_view(text)) {}
  Argument(const char* text) : Argument(std::string_view(text ? text : "")) {}

  // Forms: none, "D5" (at least five digits) and "X2" (hexadecimal) for whole numbers. False for any other.
  bool AppendTo(std::string& out, std::string_view form = {}) const;

 private:
  enum class Kind { Signed, Unsigned, Bool, Float, Double, Text };
  Kind kind_;
  int size_ = 0;
  int64_t whole_ = 0;
  double real_ = 0;
  std::string_view text_;
};

// Appends `format` with its items "{0}", "{1:D5}" filled; "{{" and "}}" are braces. Says what is wrong, or nothing.
std::string AppendFormat(std::string& out, std::string_view format, std::span<const Argument> arguments);

}  // namespace core

namespace Vyx::Util::Utils {

// A format that cannot be filled is reported and comes back as it is.
std::string FormatList(std::string_view format, std::initializer_list<core::Argument> arguments);
template <class... Args>
std::string FormatString(std::string_view format, const Args&... arguments) {
  return FormatList(format, {core::Argument(arguments)...});
}

// The texts of all arguments, one after the other.
template <class... Args>
std::string GetString(const Args&... arguments) {
  std::string text;
  (core::Argument(arguments).AppendTo(text), ...);
  return text;
}

// At most `maxlength` characters; a longer text ends in three dots.
std::string CutString(const std::string& text, int maxlength);

// 37 characters, different each time.
std::string GenerateUUID();

std::string ToHexString(std::span<const uint8_t> bytes);
// Blanks are skipped; of an odd number of digits the last one stands alone. None of it when a digit is none.
std::vector<uint8_t> strToHexByte(std::string_view text);

}  // namespace Vyx::Util::Utils
