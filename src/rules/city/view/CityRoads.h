#pragma once
#include <set>

#include "engine/world/component.h"

// The streets of the city: from each building the shortest way to the square before the headquarters, shared where it
// can be, around whatever stands there. They change with what is built.
class CityRoads : public Component {
 public:
  static inline Ref<CityRoads> Instance;
  std::vector<vec2> gates;    // places at the edge to which streets lead as well
  float squareRadius = 6.2f;  // of the paved square around the headquarters
  static Event<> OnLaid;
  DESCRIBED_CLASS(CityRoads)

  bool IsRoad(vec2 place) const;
  bool IsOnSquare(vec2 place) const;

 protected:
  void OnCreate() override { Instance = this; }
  void OnStart() override;

 private:
  void Lay();
  std::set<std::pair<int, int>> roads_;
  bool isLaid_ = true;
};
