#pragma once
#include "engine/world/component.h"

// On a camera: it shows how far away everything is, near things bright, in place of the picture. For developers.
class DrawDepthOnly : public Component {
 public:
  DESCRIBED_CLASS(DrawDepthOnly)
};
