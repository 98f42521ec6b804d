/*
 * Packs and unpacks whole strings in memory with zlib.
 */
#include "engine/gzip.h"

#include <zlib.h>

#include <stdexcept>

namespace engine {
namespace {

constexpr int kGzipWindow = 15 + 16;  // 16 asks for the gzip header

// Sizes have 32 bits in zlib's stream, hence the limit. The stream only points at the input, which
// has to outlive it.
z_stream Stream(std::string_view input) {
  if (input.size() > 0xffffffffu) throw std::length_error("gzip: more than 4 GiB");
  z_stream stream{};
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(input.data()));
  stream.avail_in = uInt(input.size());
  return stream;
}

}  // namespace

std::string Gzip(std::string_view bytes) {
  z_stream stream = Stream(bytes);
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, kGzipWindow, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
    throw std::bad_alloc();
  }
  std::string packed(deflateBound(&stream, uLong(bytes.size())), '\0');
  stream.next_out = reinterpret_cast<Bytef*>(packed.data());
  stream.avail_out = uInt(packed.size());
  deflate(&stream, Z_FINISH);  // the bound leaves room for all of it
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  return packed;
}

std::optional<std::string> Gunzip(std::string_view packed, size_t limit) {
  z_stream stream = Stream(packed);
  if (inflateInit2(&stream, kGzipWindow) != Z_OK) throw std::bad_alloc();
  std::string bytes;
  char block[16384];
  int state = Z_OK;
  while (state == Z_OK) {
    stream.next_out = reinterpret_cast<Bytef*>(block);
    stream.avail_out = sizeof(block);
    // Input that is cut off brings no progress in the end, which gives Z_BUF_ERROR and so ends the
    // loop.
    state = inflate(&stream, Z_NO_FLUSH);
    bytes.append(block, sizeof(block) - stream.avail_out);
    // Tested after each block, so at most 16384 bytes are held beyond the limit. Overwriting the
    // state makes the answer none even if the stream has just ended.
    if (bytes.size() > limit) state = Z_BUF_ERROR;
  }
  inflateEnd(&stream);
  if (state != Z_STREAM_END) return std::nullopt;
  return bytes;
}

}  // namespace engine
