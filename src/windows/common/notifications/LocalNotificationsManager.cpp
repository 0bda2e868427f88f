/*
 * Plans notices on the device for what ends while the game is out of sight: tasks, events, the
 * league's season and trials of heroes. Going to the background plans them, coming back cancels
 * them, and quitting does first the one and then the other afresh. Each kind works out its time
 * and text and passes them to CreateNotification, which makes the last checks and keeps the id in
 * the device's record. ClearNotifications cancels by those ids, so a notice whose id is not kept
 * there could not be called back.
 */
#include "windows/common/notifications/LocalNotificationsManager.h"

#include "core/texts/GladiatorName.h"
#include "core/texts/VeltrinLocalization.h"
#include "data/player/CityRecords.h"
#include "data/player/CurrentGame.h"
#include "data/player/HeroRentController.h"
#include "data/player/RosterRecords.h"
#include "data/player/UserInfo.h"
#include "data/player/UserLocalData.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"
#include "online/PlayFabCore.h"
#include "rules/city/CityConstruction.h"
#include "rules/gladiators/levels/FighterLevels.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/league/MultiplayerManager.h"
#include "services/LocalNotifications.h"
#include "services/Services.h"
#include "windows/common/options/OptionRecord.h"
#include "windows/common/popups/YesNoWindow.h"

using Veltrin::TaskManaging::Status;
using Veltrin::TaskManaging::Task;

DESCRIBE(LocalNotificationsManager) { type.Base<Component>(); }

// Also false as long as the device's record is not there.
bool LocalNotificationsManager::AreNotificationsEnabled() {
  return CurrentGame::userSaveGame && CurrentGame::userSaveGame->localNotifications;
}

void LocalNotificationsManager::Initialize() {
  ClearNotifications();
  if (HeroRentController* heroes = HeroRentController::Instance)
    heroes->OnNotificationWanted.Add(this, &LocalNotificationsManager::CreateLocalNotificationForHeroDemo);
}

void LocalNotificationsManager::OnPause(bool paused) {
  if (!paused)
    ClearNotifications();
  else if (AreNotificationsEnabled())
    ScheduleAll();
}

void LocalNotificationsManager::OnQuit() {
  ClearNotifications();  // it may have been in the background before
  if (AreNotificationsEnabled()) ScheduleAll();
  if (HeroRentController* heroes = HeroRentController::Instance) heroes->CreateHeroesNotifications();
}

void LocalNotificationsManager::ToggleNotifications(bool toggle, Reply<bool> then) {
  // Runs either at once or with the answer to the permission request, so the option, the report
  // and the caller all get the same final value.
  auto keep = [then](bool enabled) {
    OptionRecord::Device().localNotifications = enabled;
    SaveSoon();
    OptionRecord::Report("ToggleNotifications", enabled);
    then(enabled);
  };
  // Only switching on needs permission. What is kept then is the answer, not the wish: after a
  // refusal the option stays off.
  if (!toggle || !Services::Exist()) return keep(toggle);
  Services::Get().notifications.AskPermission(keep);
}

void LocalNotificationsManager::AskToEnableNotifications() {
  // A no goes the same way as a yes and is kept as switched off.
  QevWindow::Of<YesNoWindow>().Open([](bool yes) { ToggleNotifications(yes); }, "ASK_NOTIFICATIONS_TITLE",
                                    "ASK_NOTIFICATIONS_BODY", false);
}

void LocalNotificationsManager::ClearNotifications() {
  if (!CurrentGame::userSaveGame || !Services::Exist()) return;
  // The list is emptied as it is read, so the same id is not cancelled twice.
  for (int id : std::exchange(CurrentGame::userSaveGame->androidNotificationsId, {}))
    Services::Get().notifications.Cancel(id);
  CancelDisplayedNotifications();
}
// Does not check that the services exist; both callers here do so before.
void LocalNotificationsManager::CancelDisplayedNotifications() { Services::Get().notifications.CancelDisplayed(); }

void LocalNotificationsManager::ScheduleAll() {
  // The tasks and texts below are read from the player's game, so without it nothing can be
  // planned.
  if (!CurrentGame::gameData) return;
  // Tasks in any other state than PROGRESS are passed over.
  for (auto& [id, task] : CurrentGame::Roster().taskSaveGame.activeTasks)  // also while another city is shown
    if (task && task->status == Status::PROGRESS) CreateLocalNotificationFromTask(*task);
  if (const MultiplayerEventsController* events = MultiplayerEventsController::Instance) {
    for (MultiplayerEvent* event : events->GetAllLocalEvents()) CreateLocalNotificationFromMultiplayerEvent(*event);
    for (auto& event : events->GetCachedEventsFromServer()) CreateLocalNotificationFromMultiplayerEvent(*event);
  }
  if (const MultiplayerManager* league = MultiplayerManager::Instance)
    CreateLocalNotifcationForMultiplayerTournament(league->SeasonEndDate());
}

// The board holds the events of half a year, of which one at most is open.
void LocalNotificationsManager::CreateLocalNotificationFromMultiplayerEvent(const MultiplayerEvent& event) {
  // Whether the event is open is asked for the moment its season ends, not for now, because that
  // is when the notice appears. Events with a single season for this user get none.
  const UserInfo* user = CurrentGame::User();
  DateTime end = event.GetNextEndOfSeason();
  bool isOpen = event.isAvailable && event.IsReleased(end) && event.HasEnded(end) <= 0;
  if (!user || event.GetMaxSeasons(*user) == 1 || !isOpen) return;
  CreateNotification(end, event.eventNameKey.c_str(),
                     VeltrinLocalization::Get("MULTIPLAYER_EVENT_OUTDATED_NOTIFICATION",
                                              {VeltrinLocalization::Get(event.eventNameKey)}));
}

// The notice comes an hour after the end, but the check is on the end itself: for a season that
// ended 30 minutes ago nothing is planned, although that hour is not over.
void LocalNotificationsManager::CreateLocalNotifcationForMultiplayerTournament(DateTime end) {
  if (end > CurrentGame::ServerTime())
    CreateNotification(end + TimeSpan::Hours(1), "MULTIPLAYER_TOURNAMENT",
                       VeltrinLocalization::Get("TOURNAMENT_ENDED_BODY"));
}

void LocalNotificationsManager::CreateLocalNotificationFromTask(const Task& task) {
  CreateNotification(task.GetUtcEndDate(), "NOTIFICATION_FROM_TASK", GetBodyForNotification(task));
}

// Gives an empty text when the building, its name or the fighter is not found, or the type is not
// handled; CreateNotification then plans nothing. The target's id means a building for an upgrade
// and a fighter for the other types, so the upgrade has to be dealt with first.
std::string LocalNotificationsManager::GetBodyForNotification(const Task& task) {
  if (task.type == TaskTypes::UPGRADE) {
    auto record = CurrentGame::City().GetBuilding(task.targetId);
    const Building* kind = record ? CityConstruction::FindTemplate(record->originalPrefab) : nullptr;
    if (!kind || kind->GetNameKey().empty()) return "";
    return VeltrinLocalization::Get("BUILDING_UPGRADE_NOTIFICATION", {VeltrinLocalization::Get(kind->GetNameKey())});
  }
  auto fighter = CurrentGame::Roster().GetFighter(task.targetId);
  if (!fighter) return "";
  switch (task.type) {
    case TaskTypes::HEALING:
      return VeltrinLocalization::Get("FIGHTER_HEALING_NOTIFICATION", {ReadableName(*fighter)});
    case TaskTypes::TRAINING:
      return VeltrinLocalization::Get("FIGHTER_TRAINING_NOTIFICATION", {ReadableName(*fighter)});
    case TaskTypes::LEVELING_UP:
      // Names the level after the present one: a fighter at metaLvl 2 is announced with 3.
      return VeltrinLocalization::Get(
          "FIGHTER_LEVELINGUP_NOTIFICATION",
          {ReadableName(*fighter), FighterLevels::GetReadableRankAndMetaLevel(fighter->lvlData.metaLvl + 1)});
    default:
      return "";
  }
}

void LocalNotificationsManager::CreateLocalNotificationForHeroDemo(DateTime date, const std::string& preset) {
  // The hero is made only to learn its readable name for the text. If no maker is set, or it makes
  // none, there is no notice.
  auto lent = HeroRentController::makeHero ? HeroRentController::makeHero(preset, 0) : nullptr;
  if (!lent) return;
  std::string hero = ReadableName(*lent);
  Log::Info("The trial of {0} ends at {1}", hero, date.ToIso());
  CreateNotification(date, "NOTIFICATION_FOR_HERO_DEMO", VeltrinLocalization::Get(HERO_NOTIFICATION_KEY, {hero}));
}

// What is over by now is seen in the game.
void LocalNotificationsManager::CreateNotification(DateTime at, const char* titleKey, const std::string& body) {
  // A switch apart from the player's own option, which OnPause and OnQuit ask before they plan.
  bool isWanted = PlayFabCore::Instance && PlayFabCore::Instance->enableLocalNotifications;
  // Whole seconds from now by the server's time, rounded down: 90.7 becomes 90, and 0.9 becomes 0
  // and is dropped below.
  double seconds = std::floor((at - CurrentGame::ServerTime()).TotalSeconds());
  if (!isWanted || !CurrentGame::userSaveGame || !Services::Exist()) return;
  // Stands before the next check, so notices already on display go even when this one is not
  // planned.
  CancelDisplayedNotifications();
  if (body.empty() || seconds <= 0) return;
  int id = Services::Get().notifications.Schedule(seconds, VeltrinLocalization::Get(titleKey), body);
  // Kept for ClearNotifications, which has no other way to find the notice again.
  CurrentGame::userSaveGame->androidNotificationsId.push_back(id);
}
