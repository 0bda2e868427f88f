#include "windows/common/options/OptionRecord.h"

#include "data/player/CurrentGame.h"
#include "data/storage/SaveSoon.h"
#include "online/PlayFabCore.h"

UserLocalData& OptionRecord::Device() {
  if (!CurrentGame::userSaveGame) CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  return *CurrentGame::userSaveGame;
}
void OptionRecord::Save() { SaveSoon(); }
void OptionRecord::Report(const char* option, const std::string& value) {
  PlayFabCore::SendEvent("OptionChange", {{"option", option}, {"value", value}});
}
