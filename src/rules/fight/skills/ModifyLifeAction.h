#pragma once
#include "rules/fight/skills/ActionController.h"

// Effects that are over as soon as they are applied: they change life, conditions or boosts.
class InstantAction : public ActionController {
 public:
  std::string specialParticleSystem;
  DESCRIBED_CLASS(InstantAction)
  void StartExecutingAction(Callback callback) override;

 protected:
  virtual void Act() {}

 private:
  void SkillApplied(SkillScriptableObject& skill, ActionController& action, bool, bool, bool);
};

// Gives or takes a share of the target's full life.
class ModifyLifeAction : public InstantAction {
 public:
  float discardLifeForAI = 0.9f;
  DESCRIBED_CLASS(ModifyLifeAction)
  std::string DoErrorsCheckBeforeApply() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;

 protected:
  void Act() override;
};

// Shortens every condition of the target.
class ModifyConditionActionController : public InstantAction {
 public:
  std::string m_reduceConditionParticles;  // over the target, for each of them
  DESCRIBED_CLASS(ModifyConditionActionController)
  std::string DoErrorsCheckBeforeApply() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;

 protected:
  void Act() override;
};

// Shortens the harmful ones only.
class RemoveConditionsAction : public InstantAction {
 public:
  DESCRIBED_CLASS(RemoveConditionsAction)
  static bool CheckDamageTypes(DamageTypes type) {
    return type != DamageTypes::LIFE_ON_HIT && type != DamageTypes::NONE;
  }
  std::string DoErrorsCheckBeforeApply() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;

 protected:
  void Act() override;
};

// Shortens what helps the target.
class DebuffAction : public InstantAction {
 public:
  std::vector<AssetRef<ActiveSkillSO>> m_aiSkillsPriority;  // the most wanted first
  DESCRIBED_CLASS(DebuffAction)
  std::string DoErrorsCheckBeforeApply() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;

 protected:
  void Act() override;
};
