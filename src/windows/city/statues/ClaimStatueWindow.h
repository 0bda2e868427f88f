#pragma once
#include "data/items/OrbCollection.h"
#include "windows/city/BuildingActions.h"
#include "windows/common/popups/YesNoWindow.h"

class QevOrbIconPair;

// Asks whether a statue may go for orbs.
class ClaimStatueWindow : public YesNoWindow, public OpensForBuilding {
 public:
  DESCRIBED_CLASS(ClaimStatueWindow)
  using YesNoWindow::Open;
  void Open(const OrbCollection& given, const std::string& titleKey, Callback callback);
  // A statue of the city, or the one that waits in the workshop: the answer is carried out.
  void OpenFor(Building& building) override;

 private:
  Ref<QevOrbIconPair> orbs;
};
