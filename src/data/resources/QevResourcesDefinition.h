#pragma once
#include "data/enums/ResourceTypes.h"
#include "engine/base/colour.h"

// How a resource looks.
struct QevResourcesIcons {
  ResourceTypes type = ResourceTypes::GOLD;
  std::string sprite;  // the icon's name
  Colour color;
  std::string pathToIconPackTexture;  // for rewards shown in space
  std::string descriptionKey;         // what it is good for
  DESCRIBED(QevResourcesIcons)
};

struct QevResourcesDefinition {
  std::vector<QevResourcesIcons> resources;
  const QevResourcesIcons* GetResource(ResourceTypes type) const;
};
