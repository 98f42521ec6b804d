// Bytes in memory, read like a file: for libraries that want to do the reading themselves.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstring>
#include <string>

namespace engine {

struct MemoryFile {
  const std::string& bytes;
  size_t at = 0;

  size_t Read(void* to, size_t most) {  // 0 at the end
    size_t length = std::min(most, bytes.size() - at);
    std::memcpy(to, bytes.data() + at, length);
    at += length;
    return length;
  }
  // From SEEK_SET, SEEK_CUR or SEEK_END. False, and where it was, for a place outside.
  bool Seek(int64_t offset, int from) {
    int64_t size = int64_t(bytes.size()), start = from == SEEK_CUR ? int64_t(at) : from == SEEK_END ? size : 0;
    if (offset < -start || offset > size - start) return false;
    at = size_t(start + offset);
    return true;
  }
};

}  // namespace engine
