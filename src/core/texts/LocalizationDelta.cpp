#include "core/texts/LocalizationDelta.h"

#include "core/texts/LocalizationManager.h"
#include "engine/base/log.h"
#include "engine/files/files.h"
#include "engine/files/preferences.h"

// Beside the folder, not in it: that is where earlier versions have put them.
std::string LocalizationDelta::GetCompleteAndUniquePath(const std::string& fileName) {
  std::string folder = Files::DataFolder() + "/CSV";
  Files::MakeFolder(folder);
  return folder + fileName + ".txt";
}

void LocalizationDelta::LoadRecentEntriesIntoLocalizationManager() {
  auto text = Files::Read(GetCompleteAndUniquePath("LocalizationDelta"));
  if (!text) {
    if (Preferences::GetInt(VERSION_KEY, -1) == -1) return;
    Preferences::SetInt(VERSION_KEY, -1);  // all of them are wanted again
    return Preferences::Flush();
  }
  auto entries = CSVReader::SplitCsvDictionary(*text, 0, true, ',');
  LocalizationManager::getInstance().MergeLocalizationEntries(entries, false);
  Log::Info("Localization delta loaded from disk. Keys: {0}", entries.size());
}

int LocalizationDelta::InstalledVersion() { return Preferences::GetInt(VERSION_KEY, -1); }

void LocalizationDelta::Install(const std::string& table, int version) {
  std::string error;
  if (!Files::Write(GetCompleteAndUniquePath("LocalizationDelta"), table, &error))
    return Log::Error("[ERROR] Failed to read localization: {0}", error);
  Preferences::SetInt(VERSION_KEY, version);
  Preferences::Flush();
  LoadRecentEntriesIntoLocalizationManager();
}
