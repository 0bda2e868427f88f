#pragma once
#include "city/Building.h"

// What the bar over a chosen building offers; plain, so that it can be asked without widgets.
struct BuildingActions {
  std::string name, level;
  bool info = false, upgrade = false;  // one of them opens the building's window
  std::string window;                  // of its own work; none: it has none yet
  std::string specialIcon;
  bool specialReady = false;
  std::string neededHq;  // why not
  bool cancel = false;   // its first construction
  bool rotate = false;
  bool harvest = false;
  Building::TaskList upgrades, works;  // that run here
};
BuildingActions ActionsOf(const Building& building);

// A window of a building's own work, such as the armory's.
class OpensForBuilding {
 public:
  virtual ~OpensForBuilding() = default;
  virtual void OpenFor(Building& building) = 0;
};
// Opens the window that belongs to that kind of building; nothing without one.
void OpenSpecialBuildingWindow(Building& building);
