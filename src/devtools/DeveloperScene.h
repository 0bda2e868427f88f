#pragma once
#include "engine/world/component.h"

// Keeps the developer's menu open in a scene of its own; who closes it goes on to the city. Since it was seen, every
// restart leads back to it.
class DeveloperScene : public Component {
 public:
  static constexpr const char* NAME = "DeveloperScene";
  DESCRIBED_CLASS(DeveloperScene)

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  bool hasOpened_ = false;
};
