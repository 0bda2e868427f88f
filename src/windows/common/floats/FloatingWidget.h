#pragma once
#include "engine/ui/follow.h"

// Keeps its rectangle beside a thing of the scene, as the camera sees it.
class FloatingWidget : public Follow {
 public:
  vec2 beside{0};  // in the world: to the camera's right, and up
  DESCRIBED_CLASS(FloatingWidget)
  void Init(Object& over);
  void Init(Object& over, vec2 offset) { beside = offset, Init(over); }
  void Reposition();
  bool IsSet() const { return bool(target); }

 protected:
  void OnLateFrame() override { Reposition(); }
};
