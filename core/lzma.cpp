#include "core/lzma.h"

#include <lzma.h>

namespace core {
namespace {

class Stream : public lzma_stream {
 public:
  Stream() : lzma_stream(LZMA_STREAM_INIT) {}
  ~Stream() { lzma_end(this); }
  Stream(const Stream&) = delete;

  // Everything in one go; false when the stream does not end with the input.
  bool Run(std::string_view in, std::string& out, size_t limit) {
    next_in = reinterpret_cast<const uint8_t*>(in.data());
    avail_in = in.size();
    lzma_ret state = LZMA_OK;
    while (state == LZMA_OK) {
      size_t done = out.size();
      if (done > limit) return false;
      out.resize(std::min(limit + 1, std::max<size_t>(done * 2, 4096)));
      next_out = reinterpret_cast<uint8_t*>(out.data()) + done;
      avail_out = out.size() - done;
      state = lzma_code(this, LZMA_FINISH);
      out.resize(out.size() - avail_out);
    }
    return state == LZMA_STREAM_END && out.size() <= limit;
  }
};

}  // namespace

std::optional<std::string> PackLzma(std::string_view bytes) {
  lzma_options_lzma options;
  if (lzma_lzma_preset(&options, LZMA_PRESET_DEFAULT)) return {};
  std::string packed;
  Stream stream;
  if (lzma_alone_encoder(&stream, &options) != LZMA_OK || !stream.Run(bytes, packed, SIZE_MAX - 1)) return {};
  // The library leaves the length open and marks the end instead; readers want to know it beforehand.
  for (size_t i = 0; i < 8; ++i) packed[5 + i] = char(uint64_t(bytes.size()) >> (8 * i));
  return packed;
}

std::optional<std::string> UnpackLzma(std::string_view packed, size_t limit) {
  std::string bytes;
  Stream stream;
  constexpr uint64_t memory = 256u << 20;  // outside input also names the size of its dictionary
  if (lzma_alone_decoder(&stream, memory) != LZMA_OK || !stream.Run(packed, bytes, limit)) return {};
  return bytes;
}

}  // namespace core
