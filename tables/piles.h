// Amounts that fall in piles, as several tables write them: of the entries "count, weight, min, max" one is drawn.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/weight_random.h"

namespace TableTool {

class Piles {
 public:
  explicit Piles(const std::vector<std::string>& entries = {});

  bool IsEmpty() const { return sets_.GetAllWeight() <= 0; }  // then there is nothing to draw
  std::vector<int> Draw() const;

 private:
  struct Set : Vyx::Util::WeightRandomDataBase {
    int count = 0, min = 0, max = 0;
  };
  Vyx::Util::WeightRandomOf<Set> sets_;
};

// The numbers of "1, 20, 3"; 0 for what is none.
std::vector<int> ReadNumbers(std::string_view text);

// One of `min` to `max`, both included.
int RandomUpTo(int min, int max);

}  // namespace TableTool
