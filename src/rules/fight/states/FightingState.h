#pragma once
#include "rules/fight/AttackResult.h"
#include "rules/fight/skills/SerializableAction.h"
#include "rules/fight/states/CommonFighterState.h"

class ActionController;
class AttackSequence;

namespace FighterStates {

// Beside its enemies the fighter chooses the point that it strikes; the attack's outcome is then played by an
// AttackSequence.
class FightingState : public CommonFighterState {
 public:
  struct Entry {
    std::vector<AbstractFighter*> enemies;  // in range
  };
  static constexpr float MAX_TIME_WAITING = 2;
  AUTO_MODE autoMode = AUTO_MODE::MANUAL;
  std::shared_ptr<SerializableAction> defaultHitAction;
  std::shared_ptr<SerializableAction> dodgeAction;
  std::string openToCounter = "openToCounter";
  std::string blockAnimatorParameter = "block";

  FightingState();
  ~FightingState() override;
  void Enter(const FSMParameters& parameters) override;
  void OnFrame() override;
  void Exit(FSMState* nextState) override;
  void Interrupt(ITurnTarget* who) override;
  bool IsWaitingForPlayer() const override;

  std::vector<AbstractFighter*> GetEnemiesInAttackArea(int attackRadius, int attackDistance,
                                                       HexCoord pointToAttack) const;
  // Turns to the point, without one to the best that the AI finds, and then strikes whoever is alive there.
  void StartAttacking(int attackRadius, int attackDistance, int attackRange, std::optional<HexCoord> pointToAttack);
  void Attack(const std::vector<AbstractFighter*>& targets);
  bool Interrupted() const { return interrupted_; }
  bool IsStillFighting() const;
  bool AttacksCoroutineRunning() const;
  bool HasStruck() const;  // and only the answers are still to come
  DESCRIBED(FightingState)

 private:
  void HandleOnCellClicked(HexCoord point);
  std::vector<Ref<AbstractFighter>> enemiesInRange_;
  std::optional<HexCoord> selectedPointToAttack_;
  bool alreadyAttacking_ = false;
  bool interrupted_ = false;
  bool listening_ = false;
  std::shared_ptr<AttackSequence> sequence_;
};

}  // namespace FighterStates
