#pragma once
#include "engine/world/component.h"

// Whoever is not signed in since he came, or has not chosen his city yet, is asked as soon as there is a connection and
// nothing else goes on.
class SignInAgain : public Component {
 public:
  static constexpr float AFTER_A_FAILURE = 60;  // seconds
  DESCRIBED_CLASS(SignInAgain)

 protected:
  void OnFrame() override;

 private:
  static bool IsNeeded();
  float wait_ = 0, pause_ = AFTER_A_FAILURE;
};
