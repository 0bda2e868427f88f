#pragma once
#include "rules/city/view/FreeGroundView.h"

// The paving of the square around the headquarters, with something on each of its corners.
class CitySquare : public FreeGroundView {
 public:
  std::string paving, corner;  // models, one a square
  DESCRIBED_CLASS(CitySquare)

 protected:
  void Plan() override;
  bool IsShown(glm::ivec2) const override { return true; }
};
