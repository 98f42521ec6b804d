// LZMA: the five bytes of the coder's properties, the length as eight bytes, lowest first, then the packed stream.
#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace core {

std::optional<std::string> PackLzma(std::string_view bytes);
// None when the bytes are damaged or unpack to more than `limit`.
std::optional<std::string> UnpackLzma(std::string_view packed, size_t limit = 64u << 20);

}  // namespace core
