/*
 * Makes, moves and prints the record of one building. One made from a template gets its id here,
 * while a default one keeps an empty id.
 */
#include "data/city/BuildingData.h"

#include "engine/base/guid.h"
#include "engine/base/log.h"

DESCRIBE(BuildingData) {
  FIELDS(positionX, positionY, positionZ, level, originalPrefab, id, upgrading, statuesBonuses, rotation);
}

BuildingData::BuildingData(float x, float y, float z, int level, std::string prefab)
    : positionX(x), positionY(y), positionZ(z), level(level), originalPrefab(std::move(prefab)) {
  // Reads the member, since prefab has been moved from. The GUID tells buildings of one template
  // apart.
  id = originalPrefab + "_" + NewGuid();
}

void BuildingData::SetPosition(vec3 position) {
  positionX = position.x;
  positionY = position.y;
  positionZ = position.z;
}

std::string BuildingData::ToString() const {
  // The pair in brackets is x and z; the height is left out.
  return Log::Fill("[BuildingData] ({0}, {1}) LVL: {2} Prefab: {3} ID: {4} Upgrading: {5}",
                   {Log::ToText(positionX), Log::ToText(positionZ), std::to_string(level), originalPrefab, id,
                    Log::ToText(upgrading)});
}
