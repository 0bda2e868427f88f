#pragma once
#include "engine/world/component.h"
#include "rules/map/MapChests.h"

// The place of a chest that stands on the map. Its model is the screen's affair.
class MapChest : public Component {
 public:
  const MissionPath* path = nullptr;
  const MissionPath::MissionChest* missionChest = nullptr;  // none: a chest with hard coins
  std::string id;  // of one with hard coins, in the saved game; none once it is open
  DESCRIBED_CLASS(MapChest)

  bool CanOpen() const;
  // Hard coins fly from the chest at once. What a mission's chest holds waits among the pending rewards, and is
  // answered to be shown; none where there is nothing to show, or no more to take.
  MapChests::Bundle Open();
};
