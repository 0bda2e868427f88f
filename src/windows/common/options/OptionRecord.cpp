#include "windows/common/options/OptionRecord.h"

#include "data/player/CurrentGame.h"
#include "data/storage/SaveGameManager.h"
#include "online/PlayFabCore.h"

UserLocalData& OptionRecord::Device() {
  if (!CurrentGame::userSaveGame) CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  return *CurrentGame::userSaveGame;
}
void OptionRecord::Save() {
  if (SaveGameManager::Instance) SaveGameManager::Instance->SaveGame(false, true);
}
void OptionRecord::Report(const char* option, const std::string& value) {
  PlayFabCore::SendEvent("OptionChange", {{"option", option}, {"value", value}});
}
