// Everything the player can own besides currencies: pieces, materials, consumables, talent-card items.
#pragma once

#include "tables/record.h"

namespace TableTool {

struct Equip_equip : LocalBean {
  int Id = 0;
  std::string Name;
  int PropType = 0;   // EquipType
  int Overlying = 0;  // not 0: counted, never levelled
  int Position = 0;   // 1 weapon, 2 armour, 5 ornament, 6 pet
  int Type = 0;
  int EquipIcon = 0;
  int Quality = 0;                      // EquipQuality
  std::vector<std::string> Attributes;  // at level 1
  std::vector<int> AttributesUp;        // more a level, each; whole percent for percents
  std::vector<int> Skills;
  std::vector<std::string> SkillsUp;
  std::vector<std::string> AdditionSkills;  // skill ids and modifiers
  std::vector<int> UnlockCondition;
  std::string InitialPower, AddPower, Powerratio;
  std::vector<int> SuperID;
  int BreakNeed = 0;
  int MaxLevel = 0;
  int UpgradeNeed = 0;  // the material that levels cost
  int Score = 0, SellPrice = 0;
  std::vector<std::string> CritSellProb;
  std::vector<int> SellDiamond, CardCost, CoinCost;
  bool Install = false;
  std::string primaryKey;

  void Columns(ColumnList& c) {
    c("Id", Id)("Name", Name)("PropType", PropType)("Overlying", Overlying)("Position", Position)("Type", Type)(
        "EquipIcon", EquipIcon)("Quality", Quality)("Attributes", Attributes)("AttributesUp", AttributesUp)(
        "Skills", Skills)("SkillsUp", SkillsUp)("AdditionSkills", AdditionSkills)("UnlockCondition", UnlockCondition)(
        "InitialPower", InitialPower)("AddPower", AddPower)("Powerratio", Powerratio)("SuperID", SuperID)(
        "BreakNeed", BreakNeed)("MaxLevel", MaxLevel)("UpgradeNeed", UpgradeNeed)("Score", Score)(
        "SellPrice", SellPrice)("CritSellProb", CritSellProb)("SellDiamond", SellDiamond)("CardCost", CardCost)(
        "CoinCost", CoinCost)("Install", Install)("primaryKey", primaryKey, As::TextOrBlank);
  }
};

// The price of one level.
struct Equip_Upgrade : LocalBean {
  int LevelId = 0;  // from this level to the next
  int UpMaterials = 0, UpCoins = 0;

  void Columns(ColumnList& c) { c("LevelId", LevelId)("UpMaterials", UpMaterials)("UpCoins", UpCoins); }
};

struct Equip2_equip2 : LocalBean {
  int Id = 0;
  std::string Name;
  int Position = 0, Type = 0, Icon = 0, DropIcon = 0;
  std::string BaseAttributes;
  int LevelBaseAttributes = 0;
  std::vector<std::string> AdditionSkills;
  std::vector<int> UnlockCondition, SuperID, CoinCost;

  void Columns(ColumnList& c) {
    c("Id", Id)("Name", Name)("Position", Position)("Type", Type)("Icon", Icon)("DropIcon", DropIcon)(
        "BaseAttributes", BaseAttributes)("LevelBaseAttributes", LevelBaseAttributes)("AdditionSkills", AdditionSkills)(
        "UnlockCondition", UnlockCondition)("SuperID", SuperID)("CoinCost", CoinCost);
  }
};

}  // namespace TableTool
