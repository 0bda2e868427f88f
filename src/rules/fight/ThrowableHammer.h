#pragma once
#include "engine/base/curve.h"
#include "engine/world/component.h"
#include "rules/fight/hex/HexCoord.h"

class AbstractFighter;
class FigureView;

// A hammer that flies to a point through everybody on its way, and comes back in an arc.
class ThrowableHammer : public Component {
 public:
  static constexpr float SIDE_COORD_OFFSET_METERS = 0.2f;  // its width, for what it meets
  static constexpr float DEGREES_TO_ROTATE_FOR_RETURN = 450;
  using PositionReached = std::function<void(vec3 position, bool finalPosition)>;
  using EnemyHit = std::function<void(AbstractFighter& enemy)>;
  Curve m_hammerReachTargetCurve = Curve::Through({{0, 0}, {1, 1}});
  Curve m_hammerReturnCurve = Curve::Through({{0, 0}, {1, 1}});
  Curve m_hammerReturnYCurve = Curve::Through({{0, 0}, {0.5f, 1}, {1, 0}});
  float totalTimeMultiplierForReturn = 0.5f;  // of the flight, on the way out
  DESCRIBED_CLASS(ThrowableHammer)

  // The same enemy may be told more than once.
  void Throw(AbstractFighter& executer, vec3 position, vec3 positionToReturn, float timeFlying, float returnMaxHeight,
             PositionReached positionReached, EnemyHit enemyHit);
  void RotateToIdentity();  // caught: it turns in the hand until it lies as it is held

 protected:
  void OnFrame() override;
  void OnLateFrame() override;

 private:
  void CheckForEnemyHit(HexCoord cell);
  void MeetEnemies();
  void TurnBack();
  Ref<AbstractFighter> executer_;
  PositionReached positionReached_;
  EnemyHit enemyHit_;
  vec3 origin_{0}, target_{0}, back_{0};
  float timeOut_ = 0, timeBack_ = 0, time_ = 0, returnMaxHeight_ = 0;
  bool thrown_ = false, returning_ = false;
  HexCoord previousCoord_;
  Ref<FigureView> catcher_;
  quat turnInHand_{1, 0, 0, 0};
};
