#pragma once
#include "engine/ui/text.h"

class LeagueEvent;

// A division of the league, told by the medal that this stands beside.
class DivisionLogo : public Component {
 public:
  DESCRIBED_CLASS(DivisionLogo)

  void Initialize(const LeagueEvent& league, int division);
  static std::string GetDivisionName(int division, const LeagueEvent& league);

 private:
  Ref<Text> divisionNumber;
};
