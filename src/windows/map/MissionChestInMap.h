#pragma once
#include "rules/map/MapChest.h"
#include "windows/common/VeltrinButton.h"

class ChestController;

// A chest of the map as it is seen: its model, a sign over what can be opened, and what a tap does.
class MissionChestInMap : public Component {
 public:
  static Event<MissionChestInMap&, MapChests::Bundle> OnMissionChestOpened;  // what was in it waits to be claimed
  DESCRIBED_CLASS(MissionChestInMap)

  // On the place; the sign hangs on the layer.
  static void Show(MapChest& place, Object& layer);
  void HandleOnChestCkicled();

 protected:
  void OnDestroy() override;

 private:
  Ref<MapChest> place_;
  Ref<ChestController> chest_;
  Ref<Object> sign_;
};
