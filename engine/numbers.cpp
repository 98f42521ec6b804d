/*
 * Turns numbers into text and back through std::to_chars and std::from_chars, which take no notice
 * of the locale. The writers share one template and differ only in the format and precision they
 * pass on. The reader is a template too, instantiated at the end for the six types that the header
 * lists, and answers text it cannot read with an empty optional.
 */
#include "engine/numbers.h"

#include <charconv>
#include <cmath>

namespace engine {
namespace {

template <class T, class... Form>
std::string Write(T value, Form... form) {
  char text[64];
  auto end = std::to_chars(text, text + sizeof(text), value, form...).ptr;
  return std::string(text, end);
}

}  // namespace

// Adding zero takes the sign off a negative zero.
std::string ToText(float value) { return Write(value + 0.f, std::chars_format::general, 7); }
std::string ToText(double value) { return Write(value + 0., std::chars_format::general, 15); }
std::string ToExactText(float value) { return Write(value); }
std::string ToExactText(double value) { return Write(value); }

template <class T>
std::optional<T> ParseNumber(std::string_view text) {
  constexpr std::string_view blanks = " \t\r\n";
  size_t first = text.find_first_not_of(blanks);
  if (first == text.npos) return {};
  text = text.substr(first, text.find_last_not_of(blanks) - first + 1);
  // from_chars takes no leading plus, so one is dropped: "+5" reads as 5. "+-5" and a lone "+"
  // keep theirs and fail.
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return {};
  if constexpr (std::is_floating_point_v<T>) {
    // from_chars also reads "inf" and "nan"; here they count as no number.
    if (!std::isfinite(value)) return {};
  }
  return value;
}

template std::optional<int> ParseNumber(std::string_view);
template std::optional<int64_t> ParseNumber(std::string_view);
template std::optional<uint32_t> ParseNumber(std::string_view);
template std::optional<uint64_t> ParseNumber(std::string_view);
template std::optional<float> ParseNumber(std::string_view);
template std::optional<double> ParseNumber(std::string_view);

}  // namespace engine
