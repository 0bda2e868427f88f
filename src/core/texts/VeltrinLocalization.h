#pragma once
#include "engine/standard.h"

// Texts by their keys, for code that puts them together. What a window simply shows, its layout names as "@KEY".
class VeltrinLocalization {
 public:
  static std::string Get(const std::string& key);     // "\n" in a text is a line break
  static std::string GetRaw(const std::string& key);  // the same
  // "[VALUE]" is the first replacement, "[VALUE1]" the second.
  static std::string Get(const std::string& key, const std::vector<std::string>& replacements);
  static std::string GetAndReplace(const std::string& key, std::string_view tag, std::string_view replacement);
};
