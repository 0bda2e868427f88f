#pragma once
#include "rules/matches/definitions/MultiplayerEvent.h"

// An event between players, in whatever season the test says.
class TestEvent : public MultiplayerEvent {
 public:
  int season = 4;
  std::string GetName() const override { return "Arena of Spring"; }
  int GetScore1(const std::string&, bool) const override { return 0; }
  int GetScore2(const std::string&, bool) const override { return 0; }
  int GetCurrentSeasonConfigIndex(const UserInfo&, DateTime) const override { return season; }
  DESCRIBED_CLASS(TestEvent)
};
