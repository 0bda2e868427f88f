#pragma once
#include "rules/city/view/AbstractCameraBounds.h"

class RectCameraBounds : public AbstractCameraBounds {
 public:
  vec3 referencePosition{0};
  float width = 10, height = 10;  // along x and z
  Segments GetBoundsSegments() override;
  DESCRIBED_CLASS(RectCameraBounds)
};

// A rectangle between two others; its sides are the same objects at all times, only their places change.
class DynamicRectCameraBounds : public AbstractCameraBounds {
 public:
  vec3 minReferencePosition{0}, maxReferencePosition{0};
  float minWidth = 10, minHeight = 10, maxWidth = 10, maxHeight = 10;
  float currentProgress = 0;
  void SetProgress(float progress) { currentProgress = progress; }
  Segments GetBoundsSegments() override;
  DESCRIBED_CLASS(DynamicRectCameraBounds)

 protected:
  void OnCreate() override;

 private:
  Segments segments_;
};

class CircleCameraBounds : public AbstractCameraBounds {
 public:
  vec3 center{0};
  float radius = 10;
  int sides = 12;
  Segments GetBoundsSegments() override;
  DESCRIBED_CLASS(CircleCameraBounds)
};

// Through places of the scene, clockwise as seen from above.
class FreeFormCameraBounds : public AbstractCameraBounds {
 public:
  std::vector<Ref<Object>> boundTransforms;
  Segments GetBoundsSegments() override;
  DESCRIBED_CLASS(FreeFormCameraBounds)
};
