#pragma once
#include "engine/ui/rows.h"
#include "windows/gladiators/roster/AvailableGladiatorInfo.h"
#include "windows/gladiators/roster/QevGladiatorsActionWindow.h"

// The roster: all gladiators of the player, the strongest first, and the beds of the residence.
class QevUserFightersWindow : public QevGladiatorsActionWindow {
 public:
  Event<> OnInitialize;  // the rows are there
  DESCRIBED_CLASS(QevUserFightersWindow)
  void Open() override;
  AvailableGladiatorInfo* FindGladiator(const FighterData& fighter) const;  // its row, or none

 private:
  RowList<AvailableGladiatorInfo> gladiatorsInfoArray;
  Ref<Text> bedsTxt;
};
