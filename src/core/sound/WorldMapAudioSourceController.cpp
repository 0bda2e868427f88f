/*
 * Sets the range of the sound source on the same object each frame from the height of the main
 * camera.
 */
#include "core/sound/WorldMapAudioSourceController.h"

#include "engine/render/camera.h"
#include "engine/sound/source.h"

DESCRIBE(WorldMapAudioSourceController) {
  type.Base<Component>();
  FIELDS(minCameraY, maxCameraY, minMaxDistane, maxMaxDistane);
}

void WorldMapAudioSourceController::OnFrame() {
  CameraView* camera = CameraView::Main();
  AudioSource* source = Get<AudioSource>();
  if (!camera || !source) return;
  // At a height of 30.325 the default bounds give 0.5 and so a distance of 62.3. Beyond the bounds
  // the distance stays at its nearest limit.
  float risen = std::clamp((camera->object->Position().y - minCameraY) / (maxCameraY - minCameraY), 0.0f, 1.0f);
  source->maxDistance = glm::mix(minMaxDistane, maxMaxDistane, risen);
}
