/*
 * Fetches what the server has for this start: campaigns, season, texts and live events. Savings,
 * shop offers and hero rent are set up after that, as two of them depend on which campaigns are
 * active. The waits end at LONGEST_DOWNLOAD, so a silent server delays the start without stopping
 * it, and without a connection season and texts are left out. The routine ends by reporting, and
 * interrupting the state stops it before that.
 */
#include "core/texts/LocalizationDelta.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/HeroRentController.h"
#include "data/player/LiveData.h"
#include "data/player/UserInfo.h"
#include "engine/base/log.h"
#include "engine/world/awaited.h"
#include "flow/GameFSM.h"
#include "online/QevOnlineManager.h"
#include "rules/analytics/EventTracker.h"
#include "rules/events/LiveEventManager.h"
#include "rules/shop/CampaignsManager.h"
#include "rules/shop/HardCoinsSavingsController.h"
#include "rules/shop/ShopOffersManager.h"

void DownloadContentState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  downloading_ = myOwner->StartTask(DownloadContent());
}

void DownloadContentState::Interrupt() {
  CommonInitializationState::Interrupt();
  downloading_.Stop();
}

Routine DownloadContentState::DownloadContent() {
  DoSegmentationAndInitializeCampaigns();
  QevOnlineManager* online = QevOnlineManager::Instance;
  if (online && online->IsReady()) {
    // Shared with the callback, which may still come when the wait has run out or the routine was
    // stopped; a plain local would be gone by then.
    auto hasSeason = std::make_shared<bool>(false);
    online->DownloadSeason([hasSeason](bool) { *hasSeason = true; });
    // The season is asked for first, so that both are under way together. Its own wait begins
    // after the texts, and the two may take twice LONGEST_DOWNLOAD at worst.
    co_await DownloadTexts();
    Wait season = Until([hasSeason] { return *hasSeason; }, LONGEST_DOWNLOAD);
    co_await season;
  } else {
    Log::Warning("Exitting download content state because we don't have internet connection");
  }
  CampaignsManager* campaigns = CampaignsManager::Instance;
  // This is the request made at the top of the routine. It had the time of the downloads above to
  // be answered, so there may be nothing left to wait for.
  if (campaigns && campaigns->IsRequesting) {
    Wait come = Until([campaigns] { return !campaigns->IsRequesting; }, LONGEST_DOWNLOAD);
    co_await come;
    if (campaigns->IsRequesting) Log::Error("[ERROR] Timeout requesting campaigns");
  }
  if (LiveEventManager* events = LiveEventManager::Instance) {
    auto hasEvent = std::make_shared<bool>(false);
    events->Initialize([hasEvent](bool) { *hasEvent = true; });
    Wait event = Until([hasEvent] { return *hasEvent; }, LONGEST_DOWNLOAD);
    co_await event;
  }
  // Stands after the wait for the campaigns, because the answer depends on them. If they are late,
  // what is known at this moment counts.
  HardCoinsSavingsController::SetSavingsState(CampaignsManager::IsAbFeatureActive(CampaignTypes::PiggyBank));
  if (ShopOffersManager* offers = ShopOffersManager::Instance) offers->Initialize();
  if (HeroRentController* heroes = HeroRentController::Instance)
    heroes->Initialized(CampaignsManager::IsAbFeatureActive(CampaignTypes::RentHeroes));
  if (myOwner->FirstExecution)
    ShopOffersManager::DownloadAtributionGift([](bool works) {
      Log::Info("ShopOffersManager.Instance.DownloadAtributtionGift {0}", works ? "True" : "False");
    });
  myOwner->startUp.IncreaseInitializationStep(false);
  Report();
}

// What the player has of the campaigns is in his saved game, so that they go on without a connection. What they know of
// him holds for a day.
void DownloadContentState::DoSegmentationAndInitializeCampaigns() {
  CampaignsManager* campaigns = CampaignsManager::Instance;
  if (!campaigns) return;
  GameData& game = *CurrentGame::gameData;
  const UserInfo& profile = *CurrentGame::User();
  DateTime now = CurrentGame::ServerTime();
  constexpr auto mode = CampaignsManager::RunningMode::UserMode;
  const auto& known = campaigns->m_userSegmentationData;
  // Data up to a full day old is used again: after 23 hours (0.96 days) the campaigns are asked
  // for and nothing below runs, while after 25 hours (1.04 days) the data is gathered anew.
  if (known && (now - known->m_segmentationCreationDate).TotalDays() <= 1) return campaigns->RequestCampaigns(mode);
  UserSegmentationData user;
  game.GetOfflineDaysAndTotalDaysPlaying(now, user.m_offlineDays, user.m_playDays);
  game.CountDay(now);
  user.m_totalSpentMoney = game.totalSpentMoney;
  user.m_quantityOfPayments = game.numOfPayments;
  // Stays at its default for somebody without a payment, as the distance to an unset date would
  // mean nothing.
  if (game.lastPaymentDate.IsSet()) user.m_daysSinceLastPayment = (now - game.lastPaymentDate).Days();
  user.m_userCreationDateUtc = game.m_createUserDate;
  user.m_userId = profile.GetUserId();
  user.m_country = profile.GetCountry();
  user.m_segmentationCreationDate = now;
  user.m_hqLevel = game.GetHqLevel();
  user.m_cityLevel = profile.GetLevel() + 1;
  user.m_userCampaignProgress = EventTracker::StoryMissionsInNormalDifficulty();
  user.m_isVip = game.GetImVIP();
  // Kept with the date of now, so that further calls within a day take the short way above.
  campaigns->m_userSegmentationData = user;
  if (campaigns->IsInitialized)
    campaigns->RequestCampaigns(mode);
  else
    campaigns->InitializedAndRequestCampaigns(user, mode);
}

// Only when the server has others than those that are kept here, or doesn't say which it has.
Routine DownloadContentState::DownloadTexts() {
  int version = CurrentGame::liveData->localizationVersion;
  // With 7 installed, a 7 from the server ends here, while 8 and -1 go on to the download.
  if (version != -1 && version == LocalizationDelta::InstalledVersion()) co_return;
  Awaited<std::string> asked;
  QevOnlineManager::Instance->DownloadLocalizationDelta(asked.Taker());
  co_await asked.Within(LONGEST_DOWNLOAD);
  const std::optional<std::string>& table = asked.Get();
  // No table means that no answer came in time; an empty one is an answer with nothing to install.
  // The installed texts stay as they are in both cases.
  if (!table)
    Log::Error("[ERROR] Time out downloading the Localization delta");
  else if (!table->empty())
    LocalizationDelta::Install(*table, version);
}
