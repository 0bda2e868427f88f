/*
 * Plays out a fighter's death and takes him out of the turn order. Enter counts the kill, chooses
 * the death animation from the previous state and the kind of attack, and tells the turns manager.
 * For a body thrown by a push it asks FlyOn, which may set waitingToReachWall_; the animation is
 * then left to OnFrame, which plays it once the body reaches the obstacle. For a banner, Enter
 * stops after the kill count.
 */
#include "rules/fight/states/DeathState.h"

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/Arena.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/TrapController.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/hex/HexKit.h"

namespace FighterStates {

using Die = AbstractFighter::DIE_ANIMATIONS;

DESCRIBE(DeathState) { type.Base<CommonFighterState>(); }

void DeathState::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  AbstractFighter& me = *myOwner;
  auto [killer, given] = parameters.Get<Entry>();
  if (killer) ++killer->Kills;
  if (me.m_isBanner) return;
  CombatFeedback::GladiatorKilled.Raise(me);

  FSMState* previous = fsm->GetPreviousState();
  bool staged = me.MemorableDeathReceiver != AbstractFighter::MEMORABLE_DEATHS::None;
  AttackTypes attackType = given.value_or(AttackTypes::NORMAL);
  int kind = int(Die::Front);
  waitingToReachWall_ = false;
  if (previous == &me.groundedState) {
    kind = int(Die::Ground);
  } else {
    // Without an attack type the kind stays Front and the body doesn't fly on, even out of a push.
    if (given && !staged) {
      bool thrown = previous == &me.pushedState && me.pushedState.LastAttackResult &&
                    me.pushedState.LastAttackResult->pushedCells >= 1;
      kind = thrown ? FlyOn() : int(attackType == AttackTypes::BACK ? Die::Back : Die::Front);
    }
    EnterDone();
  }
  // A staged death gets no animation from here, and for a body still in flight the kind from FlyOn
  // goes unused.
  if (!waitingToReachWall_ && !staged) SetAnimatorDie(kind);

  me.MemorableDeathReceiver = AbstractFighter::MEMORABLE_DEATHS::None;
  if (me.Fx) me.Fx->DeadFx(attackType);
  me.MyArena->TurnsManager->RemoveTurnTargetAndEndStep(&me);
}

void DeathState::SetAnimatorDie(int dieAnimation) {
  Animator& animator = *myOwner->MyAnimator;
  animator.SetInteger(myOwner->animationSelectorDeathParameter, dieAnimation);
  animator.SetBool("canDie", true);
  animator.SetTrigger("die");
}

// Thrown bodies fly on: over a cliff, or against the first thing behind them that is no ground to stand on.
int DeathState::FlyOn() {
  AbstractFighter& me = *myOwner;
  QevGrid& grid = *me.MyGrid;
  HexCoord at = HexCoord::AtPosition(me.object->Position());
  HexCoord behind = at - QevGrid::GetHexForwardDirection(me.object->LocalEuler().y, 0);
  // The way starts at the cell the fighter counts as standing on and ends one cell behind the
  // place where his body is now.
  std::vector<HexCoord> way = {me.GetPoint()};
  for (HexCoord c : HexKit::Line(me.GetPoint(), behind, true)) way.push_back(c);
  way.push_back(behind);
  int kind = int(Die::Pushed);
  for (HexCoord c : way) {
    QevGridCell* cell = grid.GetCell(c);
    if (!cell) break;
    // A cliff doesn't stop the walk. Over ground, cliff and wall the kind becomes Cliff, but the
    // wall then sets waitingToReachWall_, and OnFrame picks the animation instead.
    if (cell->celltype == CellTypes::CLIFF) {
      if (me.Shadow) me.Shadow->Toggle(false);
      kind = int(Die::Cliff);
      continue;
    }
    if (cell->CanStay) continue;
    waitingToReachWall_ = true;
    vec3 target = cell->Position();
    if (cell->endsJustInTheBorder || cell->IsATrap())
      target += me.object->Forward() * (AbstractFighter::SNAP_OFFSET_WHEN_WALL_BORDER * 0.5f);
    if (cell->AssignedTrap) cell->AssignedTrap->StopAndHideTrap(false);
    me.ToggleSnapToDesiredPosition(true, target);
    break;
  }
  return kind;
}

void DeathState::OnFrame() {
  if (!waitingToReachWall_) return;
  AbstractFighter& me = *myOwner;
  if (glm::distance(me.object->Position(), me.desiredFixedPosition) < 0.2f) {
    me.ToggleSnapToDesiredPosition(false);
    int drawn = CombatRandom::Range(AbstractFighter::seedID, 0, 2, "AbstractFighter::Update");
    SetAnimatorDie(int(drawn == 1 ? Die::Spikes : Die::Wall));
    waitingToReachWall_ = false;
  } else if (!me.IsSnapping()) {
    // With the snap off, nothing here would bring the body to its target, so waiting on could
    // leave the death animation unplayed.
    Log::Error(
        "[ERROR] snapToDesiredFixedPosition is set to off when waiting for a death push. This shouldn't happen. "
        "Killing "
        "fighter now");
    waitingToReachWall_ = false;
    SetAnimatorDie(int(Die::Front));
  }
}

}  // namespace FighterStates
