#pragma once
#include "data/enums/ConsumableType.h"
#include "engine/world/component.h"

// What scenes leave for each other: where the cameras stood when the player last went away. That of a clan war shows
// the whole land and always begins at its place.
class Blackboard : public Component {
 public:
  static Blackboard* Instance();  // made when first asked for, from the template "managers/Blackboard"

  vec3 cityCamPos{0}, mapCamPos{0};
  std::map<std::string, int> starsOnMap;  // of each mission, as the map showed them last

  // Sets of kinds that have one in common.
  static bool HasConumableTypeInFlagedEnum(ConsumableType consumableType, ConsumableType validConsumableTypes) {
    return (int32_t(consumableType) & int32_t(validConsumableTypes)) != 0;
  }
  DESCRIBED_CLASS(Blackboard)

 protected:
  void OnCreate() override;
};
