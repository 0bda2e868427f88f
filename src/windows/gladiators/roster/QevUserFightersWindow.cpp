/*
 * Fills the roster anew on each opening, from the gladiators without heroes and the capacity of
 * the city. The rows are sized first and then each is told its state, after which OnInitialize
 * tells listeners that they can be searched.
 */
#include "windows/gladiators/roster/QevUserFightersWindow.h"

#include "engine/ui/text.h"
#include "windows/gladiators/GladiatorCity.h"

DESCRIBE(QevUserFightersWindow) {
  type.Base<QevGladiatorsActionWindow>();
  FIELDS(gladiatorsInfoArray, bedsTxt);
}

void QevUserFightersWindow::Open() {
  QevGladiatorsActionWindow::Open();
  const GladiatorCity& city = GladiatorCity::Get();
  Gladiators gladiators = GetSortedGladiatorsWithoutHeroes(SORTING::POWER);
  int count = int(gladiators.size()), allowed = city.GetMaxGladiatorsAllowed();
  // The largest of the three wins: 7 gladiators with 5 beds and a highest capacity of 20 make 20
  // rows. Counting the gladiators too keeps any beyond the capacity visible.
  int rows = std::max({count, allowed, city.GetMaxCapacity()});
  gladiatorsInfoArray.Resize(rows);
  // With 3 gladiators and 5 beds, rows 0 to 2 are taken, 3 and 4 are free and the rest locked. Row
  // i stands for a capacity of i + 1.
  for (int i = 0; i < rows; ++i)
    gladiatorsInfoArray[i].Open(i < count ? gladiators[size_t(i)] : nullptr, i < allowed,
                                city.GetMinLevelForCapacity(i + 1));
  bedsTxt->text = Words::Key("GLADIATORS_AND_BEDS", {std::to_string(count), std::to_string(allowed)});
  if (allowed == 0) bedsTxt->text = Words::Key("NEED_GLADIATOR_RESIDENCE_ERROR");
  OnInitialize.Raise();
}

AvailableGladiatorInfo* QevUserFightersWindow::FindGladiator(const FighterData& fighter) const {
  for (int i = 0; i < gladiatorsInfoArray.Count(); ++i)
    if (gladiatorsInfoArray[i].Fighter().get() == &fighter) return &gladiatorsInfoArray[i];
  return nullptr;
}
