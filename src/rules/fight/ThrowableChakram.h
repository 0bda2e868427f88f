#pragma once
#include "engine/base/curve.h"
#include "engine/world/component.h"

// A blade that flies from point to point at one speed, and then back to the hand.
class ThrowableChakram : public Component {
 public:
  static constexpr float ROTATION_SPEED = 1600;  // degrees a second
  using PositionReached = std::function<void(vec3 position, int hitIndex, bool finalPosition)>;
  float m_maxLateralOffset = 1.2f;  // bounces after the first curve sideways
  Curve m_lateralOffsetCurve = Curve::Through({{0, 0}, {0.5f, 1}, {1, 0}});
  DESCRIBED_CLASS(ThrowableChakram)

  // With at least one point.
  void Throw(std::vector<vec3> positions, vec3 positionToReturn, float timeFlying, PositionReached callback);
  // One section more than there are points.
  std::vector<float> CalculateFlyingSectionDistances(const std::vector<vec3>& positions, vec3 returnPosition,
                                                     float& totalTravelDistance) const;
  std::vector<float> CalculateSectionsFlyingTimes(float totalFlyingTime, const std::vector<vec3>& positions,
                                                  vec3 returnPosition) const;

 protected:
  void OnFrame() override;

 private:
  void CalculateNextTarget();
  std::vector<vec3> positions_;  // the last one is the hand
  std::vector<float> sectionFlyingTimes_;
  size_t section_ = 0;
  PositionReached positionReached_;
  bool thrown_ = false;
  float time_ = 0;
  float spin_ = 0;
  vec3 origin_{0};
};
