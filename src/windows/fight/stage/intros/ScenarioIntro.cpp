/*
 * Hides the fighters, borrows the main camera for a chain of paths and gives everything back at
 * the end. Named events of the current path start the flames and the logo. When a path finishes,
 * PathFinished follows its successor or, after the last, starts End, which fades to black, calls
 * IntroEnds and destroys the object. Without any path End starts straight away.
 */
#include "windows/fight/stage/intros/ScenarioIntro.h"

#include "core/sound/SoundManager.h"
#include "engine/base/log.h"
#include "engine/ui/motion.h"
#include "engine/world/world.h"
#include "rules/matches/CombatManager.h"
#include "windows/fight/stage/camera/CameraFade.h"

DESCRIBE(ScenarioIntro) {
  type.Base<MatchIntro>();
  FIELDS(flamesSound, logoSound, cameraPathAnimator, cameraFov, logoName, finalDelayBeforeFadein, fadeIntime);
}

void ScenarioIntro::InitializeIntro() {
  MatchIntro::InitializeIntro();
  for (ParticleView* flames : object->GetAllInChildren<ParticleView>(true)) particlesFX.emplace_back(flames);
  view_ = CameraView::Main();
  if (!view_) return MatchIntro::IntroEnds();
  fade_ = view_->Get<CameraFade>();
  position_ = view_->object->Position();
  rotation_ = view_->object->Rotation();
  field_ = std::exchange(view_->field, cameraFov);
  if (const Object* logo = logoName.empty() ? nullptr : Assets::Template("ArenaIntros/" + logoName)) {
    logo_ = World::Get().Instantiate(*logo);
    logo_->SetActive(false);
  }
  for (AbstractFighter* f : CombatManager::Instance->GetFighters()) f->object->SetActive(false);
  // Comes after the fighters are hidden, so listeners find the arena empty.
  Initialized();
  if (!cameraPathAnimator) return (void)StartRoutine(End());
  // Subscribed before Play, because a path with no points raises its finished event inside that
  // call.
  Follow(cameraPathAnimator);
  cameraPathAnimator->animationObject = view_->object;
  cameraPathAnimator->Play();
}

// Moves both subscriptions from the current path to the given one, so that only one path is heard
// at a time. Null just drops them, which is what OnDisable needs.
void ScenarioIntro::Follow(CameraPathAnimator* path) {
  if (cameraPathAnimator) {
    cameraPathAnimator->AnimationCustomEvent.RemoveAll(this);
    cameraPathAnimator->AnimationFinishedEvent.RemoveAll(this);
  }
  cameraPathAnimator = path;
  if (!path) return;
  path->AnimationCustomEvent.Add(this, &ScenarioIntro::CustomEvent);
  path->AnimationFinishedEvent.Add(this, &ScenarioIntro::PathFinished);
}

void ScenarioIntro::CustomEvent(const std::string& name) {
  if (name == "Particles") {
    for (auto& flames : particlesFX) {
      if (flames) flames->Play();
      SoundManager::PlayUI(flamesSound);
    }
  } else if (name == "LaunchLogo") {
    ShowLogo();
    SoundManager::PlayUI(logoSound);
  } else {
    Log::Error("[ERROR] No event name found: {0}", name);
  }
}

void ScenarioIntro::ShowLogo() {
  constexpr float APPEARS = 0.35f;
  if (!logo_) return;
  logo_->SetActive(true);
  for (Object* part : logo_->Children()) {
    Tweens::Scale(*part, vec3(1.5f, 1.5f, 1), APPEARS).From().Easing(Ease::OutBack);
    if (auto* rect = part->Get<Rect>()) Motion::Fade(*rect, 0, APPEARS).From();
  }
}

void ScenarioIntro::PathFinished() {
  // The finished path plays its successor itself after this handler returns, so only the
  // subscriptions move here.
  if (CameraPathAnimator* next = cameraPathAnimator->next)
    Follow(next);
  else
    StartRoutine(End());
}

Routine ScenarioIntro::End() {
  co_await Seconds(finalDelayBeforeFadein);
  if (fade_) fade_->StartFade({0, 0, 0, 1}, fadeIntime);
  co_await Seconds(fadeIntime);
  // The camera's jump and the fighters' return happen while the screen is black.
  IntroEnds();
  if (fade_) fade_->StartFade({0, 0, 0, 0}, fadeIntime / 2);
  object->Destroy();
}

void ScenarioIntro::IntroEnds() {
  if (view_) {
    view_->object->SetPosition(position_);
    view_->object->SetRotation(rotation_);
    view_->field = field_;
  }
  for (AbstractFighter* f : CombatManager::Instance->GetFighters()) f->object->SetActive(true);
  // Raised last, so that listeners find the camera and the fighters as they were.
  MatchIntro::IntroEnds();
}

void ScenarioIntro::OnDisable() { Follow(nullptr); }
// The logo was not instantiated under this object, so it does not go with it.
void ScenarioIntro::OnDestroy() {
  if (logo_) logo_->Destroy();
}
