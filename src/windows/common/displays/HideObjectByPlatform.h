#pragma once
#include "engine/world/component.h"

// Hides its object for good where it has no meaning.
class HideObjectByPlatform : public Component {
 public:
  bool hideIfAndroid = false, hideIfIOS = false;
  DESCRIBED_CLASS(HideObjectByPlatform)

 protected:
  void OnCreate() override;
};
