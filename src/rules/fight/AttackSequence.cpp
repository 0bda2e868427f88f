/*
 * Plays the computed results of one attack as a routine on its owner. The blow falls first and is
 * paid for; then come plain hits, dodges and blocks, then counters, then pushes and what the
 * counters left to do, and at last the flights, after which the owner selects a target again. Each
 * phase compares the number of answers it expects with the number that has ended, which callbacks
 * raise. Each timed wait is followed by Guard, which decides whether to go on. Interrupt and the
 * normal end both clean up through End.
 */
#include "rules/fight/AttackSequence.h"

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/AttackRules.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/skills/HitActionController.h"
#include "rules/fight/skills/SkillStrike.h"

using FighterStates::FightingState;

namespace {
constexpr float LONGEST_FINISH = 3;
constexpr float LONGEST_BLOCK = 2;

// In a block or a counter the defender is the attacker of the result, while in a dodge he is still
// its target. Code that handles all three has to look up which of the two is not the owner.
bool IsAnswered(const AttackResult& result) {
  return result.attackType == AttackTypes::BLOCK || result.attackType == AttackTypes::DODGE ||
         result.attackType == AttackTypes::COUNTER;
}
}  // namespace

AttackSequence::AttackSequence(AbstractFighter& owner, std::vector<AttackResultPtr> results,
                               AbstractFighter& firstTarget)
    : owner_(owner), results_(std::move(results)), processed_(results_.size()), firstTarget_(firstTarget) {}

void AttackSequence::Start() {
  running_ = true;
  // The routine holds a shared pointer to the sequence, so it lives until End has run even if
  // everybody else lets go of it. End also follows when Play leaves early.
  owner_.StartRoutine(Run(shared_from_this()));
}

Routine AttackSequence::Run(std::shared_ptr<AttackSequence> self) {
  co_await self->Play();
  self->End();
}

bool AttackSequence::IsStillFighting() const { return owner_.IsIn(owner_.fightingState); }
bool AttackSequence::IsOver() const { return interrupted_ || !running_ || owner_.IsDead(); }

AttackSequence::Done AttackSequence::EndOf(Phase& phase) {
  // The phase is a member of this sequence, so its address is good only while self is; that is why
  // self is tested first. An ending is counted even after an interruption.
  return [this, self = Ref(this), &phase] {
    if (!self) return;
    ++phase.ended;
    if (!interrupted_ && IsStillFighting()) ReplayClock::IncrementTickCount("AttackPhase");
  };
}

int AttackSequence::Count(AttackTypes type) const {
  return int(std::count_if(results_.begin(), results_.end(), [&](auto& r) { return r->attackType == type; }));
}
int AttackSequence::CountPushes() const {
  return int(std::count_if(results_.begin(), results_.end(), [](auto& r) { return r->pushedCells > 0; }));
}

// The limit counts only while the owner stands idle: a long clip may take its time.
Routine AttackSequence::WaitWhile(std::function<bool()> waiting) {
  while (waiting() && securityTimer_ < FightingState::MAX_TIME_WAITING) {
    co_await NextFrame();
    securityTimer_ = owner_.IsIdle() ? securityTimer_ + owner_.Step() : 0;
  }
}

// Must follow each WaitWhile, since it reads and then resets the timer that the wait has left. A
// wait that ran out does not break off the attack: it is logged, the step is ended and the next
// phase begins. False means that Play has to return: the attack was interrupted, or time ran out
// with the owner dead or the combat over.
bool AttackSequence::Guard(const char* error) {
  if (interrupted_) return false;
  if (securityTimer_ >= FightingState::MAX_TIME_WAITING) {
    // Nobody waits for a finishing answer, nor for one who has given up.
    if (owner_.IsDead() || !owner_.MyArena->IsInCombat()) return false;
    Log::Error(error, interrupted_);
    owner_.EndStep();
  }
  securityTimer_ = 0;
  return true;
}

Routine AttackSequence::Play() {
  ReplayClock::IncrementTickCount("AttackStarts");
  // Decided before the blow starts, and only for a single result. A counter is left out here
  // because ProcessBlock makes that decision for it.
  if (results_.size() == 1 && results_[0]->attackType != AttackTypes::COUNTER &&
      results_[0]->attackType != AttackTypes::SKILL)
    StageDeath(*results_[0]);
  Ref<ActionController> blow(StartHit(owner_, *firstTarget_, nullptr));
  ReplayClock::IncrementTickCount("HitStarted");
  auto isStriking = [&blow] { return blow && !blow->HasFinished(); };
  co_await WaitWhile(isStriking);
  if (!Guard("[ERROR] Max time waiting to do an attack. Interrupted?: {0}")) co_return;

  hasStruck_ = true;
  for (auto& r : results_)
    if (r->gain) r->gain();
  owner_.ModifyConsumableStatPoints(StatType::ATTACK_POINTS, -1);
  owner_.ResetConsumableStatPoints(StatType::MOVEMENT_POINTS);
  ReplayClock::IncrementTickCount("AttackPaid");
  for (auto& r : results_)
    if (r->attacker) r->attacker->OnAttack.Raise(r);
  // Asked again because the listeners of OnAttack hold the same result and may have changed it. It
  // has to come before the removal below, which can leave results_ empty; a staged victim implies
  // that there was exactly one result.
  if (stagedVictim_ && (IsAnswered(*results_[0]) || !results_[0]->TargetWillDie())) SpareVictim();

  // Whoever has fallen since, of a push into a wall, answers no more.
  std::erase_if(results_, [this](auto& r) {
    return IsAnswered(*r) && (r->attacker == owner_ ? r->target : r->attacker)->IsDead();
  });
  // Nothing is processed yet, so cutting flags off the end is enough to match the shorter list.
  processed_.resize(results_.size());

  // Set before any answer starts, because one may end within the very call that starts it. A
  // counter is expected twice, here for its block and later for its blow: a plain hit, a dodge and
  // a counter make 2 answers and then 1 counter.
  answers_.all = Count(AttackTypes::COUNTER) + Count(AttackTypes::BLOCK) + Count(AttackTypes::DODGE);
  auto isPlain = [](AttackTypes type) {
    return type != AttackTypes::COUNTER && type != AttackTypes::BLOCK && type != AttackTypes::DODGE;
  };
  auto isDodge = [](AttackTypes type) { return type == AttackTypes::DODGE; };
  if (!Process(isPlain, answers_) || !Process(isDodge, answers_)) co_return;
  for (size_t i = 0; i < results_.size(); ++i)  // a counter begins with a block, and is still to come
    if (!processed_[i]) {
      ProcessBlock(results_[i], EndOf(answers_));
      processed_[i] = results_[i]->attackType == AttackTypes::BLOCK;
    }
  ReplayClock::IncrementTickCount("BlocksStarted");
  co_await WaitFor(answers_);
  if (!Guard("[ERROR] Security exit in ProcessAttacksCoroutine: Blocks and Dodges. Interrupted?: {0}")) co_return;

  for (size_t i = 0; i < results_.size(); ++i)
    if (results_[i]->attackType == AttackTypes::COUNTER && !processed_[i]) {
      ++counters_.all;
      // The index is kept instead of the result, so results_ must not change its size from here
      // on.
      ProcessCounters(results_[i], [this, self = Ref(this), i] {
        if (self) CounterEnded(i);
      });
    }
  ReplayClock::IncrementTickCount("CountersStarted");
  co_await WaitFor(counters_);
  if (!Guard("[[ERROR] Security exit in ProcessAttacksCoroutine: Counters. Interrupted?: {0}")) co_return;

  // Pushes of plain hits began in the first phase and may have ended already; their endings were
  // counted then, and only the total is set here. A finishing block has put its pushedCells to 0
  // and is no longer expected.
  pushes_.all = CountPushes();
  // What is left are the counters, whose damage falls only now. One that a listener has turned
  // into a block or a dodge is answered as such and awaited in turned_, whose total CounterEnded
  // has raised.
  if (!Process([](AttackTypes) { return true; }, turned_)) co_return;
  ReplayClock::IncrementTickCount("PushesStarted");
  auto isPushing = [this] { return pushes_.GoesOn() || turned_.GoesOn(); };
  co_await WaitWhile(isPushing);
  if (!Guard("[ERROR] [ERROR] Security exit in ProcessAttacksCoroutine: Pushes. Interrupted?: {0}")) co_return;

  if (ProcessAllFlees()) {
    // A flight ends by its own walk, which has a limit.
    while (fleesDone_ < flees_.size()) co_await NextFrame();
    if (interrupted_) co_return;
  }
  // An owner who has fled keeps the state in which his flight left him.
  if (!ownerFlees_) CustomChangeStateAfterAttacking();
}

bool AttackSequence::Process(bool (*isDue)(AttackTypes), Phase& answers) {
  for (size_t i = 0; i < results_.size(); ++i) {
    const AttackResultPtr& result = results_[i];
    if (processed_[i] || !isDue(result->attackType)) continue;
    // Marked before it is handled, so that the result is not taken a second time. False is
    // returned as soon as a result has killed the owner or ended the attack, and the rest stays
    // undone.
    processed_[i] = true;
    if (result->attackType == AttackTypes::BLOCK)
      ProcessBlock(result, EndOf(answers));
    else if (result->attackType == AttackTypes::DODGE)
      ProcessDodgeAndDoDamage(result, EndOf(answers));
    else
      ProcessNormalAttackAndPush(result, EndOf(pushes_));
    if (IsOver()) return false;
  }
  return true;
}

// What is blocked or dodged kills nobody here, and only takes its draw.
void AttackSequence::StageDeath(const AttackResult& result) {
  // A copy, because the damage is put to 0 only for this question: it makes the blow not lethal
  // but still lets the draw happen.
  AttackResult blow = result;
  if (IsAnswered(blow)) blow.damage = 0;
  if (owner_.MyArena->CheckMemorableDeath(blow)) stagedVictim_ = blow.target;
}

// Something has turned the finishing blow while it fell: its victim stands where it stood.
void AttackSequence::SpareVictim() {
  AbstractFighter& victim = *stagedVictim_;
  stagedVictim_ = nullptr;
  victim.MemorableDeathReceiver = AbstractFighter::MEMORABLE_DEATHS::None;
  victim.AvoidTraps = false;
  // Staging had put him on the attacker's place with snapping off; both are undone, and the
  // trigger is taken back so that the death clip cannot start later.
  victim.object->SetPosition(victim.desiredFixedPosition);
  victim.ToggleSnapToDesiredPosition(true, victim.desiredFixedPosition);
  victim.MyAnimator->ResetTrigger(victim.animationMemorableDeathParameter);
  victim.MyAnimator->Play("IdleNormal");  // at once: it may have to block
}

void AttackSequence::CounterEnded(size_t index) {
  ++counters_.ended;
  AttackResultPtr& result = results_[index];
  AttackTypes before = result->attackType;
  owner_.OnCounterReceived.Raise(result);
  // A listener may have turned the counter into something else. A block or a dodge needs one more
  // answer, which Play starts together with the pushes.
  if (result->attackType != before) {
    if (result->attackType == AttackTypes::DODGE || result->attackType == AttackTypes::BLOCK)
      ++turned_.all;
    else
      Log::Error("[ERROR] Attack type: {0} modification not supported after counter attack",
                 EnumName(result->attackType));
  }
  if (!interrupted_ && IsStillFighting()) ReplayClock::IncrementTickCount("CounterEnded");
}

ActionController* AttackSequence::StartHit(AbstractFighter& executer, AbstractFighter& target, Done ends) {
  auto* action = ActionController::CreateNewActionController(executer.fightingState.defaultHitAction, 0, executer,
                                                             &target, target.object->Position());
  if (action) {
    blows_.push_back(action);
    action->StartExecutingAction(std::move(ends));
  } else if (ends) {
    // Without an action the end is reported at once, or the phase would wait for it in vain.
    ends();
  }
  return action;
}

void AttackSequence::ProcessNormalAttackAndPush(const AttackResultPtr& result, Done pushEnds) {
  if (!result->target || result->target->IsDead()) {  // a banner that was taken away, or somebody was faster
    // CountPushes expects one ending from each result with pushedCells above 0, so it is reported
    // even when nobody is pushed. Results with 0 or a negative number are not counted and must not
    // report, although they are handed the same callback.
    if (result->pushedCells > 0 && pushEnds) pushEnds();
    return;
  }
  if (result->pushedCells > 0 && !PushAway(*this, result, pushEnds) && pushEnds) pushEnds();
  result->target->ApplyDamage({.attacker = result->attacker,
                               .type = result->attackType,
                               .damage = result->damage,
                               .isCritic = result->isCritic,
                               .hitAnimation = owner_.GetHitAnimation(*result)});
}

void AttackSequence::ProcessBlock(const AttackResultPtr& result, Done blockEnds) {
  if (result->attackType != AttackTypes::BLOCK && result->attackType != AttackTypes::COUNTER) {
    Log::Error("You are calling this method with an attack that is neither a counter nor a block");
    return blockEnds();
  }
  AbstractFighter &defender = *result->attacker, &striker = *result->target;
  if (defender.Fx) defender.Fx->OnHitBlocked(false);
  CombatFeedback::ShowDamageLabel.Raise(*defender.object, 0, result->attackType, false, DamageTypes::NONE);
  if (defender.IsExecutingASkill()) return blockEnds();  // begun in this moment: no other clip may cut it short
  if (defender.resetAttackerAttackPointsWhenBlock) striker.ResetConsumableStatPoints(StatType::ATTACK_POINTS);
  if (owner_.MyArena->CheckMemorableDeath(*result)) {
    stagedVictim_ = striker;
    result->pushedCells = 0;  // he holds him
    auto lands = [this, self = Ref(this), result, blockEnds, landed = std::make_shared<bool>(false)] {
      // Both the blow and the time limit call this; the first one counts, or the damage would fall
      // twice.
      if (!self || std::exchange(*landed, true)) return;
      ProcessNormalAttackAndPush(result, nullptr);
      // The end of the block is not reported for a dead striker. If he is the owner, Guard lets
      // the attack stop there without an error.
      if (result->target->IsDead()) return;
      if (stagedVictim_) SpareVictim();
      // This was his counter, though something saved its victim: he strikes no second one.
      processed_[size_t(std::find(results_.begin(), results_.end(), result) - results_.begin())] = true;
      blockEnds();
    };
    StartHit(defender, striker, lands);
    owner_.After(LONGEST_FINISH, lands);  // a blow of somebody else may cut it short
    return;
  }
  // A striker in a staged death gets no trigger, since another clip would break into it.
  if (result->damageModifier > 0 && !AttackRules::IsInStagedDeath(striker))
    striker.MyAnimator->SetTrigger(defender.fightingState.openToCounter);
  bool grounded = defender.IsGrounded();
  if (!grounded) defender.FighterMovementRotation->LookAtPoint(striker.object->Position(), true);
  defender.MyAnimator->SetInteger(defender.animationSelectorParameter, grounded);
  defender.MyAnimator->SetTrigger(defender.fightingState.blockAnimatorParameter);
  // The clip, a change of state and the time limit can each end the block. Only the first may
  // count: of two blocks, one that reported twice would bring ended to 2 while the other still
  // goes on.
  auto ends = [blockEnds, ended = std::make_shared<bool>(false)] {
    if (!std::exchange(*ended, true)) blockEnds();
  };
  defender.AnimationNotifier->RegistreBlockCallback(defender, ends);
  defender.Fsm->OnceOutOf({defender.Fsm->GetCurrentState()}, *this, ends);  // somebody else pushes him away
  owner_.After(LONGEST_BLOCK, ends);                                        // another clip may take its place
}

void AttackSequence::ProcessCounters(const AttackResultPtr& result, Done counterEnds) {
  StartHit(*result->attacker, *result->target, std::move(counterEnds));
}

void AttackSequence::ProcessDodgeAndDoDamage(const AttackResultPtr& result, Done dodgeEnds) {
  AbstractFighter &target = *result->target, &attacker = *result->attacker;
  vec3 way = target.object->Position() - attacker.object->Position();
  // The direction leads from the attacker through the target, so the dodge goes away from the
  // blow.
  float yaw = ToEuler(LookAlong(way)).y;
  HexCoord cell = QevGrid::GetHexForwardPoint(yaw, target.GetPoint(), 0, 1);
  auto* dodge = ActionController::CreateNewActionController<DodgeActionController>(
      target.fightingState.dodgeAction, 0, target, &target, QevGrid::GetPosition(cell));
  auto ended = [this, self = Ref(this), result, dodgeEnds, dodged = Ref(dodge)] {
    dodgeEnds();
    // Whether the dodge held is read at its end. If it did not, or if no action could be made, the
    // damage falls after all.
    if (!self || !result->target || (dodged && dodged->DodgeValid)) return;
    result->target->ApplyDamage({.attacker = result->attacker,
                                 .damage = result->damage,
                                 .isCritic = result->isCritic,
                                 .hitAnimation = owner_.GetHitAnimation(*result)});
  };
  if (!dodge) return ended();
  dodge->StartExecutingAction(ended);
  if (dodge->DodgeValid)
    CombatFeedback::ShowDamageLabel.Raise(*target.object, 0, AttackTypes::DODGE, false, DamageTypes::NONE);
}

// One flight a fighter, with the most points that any result gives it.
bool AttackSequence::ProcessAllFlees() {
  // Walked from the back, so the last result of a fighter is kept and the last one flees first.
  // Points of 1 for one fighter, 2 for a second and 3 for the first again give two flights: the
  // first fighter with 3, then the second with 2.
  for (auto r = results_.rbegin(); r != results_.rend(); ++r) {
    if ((*r)->fleePoints <= 0) continue;
    auto known = std::find_if(flees_.begin(), flees_.end(), [&](auto& f) { return f->attacker == (*r)->attacker; });
    if (known == flees_.end())
      flees_.push_back(*r);
    else
      (*known)->fleePoints = std::max((*known)->fleePoints, (*r)->fleePoints);
  }
  if (flees_.empty() || !owner_.MyArena->IsInCombat()) return false;
  ProcessFlees(flees_[0]);
  return true;
}

void AttackSequence::ProcessFlees(const AttackResultPtr& result) {
  AbstractFighter& who = *result->attacker;
  bool isOwner = &who == &owner_;
  // Noted before the test below: an owner who cannot flee also skips the change of state at the
  // end of Play.
  ownerFlees_ |= isOwner;
  auto ended = [this] {
    if (!interrupted_ && owner_.IsMyTurn()) ReplayClock::IncrementTickCount("FleeEnded");
    // The flights run one after another, each started by the end of the one before; somebody who
    // cannot flee passes on at once.
    if (++fleesDone_ < flees_.size()) ProcessFlees(flees_[fleesDone_]);
  };
  if (who.IsDead() || who.IsExecutingASkill()) return ended();  // nobody leaves his skill for it
  if (!isOwner) owner_.otherFightersDoingActions.push_back(who);
  who.Fsm->OnceOutOf({&who.fleeState, &who.movingState}, *this, [this, f = Ref(who), ended] {
    std::erase(owner_.otherFightersDoingActions, f);
    ended();
  });
  who.ChangeStateToFlee(result);
}

void AttackSequence::CustomChangeStateAfterAttacking() {
  if (!owner_.MyArena->IsInCombat() || !owner_.IsMyTurn() || owner_.IsDead()) return;
  // The clip of a finishing blow can carry its executer off his cell, so he has to walk before
  // things go on. If he is the owner, this walk is his new state and selecting a target would cut
  // it off; if he is the defender, the owner selects meanwhile.
  if (results_.size() == 1 && results_[0]->attacker) {
    AbstractFighter& attacker = *results_[0]->attacker;
    if (attacker.MemorableDeathExecuter != AbstractFighter::MEMORABLE_DEATHS::None &&
        MovementNeededBecauseMemorableExecution(attacker)) {
      attacker.ChangeStatusToMoving(owner_.GetPoint(), true);
      if (&attacker == &owner_) return;
    }
  }
  owner_.ChangeStateSelectingTarget();
}

bool AttackSequence::MovementNeededBecauseMemorableExecution(const AbstractFighter& attacker) const {
  Object* hip = attacker.GetHips();
  if (!hip) {
    Log::Error("[ERROR] Hip not found in fighter hierachy: {0}", owner_.object->name);
    return false;
  }
  // The cell under the hip is where the clip has left the body, GetPoint is where the rules have
  // the fighter.
  return QevGrid::GetPoint(hip->Position()) != attacker.GetPoint();
}

void AttackSequence::Interrupt() {
  // Set before End, so that callbacks released by cancelling already see it. Play notices it at
  // its next check and Run then calls End again, which finds its blows finished or cancelled and
  // no victim left to spare.
  interrupted_ = true;
  End();
}

// What has not fallen yet never does, and whoever was to die of it stands up again.
void AttackSequence::End() {
  running_ = false;
  for (auto& blow : blows_) {
    if (!blow || blow->HasFinished() || !blow->Executer) continue;
    AbstractFighter& executer = *blow->Executer;
    executer.MyAnimator->ResetTrigger(executer.fightingState.blockAnimatorParameter);
    executer.MyAnimator->ResetTrigger(executer.fightingState.openToCounter);
    // The callbacks go before the action is cancelled, so a clip that still plays on cannot
    // deliver the blow. This empties all queues of the executer, whoever filled them.
    executer.AnimationNotifier->RemoveAllCallbacks();
    blow->CancelAction();
  }
  if (stagedVictim_ && stagedVictim_ != owner_ && !stagedVictim_->IsDead()) SpareVictim();
}
