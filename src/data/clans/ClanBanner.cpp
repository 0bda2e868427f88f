/*
 * Packs a banner into nine bytes of Base64 and unpacks it, walking one table of members both ways.
 */
#include "data/clans/ClanBanner.h"

#include "engine/base/log.h"
#include "engine/files/codec/text_codes.h"

namespace {
// The position here is the byte's position in the code; reordering would change what existing
// codes mean.
constexpr int ClanBanner::*IN_ORDER[] = {
    &ClanBanner::shape,      &ClanBanner::pattern,        &ClanBanner::icon,
    &ClanBanner::frame,      &ClanBanner::patternSwatch1, &ClanBanner::patternSwatch2,
    &ClanBanner::trimSwatch, &ClanBanner::iconSwatch1,    &ClanBanner::iconSwatch2};
}

void ClanBanner::Setup(std::string_view base64Str) {
  if (base64Str.empty()) {
    isEmpty = true;
    return;
  }
  std::optional<std::string> bytes = FromBase64(base64Str);
  if (!bytes || bytes->size() < std::size(IN_ORDER)) {
    Log::Error(bytes ? "Base64 string too short to be a clan banner!" : "A clan banner's code can't be read");
    return;
  }
  // Without uint8_t a byte above 127 could turn negative. Bytes after the ninth are ignored.
  for (size_t i = 0; i < std::size(IN_ORDER); ++i) this->*IN_ORDER[i] = uint8_t((*bytes)[i]);
  isEmpty = false;
}

std::string ClanBanner::ToBase64() const {
  if (isEmpty) return "";
  std::string bytes;
  // Keeps the low 8 bits, so 256 would be written as 0.
  for (auto field : IN_ORDER) bytes += char(uint8_t(this->*field));
  return ::ToBase64(bytes);
}
