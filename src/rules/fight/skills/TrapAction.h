#pragma once
#include "rules/fight/skills/ActionController.h"
#include "rules/fight/skills/HeldItem.h"

// Throws a trap onto a cell. The clip's four moments are: hand free, throw, turn back, done.
class TrapAction : public ActionController {
 public:
  std::string m_trapPrefab;  // path of the trap's template
  std::string m_throwParticles;
  std::string m_trapFallParticles;
  std::string m_trapSound;
  DESCRIBED_CLASS(TrapAction)
  // The cell under a position, when a trap of that fighter may lie there.
  static std::optional<HexCoord> GetValidPosition(const AbstractFighter& executer, vec3 position);

  void StartExecutingAction(Callback callback) override;
  void EndAction() override;
  std::string DoErrorsCheckBeforeApply() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;
  // Where the target would walk to by itself.
  vec3 GetAISkillPositionForFloorSkills(const ConsideredUse& use, std::string& error) const override;

 private:
  void PutTrap();
  void LaunchTrap();
  void ExecuterStruck(AbstractFighter*, AttackTypes, float) {
    if (!hasFinished_) EndAction();
  }
  HexCoord targetPositionHexCoord_;
  HeldItem weapon_;
  int animationEventCounter_ = 0;
  vec3 originalForward_{0, 0, 1};
};
