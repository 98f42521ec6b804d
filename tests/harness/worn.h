// Gear as a player has it who has come far.
#pragma once

#include "save/equips.h"

inline void Wear(int id, int level) {
  LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(id, 1));
  auto piece = LocalSave::GetPropByID(id);
  if (!piece) return;
  piece->Level = level;
  if (auto slot = LocalSave::Equip_GetCanWearIndex(*piece)) LocalSave::EquipWear(*piece, *slot);
}
