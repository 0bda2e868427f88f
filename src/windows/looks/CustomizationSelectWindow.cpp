/*
 * Lists the gladiators without the heroes, sorted by power, and leads from a row to the looks of
 * the gladiator in it.
 */
#include "windows/looks/CustomizationSelectWindow.h"

#include "rules/city/Building.h"
#include "windows/looks/CustomizationWindow.h"

DESCRIBE(QevGladiatorCustomizationInfo) { type.Base<AvailableGladiatorInfo>(); }
DESCRIBE(CustomizationSelectWindow) {
  type.Base<QevGladiatorsActionWindow>();
  FIELDS(gladiatorsInfoArray);
}

void QevGladiatorCustomizationInfo::DoAction() {
  QevWindow::Of<CustomizationWindow>().OpenWithFighter(Fighter(), false);
}

void CustomizationSelectWindow::OpenFor(Building&) { Open(); }

void CustomizationSelectWindow::Open() {
  QevGladiatorsActionWindow::Open();
  Gladiators gladiators = GetSortedGladiatorsWithoutHeroes(SORTING::POWER);
  int count = int(gladiators.size());
  // Four gladiators still get 6 rows, the last two opened with null; nine get 9.
  gladiatorsInfoArray.Resize(std::max(count, MIN_ROWS));
  for (int i = 0; i < gladiatorsInfoArray.Count(); ++i)
    gladiatorsInfoArray[i].Open(i < count ? gladiators[size_t(i)] : nullptr, false, 0);
  OnInitialize.Raise();
}
