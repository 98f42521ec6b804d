// What single monsters leave behind beside experience and hearts: gold while they are hit, equipment and its materials
// when they die.
#pragma once

#include "battle/doors.h"
#include "core/ask.h"

class DropManager : core::Answers<battle::Drops> {
 public:
  engine::Own<battle::DropBase> Make(Rule rule) const override;

  // --- added to a list when such a monster dies ---
  static void GetRandomEquipExp(std::vector<BattleDropData>& list, const TableTool::Soldier_soldier& row);
  static void Modfy_GetRandomEquip(std::vector<BattleDropData>& list, const TableTool::Soldier_soldier& row);

  static std::vector<BattleDropData> Modfy_GetDropList(int id);            // one draw of equipment for a character
  static std::vector<BattleDropData> GetRandomGoldHitted(int golddropid);  // its pieces of gold
};
