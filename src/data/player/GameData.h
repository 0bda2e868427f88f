#pragma once
#include "data/items/LimiterResourceData.h"
#include "data/live_ops/AchievementsDataModel.h"
#include "data/live_ops/SeasonPassData.h"
#include "data/live_ops/SinglePlayerEventData.h"
#include "data/player/BelongingsRecords.h"
#include "data/player/CityRecords.h"
#include "data/player/ClanRecords.h"
#include "data/player/MultiplayerRecords.h"
#include "data/player/ProgressRecords.h"
#include "data/player/PurchaseRecords.h"
#include "data/player/RosterRecords.h"
#include "data/pvp_events/OngoingMatch.h"
#include "data/shop/UserCampaignsData.h"

struct UserInfo;

// Everything that is saved about one player's game. Its parts keep the fields and operations of one side of the game
// each; what needs several of them is here. Operations store the very records that they are given.
struct GameData : CityRecords,
                  RosterRecords,
                  BelongingsRecords,
                  PurchaseRecords,
                  MultiplayerRecords,
                  ProgressRecords,
                  ClanRecords {
  static constexpr float VIP_HEALING_TIME_BONUS = 0.5f;
  static constexpr const char* TIME_FORMAT = "dd/MM/yyyy HH:mm:ss";
  static constexpr const char* FORGE_WILD_CARD_PATH = "EquipableItems/SCRAP/ForgeWildCard";

  // The profile in short, carried along.
  struct ExtraData {
    std::string cityName;
    int cityLevel = 0;
    int fame = 0;
    int prestige = 0;
    int power = 0;
    int xp = 0;
    std::string ToString() const;
    DESCRIBED(ExtraData)
  };

  std::string gameVersion = "0";  // that last brought the record up to date
  std::string uploadId;
  std::string currentBossLevel;
  std::string lastAvailableStoryMission;
  std::string lastDeviceNameModifier;
  std::shared_ptr<OngoingMatch> onGoingMatch;
  bool isSubscribed = false;
  ShopOffer actualOffer;
  bool offerAvailable = false;
  DateTime offerExpireDate;
  OrderedMap<std::string, SinglePlayerEventData> singlePlayerEvents;
  OrderedMap<std::string, DateTime> inactiveEvents;
  bool isClaimedAttributionGift = false;
  OrderedMap<std::string, int> saveGameStats;  // uploads by their reason
  int fighterArTutorialDone = 0;
  int combatArTutorialDone = 0;
  bool isSecurityOfferActivate = true;
  DateTime timeToInitHardCoinsLimier;
  int hardCoinEarnedSinceLimiterReset = 0;
  std::optional<std::vector<int>> tintOffer;
  DateTime nextTintOffer;
  OrderedMap<ResourceTypes, LimiterResourceData> tokensOnLimit;
  AchievementsDataModel achievementsData;
  std::optional<ExtraData> m_extraData;
  DateTime m_createUserDate;
  UserCampaignsData m_userCampaignsData;
  DateTime heroRentStartDate;
  bool needToShowHeroRentFinishWindow = false;
  bool sawHeroRentFinishWindow = false;
  float totalSpentMoney = 0;
  int numOfPayments = 0;
  DateTime lastPaymentDate;  // unset before the first
  int totalDaysPlayed = 0;
  SeasonPassData m_seasonPassData;
  DateTime lastCityNameChanged;

  static Event<bool> OnVIPSuscriptionChange;  // on every decision, changed or not
  static Event<const GameData&> OnVipBegins;  // whoever was none is a VIP
  static Event<> OnVipEnds;                   // he still is one
  static bool VerboseLogging;

  bool IsNew() const { return fighters.empty() && buildings.empty() && tutorialStages.empty(); }
  static void UpdateGameVersion();  // of the current game
  void FillExtraData(const UserInfo& user);

  bool UpdateSubscriptionExpirationDate(DateTime date);  // only ever moves forward
  bool SetVip(DateTime now);
  void SetImVIP(bool vip);

  // Replaces the live event; a reward that waits in the old one becomes a pending one.
  void AddNewEvent(const std::string& eventDataId, int lives);
  DESCRIBED(GameData)
};
