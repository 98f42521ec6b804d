// Monsters, bosses, towers and helpers that are not like all others, by their id.
#pragma once

#include <array>
#include <optional>

struct SpecialEntity {
  static constexpr int kOwn = -1, kDiagonal = -1;  // the weapon of its row; one of the four diagonals
  enum Trait : unsigned {
    Splits = 1,          // it and what comes out of it count as one until the last of them is dead
    Strong = 2,          // looks strengthened
    Burning = 4,         // and whom it touches burns too
    ShieldBearer = 8,    // walking, it wards off what comes from the front
    ShootsBack = 16,     // two bullets for every hit
    Steadfast = 32,      // no reaction to hits, and nothing pushes it while it has one to play
    StandsBehind = 64,   // its body is far behind its place
    FollowsOwner = 128,  // into the next room
  };
  struct Part {
    int id = 0, count = 0;
  };

  int id = 0;
  int weapon = 0, effect = 0;  // from the start on
  std::optional<int> facing{};
  unsigned traits = 0;
  std::array<Part, 3> parts{};  // all that will come out of it: the bar of bosses and their guards covers them

  bool Is(Trait trait) const { return (traits & trait) != 0; }
  static const SpecialEntity& Of(int id);  // one without anything special for the others
};
