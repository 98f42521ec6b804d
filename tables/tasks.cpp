/*
 * Turns the reward texts of an achievement into currency drops, and sorts the ids of achievements
 * by stage once at Init for the look-ups that follow.
 */
#include "tables/tasks.h"

#include "core/report.h"
#include "engine/numbers.h"

namespace TableTool {

std::vector<DropData> Achieve_Achieve::GetRewards() const {
  std::vector<DropData> rewards;
  auto report = [this](const char* what) { core::Reported("LocalSave_Achieve.Achieve_Achieve", what, ID); };
  for (std::string_view text : Rewards) {
    // Without a colon this is the length of the text, which keeps both substr calls in range and
    // leaves the count empty.
    size_t colon = std::min(text.find(':'), text.size());
    std::string_view count = text.substr(std::min(colon + 1, text.size()));
    if (colon == text.size() || count.find(':') != count.npos) report("achieveid:[{0}] Rewards.Length != 2 !!!");
    // "1:20:5" is reported but still gives id 1 and count 20.
    count = count.substr(0, count.find(':'));
    auto id = engine::ParseNumber<int>(text.substr(0, colon)), amount = engine::ParseNumber<int>(count);
    if (!id) report("achieveid:[{0}] id is not a int type!!! ");
    if (!amount && colon < text.size()) report("achieveid:[{0}] count is not a int type!!! ");
    // What cannot be read becomes 0, so there is one entry for each text.
    rewards.emplace_back(PropType::eCurrency, id.value_or(0), amount.value_or(0));
  }
  return rewards;
}

void Achieve_AchieveModel::Init() {
  for (const Achieve_Achieve& row : GetAllBeans()) {
    all_[row.Stage].push_back(row.ID);
    if (!row.IsGlobal()) local_[row.Stage].push_back(row.ID);
  }
}

const std::vector<int>& Achieve_AchieveModel::GetStageList(int stageid, bool haveglobal) const {
  // Static, since a reference to it is returned.
  static const std::vector<int> none;
  auto& lists = haveglobal ? all_ : local_;
  auto found = lists.find(stageid);
  return found == lists.end() ? none : found->second;
}

int Achieve_AchieveModel::GetStage(int id) const {
  const Achieve_Achieve* row = GetBeanById(id);
  return row ? row->Stage : 0;
}

}  // namespace TableTool
