#pragma once
#include "engine/standard.h"

// Ids as people paste them: with commas, semicolons, blanks or line ends between.
inline std::vector<std::string> SplitIds(std::string_view text) {
  constexpr std::string_view BETWEEN = " \t\r\n,;";
  std::vector<std::string> ids;
  for (size_t at = text.find_first_not_of(BETWEEN); at != text.npos; at = text.find_first_not_of(BETWEEN, at)) {
    size_t end = std::min(text.find_first_of(BETWEEN, at), text.size());
    ids.emplace_back(text.substr(at, end - at));
    at = end;
  }
  return ids;
}
