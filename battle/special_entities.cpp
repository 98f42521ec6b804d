/*
 * Finds what sets an entity apart by a binary search for its id in one constant table. An id
 * without a row gets a shared entry with every field at its default, so the caller always has a
 * valid reference and needs no test.
 */
#include "battle/special_entities.h"

#include <algorithm>

const SpecialEntity& SpecialEntity::Of(int id) {
  static constexpr int kSwarm = 3100020, kOoze = 3100021, kFlames = 3100022;  // effects
  // Rows must stay in rising order of id, or the search can miss them. Parts count all
  // generations: 3008 gives two of 3009, each of which gives two of 3010, hence four of 3010. A
  // change to row 3009 must therefore be carried into 3008 and 5004 too. A facing of 0 is a set
  // value, unlike one left empty.
  static const SpecialEntity kUsual,
      kAll[] = {
          {.id = 1802, .traits = FollowsOwner},
          {.id = 1804, .weapon = kOwn},
          {.id = 3002, .effect = kSwarm},
          {.id = 3005, .weapon = kOwn},
          {.id = 3008, .parts = {{{3009, 2}, {3010, 4}}}},
          {.id = 3009, .parts = {{{3010, 2}}}},
          {.id = 3019, .effect = kOoze, .traits = Splits, .parts = {{{3002, 2}}}},
          {.id = 3020, .traits = Splits, .parts = {{{3011, 2}}}},
          {.id = 3032, .weapon = kOwn},
          {.id = 3039, .traits = ShieldBearer},
          {.id = 3041, .facing = 0},
          {.id = 3054, .weapon = 1043},
          {.id = 3058, .parts = {{{3059, 2}, {3060, 4}}}},
          {.id = 3059, .parts = {{{3060, 2}}}},
          {.id = 3061, .parts = {{{3062, 3}}}},
          {.id = 3073, .parts = {{{3074, 2}}}},
          {.id = 3079, .effect = kFlames, .traits = Burning},
          {.id = 3082, .weapon = kOwn},
          {.id = 3086, .traits = ShootsBack},
          {.id = 3089, .parts = {{{3103, 2}}}},
          {.id = 3113, .weapon = kOwn, .traits = Strong},
          {.id = 5004, .facing = kDiagonal, .traits = Splits, .parts = {{{3008, 2}, {3009, 4}, {3010, 8}}}},
          {.id = 5008, .weapon = 5016},
          {.id = 5014, .facing = kDiagonal, .parts = {{{3058, 2}, {3059, 4}, {3060, 8}}}},
          {.id = 5018, .parts = {{{3061, 2}, {3062, 6}}}},
          {.id = 5021, .traits = Steadfast},
          {.id = 5023, .traits = StandsBehind},
          {.id = 5027, .effect = kOoze, .traits = Splits, .parts = {{{3073, 6}, {3074, 12}}}},
      };
  // This gives the first row whose id is not smaller: 3003 lands on 3005, so the id is compared
  // once more. Beyond the last row it gives the end, which must not be read.
  auto found = std::lower_bound(std::begin(kAll), std::end(kAll), id,
                                [](const SpecialEntity& one, int wanted) { return one.id < wanted; });
  return found != std::end(kAll) && found->id == id ? *found : kUsual;
}
