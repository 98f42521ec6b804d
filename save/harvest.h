// The idle harvest: while the player is away the harvest card brings gold every minute, and now and then a material.
// And the shop's packs of gold, which are so many hours of it.
#pragma once

#include <array>
#include <cstdint>
#include <map>

#include "save/purse.h"
#include "save/store.h"
#include "tables/drops.h"

namespace LocalSave {

struct HarvestData : LocalSaveBase {
  int64_t beforeexcutetime = -1;  // up to here the minutes have been counted
  int64_t startservertime = 0;    // the last collection
  int gold = 0;
  std::map<int, TableTool::DropData> mItems;  // by id

  template <class C>
  void Columns(C& c) {
    c("beforeexcutetime", beforeexcutetime)("startservertime", startservertime)("gold", gold)("mItems", mItems);
  }

  // The card is owned and the time is known: by the server's clock, or by the phone's while there is no server.
  bool is_available();
  void init_last_time(int64_t time);
  int64_t harvest_time();  // seconds since the last collection
  int64_t wait_time();     // until the next one
  bool can_reward();       // once an hour

  bool refresh_rewards();            // counts the minutes since the last call; false when there was none
  TableTool::Drops GetList() const;  // what waits
  Got Get_to_pack();                 // collects it; nothing before the hour is over
  void Clear();
  void Unlock();  // the card was drawn for the first time

 private:
  int current_refresh_minutes();
  void AddItem(const TableTool::DropData& item);
};

HarvestData& mHarvest();

// An exchange that the game server was asked about: see exchange.h.
struct GoldExchange {
  static constexpr int kDiamonds = 50;
  uint32_t id = 0;  // its number there; 0: nobody was asked yet
  int64_t gold = 0;

  template <class C>
  void Columns(C& c) {
    c("id", id)("gold", gold);
  }
};

struct ShopLocal : LocalSaveBase {
  bool bRefresh = true;   // whoever shows the packs clears this
  GoldExchange exchange;  // that nobody has answered

  template <class C>
  void Columns(C& c) {
    c("exchange", exchange);
  }

  static int gold_time(int index);      // hours of harvest in the packs 0, 1 and 2
  static int64_t buy_golds(int index);  // their gold
};

ShopLocal& mShop();
int64_t GetNeedDiamond(int64_t gold);  // what the shop asks for so much gold

}  // namespace LocalSave
