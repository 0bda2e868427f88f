#include "windows/common/displays/DivisionLogo.h"

#include "core/texts/VeltrinLocalization.h"
#include "rules/league/LeagueEvent.h"

DESCRIBE(DivisionLogo) {
  type.Base<Component>();
  FIELDS(divisonLogo, divisionNumber, divisionName);
}

void DivisionLogo::Initialize(const LeagueEvent& league, int division) {
  Initialize(league.GetDivisionInfoAtIndex(division).divisionSmallIcon);
  std::string numeral = ToRoman(division - divisionLimitToChangeLogo);
  if (divisionNumber) {
    divisionNumber->object->SetActive(!numeral.empty());
    divisionNumber->text = numeral;
  }
  if (divisionName) divisionName->text = GetDivisionName(division, league);
}

void DivisionLogo::Initialize(const std::string& icon) {
  Image* logo = divisonLogo ? divisonLogo.Get() : Get<Image>();
  if (logo) logo->icon = icon;
  if (divisionNumber) divisionNumber->object->SetActive(false);
}

std::string DivisionLogo::GetDivisionName(int division, const LeagueEvent& league) {
  std::string name = VeltrinLocalization::Get(league.GetDivisionInfoAtIndex(division).divisionNameKey);
  std::string numeral = ToRoman(division - divisionLimitToChangeLogo);
  return numeral.empty() ? name : name + " " + numeral;
}

std::string DivisionLogo::ToRoman(int number) {
  constexpr std::pair<int, const char*> VALUES[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"},
                                                    {90, "XC"},  {50, "L"},   {40, "XL"}, {10, "X"},   {9, "IX"},
                                                    {5, "V"},    {4, "IV"},   {1, "I"}};
  std::string text;
  for (auto& [value, letters] : VALUES)
    for (; number >= value; number -= value) text += letters;
  return text;
}
