#pragma once
#include "engine/world/component.h"

// What opens a special match, between the arrival of the fighters and the player's first act. A new kind starts in
// InitializeIntro, calls Initialized when its first picture is ready, and IntroEnds once the camera is back.
class MatchIntro : public Component {
 public:
  std::string cameraController;      // of assets/controllers; moves the camera while it runs
  bool startCombatWhenEnds = false;  // instead of letting the player place gladiators
  Event<> OnIntroEnds, OnInitialized;
  DESCRIBED_CLASS(MatchIntro)

  bool AlreadyInitialized() const { return isInitialized_; }
  virtual void InitializeIntro();
  virtual void IntroEnds() { OnIntroEnds.Raise(); }

 protected:
  void Initialized();
  Ref<Object> cameraAnchor;

 private:
  bool isInitialized_ = false;
};
