// Gear as a player has it who has come far.
#pragma once

#include "save/equips.h"
#include "save/purse.h"

inline void Wear(int id, int level) {
  LocalSave::AddEquipInternal(LocalSave::GetNewEquipByID(id, 1));
  auto piece = LocalSave::GetPropByID(id);
  if (!piece) return;
  piece->Level = level;
  if (auto slot = LocalSave::Equip_GetCanWearIndex(*piece)) LocalSave::EquipWear(*piece, *slot);
}

// A bag with some of everything: pieces, cards, scrolls, things to open.
inline void FillBag() {
  for (int id : {1020302, 1010102, 1010201, 1010203, 1050302, 1060102, 1020102, 1010401, 1050401,
                 1060401, 1010301, 1020401, 2010103, 2020104, 2030102, 2040103, 2050101, 2070102,
                 2060103, 2020103, 2010102, 2040102, 10005,   10008,   20000}) {
    LocalSave::Give({LocalSave::Thing(id, 1)});
  }
  for (int id : {30101, 30102, 30103, 30104, 30105}) LocalSave::Give({LocalSave::Thing(id, 40 + id % 100 * 7)});
  int i = 0;
  for (auto& one : LocalSave::GetHaveEquips(false)) {
    one->Level = 1 + 5 * (i % 3), one->bNew = i++ % 4 == 1;
  }
}
