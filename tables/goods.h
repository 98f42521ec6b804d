// Things that lie in rooms, and the one text form in which all tables write a change of an attribute: "Attack + 100",
// "Crit% + 5", "Baby:HPMax% + 10". Percents are kept in hundredths of a percent.
#pragma once

#include "tables/record.h"

class EntityBase;

namespace TableTool {

struct Goods_goods : LocalBean {
  int GoodID = 0;
  std::string Notes;
  int GoodsType = 0;
  int Ground = 0;
  std::string DropSound;
  int GetSound = 0;
  int SizeX = 0, SizeY = 0;  // cells
  float OffsetX = 0, OffsetY = 0;
  std::vector<std::string> Args;  // modifiers

  // One modifier. The type keeps its "%" and what routes it ("Baby:", "EquipBaby:", "LevelUp:").
  struct GoodData {
    std::string goodType;
    int64_t value = 0;
    bool percent = false;

    std::string ToString() const;
  };
  // As the screens show it: "Attack power + 7.5%".
  struct GoodShowData {
    std::string goodType;  // the name in the player's language
    std::string iconname;  // "Attr_Attack%"
    std::string symbol, value;

    std::string ToString() const { return goodType + " " + symbol + " " + value; }
  };

  // A text that is no modifier is reported and changes nothing.
  static GoodData GetGoodData(std::string_view text);
  static int GetSymbol(std::string_view sign);  // 1, -1, or 0 for all but "+" and "-"
  static GoodShowData GetGoodShowData(const GoodData& data);
  static GoodShowData GetGoodShowData(std::string_view text) { return GetGoodShowData(GetGoodData(text)); }
  static std::string GoodDataToString(const GoodData& data);  // "Attack + 100"
  static void GetAttribute(EntityBase& entity, const GoodData& data);
  static void GetAttribute(EntityBase& entity, std::string_view text) { GetAttribute(entity, GetGoodData(text)); }

  const std::vector<GoodData>& DealGoodsData() const;  // Args, read once
  void GetGoods(EntityBase& entity) const;             // applies them all

  void Columns(ColumnList& c) {
    c("GoodID", GoodID)("Notes", Notes)("GoodsType", GoodsType)("Ground", Ground)("DropSound", DropSound)(
        "GetSound", GetSound)("SizeX", SizeX)("SizeY", SizeY)("OffsetX", OffsetX)("OffsetY", OffsetY)("Args", Args);
  }

 private:
  mutable std::vector<GoodData> list_;
};

// What changes the hero who takes it.
struct Goods_food : LocalBean {
  int GoodID = 0;
  std::string Notes;
  std::string DropSound;
  int GetSound = 0;
  std::vector<std::string> Values;  // modifiers

  const std::vector<Goods_goods::GoodData>& DealGoodsData() const;
  void GetGoods(EntityBase& entity) const;

  void Columns(ColumnList& c) {
    c("GoodID", GoodID)("Notes", Notes)("DropSound", DropSound)("GetSound", GetSound)("Values", Values);
  }

 private:
  mutable std::vector<Goods_goods::GoodData> list_;
};

}  // namespace TableTool
