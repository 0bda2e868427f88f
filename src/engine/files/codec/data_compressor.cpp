/*
 * Packs bytes with LZ4 as a row of independent chunks, each with a head of flags, unpacked length
 * and, for compressed ones, stored length. Compression cuts the input and falls back to plain
 * bytes where LZ4 gains nothing. Decompression takes chunks off the front until the input is empty
 * and gives up at the first fault, dropping what it had so far.
 */
#include "engine/files/codec/data_compressor.h"

#include <lz4.h>

namespace {
constexpr size_t CHUNK = size_t(1) << 20;
enum Flags : uint32_t { IS_BLOCK = 1, ALL_KNOWN = 3 };  // 2: made by the slower coder, read the same way

void PutNumber(std::string& out, uint32_t number) {
  // Seven bits a byte, lowest first, with the high bit set on all but the last: 300 becomes AC 02.
  for (; number >= 0x80; number >>= 7) out += char(number | 0x80);
  out += char(number);
}

std::optional<uint32_t> TakeNumber(std::string_view& in) {
  uint64_t number = 0;
  // Five bytes carry 35 bits, more than fit, so the sum is kept in 64 bits and tested before it is
  // narrowed.
  for (int shift = 0; shift < 35 && !in.empty(); shift += 7) {
    uint8_t byte = uint8_t(in[0]);
    in.remove_prefix(1);
    number |= uint64_t(byte & 0x7F) << shift;
    if (byte < 0x80) return number <= UINT32_MAX ? std::optional(uint32_t(number)) : std::nullopt;
  }
  return std::nullopt;
}

void PackChunk(std::string& out, std::string_view chunk) {
  std::string block(chunk.size(), '\0');
  // The room is no larger than the chunk, so LZ4 returns 0 when its result would not fit, and the
  // chunk is then stored as it is.
  int size = LZ4_compress_default(chunk.data(), block.data(), int(chunk.size()), int(block.size()));
  bool isSmaller = size > 0 && size_t(size) < chunk.size();
  PutNumber(out, isSmaller ? uint32_t(IS_BLOCK) : 0);
  PutNumber(out, uint32_t(chunk.size()));
  if (isSmaller) PutNumber(out, uint32_t(size));
  out += isSmaller ? std::string_view(block.data(), size_t(size)) : chunk;
}

// Takes one chunk off the front; what is wrong with it, or nothing.
const char* UnpackChunk(std::string_view& in, std::string& out, size_t limit) {
  auto flags = TakeNumber(in);
  auto length = TakeNumber(in);
  // A plain chunk has no third number, as its stored length is its length.
  auto stored = flags && length && *flags & IS_BLOCK ? TakeNumber(in) : length;
  if (!flags || !length || !stored) return "the stream ends inside a chunk's head";
  if (*flags > ALL_KNOWN) return "a chunk of this kind is not supported";
  if (*length < 1 || *length > CHUNK || *stored > *length) return "a chunk has an impossible length";
  if (*stored > in.size()) return "the stream ends inside a chunk";
  // Each chunk passes this test before out grows, so out.size() stays within the limit and the
  // subtraction cannot wrap. With a limit of 100 and 90 bytes out, a length of 20 fails.
  if (*length > limit - out.size()) return "the content is too large";
  std::string_view data = in.substr(0, *stored);
  in.remove_prefix(*stored);
  if (!(*flags & IS_BLOCK)) return out += data, nullptr;
  size_t start = out.size();
  out.resize(start + *length);
  int size = LZ4_decompress_safe(data.data(), &out[start], int(data.size()), int(*length));
  // LZ4 returns the bytes written, or a negative number for bad input; a block that yields fewer
  // than promised also counts as damaged.
  return size == int(*length) ? nullptr : "a chunk is damaged";
}
}  // namespace

std::string DataCompressor::LZ4Compress(std::string_view bytes) {
  std::string packed;
  // 2.5 MiB give chunks of 1, 1 and 0.5 MiB. Empty input gives empty output, which unpacks to an
  // empty string, not to none.
  for (size_t at = 0; at < bytes.size(); at += CHUNK) PackChunk(packed, bytes.substr(at, CHUNK));
  return packed;
}

std::optional<std::string> DataCompressor::LZ4Decompress(std::string_view packed, std::string* error, size_t limit) {
  std::string bytes;
  while (!packed.empty()) {
    const char* fault = UnpackChunk(packed, bytes, limit);
    if (!fault) continue;
    // Written only on failure; after success the caller's error text is as it was.
    if (error) *error = fault;
    return std::nullopt;
  }
  return bytes;
}
