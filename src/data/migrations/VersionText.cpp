/*
 * Turns a version text into a list of numbers and compares two such lists from the left, where the
 * first difference decides.
 */
#include "data/migrations/VersionText.h"

#include "engine/base/plain_text.h"

namespace {
int NumberOf(std::string_view text) {
  int number = 0;
  return ReadNumber(text, number) ? number : 0;
}
}  // namespace

std::vector<int> VersionText::GetVersions(std::string_view text) {
  if (text.empty() || text == "0") return {0};
  std::string numbers(text);
  // "v.1.9.0_2" becomes "1.9.0_2" and ends as 1, 9, 0, 2.
  for (size_t at; (at = numbers.find("v.")) != std::string::npos;) numbers.erase(at, 2);
  // Without a "_" this is the full length, so the part after it is empty and the build counts 0.
  size_t build = std::min(numbers.find('_'), numbers.size());
  std::vector<int> versions;
  std::string_view rest = std::string_view(numbers).substr(0, build);
  for (size_t dot = 0; dot != std::string_view::npos;) {
    dot = rest.find('.');
    versions.push_back(NumberOf(rest.substr(0, dot)));
    if (dot != std::string_view::npos) rest.remove_prefix(dot + 1);
  }
  std::string_view after = std::string_view(numbers).substr(std::min(build + 1, numbers.size()));
  versions.push_back(NumberOf(after.substr(0, after.find('_'))));
  return versions;
}

bool VersionText::IsVersionGreater(std::string_view newVersion, std::string_view oldVersion) {
  std::vector<int> newer = GetVersions(newVersion), older = GetVersions(oldVersion);
  // Numbers only the older list has need no look: they could never make the newer one greater.
  for (size_t i = 0; i < newer.size(); ++i) {
    int other = i < older.size() ? older[i] : 0;
    if (newer[i] != other) return newer[i] > other;
  }
  return false;
}
