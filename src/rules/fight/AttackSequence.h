#pragma once
#include "core/FSM.h"
#include "rules/fight/AttackResult.h"

class ActionController;
namespace FighterStates {
class FightingState;
}

// Plays the outcome of one attack in its fixed order: the blow, plain hits and pushes, dodges, blocks and counters, the
// counters' own hits, then the flights. Each phase waits for what it has started, with a limit on idle time, and counts
// ticks of the replay clock at fixed points.
class AttackSequence : public Mortal, public std::enable_shared_from_this<AttackSequence> {
 public:
  AttackSequence(AbstractFighter& owner, std::vector<AttackResultPtr> results, AbstractFighter& firstTarget);
  void Start();
  void Interrupt();
  void End();
  bool IsRunning() const { return running_; }
  bool HasStruck() const { return hasStruck_; }

 private:
  using Done = std::function<void()>;
  static Routine Run(std::shared_ptr<AttackSequence> self);
  Routine Play();
  // False when the state was interrupted: the sequence stops.
  bool Guard(const char* error);

  void StageDeath(const AttackResult& result);
  void SpareVictim();
  void ProcessNormalAttackAndPush(const AttackResultPtr& result, Done pushEnds);
  void ProcessBlock(const AttackResultPtr& result, Done blockEnds);
  void ProcessCounters(const AttackResultPtr& result, Done counterEnds);
  void ProcessDodgeAndDoDamage(const AttackResultPtr& result, Done dodgeEnds);
  void ProcessFlees(const AttackResultPtr& result);
  void CounterEnded(size_t index);
  bool ProcessAllFlees();  // whether there is any
  void CustomChangeStateAfterAttacking();
  bool MovementNeededBecauseMemorableExecution(const AbstractFighter& attacker) const;

  bool IsStillFighting() const;
  // A death in the middle of it may have ended the attack, or let a skill break in.
  bool IsOver() const;
  // So many deeds are waited for, of which some have ended.
  struct Phase {
    int all = 0, ended = 0;
    bool GoesOn() const { return ended < all; }
  };
  Routine WaitWhile(std::function<bool()> waiting);
  Routine WaitFor(const Phase& phase) {
    return WaitWhile([&phase] { return phase.GoesOn(); });
  }
  Done EndOf(Phase& phase);  // of one of its deeds; also a tick while the fight goes on
  // Those of the results that are left which are due now, in their order. False when the attack is over meanwhile.
  bool Process(bool (*isDue)(AttackTypes), Phase& answers);
  int Count(AttackTypes type) const;
  int CountPushes() const;
  ActionController* StartHit(AbstractFighter& executer, AbstractFighter& target, Done ends);

  AbstractFighter& owner_;
  std::vector<AttackResultPtr> results_;
  std::vector<char> processed_;
  Ref<AbstractFighter> firstTarget_;
  Ref<AbstractFighter> stagedVictim_;         // of a finishing blow
  std::vector<Ref<ActionController>> blows_;  // all that were begun: each ends with the sequence
  float securityTimer_ = 0;
  bool running_ = false;
  bool hasStruck_ = false;
  bool interrupted_ = false;
  bool ownerFlees_ = false;
  Phase answers_;   // dodges, blocks, and what opens a counter
  Phase counters_;  // their hits
  Phase turned_;    // counters that were dodged or blocked in their turn
  Phase pushes_;
  std::vector<AttackResultPtr> flees_;
  size_t fleesDone_ = 0;
};
