#pragma once
#include "engine/standard.h"

// A clan's banner as a short code: nine numbers from 0 to 255, kept and exchanged as 12 letters. No code is no banner.
class ClanBanner {
 public:
  int shape = 0, pattern = 0, icon = 0;
  int frame = 0;  // drawn by nothing; kept as it comes
  int patternSwatch1 = 1, patternSwatch2 = 2, trimSwatch = 12, iconSwatch1 = 3, iconSwatch2 = 13;  // colours, by number
  bool isEmpty = false;

  ClanBanner() = default;
  explicit ClanBanner(std::string_view base64Str) { Setup(base64Str); }
  // A code that is none changes nothing.
  void Setup(std::string_view base64Str);
  std::string ToBase64() const;
  bool operator==(const ClanBanner&) const = default;
};
