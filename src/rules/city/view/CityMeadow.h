#pragma once
#include "rules/city/view/FreeGroundView.h"

// What grows in the city on green land where nobody has built.
class CityMeadow : public FreeGroundView {
 public:
  std::string plants;  // models, some more often than others
  float density = 1;   // plants to a square
  DESCRIBED_CLASS(CityMeadow)

 protected:
  void Plan() override;
  bool IsShown(glm::ivec2 square) const override;
};
