#pragma once
#include "engine/base/date.h"
#include "engine/files/json.h"

// The player's part in one multiplayer event: the defence that others attack, wins and losses, scores.
struct MultiplayerEventData {
  static constexpr const char* PASSWORD_KEY = "password";
  static constexpr const char* SCORE1_ACCUMULATED_KEY = "SCORE1";
  static constexpr const char* SCORE2_ACCUMULATED_KEY = "SCORE2";
  static constexpr const char* SCORE1_LAST_KEY = "SCORE1_LAST";
  static constexpr const char* SCORE2_LAST_KEY = "SCORE2_LAST";
  static constexpr const char* CACHED_GPS_KEY = "CACHED_GPS";
  static constexpr const char* CACHED_GPS_DATE_KEY = "CACHED_GPS_DATE";

  struct FighterEventConfig {
    std::string fighterId;
    vec3 fighterPosition{};
    float fighterYRotation = 0;  // degrees
    DESCRIBED(FighterEventConfig)
  };

  std::string eventId;
  DateTime uploadedDate;  // of the defence; unset makes it outdated
  int seasonIndex = -1;
  std::vector<FighterEventConfig> fightersConfig;  // in order of placement
  int winCount = 0;
  int lostCounts = 0;
  OrderedMap<std::string, AnyJson> extraData;

  void CopyExtraDataAndStatsFrom(const MultiplayerEventData& other);
  void RefreshDate(DateTime date) { uploadedDate = date; }
  void RefreshSeasonIndex(int index) { seasonIndex = index; }
  void ForceOutdate();
  // Without a defence for the event's current season.
  bool IsOutdated(int currentSeasonIndex) const { return !uploadedDate.IsSet() || seasonIndex != currentSeasonIndex; }

  // Only a digest of what the player entered is kept. Older saves hold the text itself.
  void SavePassword(const std::string& text);
  std::string GetSavedPassword() const { return GetText(PASSWORD_KEY); }  // empty when there is none
  bool HasPassword(const std::string& ofEvent) const;

  int GetWinCount() const { return winCount; }
  void IncreaseWins() { ++winCount; }
  int GetLostCount() const { return lostCounts; }
  void IncreaseLosses() { ++lostCounts; }
  int GetTotalCombats() const { return winCount + lostCounts; }
  float GetWinLoseRatio() const { return winCount && lostCounts ? float(winCount) / lostCounts : 0; }

  void RegisterScore(const std::string& sumKey, const std::string& lastKey, int amount);
  void RegisterScore1(int amount) { RegisterScore(SCORE1_ACCUMULATED_KEY, SCORE1_LAST_KEY, amount); }
  void RegisterScore2(int amount) { RegisterScore(SCORE2_ACCUMULATED_KEY, SCORE2_LAST_KEY, amount); }
  int GetScore(const std::string& key) const;  // 0 when missing
  int GetScore1(bool accumulated) const { return GetScore(accumulated ? SCORE1_ACCUMULATED_KEY : SCORE1_LAST_KEY); }
  int GetScore2(bool accumulated) const { return GetScore(accumulated ? SCORE2_ACCUMULATED_KEY : SCORE2_LAST_KEY); }

  void CacheGpsCoordinates(float x, float y, DateTime serverTime);
  bool GetCachedGpsCoordinates(vec2& coordinates, DateTime& date) const;
  static vec2 GetGpsCoordinatesFromString(const std::string& text);
  DESCRIBED(MultiplayerEventData)

 private:
  std::string GetText(const std::string& key) const;  // empty when missing
};
