/*
 * Drives how far the cover's clouds are closed, and turns a thumbnail that is hidden once they
 * part.
 */
#include "core/scenes/CloudsTransition.h"

#include "engine/world/tween.h"

DESCRIBE(CloudsTransition) {
  type.Base<SceneTransition>();
  FIELDS(clouds, loadingThumbnail);
}

void CloudsTransition::Show(float seconds, bool entering) {
  float share = seconds / Length(entering);
  if (clouds) clouds->closed = entering ? Eased(Ease::OutCubic, share) : 1 - Eased(Ease::InCubic, share);
}

void CloudsTransition::OnFrame() {
  constexpr float RADIANS_A_SECOND = -3;  // as its arrows point
  // The base moves the phase on first, so IsLeaving below speaks of this frame.
  SceneTransition::OnFrame();
  if (!loadingThumbnail) return;
  turned_ += RADIANS_A_SECOND * Step();
  loadingThumbnail->object->SetActive(!IsLeaving());
  loadingThumbnail->object->SetRotation(glm::angleAxis(turned_, vec3(0, 0, 1)));
}
