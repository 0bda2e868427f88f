#pragma once
#include "engine/ui/text.h"
#include "windows/fight/stage/camera/CombatDebugCamera.h"
#include "windows/fight/stage/intros/MatchIntro.h"

class AbstractFighter;
class BossPresentation;
class CameraFade;

// A flight towards the boss of a mission, who then has a word to say. The first tap after it ends the intro.
class BossIntro : public MatchIntro {
 public:
  std::string dialogKey;  // of the boss's line
  std::string dialogPrefab = "ArenaIntros/BossScreen";
  float initialFov = 35, finalFov = 35;
  float introTime = 2;
  float lookAtOffset = 1;                                     // below the head
  vec3 initialOffset{6, 9, 18}, targetOffset{1.6f, 2.6f, 7};  // as the boss sees it
  DESCRIBED_CLASS(BossIntro)

  void InitializeIntro() override;
  void IntroEnds() override;

 protected:
  void OnFrame() override;
  void OnDestroy() override;

 private:
  AbstractFighter* FindBoss() const;
  void Fly(Object& eye);
  void CameraAnimationEnds();
  Routine Present();
  Routine End();
  Text* Show(const char* name);  // a part of the screen

  struct Place {
    vec3 position{0};
    quat rotation{1, 0, 0, 0};
    float field = 0;
  };
  Place before_;
  Ref<CombatDebugCamera> camera_;
  Ref<CameraFade> fade_;
  Ref<AbstractFighter> boss_;
  Ref<Object> screen_;
  Ref<BossPresentation> banner_;
  vec3 lookAtPosition_{0}, targetPosition_{0};
  bool cameraAnimationEnds_ = false, canQuit_ = false;
};
