#pragma once
#include "engine/world/component.h"

// Ends a game at the wheel that was left in its middle, once the player is back in the city.
class CarnivalDoor : public Component {
 public:
  DESCRIBED_CLASS(CarnivalDoor)

 protected:
  void OnEnable() override;
};
