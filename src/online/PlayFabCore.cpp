/*
 * Sends the game's events to the analytics that are switched on, and does two small jobs in each
 * frame: showing the upload picture and passing on collected errors. Errors leave as ordinary
 * events, so they need enableExceptionLog and also one of the analytics switches to get anywhere.
 */
#include "online/PlayFabCore.h"

#include "data/storage/SaveGameManager.h"
#include "engine/ui/rect.h"
#include "services/Analytics.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/PlayerRequests.h"

DESCRIBE(PlayFabCore) {
  type.Base<Component>();
  FIELDS(enableLocalNotifications, christmasSkinEnabled, summerSkinEnabled, halloweenSkinEnabled, clanWarsActive,
         enableChat, enableEventTracker, enableAnalyticsPlayFab, enableAnalyticsFirebase, enableExceptionLog,
         enableAndroidPushNotifications, timeBetweenSaveStatistics, timeBetweenSaveInPlayFab, simulateFirstTime,
         loadingThumbnail);
}

void PlayFabCore::SendEvent(const std::string& eventName, std::map<std::string, std::string> body) {
  // An event that comes before the core or the services exist is dropped, not kept for later.
  if (!Instance || !Services::Exist()) return;
  Backend& backend = Services::Get().backend;
  // The body is copied here and moved away in the next line, so this order has to stay.
  if (Instance->enableAnalyticsPlayFab && backend.IsSignedIn()) backend.Ask(WritePlayerEvent{eventName, body});
  if (Instance->enableAnalyticsFirebase) Services::Get().analytics.Send(eventName, std::move(body));
}

void PlayFabCore::ShowUpload() {
  constexpr double SHORTEST = 1;
  const double now = GetClock().time;
  // Each frame of uploading moves the end on: last seen uploading at 10.0, the picture stays until
  // 11.0, so even a very short upload doesn't just flicker.
  if (SaveGameManager::Instance && SaveGameManager::Instance->IsUploading()) uploadShownUntil_ = now + SHORTEST;
  if (loadingThumbnail) loadingThumbnail->object->SetActive(now < uploadShownUntil_);
}

// In a later frame than the error itself, so that one in here can't go round in circles.
void PlayFabCore::OnFrame() {
  ShowUpload();
  // Switching the log off also drops the collector with whatever it still holds; switching it on
  // again begins with a new one.
  if (!enableExceptionLog) return errors_.reset();
  if (!errors_) errors_ = std::make_unique<ErrorReports>();
  for (ErrorReports::Report& report : errors_->Take())
    SendEvent(report.isException ? "LogException" : "LogError", {{"condition", std::move(report.text)},
                                                                 {"stacktrace", std::move(report.stack)},
                                                                 {"type", report.isException ? "Exception" : "Error"}});
}
