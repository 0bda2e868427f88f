/*
 * Keeps records as files that can be checked, each with a backup to fall back on. Saving wraps the
 * payload and moves the old file to the backup's place if it is still whole. Loading unwraps the
 * file, lets DataEncryptor find the form of its payload and goes on to the backup when the reader
 * takes nothing. Both sides build their paths from the same name and mode, so a record has to be
 * loaded with a mode that leads to the same extension.
 */
#include "data/storage/LocalSaveGame.h"

#include <cstring>

#include "engine/base/log.h"
#include "engine/files/codec/compression.h"
#include "engine/files/files.h"

namespace {
constexpr std::string_view FILE_SUM_MARK = "SUM1";

// The caller makes sure that there are four bytes. They are copied because a number inside a file
// need not be aligned.
uint32_t ReadNumber(std::string_view four) {
  uint32_t number;
  std::memcpy(&number, four.data(), 4);  // little-endian
  return number;
}
std::string WriteNumber(uint32_t number) { return {reinterpret_cast<const char*>(&number), 4}; }
}  // namespace

std::string SaveFiles::GetSaveFolderRoot() { return Files::DataFolder() + "/"; }

// The backup of GameData without a device name is Backup/GameData_main.enc below the root. Only
// Plain leads to the other extension; the remaining modes share one path.
std::string SaveFiles::GetCompleteAndUniquePath(const std::string& fileName, ConversionMode mode, bool backup,
                                                const std::string& deviceName) {
  return GetSaveFolderRoot() + (backup ? "Backup/" : "") + fileName + "_" + (deviceName.empty() ? "main" : deviceName) +
         "." + (mode == ConversionMode::Plain ? SAVEGAME_PLAIN_EXTENSION : SAVEGAME_COMPRESSED_EXTENSION);
}

std::string SaveFiles::Wrap(std::string_view payload) {
  std::string file = WriteNumber(uint32_t(payload.size()));
  file += payload;
  file += FILE_SUM_MARK;
  return file += WriteNumber(Crc32(payload));
}

std::optional<std::string_view> SaveFiles::Unwrap(std::string_view file) {
  // The size is checked first, as the subtraction would wrap around for a file of less than 4
  // bytes.
  if (file.size() < 4 || ReadNumber(file) > file.size() - 4) return std::nullopt;
  std::string_view payload = file.substr(4, ReadNumber(file));
  // The length takes 4 bytes, the mark and the sum 8 more, so a file with a sum has at least 12. A
  // payload of 5 bytes makes a file of 17, and 17 - 12 gives the 5 that the first number must
  // state.
  std::string_view end = file.size() < 12 ? "" : file.substr(file.size() - 8);
  if (!end.starts_with(FILE_SUM_MARK)) return payload;  // an older file
  bool isWhole = payload.size() == file.size() - 12 && ReadNumber(end.substr(4)) == Crc32(payload);
  return isWhole ? std::optional(payload) : std::nullopt;
}

bool SaveFiles::Save(const std::string& fileName, std::string_view payload, ConversionMode mode, std::string* error) {
  std::string path = GetCompleteAndUniquePath(fileName, mode, false), file = Wrap(payload), fault;
  auto old = Files::Read(path);
  // Only a whole file may become the backup; a damaged one is simply written over, or it would
  // push out the last good version.
  bool saved = old && Unwrap(*old) ? Files::Replace(path, file, GetCompleteAndUniquePath(fileName, mode, true), &fault)
                                   : Files::Write(path, file, &fault);
  if (!saved) Log::Error("[ERROR] {0} can't be saved: {1}", fileName, fault);
  if (error) *error = fault;
  return saved;
}

bool SaveFiles::Load(const std::string& fileName, ConversionMode mode, const std::string& deviceName,
                     const DataEncryptor::Reader& read) {
  std::string path = GetCompleteAndUniquePath(fileName, mode, false, deviceName),
              backup = GetCompleteAndUniquePath(fileName, mode, true, deviceName);
  auto isRead = [&](const std::string& from) {
    auto file = Files::Read(from);
    auto payload = file ? Unwrap(*file) : std::nullopt;
    return payload && DataEncryptor::ConvertWithAnyMethod(*payload, mode, fileName, read);
  };
  // The backup counts as well, so a record whose main file is gone is still restored below and not
  // taken for a new one.
  if (!Exists(fileName, mode, deviceName)) {
    Log::Info("First time loading SaveGame: {0}", path);
    return false;
  }
  if (isRead(path)) return true;
  constexpr const char* FAULT = "It is missing, cut or damaged";
  Log::Error("[Save Game] An error has ocurred while loading the file: {0} Type: {1} Exception: {2} ", path, fileName,
             FAULT);
  Log::Error("[Save Game] Trying to restore the Backup {0}: ", backup);
  if (isRead(backup)) return true;
  Log::Error("[ERROR] FATAL ERROR, BACKUP FILE CAN'T BE LOADED {0} Exception: {1}", backup, FAULT);
  return false;
}

bool SaveFiles::Exists(const std::string& fileName, ConversionMode mode, const std::string& deviceName) {
  return Files::Exists(GetCompleteAndUniquePath(fileName, mode, false, deviceName)) ||
         Files::Exists(GetCompleteAndUniquePath(fileName, mode, true, deviceName));
}

void SaveFiles::Delete(const std::string& fileName, bool plain) {
  ConversionMode mode = plain ? ConversionMode::Plain : ConversionMode::CompressedAndEncrypted;
  std::string path = GetCompleteAndUniquePath(fileName, mode, false);
  if (!Files::Delete(path)) Log::Warning("[WARNING] File: {0} couldn't b deleted, plain: {1}", path, plain);
  // The backup has to go too, or Load would bring the deleted record back from it. Its result
  // isn't looked at, since a record that was saved only once has none.
  Files::Delete(GetCompleteAndUniquePath(fileName, mode, true));
}
