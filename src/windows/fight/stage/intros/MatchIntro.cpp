/*
 * Finds the camera's anchor by its tag and tells listeners when an intro is ready. A missing
 * anchor is only logged, so derived intros have to test cameraAnchor before they use it.
 */
#include "windows/fight/stage/intros/MatchIntro.h"

#include "engine/base/log.h"
#include "engine/world/world.h"
#include "windows/fight/stage/camera/CombatDebugCamera.h"

DESCRIBE(MatchIntro) {
  type.Base<Component>();
  FIELDS(cameraController, startCombatWhenEnds);
}

void MatchIntro::InitializeIntro() {
  cameraAnchor = World::Get().FindByTag(CombatDebugCamera::INTRO_CAMERA_ANCHOR_NAME);
  if (!cameraAnchor)
    Log::Error(
        "[ERROR] Camera anchor can't be null. The IntroState in the camera must have been called before calling "
        "initialize");
}

void MatchIntro::Initialized() {
  // Set first, so that listeners who ask AlreadyInitialized get true.
  isInitialized_ = true;
  OnInitialized.Raise();
}
