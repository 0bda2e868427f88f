#pragma once
#include "engine/ui/image.h"
#include "engine/ui/text.h"

class LeagueEvent;

// A division of the league: its medal, and its name where there is room for one.
class DivisionLogo : public Component {
 public:
  static constexpr int divisionLimitToChangeLogo = 7;  // those above it share a name and have a numeral
  DESCRIBED_CLASS(DivisionLogo)

  void Initialize(const LeagueEvent& league, int division);
  void Initialize(const std::string& icon);
  static std::string GetDivisionName(int division, const LeagueEvent& league);
  static std::string ToRoman(int number);  // none for 0 and below

 private:
  Ref<Image> divisonLogo;
  Ref<Text> divisionNumber, divisionName;
};
