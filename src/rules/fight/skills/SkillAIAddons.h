#pragma once
#include "rules/fight/skills/SkillScriptableObject.h"

// Votes by how much life the target has left.
class HealthSkillAIAddon : public SkillAIDirectorAddon {
 public:
  float high = 0.85f;
  float low = 0.2f;
  bool lessIsBetter = false;
  int EvaluateAddon(const AbstractFighter& executer, const AbstractFighter& target, vec3 position) const override;
  DESCRIBED_CLASS(HealthSkillAIAddon)
};

// Votes by how many fighters can strike the executer or its target.
class SurroundedAIAddon : public SkillAIDirectorAddon {
 public:
  bool target = false;
  bool allys = false;  // counts the executer's own side
  int EvaluateAddon(const AbstractFighter& executer, const AbstractFighter& target, vec3 position) const override;
  DESCRIBED_CLASS(SurroundedAIAddon)
};
