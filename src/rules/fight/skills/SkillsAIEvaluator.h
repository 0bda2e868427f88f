#pragma once
#include "rules/fight/skills/SkillsManager.h"

// Chooses one side's skills: it scores every use that a moment allows and launches one of the best.
class SkillsAIEvaluator : public Component {
 public:
  static constexpr float MAX_EVALUATION_WEIGHT = 2;
  static constexpr const char* SEED_ID_FOR_ATTACKER = "SkillsAIEvaluatorAttacker";
  static constexpr const char* SEED_ID_FOR_DEFENDER = "SkillsAIEvaluatorDefender";
  struct SkillApplyInfo {
    ActiveSkillSO* activeSkill;
    AbstractFighter* executer;
    AbstractFighter* target;
    vec3 position;
    int cost;
    float weight;
    std::string ToString() const;
  };
  float difficulty = 1;  // the chance that it looks at all; 0 switches it off
  bool Initialized = false;
  bool IsPlayer = false;
  Ref<Arena> MyArena;
  DESCRIBED_CLASS(SkillsAIEvaluator)

  void Initialize(float newDifficulty, bool isPlayer);
  void Stop() { SetEnabled(false); }
  void Resume(float newDifficulty);
  bool IsOn() const { return IsEnabled() && Initialized; }
  bool SkillsEvaluation(SkillAIEvaluationTrigger trigger, AbstractFighter* triggerTarget);
  std::vector<SkillApplyInfo> EvaluateSkill(AbstractFighter& executer, AbstractFighter* triggerTarget,
                                            ActiveSkillSO& skill, int cost, SkillAIEvaluationTrigger trigger) const;

 private:
  const char* Stream() const { return IsPlayer ? SEED_ID_FOR_ATTACKER : SEED_ID_FOR_DEFENDER; }
};
