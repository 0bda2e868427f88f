#pragma once
#include "engine/world/component.h"

// On the layer of the map's signs: keeps them from covering each other. Who stands further up in its order stays over
// its place, the others give way a little.
class SignsApart : public Component {
 public:
  DESCRIBED_CLASS(SignsApart)

 protected:
  void OnLateFrame() override;
};
