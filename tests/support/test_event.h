#pragma once
#include "rules/matches/definitions/MultiplayerEvent.h"

// An event between players, in whatever season the test says.
class TestEvent : public MultiplayerEvent {
 public:
  int season = 4;
  std::string GetName() const override { return "Arena of Spring"; }
  std::string GetResourcesFolder() const override { return ""; }
  bool IsAlreadyPlayed(MatchDifficulties) const override { return false; }
  int GetTotalPower(MatchDifficulties) const override { return 0; }
  int GetLootMetalevel(const MatchSnapshot&) const override { return 0; }
  std::string CanBePlayed(DateTime) const override { return ""; }
  int GetCurrentSeasonConfigIndex(const UserInfo&, DateTime) const override { return season; }
  DESCRIBED_CLASS(TestEvent)
};
