#pragma once
#include "engine/ui/rows.h"
#include "windows/city/BuildingActions.h"
#include "windows/gladiators/roster/AvailableGladiatorInfo.h"
#include "windows/gladiators/roster/QevGladiatorsActionWindow.h"

// A gladiator who can be given other looks.
class QevGladiatorCustomizationInfo : public AvailableGladiatorInfo {
 public:
  DESCRIBED_CLASS(QevGladiatorCustomizationInfo)

 protected:
  void DoAction() override;
};

// Who shall have other looks? The dyer's house asks so.
class CustomizationSelectWindow : public QevGladiatorsActionWindow, public OpensForBuilding {
 public:
  static constexpr int MIN_ROWS = 6;
  Event<> OnInitialize;  // the rows are there
  DESCRIBED_CLASS(CustomizationSelectWindow)
  void OpenFor(Building& building) override;
  void Open() override;

 private:
  RowList<QevGladiatorCustomizationInfo> gladiatorsInfoArray;
};
