#pragma once
#include "rules/fight/skills/ActionController.h"

// Lightning strikes everybody around its caster after a while; a blow on the caster breaks it off.
class StormActionController : public ActionController {
 public:
  float m_attackDelay = 0.9f;
  float m_invokeDelay = 0.3f;
  float m_delayToEndActionAfterDamage = 0.3f;
  std::string m_invokeLightningParticle;
  std::string m_invokeLightingSound;
  std::string strikeParticle;  // at each enemy
  DESCRIBED_CLASS(StormActionController)
  void StartExecutingAction(Callback callback) override;
  void Interrupt() override;
  void EndAction() override;
  bool FindsAnybody(const AbstractFighter& executer, const SkillScriptableObject& skill) const override;

 private:
  void DoDamage();
  void ExecuterKilled(Object*) { End(); }
  void ExecuterStruck(AbstractFighter*, AttackTypes, float) { End(); }
  void End() {
    if (!hasFinished_) EndAction();
  }
};

// Sand into the eyes of everybody where it is thrown.
class SandAttackAction : public ActionController {
 public:
  int attackRadius = 1;  // 0 to 3
  std::string dustParticlesResourcesFolder;
  DESCRIBED_CLASS(SandAttackAction)
  void StartExecutingAction(Callback callback) override;
  void Interrupt() override;
  void EndAction() override;
  bool CanBeInterrupted() const override { return true; }

 private:
  void Strike();
  void ExecuterStruck(AbstractFighter*, AttackTypes, float) { EndAction(); }
};
