// What the events of a run may still offer: weighted lists from the tables, from which a skill goes once it is taken.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/live.h"

class GameFormManager : public engine::Live {
 public:
  static constexpr const char *AngelSkill = "AngelSkill", *DemonSkill = "DemonSkill", *GameTurntable = "GameTurntable";
  struct WeightData {
    int EventID = 0, Weight = 0, skill = 0;
  };

  GameFormManager();
  int GetRandomID(std::string_view name) const;  // an EventID; 0 when the hero knows all that is left
  void RemoveID(std::string_view name, int EventID);

 private:
  std::map<std::string, std::vector<WeightData>, std::less<>> weightList_;
};
