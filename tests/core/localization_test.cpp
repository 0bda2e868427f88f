/*
 * Checks how a text is found, corrected and filled in, first on a small table written for the
 * purpose and then on the tables of the game itself. The fixture turns the assets root to its own
 * folder, so a manager that loads or reloads afterwards reads that table. Its tests work on a
 * local manager, save for the one on values, which goes through the shared instance because
 * VeltrinLocalization and Words take their texts from there.
 */
#include <set>

#include "core/texts/LocalizationManager.h"
#include "core/texts/VeltrinLocalization.h"
#include "core/texts/VeltrinLocalizationExt.h"
#include "data/enums/Languages.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/files/csv.h"
#include "engine/files/files.h"
#include "engine/ui/words.h"
#include "rules/matches/definitions/MultiplayerEvent.h"

namespace {
class LocalizationTest : public testing::Test {
 protected:
  Log::Silence silence;
  LocalizationTest() {
    Files::MakeFolder(folder + "/texts");
    // ONLY has no Spanish, so it shows the fall back to English. The backslash and n in COUNT
    // reach the file as two characters, not as a line break, and QUOTED holds a comma and doubled
    // quotes inside a quoted cell.
    Write("window",
          "KEY,EN,ES,FA\nHELLO,Hello,Hola,سلام\nONLY,English only,,\n"
          "COUNT,[VALUE] of [VALUE1]\\nwon,,\nQUOTED,\"One, \"\"two\"\"\",,\n");
    Assets::SetRoot(folder);
  }
  // The root goes back first: Reload on the shared manager would otherwise read this folder again
  // and leave its texts to later tests.
  ~LocalizationTest() override {
    Assets::SetRoot(before);
    LocalizationManager::getInstance().Reload();
  }
  void Write(const std::string& name, const std::string& text) {
    Files::Write(folder + "/texts/" + name + ".csv", text);
  }
  std::string before = Assets::Root(), folder = Files::DataFolder() + "/localization";
  LocalizationManager texts;
};

TEST_F(LocalizationTest, TextsReadInTheLanguageOrElseInEnglishOrElseAsTheirKey) {
  EXPECT_EQ(texts.GetText("HELLO"), "HELLO");
  ASSERT_TRUE(texts.LoadLanguageV2("spanish"));
  EXPECT_EQ(texts.GetText("HELLO"), "Hola");
  EXPECT_EQ(texts.GetText("ONLY"), "English only");
  EXPECT_EQ(texts.GetText("QUOTED"), "One, \"two\"");
  EXPECT_EQ(texts.GetText("UNKNOWN"), "UNKNOWN");
}

TEST_F(LocalizationTest, LanguagesGoByNameOrCode) {
  struct {
    const char *name, *code;
  } cases[] = {{"farsi", "FA"}, {"Persian", "FA"}, {"pt", "PT"}, {"KOREAN", "KO"}, {"klingon", "EN"}};
  for (auto& c : cases) EXPECT_EQ(LocalizationManager::GetLanguageCode(c.name), c.code);
  int changes = 0;
  texts.onLanguageChanged.Add(&texts, [&] { ++changes; });
  EXPECT_TRUE(texts.LoadLanguageV2("english"));
  // Asking for the language that is loaded already returns false and tells nobody, which is why
  // three calls make two changes.
  EXPECT_FALSE(texts.LoadLanguageV2("english"));
  EXPECT_TRUE(texts.LoadLanguageV2("FARSI"));
  EXPECT_TRUE(texts.ItsArabic());
  EXPECT_EQ(changes, 2);
}

TEST_F(LocalizationTest, ALanguageThatDoesNotLoadLeavesTheOldOne) {
  texts.LoadLanguageV2("spanish");
  EXPECT_FALSE(texts.LoadLanguageV2("xx"));
  EXPECT_EQ(texts.GetText("HELLO"), "Hola");
  EXPECT_EQ(texts.getLanguageLoaded(), "spanish");
}

TEST_F(LocalizationTest, CorrectionsGoOnTop) {
  auto correct = [&](const char* csv) {
    texts.MergeLocalizationEntries(CSVReader::SplitCsvDictionary(csv, 0, true, ','), false);
  };
  Log::Capture log;
  correct("HELLO,Hi,Buenas");
  EXPECT_TRUE(log.Has("[ERROR] Can't merge new localization entries"));
  texts.LoadLanguageV2("spanish");
  // hello finds HELLO in spite of its case. NEW has an empty Spanish cell, so its English one is
  // taken.
  correct("hello,Hi,Buenas\nNEW,New,\n");
  EXPECT_EQ(texts.GetText("HELLO"), "Buenas");
  EXPECT_EQ(texts.GetText("NEW"), "New");
  correct("HELLO,Only one column");
  EXPECT_EQ(texts.GetText("HELLO"), "Buenas");
  texts.LoadLanguageV2("dutch");
  correct("HELLO,Hi,Buenas");
  EXPECT_EQ(texts.GetText("HELLO"), "Hi") << "the row has no Dutch, but English";
}

TEST_F(LocalizationTest, ValuesAndLineBreaksAreFilledIn) {
  auto& shared = LocalizationManager::getInstance();
  shared.Reload();
  EXPECT_EQ(VeltrinLocalization::Get("COUNT", {"3", "5"}), "3 of 5\\nwon");
  EXPECT_EQ(VeltrinLocalization::GetAndReplace("COUNT", "[VALUE]", "2"), "2 of [VALUE1]\\nwon");
  // Words looks its text up at Get, so a later correction shows in the same object:
  // [VALUE1]/[VALUE] with 3 and 5 becomes 5/3. It also turns the written \n into a real line
  // break, which VeltrinLocalization leaves as it is.
  Words shown = Words::Key("COUNT", {"3", "5"});
  EXPECT_EQ(shown.Get(), "3 of 5\nwon") << "windows name the same texts";
  shared.MergeLocalizationEntries(CSVReader::SplitCsvDictionary("COUNT,[VALUE1]/[VALUE],", 0, true, ','), false);
  EXPECT_EQ(shown.Get(), "3 of 5\nwon") << "one column corrects nothing";
  // The same COUNT row counts now that a second row fills the third column.
  shared.MergeLocalizationEntries(CSVReader::SplitCsvDictionary("COUNT,[VALUE1]/[VALUE],\nA,B,C", 0, true, ','), false);
  EXPECT_EQ(shown.Get(), "5/3");
  Log::Capture log;
  EXPECT_EQ(shared.GetText("HELLO", "[X]", "2"), "Hello");
  EXPECT_TRUE(log.Has("Text not contain tag '[X]'"));
}

TEST(RightToLeftTest, IsKnownByTheLetters) {
  EXPECT_TRUE(VeltrinLocalizationExt::HasArabicGlyphs("ok \uFEFC"));
  // U+FEFC counts, but the code point right after it does not, nor does U+FC40, though it lies in
  // a block of Arabic presentation forms.
  for (const char* text : {"", "Hello", "\uFEFD", "\uFC40", "Привет"})
    EXPECT_FALSE(VeltrinLocalizationExt::HasArabicGlyphs(text)) << text;
}

// Every text of the game: unique, and with the same values in every language.
TEST(GameTextsTest, AreWhole) {
  std::vector<std::string> columns{"KEY"};
  for (const GameLanguage& language : LANGUAGES) columns.push_back(language.code);
  // A multiset, because a translation may put the values in another order but must hold each as
  // often. "[VALUE] of [VALUE1]" gives "[VALUE" and "[VALUE1", cut before the closing bracket.
  auto values = [](const std::string& text) {
    std::multiset<std::string> found;
    for (size_t at = 0; (at = text.find("[VALUE", at)) != std::string::npos; ++at)
      found.insert(text.substr(at, text.find(']', at) - at));
    return found;
  };
  std::map<std::string, std::string> home;
  for (const std::string& path : Assets::List("texts", "csv")) {
    CsvTable table = CsvTable::Load(path);
    EXPECT_EQ(table.Columns(), columns) << path;
    for (const CsvRow& row : SplitCsv(*Assets::ReadText(path + ".csv")))  // a comma outside of quotes moves all others
      EXPECT_LE(row.size(), columns.size()) << row.front() << " in " << path;
    for (size_t row = 0; row < table.Rows(); ++row) {
      const std::string &key = table.At(row, "KEY"), &english = table.At(row, "EN");
      EXPECT_TRUE(home.emplace(key, path).second) << key << " stands in " << path << " and in " << home[key];
      bool hasBlank = key.find(' ') != key.npos && key != MultiplayerEvent::NOT_RELEASE_ERROR;  // older than the rule
      EXPECT_TRUE(!hasBlank && std::none_of(key.begin(), key.end(), [](char c) { return std::islower(c); })) << key;
      EXPECT_FALSE(english.empty()) << key << " in " << path;
      // Columns 0 and 1 are KEY and the first language, so this begins with the second. An empty
      // cell passes, as the lookup falls back to English.
      for (size_t i = 2; i < columns.size(); ++i) {
        const std::string& text = table.At(row, columns[i]);
        EXPECT_TRUE(text.empty() || values(text) == values(english)) << key << " in " << path << ", " << columns[i];
        EXPECT_EQ(text.find('\''), std::string::npos) << key << " in " << path << " needs ’ in " << columns[i];
      }
      // A line must not begin with a sign: French has a no-break space before it.
      for (const char* sign : {" !", " ?", " :", " ;", " %"})
        EXPECT_EQ(table.At(row, "FR").find(sign), std::string::npos) << key << " in " << path << ": '" << sign << "'";
    }
  }
  for (const GameLanguage& language : LANGUAGES)
    EXPECT_TRUE(home.contains(std::string("_") + language.name)) << "add its own name to assets/texts/languages.csv";
}
}  // namespace
