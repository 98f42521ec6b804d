// Texts that are made of parts: the lines of a file, the numbers of "1,2,3".
//
//   for (std::string_view rest = text; !rest.empty();) Read(engine::TakePart(rest, '\n'));
#pragma once

#include <algorithm>
#include <string_view>

namespace engine {

// Takes what stands before the next such sign off the front of `rest`, and the sign with it; all when there is none.
inline std::string_view TakePart(std::string_view& rest, char sign) {
  size_t end = std::min(rest.find(sign), rest.size());
  std::string_view part = rest.substr(0, end);
  rest.remove_prefix(std::min(end + 1, rest.size()));
  return part;
}

// Without these signs at its ends.
inline std::string_view Trimmed(std::string_view text, std::string_view away = " \t\r\n") {
  size_t first = text.find_first_not_of(away);
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of(away) - first + 1);
}

}  // namespace engine
