#include "data/pvp_events/MultiplayerEventData.h"

#include "engine/base/log.h"

DESCRIBE(MultiplayerEventData::FighterEventConfig) {
  type.Name("MultiplayerEventData.FighterEventConfig");
  FIELDS(fighterId, fighterPosition, fighterYRotation);
}

DESCRIBE(MultiplayerEventData) {
  FIELDS(eventId, uploadedDate, seasonIndex, fightersConfig, winCount, lostCounts, extraData);
}

void MultiplayerEventData::CopyExtraDataAndStatsFrom(const MultiplayerEventData& other) {
  extraData = other.extraData;
  winCount = other.winCount;
  lostCounts = other.lostCounts;
}

void MultiplayerEventData::ForceOutdate() {
  uploadedDate = {};
  seasonIndex = -1;
}

void MultiplayerEventData::RegisterScore(const std::string& sumKey, const std::string& lastKey, int amount) {
  int current = GetScore(sumKey);
  Log::Info("REGISTERING SCORE: {0} {1} {2} CURRENT: {3}", amount, sumKey, lastKey, current);
  extraData[sumKey] = AnyJson::From(current + amount);
  extraData[lastKey] = AnyJson::From(amount);
}

int MultiplayerEventData::GetScore(const std::string& key) const {
  auto found = extraData.find(key);
  double score = 0;
  if (found != extraData.end()) found->second.To(score);
  return int(std::clamp<double>(score, INT32_MIN, INT32_MAX));
}
