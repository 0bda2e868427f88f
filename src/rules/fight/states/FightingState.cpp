/*
 * Carries one strike from the choice of a point to the playing of its outcome. Enter clears what
 * the last strike left and takes the point of a lone enemy or listens for a cell click; OnFrame
 * then starts the attack as soon as the mode allows it. StartAttacking finds who stands in the
 * area and turns the body, and the end of that turn calls Attack, which rolls the results and
 * hands them to an AttackSequence. Frames pass in between, so the later steps ask again whether
 * this state is still current and not interrupted.
 */
#include "rules/fight/states/FightingState.h"

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/AttackRules.h"
#include "rules/fight/AttackSequence.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/skills/NewFighterAI.h"

namespace FighterStates {

DESCRIBE(FightingState) {
  type.Base<CommonFighterState>();
  FIELDS(autoMode, defaultHitAction, dodgeAction, openToCounter, blockAnimatorParameter);
}

namespace {
// Works on the caller's own variables through the references. A radius of 5 and a distance of 0,
// for example, come back as 3 and 1, each with an error in the log.
void HoldWithinLimits(int& attackRadius, int& attackDistance) {
  if (attackRadius > 3) {
    Log::Error("Stat StatType.ATTACK_RADIUS must be a value within range [0,3]");
    attackRadius = 3;
  }
  if (attackDistance == 0) {
    Log::Error("Stat StatType.ATTACK_DISTANCE must be major than 0");
    attackDistance = 1;
  }
}
}  // namespace

FightingState::FightingState() = default;
FightingState::~FightingState() = default;

bool FightingState::IsStillFighting() const { return fsm->GetCurrentState() == this; }
// The sequence is kept after it has run out, until the next Enter or Attack replaces it, so a
// pointer alone doesn't mean that blows are still falling.
bool FightingState::AttacksCoroutineRunning() const { return sequence_ && sequence_->IsRunning(); }
bool FightingState::HasStruck() const { return AttacksCoroutineRunning() && sequence_->HasStruck(); }
bool FightingState::IsWaitingForPlayer() const { return listening_ && !alreadyAttacking_; }

void FightingState::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  myOwner->selectingTarget.NoteBlow();
  enemiesInRange_.clear();
  for (AbstractFighter* e : parameters.Get<Entry>().enemies) enemiesInRange_.push_back(e);
  selectedPointToAttack_.reset();
  interrupted_ = alreadyAttacking_ = listening_ = false;
  sequence_.reset();
  // A lone enemy leaves nothing to choose, so even a manual fighter doesn't wait for a click. With
  // several, manual mode listens, while the other modes leave the point empty and StartAttacking
  // asks the AI.
  if (enemiesInRange_.size() == 1) {
    selectedPointToAttack_ = enemiesInRange_[0]->GetPoint();
  } else if (autoMode == AUTO_MODE::MANUAL) {
    myOwner->MyGrid->OnEnemyCellClicked.Add(this, &FightingState::HandleOnCellClicked);
    listening_ = true;
  }
  // Out of a run he strikes from where he is; an order may have called him back between two cells.
  AbstractFighter& me = *myOwner;
  me.ToggleSnapToDesiredPosition(!me.runAttackFlag, QevGrid::GetPosition(me.GetPoint()));
  EnterDone();
}

// Only notes the point; the next OnFrame that may act uses it, and until then a later click
// replaces it.
void FightingState::HandleOnCellClicked(HexCoord point) { selectedPointToAttack_ = point; }

void FightingState::OnFrame() {
  // Manual mode counts as ready once a point is known, the other modes at once. Without
  // alreadyAttacking_ the attack would start anew in each frame of the turn.
  if (alreadyAttacking_ || interrupted_ || !MayAct(autoMode, autoMode != AUTO_MODE::MANUAL || selectedPointToAttack_))
    return;
  auto stat = [&](StatType s) { return int(myOwner->GetStatValue(s)); };
  StartAttacking(stat(StatType::ATTACK_RADIUS), stat(StatType::ATTACK_DISTANCE), stat(StatType::ATTACK_RANGE),
                 selectedPointToAttack_);
}

std::vector<AbstractFighter*> FightingState::GetEnemiesInAttackArea(int attackRadius, int attackDistance,
                                                                    HexCoord pointToAttack) const {
  // The parameters are copies, so the correction stays in here and callers keep their own numbers.
  HoldWithinLimits(attackRadius, attackDistance);
  return myOwner->MyGrid->GetEnemiesInAttackArea(attackRadius, attackDistance, pointToAttack, *myOwner);
}

void FightingState::StartAttacking(int attackRadius, int attackDistance, int attackRange,
                                   std::optional<HexCoord> pointToAttack) {
  AbstractFighter& me = *myOwner;
  // Held here as well, before the AI is asked, so that it searches with the same radius and
  // distance that the area lookup uses afterwards.
  HoldWithinLimits(attackRadius, attackDistance);
  if (!pointToAttack) {
    std::vector<AbstractFighter*> inRange;
    for (auto& e : enemiesInRange_)
      if (e) inRange.push_back(e);
    pointToAttack = me.MyAI->SelectBestPointToAttack(attackRadius, attackDistance, attackRange, inRange, true);
  }
  auto struck = GetEnemiesInAttackArea(attackRadius, attackDistance, *pointToAttack);
  ReplayClock::IncrementTickCount("AttackArea");
  // With nobody to strike the attack is given up before alreadyAttacking_ is set, and the fighter
  // goes back to selecting a target.
  if (struck.empty()) {
    Log::Warning(
        "Something is wrong with Qevgrid.GetEnemiesInAttackArea method, it can't return null, at least this method has "
        "to return one enemy equal to _mainEnemyToAttack: {0} Attacker: {1}",
        pointToAttack->ToString(), me.object->name);
    me.ResetConsumableStatPoints(StatType::ATTACK_POINTS);
    me.ChangeStateSelectingTarget();
    return;
  }
  // Must be set before the turn begins, because the blow comes only in the callback and OnFrame
  // may run until then.
  alreadyAttacking_ = true;
  // Held as Ref and captured by value: the callback outlives this call, and a target may be gone
  // or dead by the time the body faces the point.
  std::vector<Ref<AbstractFighter>> targets(struck.begin(), struck.end());
  me.FighterMovementRotation->LookAtPoint(QevGrid::GetPosition(*pointToAttack), false, [this, targets] {
    std::vector<AbstractFighter*> alive;
    for (auto& t : targets)
      if (t && !t->IsDead()) alive.push_back(t);
    // Comes before any change of state, so a turn that finishes late can't pull the fighter out of
    // a state he has entered since.
    if (!IsStillFighting() || interrupted_) return;
    if (alive.empty())
      myOwner->ChangeStateSelectingTarget();
    else
      Attack(alive);
  });
}

void FightingState::Attack(const std::vector<AbstractFighter*>& targets) {
  AbstractFighter& me = *myOwner;
  ReplayClock::IncrementTickCount("Attack");
  std::vector<AttackResultPtr> results;
  for (AbstractFighter* target : targets) {
    // Being on the ground counts like being struck from behind, whichever way the target faces.
    AttackTypes type = target->IsBack(me) || target->IsGrounded() ? AttackTypes::BACK : AttackTypes::NORMAL;
    int successes = AttackRules::RollDiceForSucceses(me, *target, type);
    // What is stored is the value that OnPreAttack gives back, so its listeners have their say
    // before the sequence sees the result.
    results.push_back(me.OnPreAttack.Raise(AttackRules::GenerateAttackResult(me, *target, successes, type)));
  }
  // The listeners above may have moved the fighter to another state; the results are then dropped
  // and no sequence starts.
  if (!IsStillFighting()) return;
  // The results lie in the order of the targets. front() needs at least one target, which the
  // callback in StartAttacking makes sure of.
  sequence_ = std::make_shared<AttackSequence>(me, std::move(results), *targets.front());
  sequence_->Start();
}

void FightingState::Exit(FSMState* nextState) {
  CommonFighterState::Exit(nextState);
  myOwner->MyGrid->OnEnemyCellClicked.Remove(this, &FightingState::HandleOnCellClicked);
  listening_ = false;
  // A push leaves the running sequence alone, and PushedState asks AttacksCoroutineRunning to
  // decide where to go afterwards. Any other next state ends it here.
  if (nextState == &myOwner->pushedState) return;
  myOwner->StopRoutines();
  if (sequence_) sequence_->End();
}

void FightingState::Interrupt(ITurnTarget* who) {
  // Stays set until the next Enter, so neither OnFrame nor a turn still under way can begin a
  // blow. PushedState also calls this method while the fighter is being pushed, when this state
  // isn't the current one.
  interrupted_ = true;
  myOwner->StopRoutines();
  if (sequence_) sequence_->Interrupt();
  CommonFighterState::Interrupt(who);
}

}  // namespace FighterStates
