// Stored numbers that nobody reads or changes at a glance: the bits of a text in groups of six, each as one character.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace sdk {

namespace scramble_detail {

constexpr char kFirst = '0';  // of 64 printable characters

// Takes the bits of `from` in groups of that many, and gives them in groups of others.
constexpr std::string Regroup(std::string_view from, int taken, int given, char offTaken, char offGiven, bool rest) {
  std::string to;
  uint32_t bits = 0;
  int held = 0;
  auto give = [&](uint32_t group) { to += char((group & ((1u << given) - 1)) + uint32_t(offGiven)); };
  for (char one : from) {
    bits = bits << taken | (uint8_t(one - offTaken) & ((1u << taken) - 1));
    for (held += taken; held >= given;) give(bits >> (held -= given));
  }
  if (rest && held) give(bits << (given - held));
  return to;
}

}  // namespace scramble_detail

inline std::string Encode(std::string_view text) {
  return scramble_detail::Regroup(text, 8, 6, 0, scramble_detail::kFirst, true);
}
inline std::string Decode(std::string_view text) {
  return scramble_detail::Regroup(text, 6, 8, scramble_detail::kFirst, 0, false);
}

}  // namespace sdk
