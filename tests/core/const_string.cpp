/*
 * Guards the attribute names against duplicates: a set drops repeats, so 130 must remain, and a
 * few irregular spellings are pinned.
 */
#include "core/const_string.h"

#include <set>

TEST(ConstString, AttributeNamesAreAllDifferent) {
  using namespace ConstString::GoodsType;
  std::set<std::string_view> names(std::begin(All), std::end(All));
  EXPECT_EQ(names.size(), 130u);
  EXPECT_EQ(HPMaxPercent, "HPMax%");
  EXPECT_EQ(HitRate, "HitRate%");
  EXPECT_EQ(TrapHittedPercent, "TrapHittedReduce%");
  EXPECT_EQ(AttackSpeed_Buff, "AttackSpeed%_Buff");
}
