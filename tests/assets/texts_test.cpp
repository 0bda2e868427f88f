/*
 * Searches the sources and the layouts as plain text for names shaped like text keys, and expects
 * a text for each. A name from the code may also be the beginning of a numbered text, a name that
 * occurs in some asset folders, or an entry of OTHER_NAMES; a key from a layout must match a text
 * exactly. The folders are relative paths, so the tests have to run where src and assets lie. Both
 * count their finds and demand a minimum, since a pattern that matches nothing would otherwise
 * pass.
 */
#include <filesystem>
#include <fstream>
#include <regex>
#include <set>

#include "core/texts/LocalizationManager.h"
#include "engine/files/files.h"

// Whatever the code or a layout calls by a key has a text; players never read "NO_SPACE_TO_JUMP_ERROR".
namespace {
namespace fs = std::filesystem;

std::string ReadAll(const fs::path& file) {
  std::ifstream in(file);
  return {std::istreambuf_iterator<char>(in), {}};
}

// Loads a language only if none is there yet, so one that an earlier test loaded in the same
// process is used as it is.
bool HasText(const std::string& key) {
  auto& texts = LocalizationManager::getInstance();
  if (!texts.hasLanguageLoaded()) texts.LoadLanguageV2("english");
  return texts.Find(key);
}

// "RARITY_R" stands before a number: any of its texts will do.
bool BeginsATextKey(const std::string& start) {
  // "RARITY_R" is tried as "RARITY_R0" to "RARITY_R5", and the first hit is enough.
  for (int i = 0; i <= 5; ++i)
    if (HasText(start + std::to_string(i))) return true;
  return false;
}

// Names in capitals that are no texts, and that no asset knows either.
const std::set<std::string> OTHER_NAMES = {
    "MP_LAST_SCORE",
    "MATCH_PENALTY",
    "PRICE_PENALTY",
    "SURRENDER_BEFORE_BATTLE",
    "SURRENDER_DURING_BATTLE",
    "MP_UNSENT_REPORTS",
    "MP_UNSENT_MATCHES",
    "PRIZE_SEASON",
    "MULTIPLAYER_TOURNAMENT_CHEST",
    "DEFAULT_3D",
    "GLADIATOR_EVOLUTION_STATE",
    "INFIRMARY_BUILDING",
    "MAX_ACTIVE_SKILLS",
    "PROMOTE_WINDOW",
    "SKILL_REVEAL",
    "SKIP_LABEL",
    "TRAINING_BUILDING",
    "SWORD_AND_SHIELD",
    "TWO_HANDS",
    "CLAN_WAR_UNSENT_RESULTS",
    // What lines of the clan's chat begin with.
    "CHAT_DELETED",
    "CLAN_WAR_CANCELLED",
    "CLAN_WAR_FINISHED",
    "CLAN_WAR_SEARCHING",
    "CLAN_WAR_STARTED",
    "DONATED_SIMPLE",
    "JOIN_REQUEST",
    "ORBS_DONATED",
    "ORB_REQUEST",
    // Of the saved games.
    "PLAYED_DAY",
    // Ends of other names.
    "_ACHIEVEMENT",
    "_ACTION_INFO",
    "_AVAILABLE_FIGHTER",
    "_DETAIL",
    "_LOCAL",
    "_NAME_SHORT",
    "_QUESTION",
    "_REGULAR_KEY",
    "_RESULT",
    "_SPECIAL_KEY",
    "_SPECIAL_TICKET",
    "_TEXT",
    "_TITLE",
    "_WHAT",
};

// Columns of tables, looks of pictures, values of enumerations.
std::set<std::string> NamesInAssets() {
  std::set<std::string> names;
  // At least one underscore is required: MATCH_PENALTY is taken, a lone GOLD is not. No quotes are
  // asked for, so names inside longer lines count too.
  const std::regex name("[A-Z][A-Z0-9]*(_[A-Z0-9]+)+");
  for (const char* folder : {"assets/Buildings", "assets/ByteCodes", "assets/Fighters", "assets/tags"})
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
      if (!entry.is_regular_file()) continue;
      // The matches point into this string, so it must be a variable that lives as long as the
      // loop below.
      std::string text = ReadAll(entry.path());
      for (std::sregex_iterator found(text.begin(), text.end(), name), end; found != end; ++found)
        names.insert(found->str());
    }
  return names;
}

TEST(TextsTest, EveryKeyInTheCodeHasAText) {
  const std::set<std::string> known = NamesInAssets();
  // The quotes on both sides mean that the whole literal must be a key. Its first word may be
  // missing, so that endings such as "_TITLE", which the code joins to other names, are found as
  // well. Group 1 is the name without its quotes.
  const std::regex key("\"((?:[A-Z][A-Z0-9]*)?(?:_[A-Z0-9]+)+)\"");
  int keys = 0;
  for (const char* wing : {"src/rules", "src/windows", "src/flow"})
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(wing)) {
      if (!entry.is_regular_file()) continue;
      std::string code = ReadAll(entry.path());
      for (std::sregex_iterator found(code.begin(), code.end(), key), end; found != end; ++found) {
        std::string name = (*found)[1];
        ++keys;
        // The four ways are tried from left to right; a new name that is no text and stands in
        // none of the searched asset folders belongs in OTHER_NAMES.
        EXPECT_TRUE(HasText(name) || BeginsATextKey(name) || known.contains(name) || OTHER_NAMES.contains(name))
            << entry.path() << ": " << name
            << " has no text in assets/texts (is it no text? then add it to OTHER_NAMES)";
      }
    }
  EXPECT_GT(keys, 300);
}

TEST(TextsTest, EveryKeyInLayoutsAndTemplatesHasAText) {
  // The "@" marks a key here, so no underscore is needed and "@GOLD" is checked too.
  const std::regex key("\"@([A-Z_][A-Z0-9_]+)\"");
  int keys = 0;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator("assets")) {
    if (entry.path().extension() != ".xml") continue;
    std::string layout = ReadAll(entry.path());
    for (std::sregex_iterator found(layout.begin(), layout.end(), key), end; found != end; ++found, ++keys)
      EXPECT_TRUE(HasText((*found)[1])) << entry.path() << ": there is no text " << (*found)[1];
  }
  EXPECT_GT(keys, 200);
}
}  // namespace
