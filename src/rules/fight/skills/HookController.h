#pragma once
#include "engine/base/curve.h"
#include "engine/world/component.h"
#include "rules/fight/hex/HexCoord.h"

// A hook on a chain: it flies out, bites for a moment, and is hauled in. A child "Chain" is stretched from the hand to
// the hook.
class HookController : public Component {
 public:
  static constexpr float DISTANCE_UMBRAL_TO_END_RETURN = 5.5f;
  Curve grabTravelCurve = Curve::Through({{0, 0}, {1, 1}});
  Curve returnTravelCurve = Curve::Through({{0, 0}, {1, 1}});
  float grabTravelTime = 1;
  float waitingForPullTime = 1;
  float returnTravelTime = 1;
  DESCRIBED_CLASS(HookController)
  Event<> OnPull, GrabPositionReached, ReturnPositionReached;

  void Throw(vec3 hand, vec3 targetPosition);
  void AttachToTarget(Object* target) { attachedTo_ = target; }
  void DettachFromCurrentTarget() { attachedTo_ = nullptr; }
  HexCoord GetPoint() const { return HexCoord::AtPosition(object->Position() + offset_); }

 protected:
  void OnFrame() override;

 private:
  enum class Phase { IN_HAND, OUT, BITING, BACK };
  void Move();
  void Next(Phase phase);
  void StretchChain();
  Phase phase_ = Phase::IN_HAND;
  float time_ = 0;
  vec3 hand_{0}, target_{0};
  vec3 offset_{0};  // keeps a way along the edge of cells from flickering between them
  HexCoord currentPoint_;
  Ref<Object> attachedTo_;
};
