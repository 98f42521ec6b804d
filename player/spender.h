// What a sensible player does between two runs with all that it has won, by the functions that the windows ask: it
// takes the boxes along the road, those of the day and the gifts of the campaigns, lets heroes join, opens boxes for
// diamonds, fuses and wears its best, draws a talent when that leaves half of the gold, and raises what it wears
// and its hero. The harvest is its, too, and what wanted bosses have left who were beaten (TestPlayer::Hunt). With
// videos it takes each offer of the shop once, turns the lucky wheel, and has the prizes of the board and the day
// doubled.
#pragma once

#include <algorithm>
#include <string>

#include "save/local_save.h"

class Spender {
 public:
  struct Bought {
    int chests = 0, fused = 0, equips = 0, cards = 0, heroes = 0;
    std::string Text() const;
  };

  static Bought Spend(bool videos = false);

  // Whoever sees the power of both wears the stronger one.
  static bool Better(const LocalSave::EquipRef& one, const LocalSave::EquipRef& worn);

  // What it wears, as quality and level, and what it has left.
  static std::string Owned();

 private:
  using EquipRef = LocalSave::EquipRef;

  static void TakeRoadBoxes();

  // All that the explore page gives for nothing, and one gift more for every twenty keys.
  static void TakeGifts();

  // It hands in what is done, and opens the boxes of the day.
  static void TakeTasks(bool videos);

  static void TakeBounties(bool videos);

  // The game was closed for a while.
  static void Reopen();

  static void TakeOffers(Bought& bought);

  // Cards first, while places for them are empty; then the large chest is worth its price: its pieces are a quality
  // better.
  static void OpenBoxes(Bought& bought);

  // The piece with the most levels lives on.
  static bool Fuse();

  // As windows show it.
  static float Power(const LocalSave::EquipOne& one);
  // Two qualities are worth raising another piece from its first level on. It is worn as soon as it is the stronger
  // one.
  static bool Promises(const EquipRef& one);

  static void WearBest();

  static bool RaiseCheapest();
};
