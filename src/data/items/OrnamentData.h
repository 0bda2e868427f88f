/*
 * Holds an ornament's level and prefab path beside its own id.
 */
#pragma once
#include "engine/base/type.h"

struct OrnamentData {
  int level = 0;
  std::string originalPrefab;
  std::string id;
  OrnamentData() = default;
  OrnamentData(int level, std::string path);  // with a new id
  DESCRIBED(OrnamentData)
};
