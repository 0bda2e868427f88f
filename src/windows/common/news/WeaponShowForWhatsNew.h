#pragma once
#include "engine/base/colour.h"
#include "engine/world/component.h"

class Image;

// A weapon that the news are about turns in their picture, in a light of its own.
class WeaponShowForWhatsNew : public Component {
 public:
  Colour materialToChangeTo{0, 0, 0, 0};  // added to the weapon's own colours
  bool rotate = true;
  float rotateSpeed = 100;  // degrees a second
  DESCRIBED_CLASS(WeaponShowForWhatsNew)
  static bool Show(Image& in, const std::string& itemPath);  // false where there is no such item

 protected:
  void OnStart() override;
  void OnFrame() override;
};
