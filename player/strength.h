// Heroes as strong as those who have come so far, without the runs that made them so.
#pragma once

#include <algorithm>
#include <cmath>
#include <string>

#include "battle/battle_module_data.h"
#include "battle/entity_base.h"
#include "battle/game_logic.h"
#include "battle/hp_slider.h"
#include "battle/self_attribute_data.h"
#include "engine/numbers.h"

struct Strength {
  int64_t health = 0, attack = 0;

  // Who fights as well as careers did in the middle of that chapter; 1.5 is half-way to the middle of the second.
  // Theirs had pets, cards and what worn things do beside hit points and attack: here these count as both. Their own
  // were 1980, 6400, 22100, 90400, 289000 and 870000, and 966, 2930, 10400, 44100, 154000 and 503000.
  static Strength At(float chapter) {
    constexpr float kHealth[] = {1880, 10400, 29800, 108500, 346000, 1045000},
                    kAttack[] = {1730, 7300, 27000, 154000, 545000, 2620000};
    auto at = [place = chapter - 1](const float* middles) {
      int before = std::clamp(int(std::floor(place)), 0, 4);
      return int64_t(middles[before] * std::pow(middles[before + 1] / middles[before], place - float(before)));
    };
    return {std::max<int64_t>(at(kHealth), 600), at(kAttack)};
  }

  // Hit points and attack: 5000,980
  static Strength Read(const std::string& text) {
    size_t comma = text.find(',');
    return {engine::ParseNumber(text.substr(0, comma), 0),
            comma == text.npos ? 0 : engine::ParseNumber(text.substr(comma + 1), 0)};
  }

  // The hero of the run that has just begun.
  void Give() const {
    EntityData& hero = *GameLogic::Self()->m_EntityData;
    for (auto [name, more] :
         {std::pair("HPMax", health - hero.MaxHP), {"Attack", attack - hero.attribute.AttackValue.Value()}}) {
      hero.ExcuteAttributes(name, more);
      GameLogic::SelfAttribute().attribute.Excute(name, more);  // for its other form
    }
    GameLogic::Self()->ChangeHPMust(nullptr, hero.MaxHP - hero.CurrentHP);
    if (auto* bar = GameLogic::Self()->m_HPSlider.get()) bar->Init(*GameLogic::Self());  // as wide as if it began so
  }
};
