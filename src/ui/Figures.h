#pragma once
#include "engine/standard.h"

// How the interface writes numbers: 12480 as "12,480".
inline std::string GroupDigits(int64_t number) {
  std::string text = std::to_string(number);
  for (int at = int(text.size()) - 3; at > int(number < 0); at -= 3) text.insert(size_t(at), ",");
  return text;
}
