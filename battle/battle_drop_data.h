// What is to be dropped for the hero to pick up.
#pragma once

#include <memory>
#include <vector>

namespace LocalSave {
struct EquipOne;
}

enum class FoodType { eHP = 101, eGold = 102, eExp = 103, eEquip = 104 };
enum class FoodOneType {
  eHP0020 = 1001,
  eGold01 = 2001,
  eGold02 = 2002,
  eGold03 = 2003,
  eGold04 = 2004,
  eExp01 = 3001,
  eExp02 = 3002,
};

struct BattleDropData {
  FoodType type{};
  FoodOneType childtype{};
  int amount = 0;  // of gold
  std::shared_ptr<LocalSave::EquipOne> equip{};
};

namespace GameLogic {
std::vector<BattleDropData> GetExpList(int exp);  // one large piece for each ten, small ones for the rest
}
