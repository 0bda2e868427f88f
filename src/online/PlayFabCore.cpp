#include "online/PlayFabCore.h"

#include "services/Analytics.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/backend/PlayerRequests.h"

DESCRIBE(PlayFabCore) {
  type.Base<Component>();
  FIELDS(enableLocalNotifications, enableHeroRent, christmasSkinEnabled, summerSkinEnabled, halloweenSkinEnabled,
         clanWarsActive, enableChat, enableEventTracker, enableAnalyticsPlayFab, enableAnalyticsFirebase,
         enableExceptionLog, enableAndroidPushNotifications, timeBetweenSaveStatistics, timeBetweenSaveInPlayFab,
         simulateFirstTime);
}

void PlayFabCore::SendEvent(const std::string& eventName, std::map<std::string, std::string> body) {
  if (!Instance || !Services::Exist()) return;
  Backend& backend = Services::Get().backend;
  if (Instance->enableAnalyticsPlayFab && backend.IsSignedIn()) backend.Ask(WritePlayerEvent{eventName, body});
  if (Instance->enableAnalyticsFirebase) Services::Get().analytics.Send(eventName, std::move(body));
}

// In a later frame than the error itself, so that one in here can't go round in circles.
void PlayFabCore::OnFrame() {
  if (!enableExceptionLog) return errors_.reset();
  if (!errors_) errors_ = std::make_unique<ErrorReports>();
  for (ErrorReports::Report& report : errors_->Take())
    SendEvent(report.isException ? "LogException" : "LogError", {{"condition", std::move(report.text)},
                                                                 {"stacktrace", std::move(report.stack)},
                                                                 {"type", report.isException ? "Exception" : "Error"}});
}
