// One entry of a reward: what drops, what boxes hold, what windows show and what the save is given.
#pragma once

#include "core/text.h"
#include "engine/callback.h"

namespace TableTool {

enum class PropType : int { eCurrency = 1, eEquip = 3, eCard = 5, eHero = 6 };

// The ids of currencies. Among the drops of a battle 2001 is gold as well.
enum CurrencyType : int {
  Gold = 1,
  Diamond = 2,
  Key = 3,
  Reborn = 4,
  DiamondBoxNormal = 21,
  DiamondBoxLarge = 22,
  FicheBoxNormal = 23,
  FicheBoxLarge = 24,
  Equip_Random_Quality_1 = 101,  // and so on
  Equip_Random_Quality_8 = 108,
  EquipExp_Random = 201,
  LevelExp = 1001,
  BattleGold = 1002,
  BattleDiamond = 1003,
};

struct DropData {
  PropType type{};
  int id = 0;  // a currency, an equipment row or a talent
  int count = 0;
  uint64_t uniqueid = 0;
  engine::Callback<void()> OnClose;  // when the window that shows the entry is done with it; never stored

  DropData() = default;
  DropData(PropType type, int id, int count) : type(type), id(id), count(count) {}

  template <class C>
  void Columns(C& c) {
    c("type", type)("id", id)("count", count)("uniqueid", uniqueid);
  }

  bool can_fly() const { return type == PropType::eCurrency && id >= Gold && id <= Key; }
  bool is_equipexp() const { return type == PropType::eEquip && id >= 30101 && id <= 30104; }
  bool is_base_currency() const {
    return type == PropType::eCurrency &&
           ((id >= Gold && id <= Reborn) || id == DiamondBoxNormal || id == DiamondBoxLarge);
  }
  bool SameThing(const DropData& other) const { return type == other.type && id == other.id; }  // whatever the count
  std::string ToString() const { return Vyx::Util::Utils::FormatString("{0}:{1}!", id, count); }
};

}  // namespace TableTool
