// Everything the player can own besides currencies: pieces, materials, consumables, talent-card items.
#pragma once

#include <map>

#include "tables/goods.h"
#include "tables/model.h"

namespace TableTool {

enum EquipType { eAll = -1, eEquip, eMaterial, eConsumables, eFiche };  // the last: cards, which are worn
enum class EquipQuality { None, White, Green, Blue, Purple, Golden, Red };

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

  bool IsBaby() const { return Position == 6 && PropType != eFiche; }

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

// What an owned item gives, by its row and level. An item without a row gives nothing.
class Equip_equipModel : public LocalModel<Equip_equip> {
 public:
  void Init() override;

  // Items that are not counted, by quality; none for a quality without any.
  const std::vector<int>* GetQuality(int quality) const;
  int RandomByQuality(int quality) const;  // 0 without any
  int RandomEquipExp() const;              // any material: what upgrades cost

  std::vector<Goods_goods::GoodData> GetEquipAttributes(int equipId, int level) const;
  // As the screens show them: with the hero's bonus for the position, and not above the highest level. The equipment
  // book shows them without the bonus.
  std::vector<Goods_goods::GoodShowData> GetEquipShowAttrs(int equipId, int level, float up) const;
  // "+ 24": what one more level adds; empty for what it leaves as it is.
  std::vector<std::string> GetEquipAttributesNext(int equipId, int level, float up) const;
  float GetUpPercent(int equipId) const;  // that bonus, as a fraction. The hero is summed up for it: ask once

  // Additional skills are skill ids or modifiers.
  std::vector<int> GetSkills(int equipId) const;
  std::vector<std::string> GetEquipAddAttributes(int equipId) const;
  std::vector<std::string> GetEquipShowAddAttributes(int equipId) const;  // both as texts

  std::vector<int> GetListByPosition(int position) const;
  int GetAttributeAllCount(int equipId) const;
  std::vector<int> GetFiches(int PropType, int Quality) const;  // items of that kind and quality

 private:
  std::map<int, std::vector<int>> mQualities_;
  std::vector<int> mEquipExps_;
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
