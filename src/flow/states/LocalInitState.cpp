/*
 * Brings the saved game of the device into CurrentGame and gets it ready for play without waiting
 * for a server. The order counts: the game is loaded, repaired, handed to the managers and moved
 * to this version, and the language comes from the loaded settings. RequireSaveAfterInit is
 * cleared at the start and set again by the changes that ask to be saved once the start-up is
 * over.
 */
#include "core/TimeManager.h"
#include "core/names/CityNameUtils.h"
#include "core/texts/LocalizationDelta.h"
#include "core/texts/LocalizationManager.h"
#include "data/migrations/DoNewVersionOperations.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserLocalData.h"
#include "data/resources/QevResourcesManager.h"
#include "data/storage/SavedGame.h"
#include "engine/base/log.h"
#include "engine/files/preferences.h"
#include "engine/world/scenes.h"
#include "flow/GameFSM.h"
#include "flow/GameMigrationRules.h"
#include "online/QevOnlineManager.h"
#include "rules/achievements/AchievementsManager.h"
#include "windows/common/notifications/LocalNotificationsManager.h"
#include "windows/common/thumbnails/ThumbnailManager.h"

void LocalInitState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  GameFSM::RequireSaveAfterInit = false;
  ChooseOnlineMode();
  LoadGame();
  Mend();
  TellManagers();
  UpdateVersion();
  LoadLocalization(CurrentGame::userSaveGame->language);
  Report();
}

// A player's city in the hands of the staff needs no server: nothing that is done in it reaches anybody by itself.
void LocalInitState::ChooseOnlineMode() {
  QevOnlineManager::userMaintenanceID = Preferences::GetText(QevOnlineManager::MAINTENANCE_ID_KEY);
  QevOnlineManager::performingMaintenance = !QevOnlineManager::userMaintenanceID.empty();
  const auto& scenes = myOwner->scenesToInitializeOnline;
  // Going online needs both a start without maintenance and an active scene from the list. Under
  // maintenance even a listed scene stays offline.
  if (QevOnlineManager* online = QevOnlineManager::Instance)
    online->onlineActivated = !QevOnlineManager::performingMaintenance &&
                              std::find(scenes.begin(), scenes.end(), Scenes::Active()) != scenes.end();
}

void LocalInitState::LoadGame() {
  SavedGame found = SavedGame::Load();
  CurrentGame::gameData = found.gameData;
  CurrentGame::userSaveGame = found.userSaveGame;
  // Asked of the game as it was loaded, before Mend changes it. Later steps of the start-up treat
  // a first execution differently.
  myOwner->FirstExecution = found.gameData->IsNew();
}

void LocalInitState::Mend() {
  GameData& game = *CurrentGame::gameData;
  UserInfo& user = *CurrentGame::User();
  user.RefreshDeviceName(false);
  // A name that the player chose stays; the default alone is replaced.
  if (user.GetUserName() == UserInfo::DEFAULT_USER_NAME) user.SetUserName(CityNameUtils::GenerateCityRandomName());
  // Fills up and never shrinks: with a capacity of 20, an armory of 15 slots gains 5, while one of
  // 25 stays as it is.
  if (game.armory.standardInventory.size() < GameFSM::INITIAL_ARMORY_CAPACITY) {
    game.AddArmorySlots(GameFSM::INITIAL_ARMORY_CAPACITY - int(game.armory.standardInventory.size()));
    game.armory.overflowEnabled = GameFSM::RequireSaveAfterInit = true;
  }
  if (game.inventoryConsumable.standardInventory.size() < GameFSM::INITIAL_CONSUMABLES_CAPACITY) {
    game.AddConsumableSlots(GameFSM::INITIAL_CONSUMABLES_CAPACITY -
                            int(game.inventoryConsumable.standardInventory.size()));
    game.inventoryConsumable.overflowEnabled = GameFSM::RequireSaveAfterInit = true;
  }
  game.SetFightersName();
  game.ForgetLostStatues();  // visitors once took the bonuses of their hosts' statues home
}

void LocalInitState::TellManagers() {
  GameData& game = *CurrentGame::gameData;
  if (QevResourcesManager::Instance) QevResourcesManager::Instance->Initialize(CurrentGame::gameData);
  // Each amount is told as a change from 0. A name that isn't among the ResourceTypes is passed
  // over, so an unknown entry in the saved game doesn't stop the start.
  for (auto& [name, amount] : game.resources)  // a new game holds some from the start
    if (auto type = EnumValue<ResourceTypes>(name)) myOwner->HandleOnResourcesModified(*type, 0, amount, nullptr);
  // Earlier versions kept pictures of others too. Their places are taken by now.
  CurrentGame::userSaveGame->ForgetThumbnailsExceptOf(game.fighters);
  // Slot 0 is a real place; a negative number means that no picture of the fighter is kept, and
  // nothing is reserved for him.
  for (auto& fighter : game.fighters)
    if (int slot = CurrentGame::userSaveGame->GetThumbnailCacheSlotIndex(*fighter); slot >= 0)
      ThumbnailManager::Instance().CacheSystem().ReserveSlot(slot);
  if (TimeManager::Instance) TimeManager::Instance->Initialize();
  if (AchievementsManager::Instance) AchievementsManager::Instance->Initialize();
  if (LocalNotificationsManager::Instance) LocalNotificationsManager::Instance->Initialize();
}

void LocalInitState::UpdateVersion() {
  // A city that the staff have open keeps its version here, since changes to it can go back to the
  // player with the upload at the end of the maintenance.
  if (QevOnlineManager::performingMaintenance) return;
  GameData& game = *CurrentGame::gameData;
  Log::Info("NEW VERSIONS OPERATIONS: CURRENT: {0} NEW: {1}", game.gameVersion, myOwner->gameVersion);
  GameMigrationRules rules;
  if (!DoNewVersionOperations(game, *CurrentGame::User(), rules).UpdateVersion(myOwner->gameVersion, game.gameVersion))
    return;
  GameFSM::RequireSaveAfterInit = true;
  // Mend has named the fighters already, but the migration may have changed them since.
  game.SetFightersName();
}

void LocalInitState::LoadLocalization(const std::string& language) {
  Log::Info("<color=orange>Loading localization: {0}</color>", language);
  auto& texts = LocalizationManager::getInstance();
  texts.LoadLanguageV2(language);
  if (!texts.hasLanguageLoaded()) texts.LoadLanguageV2("EN");  // another version had his language
  // Comes last, so that the entries go into the table of whichever language was loaded, the
  // English fallback included.
  LocalizationDelta::LoadRecentEntriesIntoLocalizationManager();
}
