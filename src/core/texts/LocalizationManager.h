#pragma once
#include "core/tables/CSVReader.h"
#include "engine/base/event.h"

// Every text that the player reads, by its key, in the current language; English where a text has no other form yet.
// The texts are in assets/texts/; corrections that the server sends go on top (MergeLocalizationEntries).
class LocalizationManager : public Mortal {
 public:
  static LocalizationManager& getInstance();

  // The names of the languages, in the order of their columns.
  static const std::vector<std::string>& GetAllAvailableLanguages();
  static std::string GetLanguageCode(std::string_view name);  // "french" is "FR"; English where nobody knows it
  static int GetLanguageIndex(std::string_view code);

  // By a name in any case, or by its code; a name that nobody knows is English. False for the current one and for an
  // unknown code: then nothing changes. Corrections must be merged again.
  bool LoadLanguageV2(const std::string& language);
  void Reload();  // the current one, after its files have changed
  bool hasLanguageLoaded() const { return !texts_.empty() && currentLanguageIndex_ != -1; }
  const std::string& getLanguageLoaded() const { return currentLanguage_; }
  bool ItsArabic() const { return isRightToLeft_; }  // or Persian

  // The key itself where it has no text.
  std::string GetText(const std::string& key) const;
  std::string GetText(const std::string& key, const std::string& tagToReplace, const std::string& newText) const;
  const std::string* Find(const std::string& key) const;
  int GetTextLines(const std::string& key) const;  // parted by "|"
  static std::string replaceTextTag(std::string text, const std::string& tag, const std::string& newText);

  // Rows of a key and its texts in the order of the languages.
  void MergeLocalizationEntries(const CSVReader::Dictionary& entries, bool forceIfLanguageUnloaded);

  Event<> onLanguageChanged;

 private:
  void TellScreen();
  std::string currentLanguage_;
  int currentLanguageIndex_ = -1;
  bool isRightToLeft_ = false;
  std::unordered_map<std::string, std::string> texts_;
};

// Every occurrence.
std::string Replaced(std::string text, std::string_view what, std::string_view with);
