#pragma once
#include "core/Footprint.h"
#include "data/resources/QevResourcesCollection.h"
#include "engine/files/assets.h"
#include "engine/sound/clip.h"
#include "engine/world/component.h"

// A tree or a rock in the way, until somebody pays for its removal.
class CityObstacle : public Component, public Footprint {
 public:
  int xSize = 1, ySize = 1;
  QevResourcesCollection cost, resource;  // what its removal takes and gives; WOOD is a tree
  AssetRef<SoundClip> woodObstacleSelected;
  DESCRIBED_CLASS(CityObstacle)

  glm::ivec2 Cells() const override { return {xSize, ySize}; }
  std::string GetId() const;  // its place: "(12.0, 0.0, -3.5)"
  void SelectionAnimation();
};
