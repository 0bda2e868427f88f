#pragma once
#include "engine/world/component.h"
#include "rules/fight/hex/HexCoord.h"

class AbstractFighter;

// Something thrown at one fighter: it follows its target, wherever that goes.
class ThrowableObject : public Component {
 public:
  DESCRIBED_CLASS(ThrowableObject)

  Event<AbstractFighter&> OnCollision;
  bool IsThrowed = false;
  void Throw(AbstractFighter& who, AbstractFighter& target);

 protected:
  void OnFrame() override;

 private:
  void LookAtGoal(vec3 goal);
  void HasArrive();
  Ref<AbstractFighter> target_;
  HexCoord currentPoint_;
  vec3 offset_{0};  // keeps a way along the edge of cells from flickering between them
};
