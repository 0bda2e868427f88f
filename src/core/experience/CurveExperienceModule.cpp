/*
 * Converts between experience and levels by reading two curves whose axes are shares from 0 to 1,
 * scaled by topLevel and maxExperienceToMaxLevel. GetLevel reads the forward curve and
 * GetLevelTotalExp the inverse, so the two must match; changing experienceCurve calls for
 * CalculateInverseCurve again.
 */
#include "core/experience/CurveExperienceModule.h"

DESCRIBE(CurveExperienceModule) {
  type.Base<ExperienceModuleGeneric>();
  FIELDS(experienceCurve, invertedExperienceCurve, topLevel, maxExperienceToMaxLevel);
}

void CurveExperienceModule::OnLoaded() {
  if (invertedExperienceCurve.keys.empty()) CalculateInverseCurve();
}

void CurveExperienceModule::CalculateInverseCurve() {
  invertedExperienceCurve.keys.clear();
  // Time and value change places, so each slope becomes its reciprocal: 2 turns into 0.5.
  for (const Curve::Key& key : experienceCurve.keys)
    invertedExperienceCurve.keys.push_back({key.value, key.time, 1 / key.in, 1 / key.out});
}

float CurveExperienceModule::GetLevelTotalExp(int level) const {
  return std::clamp(invertedExperienceCurve.At(float(level) / topLevel) * maxExperienceToMaxLevel, 0.0f,
                    maxExperienceToMaxLevel);
}

int CurveExperienceModule::GetLevel(float totalExp, bool minLevelReturnsOne) const {
  float level = experienceCurve.At(totalExp / maxExperienceToMaxLevel) * topLevel;
  // The cast drops the fraction, so 7.9 is still level 7.
  return int(std::clamp(level, minLevelReturnsOne ? 1.0f : 0.0f, topLevel));
}

float CurveExperienceModule::GetLevelProgress(float experience) const {
  int level = GetLevel(experience, false);
  if (float(level) == topLevel) return -1;
  float start = GetLevelTotalExp(level), end = GetLevelTotalExp(level + 1);
  // With a level from 200 to 300, 250 gives 0.5. A level of no width counts as full, which also
  // avoids dividing by zero.
  return end > start ? std::clamp((experience - start) / (end - start), 0.0f, 1.0f) : 1;
}
