// Where the game was bought, by the numbers that the first publisher gives to shops.
#pragma once

#include <algorithm>
#include <initializer_list>
#include <string>
#include <string_view>

#include "sdk/qtessmar.h"

namespace QChannelID {

// Asked anew at each call, so nothing here goes stale if the publisher's answer changes.
inline std::string Current() { return QTessmar::getChannelID(); }
// Whole texts are compared, leading zeros included: "0000843" matches, "843" does not. An empty
// number matches none of the lists below.
inline bool IsOneOf(std::initializer_list<std::string_view> channels) {
  return std::ranges::find(channels, Current()) != channels.end();
}

inline bool IsQihoo() { return IsOneOf({"0000843"}); }
inline bool IsBaidu() { return IsOneOf({"0001214", "0002150", "0000700"}); }
inline bool IsOppo() { return IsOneOf({"0002275", "0001142"}); }
inline bool IsCM() { return IsOneOf({"1000000"}); }
inline bool IsCMMM() { return IsOneOf({"0001582"}); }
inline bool IsCU() { return IsOneOf({"2000000"}); }
inline bool IsCT() { return IsOneOf({"3000000", "0002160"}); }
inline bool Is4399() { return IsOneOf({"0001062"}); }
inline bool IsHuawei() { return IsOneOf({"0000699"}); }
inline bool IsVIVO() { return IsOneOf({"0002427"}); }
inline bool IsPPS() { return IsOneOf({"0002195", "0002196", "0002197", "0002341", "0002343"}); }
inline bool IsAliOS() { return IsOneOf({"0002490"}); }
// One match is enough: "0002160" is in the list of IsCT, so the other two are not asked.
inline bool IsOperators() { return IsCT() || IsCM() || IsCMMM(); }

}  // namespace QChannelID
