// One thing the player owns that comes from the equipment table: a piece, a stack of material, a card.
//
// Only ids, level, count and slot are stored; everything else is worked out from the table. A thing whose row is gone
// keeps its record and answers neutral values.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/attribute_doors.h"
#include "engine/math.h"
#include "tables/equipment.h"
#include "tables/reward.h"

namespace core {
class AttributeSet;
}

namespace LocalSave {

// What is stored of it.
struct EquipStored {
  uint64_t RowID = 0;  // the game server's name for it; 0 while the server does not know it
  int EquipID = 0;
  int Level = 1;
  int Count = 0;
  int WearIndex = -1;  // the slot while worn
  bool bNew = true;    // not looked at yet

  template <class C>
  void Columns(C& c) {
    c("RowID", RowID)("EquipID", EquipID)("Level", Level)("Count", Count)("WearIndex", WearIndex)("bNew", bNew);
  }
};

struct EquipOne : EquipStored {
  std::string UniqueID;  // its key in the equipment store

  const TableTool::Equip_equip* data() const;  // its row, or none

  // --- what it is ---
  bool Overlying() const;  // stackable: counted, never levelled
  TableTool::EquipType PropType() const;
  int Position() const;  // the kind of slot it fits
  int Quality() const;
  bool QualityCanUp() const;
  engine::Colour qualityColor() const;
  int IdBase() const;    // of the same piece in the lowest quality
  int IconBase() const;  // likewise
  int EquipIcon() const;
  std::string TypeIcon() const;  // sprite of the character screen's atlas; empty for stackables
  bool IsWear() const { return WearIndex >= 0; }
  bool IsBaby() const;  // a pet
  bool ShowQualityGoldImage() const;

  // --- levels and their price ---
  int CurrentMaxLevel() const;
  bool IsMax() const { return Level >= CurrentMaxLevel(); }
  int NeedMatID() const;
  int NeedMatCount() const;
  int NeedGold() const;
  int HaveMatCount() const;
  std::string NeedMatUniqueID() const;  // of the player's stack; empty when there is none
  bool GoldEnough() const;
  bool CountEnough() const { return HaveMatCount() >= NeedMatCount(); }
  bool CanLevelUp() const;  // whatever gold it takes
  int BreakNeed() const;    // equal pieces that a fusion takes
  bool CanCombine() const;
  void QualityUp() { ++EquipID; }  // what a fusion makes of it

  void CombineReturn(std::vector<TableTool::DropData>& list) const;  // adds what its levels had cost

  // --- what it gives ---
  void EquipWear(core::AttributeSet& hero) const;
  std::vector<int> GetSkills() const;
  // Of a pet itself, not of its owner.
  std::vector<TableTool::Goods_goods::GoodData> GetBabyAttributes() const;
  std::vector<int> GetBabySkills() const { return GetSkills(); }

  // --- texts ---
  std::string GetAttName(int index) const;
  std::string GetCurrentAttributeString(int index) const;  // "+120", "+7.5%"
  std::string NameOnlyString() const;
  std::string NameString() const;  // with the quality
  std::string QualityString() const;
  std::string InfoString() const;
  std::string SpecialInfoString() const;
  std::string ToString() const;

 private:
  const TableTool::Equip_Upgrade* Upgrade(const char* asking) const;
};

engine::Colour QualityColors(int quality);

}  // namespace LocalSave
