/*
 * Finds the icon data of a resource by a linear search. The pointer leads into the resources
 * vector, so it must not be kept across a change of that vector, and callers have to expect null
 * for an unlisted type.
 */
#include "data/resources/QevResourcesDefinition.h"

#include "engine/base/log.h"

DESCRIBE(QevResourcesIcons) { FIELDS(type, sprite, color, pathToIconPackTexture, descriptionKey); }

const QevResourcesIcons* QevResourcesDefinition::GetResource(ResourceTypes type) const {
  for (const QevResourcesIcons& icons : resources)
    if (icons.type == type) return &icons;
  Log::Error("Resource type '{0}' doesn't exist in ResourcesDefinition!", EnumName(type));
  return nullptr;
}
