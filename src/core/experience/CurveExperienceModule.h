#pragma once
#include "core/experience/ExperienceModuleGeneric.h"
#include "engine/base/curve.h"

// Levels along a curve from share of experience to share of levels, and its inverse.
class CurveExperienceModule : public ExperienceModuleGeneric {
 public:
  Curve experienceCurve;
  Curve invertedExperienceCurve;  // worked out of the other one where the file has none
  float topLevel = 100;
  float maxExperienceToMaxLevel = 100;

  void CalculateInverseCurve();
  float GetLevelTotalExp(int level) const override;
  int GetLevel(float totalExp, bool minLevelReturnsOne) const override;
  float GetLevelProgress(float experience) const override;  // -1 at the top
  int GetMaxLevel() const override { return int(topLevel); }
  DESCRIBED_CLASS(CurveExperienceModule)

 protected:
  void OnLoaded() override;
};
