/*
 * Lets clips call its two events by name. FXEvent looks up the template at the given path and
 * plays its container on this object, or logs an error without one.
 */
#include "windows/fight/stage/AnimationFXListener.h"

#include "engine/base/log.h"
#include "windows/fight/stage/AnimationEventFXContainer.h"

DESCRIBE(AnimationFXListener) {
  type.Base<Component>();
  type.Operation("FXEvent", &AnimationFXListener::FXEvent);
  type.Operation("DieEvent", &AnimationFXListener::DieEvent);
}

void AnimationFXListener::FXEvent(const std::string& path) {
  const auto* bundle = Assets::Template<AnimationEventFXContainer>(path);
  if (!bundle) return Log::Error("[ERROR] The event's object {0} has no AnimationEventFXContainer", path);
  bundle->Play(*object);
}
