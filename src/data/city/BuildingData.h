#pragma once
#include "data/city/BonusData.h"

// One building of a city.
struct BuildingData {
  double positionX = 0, positionY = 0, positionZ = 0;
  int level = 0;               // 0 while it is first built
  std::string originalPrefab;  // the template, which is the building's kind
  std::string id;
  bool upgrading = false;           // an upgrade runs or waits to be collected
  BonusData::Group statuesBonuses;  // of the statues that reach it
  int rotation = 0;                 // of a decoration, 0 or 1

  BuildingData() = default;
  BuildingData(float x, float y, float z, int level, std::string originalPrefab);  // with a new id
  vec3 GetPosition() const { return {positionX, positionY, positionZ}; }
  void SetPosition(vec3 position);
  std::string ToString() const;
  DESCRIBED(BuildingData)
};
