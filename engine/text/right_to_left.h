// Texts of languages that are written from right to left. They travel in logical order, as they are typed and read;
// texts of the interface bring each line into the order in which it is seen by themselves. Here is what else is asked
// for. Colour labels are understood.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace engine {

// It holds an Arabic letter.
bool IsRightToLeft(std::string_view text);

// Each line as it is seen from left to right: letters in their joined forms with their small signs, brackets turned
// round. For texts that are then drawn as they stand.
std::string ToDisplayOrder(std::string_view text);

// Letters in their joined forms, still in logical order; small signs are dropped, digits stay as they are.
std::string JoinLetters(std::string_view text);

// The text with an explicit end before each place where a line begins; colours end with a line and begin anew.
std::string BreakLines(std::string_view text, std::span<const uint32_t> lineStarts);

}  // namespace engine
