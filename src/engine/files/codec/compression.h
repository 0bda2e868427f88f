#pragma once
#include "engine/standard.h"

// Compressed forms. Decoders take bytes from anywhere: what is damaged, or larger than the limit, gives none and a word
// about why, and never more memory than the limit.
constexpr size_t MOST_UNPACKED = size_t(256) << 20;

std::string Deflate(std::string_view bytes);  // raw, without any header
std::optional<std::string> Inflate(std::string_view packed, std::string* error = nullptr, size_t limit = MOST_UNPACKED);
std::string Gzip(std::string_view bytes);
std::optional<std::string> Gunzip(std::string_view packed, std::string* error = nullptr, size_t limit = MOST_UNPACKED);

// Tells damaged bytes, not forged ones.
uint32_t Crc32(std::string_view bytes);
