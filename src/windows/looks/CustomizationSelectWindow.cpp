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
  QevWindow::Open();
  Gladiators gladiators = GetSortedGladiatorsWithoutHeroes(SORTING::POWER);
  gladiators.resize(std::max(gladiators.size(), size_t(MIN_ROWS)));
  gladiatorsInfoArray.Show(
      gladiators, [](QevGladiatorCustomizationInfo& row, const Gladiator& fighter) { row.Open(fighter, true, 0); });
  OnInitialize.Raise();
}
