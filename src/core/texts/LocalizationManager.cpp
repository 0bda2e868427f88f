/*
 * Holds the texts of one language and hands them to the screen. LoadLanguageV2 turns a name into a
 * code, reads the CSV tables into a fresh map and swaps it in only if it has texts; then it
 * updates the screen and tells the listeners. MergeLocalizationEntries writes over single texts in
 * that map, so it comes after a load, which discards earlier merges. Lookups, tag replacement and
 * the screen's source all go through Find.
 */
#include "core/texts/LocalizationManager.h"

#include "data/enums/Languages.h"
#include "engine/base/figures.h"
#include "engine/base/letters.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/csv.h"
#include "engine/ui/words.h"

namespace {
int FindCode(std::string_view code) {
  auto found = std::find_if(std::begin(LANGUAGES), std::end(LANGUAGES), [&](auto& l) { return l.code == code; });
  return found == std::end(LANGUAGES) ? -1 : int(found - LANGUAGES);
}

using Texts = std::unordered_map<std::string, std::string>;

void ReadTexts(const std::string& path, std::string_view code, Texts& texts) {
  CsvTable table = CsvTable::Load(path);
  for (size_t row = 0; row < table.Rows(); ++row) {
    const std::string &key = table.At(row, "KEY"), &own = table.At(row, code), &english = table.At(row, "EN");
    if (key.empty()) continue;
    // try_emplace keeps the first text of a key; a second row with it is only logged. An empty
    // cell in the language's own column takes the English one.
    if (!texts.try_emplace(key, own.empty() ? english : own).second)
      Log::Error("[ERROR] The key {0} alredy exist in the localization dictionary ", key);
  }
}
}  // namespace

std::string Replaced(std::string text, std::string_view what, std::string_view with) {
  if (what.empty()) return text;
  // Goes on behind the inserted text, so replacing "a" by "aa" ends and does not find its own
  // result again.
  for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size())
    text.replace(at, what.size(), with);
  return text;
}

LocalizationManager& LocalizationManager::getInstance() {
  static LocalizationManager instance;
  return instance;
}

const std::vector<std::string>& LocalizationManager::GetAllAvailableLanguages() {
  static const std::vector<std::string> names = [] {
    std::vector<std::string> all;
    for (const GameLanguage& language : LANGUAGES) all.push_back(language.name);
    return all;
  }();
  return names;
}

std::string LocalizationManager::GetLanguageCode(std::string_view name) {
  std::string upper = ToUpperCase(name);
  if (upper == "FARSI") upper = "PERSIAN";
  for (const GameLanguage& language : LANGUAGES)
    if (upper == language.name) return language.code;
  // Two letters pass as a code without a check: "xx" gives "XX", which LoadLanguageV2 then refuses
  // because FindCode does not know it.
  if (upper.size() == 2) return upper;
  Log::Error("Language code not found for {0}", name);
  return "EN";
}

int LocalizationManager::GetLanguageIndex(std::string_view code) {
  int index = FindCode(code);
  if (index == -1) Log::Error("[ERROR] Language code not indexed! {0}", code);
  // An unknown code counts as index 0, so the result can always be used as an index into the
  // languages.
  return std::max(index, 0);
}

bool LocalizationManager::LoadLanguageV2(const std::string& language) {
  if (language == currentLanguage_) return false;
  std::string code = GetLanguageCode(language);
  // Filled apart from texts_, so that a failed load leaves the current language as it was.
  Texts texts;
  if (FindCode(code) != -1)
    for (const std::string& path : Assets::List("texts", "csv")) ReadTexts(path, code, texts);
  if (texts.empty()) {
    Log::Error("[ERROR] Localization resource not found! {0}", "LOC_" + code);
    return false;
  }
  texts_ = std::move(texts);
  currentLanguage_ = language;
  currentLanguageIndex_ = GetLanguageIndex(code);
  isRightToLeft_ = code == "AR" || code == "FA";
  // The screen comes before the listeners, so that they already find the new texts and figure
  // marks. It needs the index and direction set above.
  TellScreen();
  onLanguageChanged();
  return true;
}

// Emptying the current name gets past the check for the same language at the top of
// LoadLanguageV2, which receives the old name.
void LocalizationManager::Reload() { LoadLanguageV2(std::exchange(currentLanguage_, "")); }

const std::string* LocalizationManager::Find(const std::string& key) const {
  auto found = texts_.find(key);
  return found == texts_.end() ? nullptr : &found->second;
}

std::string LocalizationManager::GetText(const std::string& key) const {
  const std::string* text = Find(key);
  return text ? *text : key;
}

std::string LocalizationManager::GetText(const std::string& key, const std::string& tagToReplace,
                                         const std::string& newText) const {
  std::string text = GetText(key);
  // An empty text goes back at once; replaceTextTag would log its tag as missing.
  return text.empty() ? text : replaceTextTag(std::move(text), tagToReplace, newText);
}

int LocalizationManager::GetTextLines(const std::string& key) const {
  const std::string* text = Find(key);
  // Bars part the lines: "a|b|c" has two and gives 3. An empty text still counts as one line, an
  // unknown key as none.
  return text ? int(std::count(text->begin(), text->end(), '|')) + 1 : 0;
}

std::string LocalizationManager::replaceTextTag(std::string text, const std::string& tag, const std::string& newText) {
  if (text.find(tag) == std::string::npos)
    Log::Error("LocalizationManager.replaceTextTag({0}, {1}, {2}): Text not contain tag '{1}'", text, tag, newText);
  return Replaced(std::move(text), tag, newText);
}

void LocalizationManager::MergeLocalizationEntries(const CSVReader::Dictionary& entries, bool forceIfLanguageUnloaded) {
  if (!hasLanguageLoaded() && !forceIfLanguageUnloaded)
    return Log::Error("[ERROR] Can't merge new localization entries if there isn't any language loaded");
  size_t own = size_t(std::max(currentLanguageIndex_, 0));
  for (auto& [key, cells] : entries) {
    if (cells.size() < 2) continue;
    // A row may be shorter than the list of languages: with own at 3 and two cells, the text comes
    // from cell 0, as it does when the own cell is empty.
    std::string text = own < cells.size() ? cells[own].value_or("") : "";
    texts_[key] = text.empty() ? cells[0].value_or("") : text;
  }
  TellScreen();
}

// Windows name their texts by key.
void LocalizationManager::TellScreen() {
  // Another instance keeps its texts to itself. The source set below holds this pointer, which
  // stays valid because the shared instance is static.
  if (this != &getInstance()) return;
  Language::SetSource([this](std::string_view key) -> std::optional<std::string> {
    const std::string* text = Find(std::string(key));
    return text ? std::optional(Replaced(*text, "\\n", "\n")) : std::nullopt;
  });
  // Back to the defaults first, or marks of the previous language would remain where the new one
  // has no text for them.
  FigureStyle& style = FigureStyle::current = {};
  for (auto& [key, part] : {std::pair{"FIGURE_GROUP", &style.group},
                            {"FIGURE_POINT", &style.point},
                            {"FIGURE_PERCENT", &style.percent},
                            {"FIGURE_MONEY", &style.money},
                            {"FIGURE_LIST", &style.list}})
    if (const std::string* text = Find(key)) *part = *text;
  // A forced merge can come before a language is loaded; the index is then -1 and the first
  // language is used.
  Language::Set(LANGUAGES[std::max(currentLanguageIndex_, 0)].code, isRightToLeft_);
}
