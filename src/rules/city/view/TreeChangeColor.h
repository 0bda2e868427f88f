#pragma once
#include "engine/base/colour.h"
#include "engine/world/component.h"

// Gives a tree leaves and bark of another hue than its model has, so that a wood isn't of one piece.
class TreeChangeColor : public Component {
 public:
  Colour newColor;  // by which its own are multiplied; white leaves them
  DESCRIBED_CLASS(TreeChangeColor)

 protected:
  void OnCreate() override;
};
