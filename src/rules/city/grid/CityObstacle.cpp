/*
 * Gives an obstacle an id made from its place, and animates it when selected, with a sound for
 * wood.
 */
#include "rules/city/grid/CityObstacle.h"

#include "core/sound/SoundManager.h"
#include "engine/world/tween.h"

DESCRIBE(CityObstacle) {
  type.Base<Component>();
  FIELDS(xSize, ySize, cost, resource, woodObstacleSelected);
}

std::string CityObstacle::GetId() const {
  auto tenth = [](float value) {
    // The sign is set apart because -5 / 10 is 0, so -0.5 would lose its minus; -0.04 rounds to 0
    // and gives 0.0.
    long tenths = std::lrint(value * 10);
    std::string digits = std::to_string(std::labs(tenths) / 10) + "." + std::to_string(std::labs(tenths) % 10);
    return tenths < 0 ? "-" + digits : digits;
  };
  vec3 at = object->Position();
  return "(" + tenth(at.x) + ", " + tenth(at.y) + ", " + tenth(at.z) + ")";
}

void CityObstacle::SelectionAnimation() {
  Tweens::Kill(*object, true);
  Tweens::PunchScale(*object, {0.2f, 0.4f, 0.2f}, 0.3f, 1, 1);
  if (resource.type == ResourceTypes::WOOD) SoundManager::PlayUI(woodObstacleSelected);
}
