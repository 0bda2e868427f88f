#pragma once
#include "engine/standard.h"

// Versions as the game writes them: "v.1.3", "v.1.9.0_2". They are compared number by number; the build number after
// the "_" follows the others, and what is missing or no number counts 0.
namespace VersionText {
std::vector<int> GetVersions(std::string_view text);
bool IsVersionGreater(std::string_view newVersion, std::string_view oldVersion);
inline bool IsVersionSmaller(std::string_view oldVersion, std::string_view newVersion) {
  return IsVersionGreater(newVersion, oldVersion);
}
}  // namespace VersionText
