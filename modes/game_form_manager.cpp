/*
 * Draws an event at random, by weight, from one of three lists that the constructor fills from the
 * tables. What the hero has learned is looked up again at each draw and then weighs 0, so it stays
 * in its list but cannot come. RemoveID takes the first entry with that EventID out for as long as
 * this object lives.
 */
#include "modes/game_form_manager.h"

#include <algorithm>

#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "core/chance.h"
#include "tables/registry.h"
#include "tables/rooms.h"

namespace {
constexpr int kNeverOffered = 1007;  // by the demon
}

GameFormManager::GameFormManager() {
  auto fill = [this](const char* name, const auto& table, int without = 0) {
    auto& list = weightList_[name];
    for (auto& row : table.GetAllBeans()) {
      if (row.EventID != without) list.push_back({row.EventID, row.Weight, row.GetID});
    }
  };
  auto& tables = Tables();
  fill(AngelSkill, tables.Room_eventangelskill());
  fill(DemonSkill, tables.Room_eventdemontext2skill(), kNeverOffered);
  fill(GameTurntable, tables.Room_eventgameturn());
}

int GameFormManager::GetRandomID(std::string_view name) const {
  auto found = weightList_.find(name);
  if (found == weightList_.end()) return 0;
  const EntityBase* hero = GameLogic::Self();
  auto weight = [&](const WeightData& one) { return hero && hero->HasLearned(one.skill) ? 0 : one.Weight; };
  int sum = 0;
  for (const WeightData& one : found->second) sum += weight(one);
  if (sum <= 0) return 0;
  // The number lies below the sum. With weights 30, 0 (learned) and 20 the sum is 50; 35 passes
  // the first, leaves 5, and falls on the third.
  int r = GameLogic::Random(0, sum);
  for (const WeightData& one : found->second) {
    if (r < weight(one)) return one.EventID;
    r -= weight(one);
  }
  return 0;
}

void GameFormManager::RemoveID(std::string_view name, int EventID) {
  auto found = weightList_.find(name);
  if (found == weightList_.end()) return;
  auto& list = found->second;
  auto one = std::find_if(list.begin(), list.end(), [&](auto& data) { return data.EventID == EventID; });
  if (one != list.end()) list.erase(one);
}
