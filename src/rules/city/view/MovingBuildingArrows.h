#pragma once
#include "engine/world/component.h"

class BuildingModel;

// Four arrows around a building that can be moved.
class MovingBuildingArrows : public Component {
 public:
  float arrowSize = 3;
  vec3 offset{0, 0.3f, 0};
  DESCRIBED_CLASS(MovingBuildingArrows)

  void Setup(Object& home, float squareSize);  // once
  void Attach(const BuildingModel& building);
  void Detach();

 private:
  void Pulse();
  std::array<Ref<Object>, 4> arrows;  // left, forward, right, back
  Ref<Object> originalTr;
  float squareSize = 1;
};
