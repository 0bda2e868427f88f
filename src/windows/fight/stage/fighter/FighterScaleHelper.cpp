/*
 * Sizes a fighter, slows its animation as it grows and, for a big one, shakes the camera at each
 * step. Initialize subscribes to OnStep of the floor marks on the same object; OnDisable ends
 * that, and only another Initialize subscribes again.
 */
#include "windows/fight/stage/fighter/FighterScaleHelper.h"

#include "rules/fight/AbstractFighter.h"
#include "windows/fight/stage/camera/CameraNoiseAndShake.h"
#include "windows/fight/stage/fighter/FloorMarksAndShadows.h"

DESCRIBE(FighterScaleHelper) {
  type.Base<Component>();
  FIELDS(defaultScale);
}

void FighterScaleHelper::Initialize(AbstractFighter& fighter, float scale) {
  object->SetLocalScale(vec3(scale));
  bigEnemy_ = scale >= SCALE_FOR_BIG_ENEMIES;
  // Scale 1.5 gives 0.5 and an animator speed of 0.85; scales outside 1 to 2 are clamped.
  float large = std::clamp((scale - MIN_SCALE) / (MAX_SCALE - MIN_SCALE), 0.0f, 1.0f);
  if (fighter.MyAnimator) fighter.MyAnimator->speed = glm::mix(MAX_ANIMATOR_SPEED, MIN_ANIMATOR_SPEED, large);
  if (auto* marks = Get<FloorMarksAndShadows>()) marks->OnStep.Add(this, &FighterScaleHelper::Stamp);
}

void FighterScaleHelper::Stamp() {
  if (bigEnemy_) CameraNoiseAndShake::ShakeMain(0.2f, 1.5f, {0, -1, 0});
}

void FighterScaleHelper::OnDisable() {
  if (auto* marks = Get<FloorMarksAndShadows>()) marks->OnStep.Remove(this, &FighterScaleHelper::Stamp);
}
