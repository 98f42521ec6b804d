// Gzip, in memory.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string Gzip(std::string_view bytes);
// None when the bytes are damaged or cut off, or when they unpack to more than `limit`. Bytes after the end of the
// packed ones are left alone.
std::optional<std::string> Gunzip(std::string_view packed, size_t limit = 64 << 20);

}  // namespace engine
