/*
 * Unpacks, keeps and applies corrections to the texts. Pack wraps a table in LZ4, Base64 and JSON,
 * and Unpack undoes these in reverse. Install writes the table to a file, remembers its version in
 * the preferences and merges the file into LocalizationManager. File and version belong together:
 * without the file the version goes back to -1.
 */
#include "core/texts/LocalizationDelta.h"

#include "core/texts/LocalizationManager.h"
#include "engine/base/log.h"
#include "engine/files/codec/data_compressor.h"
#include "engine/files/codec/text_codes.h"
#include "engine/files/files.h"
#include "engine/files/json.h"
#include "engine/files/preferences.h"

namespace {
constexpr size_t MOST_TEXT = 16 << 20;

struct LocalizationPlayFab {
  std::string _base64;
  DESCRIBED(LocalizationPlayFab)
};
DESCRIBE(LocalizationPlayFab) { FIELDS(_base64); }

void Remember(int version) {
  Preferences::SetInt(LocalizationDelta::VERSION_KEY, version);
  Preferences::Flush();
}
}  // namespace

std::string LocalizationDelta::Unpack(const std::string& titleData) {
  LocalizationPlayFab delta;
  std::string fault;
  if (!FromJson(titleData, delta, &fault)) return Log::Error("[ERROR] Failed to read localization: {0}", fault), "";
  auto bytes = FromBase64(delta._base64);
  // Unpacked text is limited to MOST_TEXT, 16 MiB. Bad Base64 skips this step and leaves fault
  // empty, so the log line below names that case itself.
  auto text = bytes ? DataCompressor::LZ4Decompress(*bytes, &fault, MOST_TEXT) : std::nullopt;
  if (!text) Log::Error("[ERROR] Failed to read localization: {0}", bytes ? fault : "no Base64");
  return text.value_or("");
}

std::string LocalizationDelta::Pack(const std::string& table) {
  return ToJson(LocalizationPlayFab{ToBase64(DataCompressor::LZ4Compress(table))});
}

// Beside the folder, not in it: that is where earlier versions have put them.
std::string LocalizationDelta::GetCompleteAndUniquePath(const std::string& fileName) {
  std::string folder = Files::DataFolder() + "/CSV";
  Files::MakeFolder(folder);
  // No slash before the name: "LocalizationDelta" becomes CSVLocalizationDelta.txt beside the CSV
  // folder.
  return folder + fileName + ".txt";
}

void LocalizationDelta::LoadRecentEntriesIntoLocalizationManager() {
  auto text = Files::Read(GetCompleteAndUniquePath("LocalizationDelta"));
  if (!text) {
    if (InstalledVersion() != -1) Remember(-1);  // all of them are wanted again
    return;
  }
  auto entries = CSVReader::SplitCsvDictionary(*text, 0, true, ',');
  // With false the manager refuses the entries unless a language is loaded, so load one first.
  LocalizationManager::getInstance().MergeLocalizationEntries(entries, false);
  Log::Info("Localization delta loaded from disk. Keys: {0}", entries.size());
}

int LocalizationDelta::InstalledVersion() { return Preferences::GetInt(VERSION_KEY, -1); }

void LocalizationDelta::Install(const std::string& table, int version) {
  std::string error;
  if (!Files::Write(GetCompleteAndUniquePath("LocalizationDelta"), table, &error))
    return Log::Error("[ERROR] Failed to read localization: {0}", error);
  // Only after the file is written: had that failed, the old version would stay and the table
  // would still count as missing.
  Remember(version);
  LoadRecentEntriesIntoLocalizationManager();
}

void LocalizationDelta::PassOver(int version) {
  std::string path = GetCompleteAndUniquePath("LocalizationDelta");
  // A file that exists keeps its corrections. Otherwise an empty one is written, so that the next
  // load does not set the version back to -1.
  if (Files::Exists(path) || Files::Write(path, "")) Remember(version);  // without the file all are wanted again
}
