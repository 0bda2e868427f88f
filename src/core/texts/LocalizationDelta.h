#pragma once
#include "engine/standard.h"

// Corrections of the game's texts that the server has sent. They are kept in the data folder and go on top of a
// language whenever it has been loaded.
namespace LocalizationDelta {
constexpr const char* VERSION_KEY = "LOCALIZATION_VERSION";  // of the corrections that are kept; -1 without any

// Where a text table from the server is kept.
std::string GetCompleteAndUniquePath(const std::string& fileName);
void LoadRecentEntriesIntoLocalizationManager();
}  // namespace LocalizationDelta
