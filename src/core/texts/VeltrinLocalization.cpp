/*
 * Fetches texts from LocalizationManager and fills in their tags; an unknown key comes back as the
 * text itself.
 */
#include "core/texts/VeltrinLocalization.h"

#include "core/texts/LocalizationManager.h"
#include "engine/ui/words.h"

std::string VeltrinLocalization::Get(const std::string& key) { return GetRaw(key); }

std::string VeltrinLocalization::GetRaw(const std::string& key) {
  // The tables hold a backslash and an n as two characters; here they become a real line break.
  return Replaced(LocalizationManager::getInstance().GetText(key), "\\n", "\n");
}

std::string VeltrinLocalization::Get(const std::string& key, const std::vector<std::string>& replacements) {
  std::string text = LocalizationManager::getInstance().GetText(key);
  // Three replacements fill "[VALUE]", "[VALUE1]" and "[VALUE2]".
  for (size_t i = 0; i < replacements.size(); ++i)
    Language::FillIn(text, i == 0 ? "[VALUE]" : "[VALUE" + std::to_string(i) + "]", replacements[i]);
  return text;
}

std::string VeltrinLocalization::GetAndReplace(const std::string& key, std::string_view tag,
                                               std::string_view replacement) {
  // Replaces each occurrence; a missing tag is not logged, unlike in replaceTextTag.
  return Replaced(LocalizationManager::getInstance().GetText(key), tag, replacement);
}
