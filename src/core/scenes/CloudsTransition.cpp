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
  constexpr float PATIENCE = 0.5f, RADIANS_A_SECOND = -3;  // as its arrows point
  SceneTransition::OnFrame();
  closedFor_ = IsCovered() ? closedFor_ + Step() : 0;
  if (!loadingThumbnail) return;
  loadingThumbnail->object->SetActive(closedFor_ > PATIENCE);
  loadingThumbnail->object->SetRotation(glm::angleAxis(closedFor_ * RADIANS_A_SECOND, vec3(0, 0, 1)));
}
