#pragma once
#include "engine/world/component.h"

// Opens the wheel and the merchant for whoever touches their buildings in the city.
class CarnivalDoor : public Component {
 public:
  DESCRIBED_CLASS(CarnivalDoor)

 protected:
  void OnCreate() override;
  void OnEnable() override;
};
