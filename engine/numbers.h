// Numbers to and from text, the same in every country, and numbers to integers.
#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

// As people read them: "7.5", "5", "-0.25". A float has at most seven significant digits, a double fifteen.
std::string ToText(std::integral auto value);
std::string ToText(float value);
std::string ToText(double value);
// The shortest text that reads back as exactly this value; for files.
std::string ToExactText(float value);
std::string ToExactText(double value);

// The whole text must be one number of the kind asked for, blanks around it aside; else none.
// For int, int64_t, uint32_t, uint64_t, float and double.
template <class T>
std::optional<T> ParseNumber(std::string_view text);
template <class T>
T ParseNumber(std::string_view text, T otherwise) {
  return ParseNumber<T>(text).value_or(otherwise);
}

// Cuts the fraction off. What does not fit becomes the nearest integer that does; no number at all becomes 0.
constexpr int64_t ToLong(double value) {
  if (value >= 0x1p63) return INT64_MAX;
  if (value <= -0x1p63) return INT64_MIN;
  return value == value ? int64_t(value) : 0;
}
constexpr int ToInt(double value) {
  int64_t whole = ToLong(value);
  return whole > INT32_MAX ? INT32_MAX : whole < INT32_MIN ? INT32_MIN : int(whole);
}

// Sums and products that stop at the ends of the range.
constexpr int64_t Plus(int64_t a, int64_t b) {
  int64_t sum = 0;
  return !__builtin_add_overflow(a, b, &sum) ? sum : a < 0 ? INT64_MIN : INT64_MAX;
}
constexpr int64_t Times(int64_t a, int64_t b) {
  int64_t product = 0;
  return !__builtin_mul_overflow(a, b, &product) ? product : (a < 0) != (b < 0) ? INT64_MIN : INT64_MAX;
}

std::string ToText(std::integral auto value) { return std::to_string(value); }

}  // namespace engine
