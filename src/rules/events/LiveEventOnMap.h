#pragma once
#include "rules/map/MapManager.h"

struct SerializableLiveEvent;

// Where the live event stands on the map: on the same place at every visit. A new one drops from the sky, and one that
// is over stays until what was won there is taken.
namespace LiveEventOnMap {
// Tells the kinds of events apart: one fight in rounds, a way of several, one with lives, other fights every day.
struct Look {
  const char* icon;
  const char* colour;  // of the flag
};
Look LookOf(const SerializableLiveEvent& event);
void Initialize();  // once, by whoever runs the events
// The camera flies there on the next visit.
void MoveCameraToEventNextTimeWeEnterInMap();
RandomMapMission* Find();  // none where it does not stand
void Disappear();          // once it is claimed for good
}  // namespace LiveEventOnMap
