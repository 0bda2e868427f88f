#include "core/scenes/CloudsTransition.h"

#include "engine/world/tween.h"

DESCRIBE(CloudsTransition) {
  type.Base<SceneTransition>();
  FIELDS(clouds);
}

void CloudsTransition::Show(float seconds, bool entering) {
  float share = seconds / Length(entering);
  if (clouds) clouds->closed = entering ? Eased(Ease::OutCubic, share) : 1 - Eased(Ease::InCubic, share);
}
