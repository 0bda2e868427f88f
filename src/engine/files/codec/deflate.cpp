#include <zlib.h>

#include <stdexcept>

#include "engine/files/codec/compression.h"

namespace {
constexpr int RAW = -15, GZIP = 15 + 16;  // how the library is told which frame to use

Bytef* In(std::string_view bytes) { return reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data())); }

std::string Pack(std::string_view bytes, int frame) {
  z_stream stream{};
  if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, frame, 8, Z_DEFAULT_STRATEGY) != Z_OK)
    throw std::runtime_error("Compressing failed");
  std::string packed(deflateBound(&stream, bytes.size()), '\0');
  stream.next_in = In(bytes);
  stream.avail_in = uInt(bytes.size());
  stream.next_out = In(packed);
  stream.avail_out = uInt(packed.size());
  int result = deflate(&stream, Z_FINISH);
  packed.resize(stream.total_out);
  deflateEnd(&stream);
  if (result != Z_STREAM_END) throw std::runtime_error("Compressing failed");
  return packed;
}

std::optional<std::string> Unpack(std::string_view packed, int frame, std::string* error, size_t limit) {
  z_stream stream{};
  stream.next_in = In(packed);
  stream.avail_in = uInt(packed.size());
  if (inflateInit2(&stream, frame) != Z_OK) throw std::runtime_error("Decompressing failed");
  std::string bytes;
  int result = Z_OK;
  const char* fault = nullptr;
  while (result == Z_OK && !fault) {
    // A little room beyond the limit shows whether there is more.
    bytes.resize(std::min(std::max<size_t>(bytes.size() * 2, packed.size() * 2 + 64), limit + 1));
    stream.next_out = In(bytes) + stream.total_out;
    stream.avail_out = uInt(bytes.size() - stream.total_out);
    result = inflate(&stream, Z_NO_FLUSH);
    if (stream.total_out > limit) fault = "the content is too large";
  }
  bytes.resize(stream.total_out);
  if (!fault && result != Z_STREAM_END)
    fault = result == Z_BUF_ERROR ? "the stream ends early" : "the stream is damaged";
  inflateEnd(&stream);
  if (!fault) return bytes;
  if (error) *error = fault;
  return std::nullopt;
}
}  // namespace

std::string Deflate(std::string_view bytes) { return Pack(bytes, RAW); }
std::string Gzip(std::string_view bytes) { return Pack(bytes, GZIP); }
std::optional<std::string> Inflate(std::string_view packed, std::string* error, size_t limit) {
  return Unpack(packed, RAW, error, limit);
}
std::optional<std::string> Gunzip(std::string_view packed, std::string* error, size_t limit) {
  return Unpack(packed, GZIP, error, limit);
}

uint32_t Crc32(std::string_view bytes) {
  return uint32_t(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}
