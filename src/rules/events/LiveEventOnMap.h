#pragma once
#include "rules/map/MapManager.h"

// Where the live event stands on the map: on the same place at every visit. A new one drops from the sky, and one that
// is over stays until what was won there is taken.
namespace LiveEventOnMap {
void Initialize();  // once, by whoever runs the events
// The camera flies there on the next visit.
void MoveCameraToEventNextTimeWeEnterInMap();
RandomMapMission* Find();  // none where it does not stand
void Disappear();          // once it is claimed for good
}  // namespace LiveEventOnMap
