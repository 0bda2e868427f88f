#pragma once
#include "rules/matches/definitions/BaseMatch.h"

// A stage of a live event, made by whoever runs the event; it stands in no file.
class SinglePlayerEventMatch : public BaseMatch {
 public:
  std::string liveEventId, liveEventTitleKey;
  int stageIndex = 0;
  int extraFixedRewardsLootMetaLevel = 0;
  float powerModifier = 1;
  float eloModifier = 1;                          // of the enemies' power, for who wins or loses often
  std::vector<std::shared_ptr<DataAsset>> parts;  // of which it is made, and which stand in no file either
  DESCRIBED_CLASS(SinglePlayerEventMatch)

  std::string GetName() const override { return "SinglePlayerEventMatch_" + name + "_" + std::to_string(stageIndex); }
  std::string GetResourcesFolder() const override { return ""; }
  bool IsAlreadyPlayed(MatchDifficulties) const override { return false; }
  int GetTotalPower(MatchDifficulties) const override { return 0; }
  int GetLootMetalevel(const MatchSnapshot&) const override { return 1; }
  bool PaysWhenLost(const MatchSnapshot& match) const override;
  void DoSavegameOperationsWhenMatchEnds(MatchResult& result) const override;
};
