#pragma once
#include "rules/fight/skills/ActionController.h"

// An ordinary blow: it picks the attack's clip and ends when the blade arrives.
class HitActionController : public ActionController {
 public:
  static constexpr int NUMBER_RANDOM_ANIMATIONS = 3;
  static constexpr float ATTACK_WITH_JUMP_DISTANCE = 1.2f;
  static constexpr const char* seedID = "AnimatorRandomAnimSelector";
  std::string memorableDeathExecuterParamater = "memorableDeathExecutioner";
  std::string randomAnimationSelectorParameter = "randomAnimation";
  int forcedAnimationSelection = -1;
  DESCRIBED_CLASS(HitActionController)

  void StartExecutingAction(Callback callback) override;
  void StepAction() override;
  void Interrupt() override;
  void PlayActionAnim(bool playDefault) override;
  void EndAction() override;

 private:
  int GetAttackAnimation() const;
  void DummyHit();
  std::optional<vec3> slideTo_;  // at the end of a run
};

// Strikes the target with the level's share of a blow when the skill's clip arrives.
class HitSkillsActionController : public ActionController {
 public:
  DESCRIBED_CLASS(HitSkillsActionController)
  void StartExecutingAction(Callback callback) override;
  void Interrupt() override;
  void EndAction() override;
  int EvaluateWeightForAI(const ConsideredUse& use) const override;

 private:
  void OnHit(AbstractFighter*, AttackTypes, float) { EndAction(); }
  void DummyHit();
};

// Steps out of the way of a blow.
class DodgeActionController : public ActionController {
 public:
  float movementSpeed = 1.2f;
  HexCoord TargetHextPoint;
  bool DodgeValid = false;  // there was somewhere to go
  DESCRIBED_CLASS(DodgeActionController)

  void StartExecutingAction(Callback callback) override;
  void StepAction() override;
  void Interrupt() override;
  void EndAction() override;
  bool CanBeInterrupted() const override { return true; }

 private:
  void StopMove();
  std::vector<HexPathNode> path_;
  size_t pathIndex_ = 0;
  HexCoord currentPoint_;
  bool waitingMoving_ = true;
};
