/*
 * Reads entries into weighted sets, from which Draw picks one by weight and then rolls each amount
 * separately. The entry "2, 30, 5, 9" has weight 30 and gives two amounts from 5 to 9.
 */
#include "tables/piles.h"

#include <algorithm>

#include "core/chance.h"
#include "core/report.h"
#include "engine/numbers.h"

namespace TableTool {

std::vector<int> ReadNumbers(std::string_view text) {
  std::vector<int> numbers;
  // The text after the last comma is read too, so an empty text gives a single 0.
  for (size_t comma = 0; comma != text.npos; text.remove_prefix(comma == text.npos ? 0 : comma + 1)) {
    comma = text.find(',');
    numbers.push_back(engine::ParseNumber<int>(text.substr(0, comma), 0));
  }
  return numbers;
}

// The upper bound of Random is exclusive, and adding 1 to INT32_MAX would overflow.
int RandomUpTo(int min, int max) { return GameLogic::Random(min, max < INT32_MAX ? max + 1 : max); }

Piles::Piles(const std::vector<std::string>& entries) {
  for (const std::string& entry : entries) {
    std::vector<int> numbers = ReadNumbers(entry);
    if (numbers.size() != 4) core::Reported("Piles", "\"{0}\" is not: count, weight, min, max", entry);
    // Missing numbers become 0 and extra ones are dropped, so the four indexes below exist.
    numbers.resize(4);
    Set set;
    set.count = std::clamp(numbers[0], 0, 1000);
    set.min = numbers[2];
    set.max = numbers[3];
    sets_.Add(set, numbers[1]);
  }
}

std::vector<int> Piles::Draw() const {
  const Set& set = sets_.GetRandom();
  std::vector<int> amounts(size_t(set.count));
  for (int& amount : amounts) amount = RandomUpTo(set.min, set.max);
  return amounts;
}

}  // namespace TableTool
