/*
 * Describes ornaments and builds their ids from path and GUID.
 */
#include "data/items/OrnamentData.h"

#include "engine/base/guid.h"

DESCRIBE(OrnamentData) { FIELDS(level, originalPrefab, id); }

OrnamentData::OrnamentData(int level, std::string path) : level(level), originalPrefab(std::move(path)) {
  // Two ornaments of one prefab still differ.
  id = originalPrefab + "_" + NewGuid();
}
