// Shops: in a run, between runs, and the mystic one that may show up in a room.
#pragma once

#include <map>

#include "core/weight_random.h"
#include "tables/model.h"

namespace TableTool {

// A product of the mystic shop.
struct Shop_MysticShop : LocalBean {
  int ID = 0;
  std::vector<int> Stage;  // chapters that have it
  int ShopType = 0;
  std::vector<int> Position;  // slots, from 1
  int ProductType = 0, ProductId = 0, ProductNum = 0;
  int PriceType = 0;  // 1 gold, 2 diamonds
  int Price = 0;
  int Weights = 0;
  int AdProb = 0;

  void Columns(ColumnList& c) {
    c("ID", ID)("Stage", Stage)("ShopType", ShopType)("Position", Position)("ProductType", ProductType)(
        "ProductId", ProductId)("ProductNum", ProductNum)("PriceType", PriceType)("Price", Price)("Weights", Weights)(
        "AdProb", AdProb);
  }
};

// The mystic shop: whether it stands in a room, and what it sells. Its chance grows with every room without it.
class Shop_MysticShopModel : public LocalModel<Shop_MysticShop> {
 public:
  void Init() override;

  bool RandomShop(int stage, int roomid, int roomtype);  // draws for the room whose door has just opened
  void AddRatio(int stage);                              // a room of a run that has had its shop
  int GetRandomShopType();                               // 0 when the chapter has no shop
  std::vector<const Shop_MysticShop*> GetListByStage(int stage, int shoptype);  // one product a slot
  static int GetSellCount(int shoptype);                                        // slots

 private:
  using Picker = Vyx::Util::WeightRandom;
  struct ShopData {
    std::map<int, std::map<int, Picker>> slots;  // by slot and shop type
  };
  std::map<int, ShopData> products_;  // by chapter
  std::map<int, Picker> types_;
};

// Whether the mystic shop shows up, by chapter; chances in ten-thousandths.
struct Shop_MysticShopShow : LocalBean {
  int ID = 0;
  int ShowProb = 0;
  int AddProb = 0;                // more after each room without it
  std::vector<int> ShowRoom;      // first and last room
  std::vector<int> ShopTypeProb;  // weights of the types 1, 2, 3 …

  void Columns(ColumnList& c) {
    c("ID", ID)("ShowProb", ShowProb)("AddProb", AddProb)("ShowRoom", ShowRoom)("ShopTypeProb", ShopTypeProb);
  }
};

struct Shop_Shop : LocalBean {
  int ID = 0;  // 101 to 103: gold for diamonds
  int ShopType = 0;
  std::vector<int> ShowCond, CloseCond;
  int Position = 0;
  int ProductType = 0, ProductId = 0, ProductNum = 0;
  int PriceType = 0;
  float Price = 0;

  void Columns(ColumnList& c) {
    c("ID", ID)("ShopType", ShopType)("ShowCond", ShowCond)("CloseCond", CloseCond)("Position", Position)(
        "ProductType", ProductType)("ProductId", ProductId)("ProductNum", ProductNum)("PriceType", PriceType)("Price",
                                                                                                              Price);
  }
};

class Shop_ShopModel : public LocalModel<Shop_Shop> {
 public:
  int get_buy_gold_diamond(int index) const;  // what the gold packs 0, 1 and 2 cost
};

// Gold for one diamond, by progress; levels rising.
struct Shop_Gold : LocalBean {
  int ID = 0, Level = 0, Price = 0;

  void Columns(ColumnList& c) { c("ID", ID)("Level", Level)("Price", Price); }
};

class Shop_GoldModel : public LocalModel<Shop_Gold> {
 public:
  int GetDiamond2Gold() const;  // gold for one diamond, where the player has got to
  int GetGold(int level) const;
};

// Offers of the first shop of a run.
struct Shop_ReadyShop : LocalBean {
  int ID = 0;
  int ProductType = 0, ProductId = 0, ProductNum = 0;  // Shop_item
  int PriceType = 0, Price = 0;

  void Columns(ColumnList& c) {
    c("ID", ID)("ProductType", ProductType)("ProductId", ProductId)("ProductNum", ProductNum)("PriceType", PriceType)(
        "Price", Price);
  }
};

// What is bought in a run. EffectType 1: modifiers; 2: "weight, item", of which one is drawn.
struct Shop_item : LocalBean {
  int ItemID = 0, Type = 0, Quality = 0, EffectType = 0;
  std::vector<std::string> EffectArgs;

  void Columns(ColumnList& c) {
    c("ItemID", ItemID)("Type", Type)("Quality", Quality)("EffectType", EffectType)("EffectArgs", EffectArgs);
  }
};

}  // namespace TableTool
