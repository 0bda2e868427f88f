#pragma once
#include "engine/standard.h"

// Corrections of the game's texts that the server has sent. They are kept in the data folder and go on top of a
// language whenever it has been loaded.
namespace LocalizationDelta {
constexpr const char* VERSION_KEY = "LOCALIZATION_VERSION";  // of the corrections that are kept; -1 without any
// Under which the server has them and their version. Devices fetch them when the version is not theirs.
constexpr const char *TITLE_KEY = "LocalizationDelta", *TITLE_VERSION_KEY = "LocalizationVersion";

// The table as the server has it: a line for each key with its text in each language, in the game's order of languages.
// Empty when it can't be read. Any thread.
std::string Unpack(const std::string& titleData);
std::string Pack(const std::string& table);

// Where a text table from the server is kept.
std::string GetCompleteAndUniquePath(const std::string& fileName);
void LoadRecentEntriesIntoLocalizationManager();
int InstalledVersion();
// Keeps a table from the server and shows its texts from now on.
void Install(const std::string& table, int version);
// That version can't be read, and is not asked for again: what is kept here stays until the server has another one.
void PassOver(int version);
}  // namespace LocalizationDelta
