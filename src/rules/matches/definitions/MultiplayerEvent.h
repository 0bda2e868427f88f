#pragma once
#include "data/pvp_events/MultiplayerEventBoardEntry.h"
#include "engine/base/curve.h"
#include "engine/base/date.h"
#include "engine/base/event.h"
#include "rules/matches/definitions/BaseMatch.h"

struct MultiplayerEventData;
struct UserInfo;

ENUM(MainScore, int32_t, NONE, SCORE1, SCORE2)
ENUM(LeaderboardUptdateTrigger, int32_t, ANY_MATCH, CURRENT_MATCH, HQ_LEVEL_UP)

// A competition in which players attack each other's defences; each kind of event derives from it. Its name is the
// event's id everywhere. An unset time is one that nobody knows.
class MultiplayerEvent : public BaseMatch {
 public:
  static constexpr float SCORE_QUANTITY = 100;
  static constexpr int MIN_SCORE = 5;
  static constexpr const char* NAME_SUFFIX_FOR_SERVER_EVENTS = "SERVER";
  static constexpr const char* MULTIPLAYER_EVENTS_FOLDER = "Matches/OnlineMatches/";
  static constexpr const char* START_TABLES_FOLDER = "LootTables/InitialTable/";
  static constexpr const char* COMBAT_LIMIT_ERROR = "MULTIPLAYER_EVENT_COMBAT_LIMIT_ERROR";
  static constexpr const char* NOT_RELEASE_ERROR = "MULTIPLAYER_EVENT_NOT RELEASE_ERROR";
  static constexpr const char* HAS_ENDED_ERROR = "MULTIPLAYER_EVENT_HAS_ENDED_ERROR";
  static const DateTime firstOfJanuary;  // seasons are counted from there

  struct SeasonConfig {
    std::string levelName;  // the arena's scene
    AssetRef<ScenarioTrapPreset> trapPreset;
    std::string ToString() const;
    DESCRIBED(SeasonConfig)
  };
  // How far in power an opponent may be for his score to count.
  struct ScoreInfo {
    std::string scoreDescription;
    Curve scoreDiscardCurve;
    int minScore = 0;
    bool isPower = false;
    int GetScoreUpperLimit(int power) const;
    int GetScoreLowerLimit(int power) const;
    bool PlayerHasValidScore(int power, int enemyPower) const;
    DESCRIBED(ScoreInfo)
  };
  struct LeaderboardEventsConfig {
    std::string leaderboardName;
    DESCRIBED(LeaderboardEventsConfig)
  };
  struct MatchnakingLeaderboardEventsConfig : LeaderboardEventsConfig {
    ::MainScore mainScore = ::MainScore::NONE;
    DESCRIBED(MatchnakingLeaderboardEventsConfig)
  };
  struct UpdateScoreInfo {
    std::string eventName;  // a ranking
    std::vector<LeaderboardUptdateTrigger> triggers;
    bool isLocal = false;
    bool HasToSendScores(LeaderboardUptdateTrigger trigger) const;
    DESCRIBED(UpdateScoreInfo)
  };

  std::string posterName;  // an icon
  int orderIndex = 0;
  std::string eventNameKey, eventDescriptionKey;
  int seasonLength = 0;  // days
  std::string previewDate, startDate, endDate;
  std::string password;
  std::string gpsCoordinates;
  int gpsRadius = 0;
  float healthLostMultiplier = 1, fameMultiplier = 1, expMultiplier = 1, shieldMultiplier = 1;
  int combatsLimit = 0;  // wins and losses of one player; 0: none
  std::string posterOnlineUrl;
  std::string scoreImage;
  ScoreInfo score1, score2;
  std::vector<UpdateScoreInfo> updateScoreInfo;
  MatchnakingLeaderboardEventsConfig matchmakingLeaderboard;
  LeaderboardEventsConfig rankingLeaderboard, rankingLocalLeaderboard;
  std::vector<SeasonConfig> seasonsConfigs;
  bool isAvailable = true;
  bool ignoreOnlinePlayersForMatchmaking = true;
  std::vector<FixedRewardArray> fixedRewardsTable;  // by loot level
  float secondsToAttackSamePlayer = 0;
  bool briefShieldWhenEnemyPreviewed = true;
  bool useRandomPositionsForEnemyGladiators = false;
  bool canChangeEnemy = false;
  bool useShield = true;
  bool pairUsersOfSameClan = true;
  std::string multiplayerEventBoardEntryId;

  // A match of the event has ended and is about to be written down; the league counts it.
  static Event<const MultiplayerEvent&, MatchResult&> OnMatchEnded;

  std::string GetName() const override { return name; }
  std::string GetResourcesFolder() const override { return MULTIPLAYER_EVENTS_FOLDER + name; }
  const std::string& GetMultiplayerBoardEntryId() const { return multiplayerEventBoardEntryId; }
  bool IsCreatedWithOnlineData() const { return !multiplayerEventBoardEntryId.empty(); }
  static std::string GetLocalTableIdFromMatchmakingTableId(const std::string& id) { return id + "_LOCAL"; }

  bool IsAlreadyPlayed(MatchDifficulties) const override { return false; }
  int GetTotalPower(MatchDifficulties) const override { return 0; }
  int GetLootMetalevel(const MatchSnapshot&) const override { return 0; }
  void DoSavegameOperationsWhenMatchEnds(MatchResult& result) const override;
  std::vector<QevResourcesCollection> GetCosts(MatchDifficulties difficulty) const override;
  using BaseMatch::GetPowerDifferenceFactor;
  float GetPowerDifferenceFactor(const PlayerCombatDataForFameAndXp& current,
                                 const PlayerCombatDataForFameAndXp& opponent) const override;

  virtual int GetScore1(const std::string& leaderboardId, bool accumulated) const = 0;
  virtual int GetScore2(const std::string& leaderboardId, bool accumulated) const = 0;
  virtual const SeasonConfig* GetCurrentSeasonConfig(const UserInfo& user, DateTime serverDate) const;
  virtual int GetCurrentSeasonConfigIndex(const UserInfo& user, DateTime serverDate) const;
  virtual DateTime GetNextEndOfSeason() const;
  virtual int GetMaxSeasons(const UserInfo& user) const { return int(seasonsConfigs.size()); }
  virtual bool HasOpponentSearchLimit(MatchDifficulties) const { return false; }
  virtual int GetOpponentSearchLimit(MatchDifficulties) const { return std::numeric_limits<int>::max(); }

  DateTime GetPreviewDate() const { return ReadDate(previewDate); }  // unset where there is none
  DateTime GetStartDate() const { return ReadDate(startDate); }
  DateTime GetEndDate() const { return ReadDate(endDate); }
  bool IsInPreview(DateTime serverTime) const;
  bool IsReleased(DateTime serverTime) const;
  double HasEnded(DateTime serverTime) const;                // days since then; far below 0 where there is no end
  virtual bool HasExpired(DateTime) const { return false; }  // what is over stays until it leaves the board
  // The key of the text that says why not; empty when it can.
  virtual std::string CanBePlayed(DateTime serverTime) const;
  bool HasPassword() const { return !password.empty(); }
  bool IsPasswordValid(const std::string& text) const { return HasPassword() && text == password; }
  bool IsGeoRestricted() const { return !gpsCoordinates.empty(); }

  // By the health that the winners have kept.
  int CalculateMatchScore(const MatchResult& result) const;
  std::string GetLootMetaLevelQuality(const MatchSnapshot& match) const;  // in the player's language

  static std::vector<MultiplayerEvent*> LoadAllEvents();
  static MultiplayerEvent* LoadEvent(const std::string& eventId);  // none, and an error, when it is gone
  static bool IsOfBoard(const std::string& eventId);
  // What is left of one that is no longer on the board: its template, under its own name.
  static std::shared_ptr<MultiplayerEvent> LoadEndedEvent(const std::string& eventId);
  // A copy of the entry's template that keeps its own dates and names; none without a template.
  static std::shared_ptr<MultiplayerEvent> LoadEvent(const MultiplayerEventBoardEntry& entry);
  void UpdateWithMultiplayerEventBoardEntry(const MultiplayerEventBoardEntry& entry);

  // The defence as it was placed: who stands where, in the order of placement.
  static std::shared_ptr<MultiplayerEventData> NewFromMatchSnapshot(MatchSnapshot& snapshot);
  static const Type& StaticType();
  static void Describe(TypeBuilder<MultiplayerEvent>& type);

 protected:
  // The level's rewards, or those of the last one.
  std::vector<RewardCollection> GetFixedRewardsOfLevel(int level) const;
  static int GetMeanMetaLevel(const MatchSnapshot& match);  // of the enemy's gladiators, rounded down

 private:
  static DateTime ReadDate(const std::string& text);
};
