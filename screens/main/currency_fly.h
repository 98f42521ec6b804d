// Coins, diamonds and keys that spring out of a place and fly into the bar of currencies, which counts up as they land.
//
// They only show what the player owns already; ShowGot (purse.h) lets all of a prize fly.
#pragma once

#include <optional>

#include "engine/sequence.h"
#include "tables/reward.h"

class CurrencyFlyCtrl : public engine::Live {
 public:
  using CurrencyType = TableTool::CurrencyType;
  using Landed = engine::Callback<void(int64_t share)>;  // of each icon
  using Finished = engine::Callback<void()>;             // once, after the last one

  // Places are those of the interface's world. While `mask` icons fly, nobody can touch anything. Nothing happens, and
  // nobody is called, for an amount of 0 or less, or while no bar is shown.
  static void PlayGet(CurrencyType type, int64_t amount, Landed one = {}, Finished all = {}, bool mask = true);
  static void PlayGet(CurrencyType type, int64_t amount, engine::Vec3 from, Landed one = {}, Finished all = {},
                      bool mask = true);
  static void PlayGet(CurrencyType type, int64_t amount, engine::Vec3 from, engine::Vec3 to, Landed one = {},
                      Finished all = {}, bool mask = true);
  static void PlayKeyUse(engine::Vec3 from, engine::Vec3 to, Finished all);

  // What the bar is asked to do itself: bodies of the notifications of these names.
  struct CurrencyUseStruct {
    CurrencyType type{};
    int64_t count = 0;
    engine::Vec3 endpos;
    Finished callback;
  };
  struct CurrencyGetStruct {
    CurrencyType type{};
    int64_t count = 0;
    engine::Vec3 startpos;
  };
  static void UseCurrency(CurrencyType type, int64_t count, engine::Vec3 to, Finished callback);
  static void GetCurrency(CurrencyType type, int count, engine::Vec3 from);

  // Where its icon stands in the bar; none while no bar is shown.
  static std::optional<engine::Vec3> PlaceOf(CurrencyType type);

  // A few icons drift out of the bar, then fly to where they are spent. One such flight at a time: another is dropped.
  void UseAction(CurrencyType type, engine::Object& parent, engine::Vec3 from, engine::Vec3 to, int64_t count,
                 Finished callback);
  void DeInit();

 private:
  engine::Ref<engine::Sequence> using_;
};
