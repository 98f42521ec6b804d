// Something that comes back by itself until there is enough of it again: tries, free draws, fusions for a video.
//
//   struct WantedData : LocalSaveBase {
//     static constexpr Refill::Rule kTries{.most = 5, .seconds = 1800, .first = 300};
//     Refill tries{kTries.most};                     // what a new player begins with
//     ... c("ChallengesMake", tries)                 // or no column: then each start begins with it
//   };
//   if (data.tries.Use(data.kTries)) ...
//
// Only what is left is kept. The wait is measured while the game runs, by a clock that nobody can set: a date that
// jumps neither brings anything nor locks anybody out. It stands still while nothing is missing.
#pragma once

#include "save/store.h"

namespace LocalSave {

struct Refill : LocalSaveBase {
  struct Rule {
    int most;
    int seconds;          // for one
    int first = seconds;  // for the first one after each start of the game
  };
  int left = 0;

  explicit Refill(int left = 0);
  template <class C>
  void Columns(C& c) {
    c("left", left);
  }

  int Left(const Rule& rule);
  bool Use(const Rule& rule);             // takes one; false when there is none
  void Add(const Rule& rule, int count);  // not above the most
  int Wait(const Rule& rule);             // whole seconds until the next one; 0 while nothing is missing

 private:
  void Set(int count);
  double seen_;       // when it was last looked at, or the game began
  double wait_ = -1;  // what was left of the wait then; below 0: all of the first one
};

}  // namespace LocalSave
