/*
 * Describes the fields of the saved game and carries out what needs several of its parts: the
 * version stamp, the short profile, VIP status and the live event. VIP status runs one way:
 * UpdateSubscriptionExpirationDate moves the date, SetVip decides from date and time, and SetImVIP
 * stores the decision, raises the events and grants or removes the healing bonus. Each stage can
 * also be entered on its own.
 */
#include "data/player/GameData.h"

#include "data/player/CurrentGame.h"
#include "data/player/UserInfo.h"
#include "engine/base/log.h"
#include "services/Analytics.h"

Event<bool> GameData::OnVIPSuscriptionChange;
Event<const GameData&> GameData::OnVipBegins;
Event<> GameData::OnVipEnds;
bool GameData::VerboseLogging = false;

DESCRIBE(GameData::ExtraData) {
  type.Name("GameData.ExtraData");
  FIELDS(cityName, cityLevel, fame, prestige, power, xp);
  type.NoneWhenEmpty({"cityName"});
}

// The order is that of stored files.
DESCRIBE(GameData) {
  // The fields of the parts, such as the buildings of CityRecords, are listed here directly beside
  // those that GameData declares itself.
  FIELDS(gameVersion, resources, orbs, buildings, removedObstacles, unlockedResources, statuesOwned, tutorialStages,
         armory, forgeWildcards, inventoryConsumable, fighters, fightersToHire, pendingRewards, pendingRewardsFromGifts,
         progress, pendingSkillsToSelect, pendingSkillsLevel, pendingFighterToHire, sculptorStatuesBonuses,
         globalStatueBonuses, generalBonuses, clanDonationsBonuses);
  FIELDS(unlockedFightersByInApp, unlockedGladiatorsByInApp, unlockedFighters, lootItemsHaveBeenChosen, uploadId,
         currentBossLevel, lastAvailableStoryMission, lastDeviceNameModifier, multiplayerEvents, matchResultsLog,
         onGoingMatch, purchases, onlineMatchesWin, onlineMatchesLost, uniqueDeviceId, subscriptionExpiredDate,
         isSubscribed, listOfLastFightsInEvents, onlineMessagesLog, merchantChestOpeningTime, taskSaveGame, imVIP);
  FIELDS(actualOffer, offerAvailable, offerExpireDate, specialOfferProperties, isSpecialOfferSet,
         specialOffersCampaingsIdConsumed, starterPackProperties, isStarterPackSet, isStarterPackConsumed,
         track4thCampaingCombat, track5thCampaingCombat, trackFistSilverStatueOpened, consumableOffers,
         singlePlayerEvents, liveEventData, inactiveEvents, isClaimedAttributionGift, hardCoinsSavings, saveGameStats,
         fighterArTutorialDone, combatArTutorialDone);
  FIELDS(bannerBase64, clanName, clanXP, isOrbsRequestActive, orbsRequestDate, clanWarsData, previousClanWarsData,
         isCorvessaAvailable, isSecurityOfferActivate, activeBoosters, clanLevel, timeToInitHardCoinsLimier,
         hardCoinEarnedSinceLimiterReset, inventoryOfTints, tintOffer, nextTintOffer, dateToOpenFreeVipChest,
         tokensOnLimit, buildingStatueCache, buildingStatueCacheBonusData, achievementsData, m_extraData,
         m_createUserDate);
  FIELDS(m_lastDayDate, m_totalDaysGameWasOpened, m_currentClanChestChallenge, m_clanChestChallenge,
         m_userCampaignsData, heroRentStartDate, needToShowHeroRentFinishWindow, sawHeroRentFinishWindow,
         totalSpentMoney, numOfPayments, totalDaysPlayed, lastDailyCollectDay, lastDailyCollectIndex,
         dailyConsecutiveDaysAccumulated, lastDailyHeatCheck, m_seasonPassData, lastCityNameChanged,
         grantedTransactions);
  FIELDS(clanOrbsTakenUntil, clanGifts, spinGame, orderedContents, hasAccountGift, pvpLog, lastPaymentDate,
         clanChestPoints);
  type.NoneWhenEmpty({"lastAvailableStoryMission"});
}

std::string GameData::ExtraData::ToString() const {
  return Log::Fill("[ExtraData] CityName: {0} Level: {1} Fame: {2}, Prestige: {3}, Power: {4}, XP: {5}",
                   {cityName, std::to_string(cityLevel), std::to_string(fame), std::to_string(prestige),
                    std::to_string(power), std::to_string(xp)});
}

void GameData::UpdateGameVersion() {
  GameData* current = CurrentGame::gameData.get();
  // Does nothing without a current game or when the version already matches, so repeated calls
  // neither write nor log.
  if (!current || current->gameVersion == CurrentGame::gameVersion) return;
  Log::Info("<color=white>Changing GameVersion in GameData from: {0} to : {1}</color>", current->gameVersion,
            CurrentGame::gameVersion);
  current->gameVersion = CurrentGame::gameVersion;
}

void GameData::FillExtraData(const UserInfo& user) {
  // Filled by position, so the values must keep the order in which ExtraData declares its members.
  // Five of them are ints, and swapping two would still compile. It is a copy: later changes to
  // the user need another call.
  m_extraData = ExtraData{user.customUsername, user.lvl, user.fame, user.prestige, user.playerPower, user.xp};
}

bool GameData::UpdateSubscriptionExpirationDate(DateTime date) {
  // An equal or earlier date leaves the stored one alone, so an outdated answer cannot shorten a
  // subscription.
  bool later = date > subscriptionExpiredDate;
  if (later) subscriptionExpiredDate = date;
  // Decided again even if the date did not move, since the old one may have run out meanwhile.
  // Without a sure server time the status stays as it was, because the device's clock may be
  // wrong.
  if (CurrentGame::IsTimeSure()) SetVip(CurrentGame::ServerTime());
  // Tells whether the date moved forward, not whether the player is a VIP.
  return later;
}

bool GameData::SetVip(DateTime now) {
  bool vip = CheckExpirationDateInSubscription(now);
  // A positive difference is time still left, a negative one is time since the end.
  Log::Info("SUBSCRIPTION DATES. Expiration: {0} Actual: {1} Diff In Seconds: {2} Vip: {3}",
            subscriptionExpiredDate.ToIso(), now.ToIso(), (subscriptionExpiredDate - now).TotalSeconds(), vip);
  SetImVIP(vip);
  return vip;
}

void GameData::SetImVIP(bool vip) {
  Log::Info("[VIP] {0}", vip);
  // Has to come before the exchange below, so that listeners still find imVIP true.
  if (imVIP && !vip) OnVipEnds();
  // The exchange stores the new status and yields the old one, so this fires only on the step from
  // false to true, with imVIP already set. From true to true neither event fires, but the bonus
  // and the general event below are still handled.
  if (!std::exchange(imVIP, vip) && vip) OnVipBegins(*this);
  // The bonus follows the events above, so their listeners run before it is added or removed.
  // Built alike for both cases, it serves as the new entry or as the pattern to remove. Repeated
  // calls with true do not stack it, as AddGeneralBonus keeps one for each reason and type.
  GeneralBonusData bonus{BonusTypes::HEALING_TRAINING_TIME, GeneralBonusReason::VIPPLAYER, VIP_HEALING_TIME_BONUS, ""};
  if (vip)
    AddGeneralBonus(bonus);
  else
    RemoveGeneralBonus(bonus);
  OnVIPSuscriptionChange(vip);
}

void GameData::AddNewEvent(const std::string& eventDataId, int lives) {
  // An event that is already known keeps its lives and progress; the call only logs.
  if (IsEventAlreadyAdded(eventDataId))
    return Log::Warning("[ERROR] The Live Event Data: {0} from this event already exist", eventDataId);
  // Must happen before the replacement below, which lets go of the old event and with it the
  // reward. Both the flag and the reward itself are needed.
  if (liveEventData && liveEventData->hasRewardToBeClaimed && liveEventData->eventReward)
    StorePendingReward(liveEventData->eventReward, true);
  liveEventData = std::make_shared<LiveEventData>();
  liveEventData->eventId = eventDataId;
  liveEventData->isNew = true;
  liveEventData->livesLeft = lives;
}
