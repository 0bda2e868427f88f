/*
 * Runs steps of the start-up that end with Report, and brings the game's data in line with the
 * season and the server's time. If that time is sure, TakeTime runs at once; otherwise a task
 * waits for it while the start-up goes on. TakeTime fills the live data first, then corrects the
 * kept dates, and only then turns to VIP and the season pass.
 */
#include "flow/states/StartUpStates.h"

#include "core/CrashControl.h"
#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/GameVars.h"
#include "data/player/KeptDate.h"
#include "data/player/LiveData.h"
#include "data/player/UserInfo.h"
#include "engine/base/log.h"
#include "flow/GameFSM.h"
#include "online/PlayFabCore.h"
#include "online/Visit.h"
#include "rules/city/buildings/ClanBuilding.h"
#include "rules/items/consumables/BoosterManager.h"
#include "rules/items/consumables/QevConsumableItemManager.h"
#include "rules/league/LeagueEvent.h"
#include "rules/rewards/TintsRewardManager.h"
#include "rules/season/SeasonPassManager.h"
#include "rules/shop/ShopManager.h"
#include "rules/shop/ShopOffersManager.h"
#include "windows/city/CityHud.h"
#include "windows/common/news/SupportDesk.h"

// Nothing is asked for here: the step counts as done at once and the start-up moves on.
void AndroidAskForPermissionsState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  AskForPermissionsIsDone = true;
  Report();
}

namespace {
// Gathers the dates first and puts them right against now in one go at the end. Dates that mark
// the end of something carry its length along: a booster of 24 hours hands over its endDate with
// 24 hours.
void PutDatesRight(GameData& game, DateTime now) {
  std::vector<KeptDate> kept{{game.timeToInitHardCoinsLimier},
                             {game.lastCityNameChanged},
                             {game.m_createUserDate},
                             {game.lastPaymentDate},
                             {game.lastDailyHeatCheck},
                             {game.orbsRequestDate},
                             {game.lastDailyCollectDay},
                             {game.heroRentStartDate},
                             {game.nextTintOffer, TimeSpan::Hours(TintsRewardManager::Get().OfferDurationHours())}};
  // A chest without a date is left out, as is a token limit that has none.
  if (auto& chest = game.dateToOpenFreeVipChest) kept.push_back({*chest, TimeSpan::Days(1)});
  for (auto& [resource, limit] : game.tokensOnLimit)
    if (limit.timeToInitLimier) kept.push_back({*limit.timeToInitLimier});
  for (auto& [chest, opened] : game.merchantChestOpeningTime) kept.push_back({opened});
  // The comma makes both calls one statement, so both belong to the loop.
  for (auto& [id, campaign] : game.progress.campaignProgress)
    kept.push_back({campaign.generateRandomMatchsDate}), kept.push_back({campaign.lastPicked});
  // Either offer may be missing, or its id may have no rule; without a rule the length is unknown
  // and the date stays as it is. Boosters and donation bonuses below are skipped in the same way.
  for (auto& offer : {game.GetStarterPackProperties(), game.GetSpecialOfferProperties()})
    if (const ShopOfferRule* rule = offer ? ShopOfferRule::Find(offer->id) : nullptr)
      kept.push_back({offer->expireDate, TimeSpan::Hours(rule->hours)});
  for (auto& running : game.activeBoosters)
    if (auto* booster = BoosterManager::GetBoosterPrefab(running->id))
      kept.push_back({running->endDate, TimeSpan::Hours(booster->GetBoosterItemDefinition().duration)});
  for (auto& bonus : game.clanDonationsBonuses)
    if (auto* gift = ClanBuilding::SearchDonationParameters(bonus->associatedResource))
      kept.push_back({bonus->expirationDate, TimeSpan::Hours(gift->bonusDurationInHours)});
  for (const KeptDate& date : kept) date.PutRight(now);
}

// Marks the server's time as set without checking it, so callers must know that IsTimeSure holds.
void TakeTime() {
  DateTime now = CurrentGame::ServerTime();
  LiveData& live = *CurrentGame::liveData;
  live.serverTimeSet = true;
  live.authenticateUTC = now;
  const PlayFabCore* core = PlayFabCore::Instance;
  DateTime before = core ? core->authRequest.lastLogin : DateTime();
  // With a last login at 10:00 and now at 13:30 he was away for three and a half hours. Without a
  // known login the span is empty.
  live.timeAway = before.IsSet() ? now - before : TimeSpan();
  if (core && core->authRequest.LoginSucceded) Visit::id.clear();
  PutDatesRight(*CurrentGame::gameData, now);
  CurrentGame::gameData->SetVip(now);
  if (SeasonPassManager* season = SeasonPassManager::Instance) season->Initialize();
}

// The server's answer got lost, and the clock asks again. The next start-up takes the time by itself.
Routine TakeTimeLater() {
  constexpr double AS_LONG_AS_IT_TAKES = std::numeric_limits<double>::infinity();
  // This task is started in the middle of a start-up. Without this first wait, the next one would
  // end at once on isStartingUp.
  co_await Until([] { return !CurrentGame::isStartingUp; }, AS_LONG_AS_IT_TAKES);
  co_await Until([] { return CurrentGame::IsTimeSure() || CurrentGame::isStartingUp; }, AS_LONG_AS_IT_TAKES);
  // The wait has no time limit, so if no start-up is running, it ended because the time is sure.
  if (!CurrentGame::isStartingUp) TakeTime();
}
}  // namespace

void FinalInitCallBeforePlayingState::Enter(const FSMParameters& given) {
  CommonInitializationState::Enter(given);
  // True asks for a save after the start-up, and a hud that is already there has its fame
  // refreshed.
  if (CurrentGame::User()->CheckSeasonChangeOperations(LeagueEvent::Get().GetMaxDivisions(false),
                                                       CurrentGame::liveData->seasonIndex,
                                                       CurrentGame::gameVars->fameClampLeagueEvent)) {
    GameFSM::RequireSaveAfterInit = true;
    if (CityHud* hud = CityHud::Instance) hud->RefreshFame();
  }
  if (CrashControl::Instance) CrashControl::Instance->Init();
  if (CurrentGame::IsTimeSure())
    TakeTime();
  else
    myOwner->StartTask(TakeTimeLater());
  // Logged after the branch, so a time taken at once is included; one still awaited is not.
  Log::Info("{0}", CurrentGame::liveData->ToString());
  SupportDesk::TellWhoPlays();
  if (ShopManager::Instance) ShopManager::Instance->Init();
  Report();
}
