#include "core/texts/LocalizationDelta.h"
#include "data/player/CurrentGame.h"
#include "data/player/HeroRentController.h"
#include "data/player/LiveData.h"
#include "engine/base/log.h"
#include "flow/GameFSM.h"
#include "online/PlayFabCore.h"
#include "online/QevOnlineManager.h"

void DownloadContentState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  downloading_ = myOwner->StartTask(DownloadContent());
}

void DownloadContentState::Interrupt() {
  CommonInitializationState::Interrupt();
  downloading_.Stop();
}

Routine DownloadContentState::DownloadContent() {
  QevOnlineManager* online = QevOnlineManager::Instance;
  if (online && online->IsReady()) {
    auto hasSeason = std::make_shared<bool>(false);
    online->DownloadSeason([hasSeason](bool) { *hasSeason = true; });
    co_await DownloadTexts();
    Wait season = Until([hasSeason] { return *hasSeason; }, LONGEST_DOWNLOAD);
    co_await season;
  } else {
    Log::Warning("Exitting download content state because we don't have internet connection");
  }
  if (HeroRentController* heroes = HeroRentController::Instance)
    heroes->Initialized(PlayFabCore::Instance && PlayFabCore::Instance->enableHeroRent);
  myOwner->IncreaseInitializationStep(false);
  Report();
}

// Only when the server has others than those that are kept here.
Routine DownloadContentState::DownloadTexts() {
  int version = CurrentGame::liveData->localizationVersion;
  if (version == -1 || version == LocalizationDelta::InstalledVersion()) co_return;
  auto table = std::make_shared<std::optional<std::string>>();
  QevOnlineManager::Instance->DownloadLocalizationDelta([table](const std::string& text) { *table = text; });
  Wait come = Until([table] { return table->has_value(); }, LONGEST_DOWNLOAD);
  co_await come;
  if (!*table)
    Log::Error("[ERROR] Time out downloading the Localization delta");
  else if (!(*table)->empty())
    LocalizationDelta::Install(**table, version);
}
