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
  // were 2100, 7300, 23000, 75000, 215000 and 680000, and 800, 3300, 11400, 37000, 110000 and 420000.
  static Strength At(float chapter) {
    constexpr float kHealth[] = {2300, 9000, 28000, 90000, 260000, 820000},
                    kAttack[] = {1700, 8200, 28000, 115000, 360000, 1450000};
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
