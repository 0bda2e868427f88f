#pragma once
#include "windows/fight/stage/intros/ScenarioIntro.h"

class LightRig;

// The light lies differently on the temple's water while the camera flies over it.
class ScenarioIntroTemple : public ScenarioIntro {
 public:
  vec4 m_lightDirIntro{0.5f, 0.5f, -2, 0}, m_lightDirEnd{-14, 18, -91, 0};  // towards the sun
  DESCRIBED_CLASS(ScenarioIntroTemple)

  void InitializeIntro() override;
  void IntroEnds() override;

 private:
  Ref<LightRig> water_;
};
