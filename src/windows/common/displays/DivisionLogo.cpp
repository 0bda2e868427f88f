/*
 * Takes a division's icon and name from the league and adds a Roman numeral worked out here.
 * Initialize fills the medal and the number beside it, while GetDivisionName gives the same
 * numeral in one line of text.
 */
#include "windows/common/displays/DivisionLogo.h"

#include "core/texts/VeltrinLocalization.h"
#include "engine/ui/image.h"
#include "rules/league/LeagueEvent.h"

DESCRIBE(DivisionLogo) {
  type.Base<Component>();
  FIELDS(divisionNumber);
}

namespace {
// Those above the limit share a name and have a numeral.
std::string NumeralOf(int division) {
  constexpr int divisionLimitToChangeLogo = 7;
  // The values must fall, because the loop takes the largest that still fits.
  constexpr std::pair<int, const char*> VALUES[] = {{1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"},
                                                    {90, "XC"},  {50, "L"},   {40, "XL"}, {10, "X"},   {9, "IX"},
                                                    {5, "V"},    {4, "IV"},   {1, "I"}};
  // Division 11 leaves 4 and becomes "IV". Up to division 7 nothing is left, so the text stays
  // empty.
  int number = division - divisionLimitToChangeLogo;
  std::string text;
  for (auto& [value, letters] : VALUES)
    for (; number >= value; number -= value) text += letters;
  return text;
}
}  // namespace

void DivisionLogo::Initialize(const LeagueEvent& league, int division) {
  Get<Image>()->icon = league.GetDivisionInfoAtIndex(division).divisionSmallIcon;
  divisionNumber->text = NumeralOf(division);
}

std::string DivisionLogo::GetDivisionName(int division, const LeagueEvent& league) {
  std::string name = VeltrinLocalization::Get(league.GetDivisionInfoAtIndex(division).divisionNameKey);
  std::string numeral = NumeralOf(division);
  return numeral.empty() ? name : name + " " + numeral;
}
