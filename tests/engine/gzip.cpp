/*
 * Packs an empty, a binary and a large string and checks that they come back whole, while damage
 * and broken limits give no value.
 */
#include "engine/gzip.h"

namespace engine {
namespace {

TEST(Gzip, UnpacksWhatItPackedAndNothingDamaged) {
  std::string large;
  for (int i = 0; i < 100000; ++i) large += char(unsigned(i) * unsigned(i) >> 7);
  for (const std::string& bytes : {std::string(), std::string("a\0b", 3), large}) {
    std::string packed = Gzip(bytes);
    EXPECT_EQ(Gunzip(packed), bytes);
    EXPECT_EQ(Gunzip(packed + "after"), bytes);
    EXPECT_EQ(Gunzip(packed, bytes.size()), bytes);
    EXPECT_EQ(Gunzip(packed, bytes.size() / 2).has_value(), bytes.empty()) << "over the limit";

    EXPECT_FALSE(Gunzip(std::string_view(packed).substr(0, packed.size() - 1))) << "cut off";
    // A gzip stream ends with four bytes of checksum and four of length.
    packed[packed.size() - 6] ^= 1;  // in the checksum
    EXPECT_FALSE(Gunzip(packed));
  }
  EXPECT_FALSE(Gunzip(""));
  EXPECT_FALSE(Gunzip("not packed at all"));
}

}  // namespace
}  // namespace engine
