#pragma once
#include "engine/world/component.h"

// Beside a sound of the map: the higher the camera, the farther it carries. Heights and distances in units of the
// world.
class WorldMapAudioSourceController : public Component {
 public:
  float minCameraY = 23.95f, maxCameraY = 36.7f;
  float minMaxDistane = 48.6f, maxMaxDistane = 76;
  DESCRIBED_CLASS(WorldMapAudioSourceController)

 protected:
  void OnFrame() override;
};
