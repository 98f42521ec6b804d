// Rewards as the publishers write them: "type_id_count", and the answers that list them.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

namespace sdk {

struct RewardText {
  int type = 0, id = 0, count = 0;
};

// {"status":1,"data":["1_50001_500","2_50004_1"]}. An entry without an id is left out; what is no number is 0.
struct RewardAnswer {
  int status = 0;  // 0: refused, or nothing that can be read
  std::optional<std::vector<RewardText>> rewards;
};
RewardAnswer ParseRewards(std::string_view answer);

// The first numbers of "5002_30"; 0 for those that are missing or none.
std::vector<int> NumbersOf(std::string_view text, size_t count);

}  // namespace sdk
