// What the files of the equipment store share: equips.cpp has the things, their file and the rules about them,
// equips_worn.cpp the slots, equips_server.cpp what the game server says. Everybody else asks equips.h.
#pragma once

#include "save/equips.h"

namespace LocalSave::equips {

EquipData& Store();
void Save();  // something has changed
void Tell();  // the badges of the menu may have, too

EquipRef Add(EquipOne one);  // none when its unique id is known
void Remove(const std::string& uniqueID);
void TakeOver(EquipOne& one, uint64_t rowID, int equipID, int level, int count);
void Know(const EquipOne& one);  // from now on it stands in the book, and the material that it needs may drop

void CheckWears();  // worn is what stands in a slot
bool Free(int slot);
bool PutOn(std::span<std::string> slots, const EquipOne& given, int slot);
bool TakeOff(std::span<std::string> slots, const std::string& uniqueID);
void Worn(bool tell);  // the slots have changed
void GiveStartWeapon();
void WearBestWeapon();  // or the first one

}  // namespace LocalSave::equips
