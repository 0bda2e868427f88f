/*
 * Gives the option code one shared record to read and change, and sends reported changes as
 * "OptionChange" events with name and value.
 */
#include "windows/common/options/OptionRecord.h"

#include "data/player/CurrentGame.h"
#include "online/PlayFabCore.h"

UserLocalData& OptionRecord::Device() {
  if (!CurrentGame::userSaveGame) CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  return *CurrentGame::userSaveGame;
}
void OptionRecord::Report(const char* option, const std::string& value) {
  PlayFabCore::SendEvent("OptionChange", {{"option", option}, {"value", value}});
}
