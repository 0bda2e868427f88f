#pragma once
#include "engine/world/component.h"

// Whoever began to play without a connection is signed in as soon as there is one and nothing else goes on.
class SignInAgain : public Component {
 public:
  static constexpr float AFTER_A_FAILURE = 60;  // seconds
  DESCRIBED_CLASS(SignInAgain)

 protected:
  void OnFrame() override;

 private:
  static bool IsNeeded();
  bool wasConnected_ = false;
  float wait_ = 0;
};
