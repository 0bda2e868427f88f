#pragma once
#include "engine/world/component.h"

// Beside an animator: whoever stands idle turns his head towards somebody, a little at a time.
class GladiatorGaze : public Component {
 public:
  DESCRIBED_CLASS(GladiatorGaze)
  void ToogleLookAt(Object* target) { lookAtTarget = target; }  // none: he looks ahead again

 protected:
  void OnFrame() override;

 private:
  Ref<Object> lookAtTarget;
  vec3 point_{0};
  float currentWeight = 0;
};
