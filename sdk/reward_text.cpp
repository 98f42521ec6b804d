/*
 * Takes reward answers apart: ParseRewards reads the JSON and gives the text of each entry to
 * NumbersOf, which cuts it at the underscores.
 */
#include "sdk/reward_text.h"

#include <algorithm>

#include "sdk/opt_json.h"

namespace sdk {

std::vector<int> NumbersOf(std::string_view text, size_t count) {
  std::vector<int> numbers(count);
  for (int& number : numbers) {
    // "5002_30" with a count of 3 gives 5002, 30 and 0: behind the last underscore the text is
    // empty.
    size_t end = text.find('_');
    number = engine::ParseNumber(text.substr(0, end), 0);
    text = end == text.npos ? "" : text.substr(end + 1);
  }
  return numbers;
}

RewardAnswer ParseRewards(std::string_view answer) {
  engine::Json json = ParseObject(answer);
  RewardAnswer read{optInt(json, "status"), {}};
  // Without a list `rewards` stays unset, which a caller can tell from an empty list.
  if (!json["data"].IsList()) return read;
  read.rewards.emplace();
  for (const engine::Json& entry : json["data"].Items()) {
    std::string text = TextOf(entry);
    if (text.find('_') == text.npos) continue;
    auto numbers = NumbersOf(text, 3);
    read.rewards->push_back({numbers[0], numbers[1], numbers[2]});
  }
  return read;
}

}  // namespace sdk
