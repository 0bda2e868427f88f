#pragma once
#include "engine/files/codec/compression.h"

// The compressed form of saves and downloaded content: a plain sequence of chunks of at most 1 MiB, each an LZ4 block
// or the bytes themselves, with its lengths in front as 7-bit groups. Any thread.
namespace DataCompressor {
std::string LZ4Compress(std::string_view bytes);
std::optional<std::string> LZ4Decompress(std::string_view packed, std::string* error = nullptr,
                                         size_t limit = MOST_UNPACKED);
}  // namespace DataCompressor
