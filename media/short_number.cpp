#include "media/short_number.h"

#include <cmath>

#include "engine/numbers.h"
#include "engine/parts.h"
#include "media/language_manager.h"

// The text says how: the sign before tenths, then each unit behind its number of zeros, ".|6M|9B".
std::string ShortNumber(int64_t number) {
  constexpr double kShort = 1e6, kWhole = 100;  // so many of a unit need no tenths
  const double size = std::abs(double(number));
  if (size < kShort) return engine::ToText(number);
  const std::string units = LanguageManager::Get().GetLanguageByTID("number_short");
  std::string_view rest = units;
  const std::string_view point = engine::TakePart(rest, '|');
  std::string text = engine::ToText(number);
  while (!rest.empty()) {
    const std::string_view unit = engine::TakePart(rest, '|');
    const size_t name = std::min(unit.find_first_not_of("0123456789"), unit.size());
    const double one = std::pow(10, engine::ParseNumber<int>(unit.substr(0, name), 0));
    if (size < one) break;
    const int64_t tenths = engine::ToLong(size / one * 10);
    text = (number < 0 ? "-" : "") + engine::ToText(tenths / 10);
    if (size < one * kWhole && tenths % 10 != 0) text += std::string(point) + engine::ToText(tenths % 10);
    text += unit.substr(name);
  }
  return text;
}
