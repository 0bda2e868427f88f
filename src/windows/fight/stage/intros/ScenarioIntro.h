/*
 * Keeps the settings of such an intro next to what it borrows while it runs. The camera's
 * position, rotation and field of view are held from InitializeIntro until IntroEnds puts them
 * back.
 */
#pragma once
#include "engine/render/camera.h"
#include "engine/render/particle_view.h"
#include "engine/sound/clip.h"
#include "windows/fight/stage/intros/CameraPathAnimator.h"
#include "windows/fight/stage/intros/MatchIntro.h"

class CameraFade;

// A flight over the empty arena, with flames and its name.
class ScenarioIntro : public MatchIntro {
 public:
  // Filled by InitializeIntro from the children.
  std::vector<Ref<ParticleView>> particlesFX;  // below it
  AssetRef<SoundClip> flamesSound, logoSound;
  // Changes during the flight: Follow sets it to each following path and, from OnDisable, to null.
  Ref<CameraPathAnimator> cameraPathAnimator;  // of the first path
  float cameraFov = 60;
  std::string logoName;  // of ArenaIntros
  float finalDelayBeforeFadein = 0.3f;
  // Of the fade to black; the fade back takes half as long.
  float fadeIntime = 0.2f;
  DESCRIBED_CLASS(ScenarioIntro)

  void InitializeIntro() override;
  void IntroEnds() override;

 protected:
  void OnDisable() override;
  void OnDestroy() override;

 private:
  void Follow(CameraPathAnimator* path);
  void CustomEvent(const std::string& name);
  void ShowLogo();
  void PathFinished();
  Routine End();

  Ref<CameraView> view_;
  Ref<CameraFade> fade_;
  Ref<Object> logo_;
  vec3 position_{0};
  quat rotation_{1, 0, 0, 0};
  float field_ = 0;
};
