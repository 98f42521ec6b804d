// The list of all packed assets, as resources.h describes it. Its last line says that it is whole.
#pragma once

#include <string>
#include <string_view>

namespace engine {

inline constexpr std::string_view kIndexEnd = "end\n";

// Reads it, without its last line. Answers why nothing can be played with what lies in that folder; empty when all is
// well.
[[nodiscard]] std::string ReadPackedIndex(const std::string& folder, std::string& index);

}  // namespace engine
