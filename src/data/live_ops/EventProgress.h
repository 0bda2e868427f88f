#pragma once
#include "data/matches/GenerationDataForSnapshots.h"

// What the player's records of single-player and live events have in common.
struct EventProgress {
  static constexpr const char* LAST_PLAYED_DAY = "PLAYED_DAY";  // extra data of fights that change every day

  std::string eventId;
  bool isCompleted = false;
  std::optional<GenerationDataForSnapshots> generationDataForSnapshots;
  int stageIndex = -1;
  bool joined = false;
  bool isNew = false;  // not yet placed on the world map
  bool isClaimed = false;
  bool hasRewardToBeClaimed = false;
  std::string pathTransformId;  // where it stands on the map
  std::string cityTransformId;
  int playerHqLevelWhenJoined = 0;  // 0: not fixed yet
  OrderedMap<std::string, std::string> extraData;

  const std::string& GetPathId() const { return pathTransformId; }
  const std::string& GetCityId() const { return cityTransformId; }
  void SetPathAndCityTrasnformId(const std::string& path, const std::string& city);
  void SetHqLevelForThisEvent(int level) { playerHqLevelWhenJoined = level; }
  bool HasExtraData(const std::string& key) const { return extraData.contains(key); }
  void RegisterExtraData(const std::string& key, const std::string& value) { extraData[key] = value; }
  std::optional<std::string> GetExtraData(const std::string& key) const;
  void UpdateExtraData(const std::string& key, const std::string& value);  // only what is there
};
