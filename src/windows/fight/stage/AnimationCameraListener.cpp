/*
 * Lets clips call its two events by name. TimeScaleEvent eases the world's stage speed from its
 * present value to the one given, so a change does not jump.
 */
#include "windows/fight/stage/AnimationCameraListener.h"

#include "engine/world/tween.h"
#include "engine/world/world.h"

DESCRIBE(AnimationCameraListener) {
  type.Base<Component>();
  FIELDS(timeScaleChangeLength);
  type.Operation("ChangeFovEvent", &AnimationCameraListener::ChangeFovEvent);
  type.Operation("TimeScaleEvent", &AnimationCameraListener::TimeScaleEvent);
}

void AnimationCameraListener::TimeScaleEvent(float speed) {
  Tweens::To(
      *this, [] { return World::Get().stageSpeed; }, [](float now) { World::Get().stageSpeed = now; }, speed,
      timeScaleChangeLength);
}
