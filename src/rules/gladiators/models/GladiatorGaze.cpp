/*
 * Moves the weight of the look-at towards 1 or 0 and hands it to the animator every frame.
 */
#include "rules/gladiators/models/GladiatorGaze.h"

#include "engine/anim/animator.h"

DESCRIBE(GladiatorGaze) { type.Base<Component>(); }

void GladiatorGaze::OnFrame() {
  constexpr float SPEED = 3;
  Animator& animator = *Get<Animator>();
  if (lookAtTarget) point_ = lookAtTarget->Position();
  float wanted = lookAtTarget && animator.Current().name.starts_with("Idle") ? 1.0f : 0.0f;
  // At 60 frames a second this closes 3/60, or 5%, of the gap; the min stops a long frame from
  // overshooting.
  currentWeight += (wanted - currentWeight) * std::min(1.0f, SPEED * Step());
  animator.LookAt(point_, currentWeight);
}
