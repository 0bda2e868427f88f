#pragma once
#include "engine/world/component.h"

// Shows its object again, at once, when a signal says so; a button can send one (see VeltrinButton).
class UIViewShowChecker : public Component {
 public:
  std::string StreamCategory = "HUD", StreamName = "CheckClose";
  DESCRIBED_CLASS(UIViewShowChecker)

 protected:
  void OnCreate() override;
};
