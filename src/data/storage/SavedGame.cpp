/*
 * Gathers the two records a start needs, the game and the device's own, from whatever can still be
 * read. Load tries the joint game file first, fills each half that is missing from the older
 * separate files, and makes a new game only when neither source yields one. The device record and
 * the user in it are never null when Load returns.
 */
#include "data/storage/SavedGame.h"

#include "data/player/GameData.h"
#include "data/player/NewPlayer.h"
#include "data/player/UserLocalData.h"
#include "data/storage/GameFile.h"
#include "data/storage/GameRecovery.h"
#include "data/storage/LocalSaveGame.h"
#include "data/storage/SaveSettings.h"
#include "engine/base/log.h"
#include "engine/files/files.h"
#include "services/Device.h"
#include "services/Services.h"

namespace {
constexpr const char* GAME = "GameData";
constexpr const char* DEVICE = "UserLocalData";

// Earlier versions named the device's files differently.
std::string FindDeviceTag() {
  // The order counts: the first tag with a device file wins, and Load uses the same tag for the
  // older game file. With no match it falls back to "main".
  std::vector<std::string> tags{"main", "user", "Unknown", "mobile"};
  if (Services::Exist()) tags.push_back(Services::Get().device.GetFacts().userName);
  for (const std::string& tag : tags) {
    bool exists = !tag.empty() && SaveFiles::Exists(DEVICE, SaveSettings::writeMode, tag);
    Log::Info("[LOAD GAME] Trying to load game {0} File Exist? {1}", tag, exists);
    if (exists) return tag;
  }
  return tags[0];
}

// Any record can be read as an empty game.
bool HoldsGame(const std::string& json) {
  OrderedMap<std::string, AnyJson> members;
  return FromJson(json, members) && members.contains("gameVersion");
}

std::shared_ptr<GameData> ReadGame(const std::string& json, std::string* error) {
  auto game = QevSerializator<GameData>::Deserialize(json, error);
  // A record that looks new is believed only if the text has a gameVersion. So "{}" is refused,
  // while a save made right after a new game began is accepted.
  if (!game || !game->IsNew() || HoldsGame(json)) return game;
  if (error) *error = "it holds no game";
  return nullptr;
}

std::shared_ptr<GameData> ReadOlderFile(const std::string& tag) {
  std::shared_ptr<GameData> game;
  SaveFiles::Load(GAME, SaveSettings::writeMode, tag, [&](const std::string& json, std::string* error) {
    game = ReadGame(json, error);
    return game != nullptr;
  });
  return game;
}

void ReadGameFile(SavedGame& found) {
  auto bytes = Files::Read(GameFile::Path());
  // A missing file is no error and is not logged; the older files are tried next.
  if (!bytes) return;
  std::string error = "damaged";
  if (auto file = GameFile::Split(*bytes)) {
    found.gameData = ReadGame(file->game, &error);
    // The device half is taken only along with a readable game. Otherwise Load looks for it in its
    // own older file.
    if (found.gameData && !file->device.empty())
      found.userSaveGame = QevSerializator<UserLocalData>::Deserialize(file->device, &error);
  }
  if (!found.gameData) Log::Error("[ERROR] {0} can't be read: {1}", GameFile::Path(), error);
}

void PutAside() {
  std::string folder = Files::DataFolder() + "/Damaged/";
  std::string game = SaveFiles::GetCompleteAndUniquePath(GAME, SaveSettings::writeMode, false);
  for (const std::string& path : {GameFile::Path(), game}) {
    // If the folder can't be made, the file stays where it is.
    if (!Files::Exists(path) || !Files::MakeFolder(folder)) continue;
    // Keeps only the name after the last slash, so "/a/b" ends up as "b" in the folder.
    Files::Rename(path, folder + path.substr(path.rfind('/') + 1));
    Log::Error("[ERROR] {0} can't be read and is kept in {1}", path, folder);
  }
}

// What tells of a city that is gone would pass for this one.
void ForgetCity(UserLocalData& device) {
  // The name has to be read before the user is replaced, as it is all that is carried over.
  std::string name = device.user ? device.user->GetUserName() : UserInfo::DEFAULT_USER_NAME;
  device.user = std::make_shared<UserInfo>();
  device.user->SetUserName(name);
}
}  // namespace

SavedGame SavedGame::Load() {
  SavedGame found;
  ReadGameFile(found);
  if (!found.gameData || !found.userSaveGame) {
    std::string tag = FindDeviceTag();
    if (!found.userSaveGame)
      found.userSaveGame = LocalSaveGame<UserLocalData>::Read(DEVICE, SaveSettings::writeMode, tag);
    if (!found.gameData) found.gameData = ReadOlderFile(tag);
  }
  found.isNew = !found.gameData;
  if (found.isNew) {
    // Has to happen before the new game is first saved, while the unreadable files are still in
    // their places.
    PutAside();
    found.gameData = MakeNewGame();
    if (found.userSaveGame) ForgetCity(*found.userSaveGame);
  }
  if (!found.userSaveGame) found.userSaveGame = std::make_shared<UserLocalData>();
  if (!found.userSaveGame->user) found.userSaveGame->user = std::make_shared<UserInfo>();
  UserInfo& user = *found.userSaveGame->user;
  // A user without a save of his own, such as one just made above, is filled in from the game that
  // was found. A new game has nothing to give him.
  if (!found.isNew && !user.GetHasEverBeenSaved()) GameRecovery::CopyToProfile(*found.gameData, user);
  return found;
}
