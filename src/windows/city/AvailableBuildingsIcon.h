#pragma once
#include "engine/ui/display.h"
#include "rules/city/Building.h"

// How many kinds of buildings could be built now, on the badge beside it.
class AvailableBuildingsIcon : public Component {
 public:
  BuildingCategories category = BuildingCategories::NONE;  // all
  bool checkDecoration = false;                            // they count too
  DESCRIBED_CLASS(AvailableBuildingsIcon)
  void RefreshBuildings();

 protected:
  void OnCreate() override;

 private:
  bool Counts(const Building& kind, const Building::TaskList& upgrades) const;
};
