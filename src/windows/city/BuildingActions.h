#pragma once
#include "rules/city/Building.h"

// A window of a building's own work, and the button that leads there.
struct BuildingDoor {
  std::string window;  // its class; none: there is none yet
  std::string icon, labelKey;
  bool ready = true;
};

// What the bar over a chosen building offers; plain, so that it can be asked without widgets.
struct BuildingActions {
  // Either its level, or what a statue or the clan gives.
  std::string name, level, gift;
  bool info = false, upgrade = false;  // one of them opens the building's window
  BuildingDoor special, second;
  std::string neededHq;  // where the first is closed until then
  bool cancel = false;   // its first construction
  bool rotate = false;
  std::string claim;                   // of a statue: the orb that it can be turned into
  Building::TaskList upgrades, works;  // that run here
};
BuildingActions ActionsOf(const Building& building);

// A window of a building's own work, such as the armory's.
class OpensForBuilding {
 public:
  virtual ~OpensForBuilding() = default;
  virtual void OpenFor(Building& building) = 0;
};
void OpenBuildingDoor(Building& building, const std::string& name);  // a window for it; nothing where there is none
// Opens the window that belongs to that kind of building; nothing without one.
void OpenSpecialBuildingWindow(Building& building);
void OpenSecondBuildingWindow(Building& building);  // where statues get their place, and gladiators are hired
