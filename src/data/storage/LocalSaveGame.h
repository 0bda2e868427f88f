#pragma once
#include "data/serialization/QevSerializator.h"

// Records as files in the player's data folder, each with its previous version below "Backup". A file is the length of
// its payload, the payload, and a check sum that older files lack.
namespace SaveFiles {
constexpr const char* SAVEGAME_PLAIN_EXTENSION = "json";
constexpr const char* SAVEGAME_COMPRESSED_EXTENSION = "enc";

std::string GetSaveFolderRoot();
std::string GetCompleteAndUniquePath(const std::string& fileName, ConversionMode mode, bool backup,
                                     const std::string& deviceName = "");
std::string Wrap(std::string_view payload);
std::optional<std::string_view> Unwrap(std::string_view file);  // none when it is cut or damaged

// The bytes have their final form already. The old version becomes the backup, unless it is damaged. Any thread.
bool Save(const std::string& fileName, std::string_view payload, ConversionMode mode, std::string* error = nullptr);
// Hands the JSON of the file, then of its backup, to the reader until it takes one.
bool Load(const std::string& fileName, ConversionMode mode, const std::string& deviceName,
          const DataEncryptor::Reader& read);
bool Exists(const std::string& fileName, ConversionMode mode, const std::string& deviceName = "");  // or its backup
void Delete(const std::string& fileName, bool plain);
}  // namespace SaveFiles

// The file of one type of record, and the record that was last read from it.
template <class T>
class LocalSaveGame {
 public:
  static std::shared_ptr<T>& LoadedSaveGame() {
    static std::shared_ptr<T> loaded;
    return loaded;
  }
  // A new record when there is none to read.
  static std::shared_ptr<T> Load(const std::string& fileName, ConversionMode mode, bool ignoreAlreadyLoadedSaveGame,
                                 const std::string& deviceName = "") {
    std::shared_ptr<T>& loaded = LoadedSaveGame();
    if (loaded && !ignoreAlreadyLoadedSaveGame) return loaded;
    loaded = Read(fileName, mode, deviceName);
    return loaded ? loaded : loaded = std::make_shared<T>();
  }
  // None when there is none to read.
  static std::shared_ptr<T> Read(const std::string& fileName, ConversionMode mode, const std::string& deviceName = "") {
    std::shared_ptr<T> record;
    SaveFiles::Load(fileName, mode, deviceName, [&](const std::string& json, std::string* error) {
      record = QevSerializator<T>::Deserialize(json, error);
      return record != nullptr;
    });
    return record;
  }
  static bool Write(const std::string& fileName, const T& record) {
    std::string packed = DataEncryptor::Plain2CryptedAndZipped(QevSerializator<T>::Serialize(record));
    return SaveFiles::Save(fileName, packed, ConversionMode::CompressedAndEncrypted);
  }
  static std::shared_ptr<T> OverwriteData(std::shared_ptr<T> data) { return LoadedSaveGame() = std::move(data); }
  static void Delete(const std::string& fileName, bool plain) { SaveFiles::Delete(fileName, plain); }
};
