/*
 * Flies a pushed fighter to the cell where he comes to rest, one leg at a time. Enter works out
 * the end cell, reserves it and starts the first leg; OnFrame moves the body along a curve and
 * calls CellChanged when it crosses into another cell. Traps, walls and occupied cells can start a
 * new leg through Bounce or Arrived, and a cliff kills. StartLeg and MoveReservation belong
 * together: the first sets where the body flies, the second keeps the cell there for him.
 */
#include "rules/fight/states/PushedState.h"

#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/CombatSettings.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/TrapController.h"

namespace FighterStates {

DESCRIBE(PushedState) { type.Base<CommonFighterState>(); }

void PushedState::Enter(const FSMParameters& parameters) {
  CommonFighterState::Enter(parameters);
  AbstractFighter& me = *myOwner;
  auto entry = parameters.Get<Entry>();
  LastAttackResult = entry.attackResult;
  if (!LastAttackResult) {
    Log::Error("[ERROR] attackResult key needed in this hashtable");
    ChangeState();
    return;
  }
  AttackResult& hit = *LastAttackResult;
  pushAngle_ = entry.pushAngle;
  // A counter whose attacker and target share one hex point pushes a cell further: 1 becomes 2.
  int length =
      hit.pushedCells + (hit.attackType == AttackTypes::COUNTER && hit.targetHexPoint == hit.attackerHexpoint ? 1 : 0);
  // Remembered before he is turned to the attacker, because a push that moves him nowhere gives
  // the old rotation back.
  quat rotation = me.object->Rotation();
  if (!entry.avoidRotation) me.FighterMovementRotation->LookAtPoint(hit.attacker->object->Position(), true);
  HexCoord end = entry.targetCell ? *entry.targetCell
                                  : me.MyGrid->GetValidTargetPointInStraightOrPerpendicularLine(
                                        hit.target->GetPoint(), *hit.attacker, hit.targetHexPoint, length, pushAngle_);
  // The result now holds the distance really flown: if 3 cells were asked for and the end lies 1
  // cell away, it becomes 1. Whoever shares the result sees this number.
  hit.pushedCells = HexCoord::Distance(me.GetPoint(), end);
  if (hit.pushedCells == 0) me.object->SetRotation(rotation);
  // Forgets the cell of an earlier push, so that MoveReservation doesn't cancel anything for it.
  targetCell_ = nullptr;
  MoveReservation(me.MyGrid->GetCell(end));
  vec3 target = QevGrid::GetPosition(end);
  if (targetCell_ && targetCell_->endsJustInTheBorder)
    target += me.object->Forward() * (AbstractFighter::SNAP_OFFSET_WHEN_WALL_BORDER * 0.5f);
  // Without this the first frame would compare with the cell of an earlier push and report a
  // change that never happened.
  currentPoint_ = me.GetPoint();
  me.ToggleSnapToDesiredPosition(false);
  if (me.Fx) me.Fx->TogglePushed(true);
  StartLeg(target);
  usesDodgeCurve_ = hasBounced_ = false;
  if (hit.pushedCells > 0 && !me.IsPlayer()) CombatFeedback::CombatAction.Raise(CombatFeedback::Quest::Push);
  EnterDone();
}

// Starts from where the body is now, which may be between two cells, and sets the curve back to
// its beginning.
void PushedState::StartLeg(vec3 target) {
  targetPosition_ = target;
  legStart_ = myOwner->object->Position();
  pushedTime_ = 0;
  usesDodgeCurve_ = myOwner->DodgeTrap();
}

// Frees the former cell before it takes the new one, so he holds one at most through this state.
// Null only frees.
void PushedState::MoveReservation(QevGridCell* to) {
  if (targetCell_) targetCell_->CancelReserve(*myOwner);
  targetCell_ = to;
  if (to && to->WhoHasReserved() != myOwner) to->Reserve(*myOwner);
}

void PushedState::OnFrame() {
  AbstractFighter& me = *myOwner;
  pushedTime_ += me.Step();
  const Curve& curve = usesDodgeCurve_ ? me.pushWithDodgeCurve : me.pushCurve;
  // The share of the leg covered so far: at 0.25 a leg of 4 units has brought him 1 unit along. A
  // curve without keys puts him at the end at once.
  float t = curve.keys.empty() ? 1 : std::clamp(curve.At(pushedTime_), 0.0f, 1.0f);
  me.object->SetPosition(legStart_ + (targetPosition_ - legStart_) * t);
  if (HexCoord now = me.GetPoint(); now != currentPoint_) {
    // currentPoint_ already holds the new cell when CellChanged runs, which gets the old one as
    // the place to bounce back to.
    CellChanged(std::exchange(currentPoint_, now));
    ReplayClock::IncrementTickCount("PushedCell");
    if (fsm->GetCurrentState() != this) return;  // it fell
  }
  vec3 left = me.object->Position() - targetPosition_;
  // The squared distance is compared, so he counts as arrived from about 0.32 units away.
  if (glm::dot(left, left) < 0.1f) Arrived();
}

void PushedState::CellChanged(HexCoord previous) {
  AbstractFighter& me = *myOwner;
  QevGridCell* cell = me.MyGrid->GetCell(currentPoint_);
  if (!cell) return Bounce(previous);  // outside lies the arena's wall
  switch (cell->celltype) {
    case CellTypes::NORMAL:
    case CellTypes::TRAP_STAY:
    case CellTypes::TRAP_SKILL:
      // After a bounce he may fly over cells that others occupy.
      if (!hasBounced_ && !cell->IsAccessible(&me)) Bounce(previous);
      break;
    case CellTypes::TRAP_CANT_STAY:
      if (TrapController* trap = cell->AssignedTrap)
        me.ApplyTrapDamage(trap->GetDamage(), trap->damageCondition ? &*trap->damageCondition : nullptr, false,
                           AttackTypes::TRAP, cell->celltype);
      Bounce(previous);
      break;
    case CellTypes::CLIFF:
      Fall();
      break;
    default:
      break;
  }
}

void PushedState::Fall() {
  myOwner->ApplyDamage(
      {.type = AttackTypes::CLIFF, .damage = myOwner->MyLifeModule->GetMaxLife(), .playHitAnimation = false});
}

// Once: between two who stand in his way he would fly to and fro.
void PushedState::Bounce(HexCoord previousPoint) {
  hasBounced_ = true;
  QevGrid& grid = *myOwner->MyGrid;
  // The cell where the present leg began serves as the direction or fallback for the grid's
  // search, so it must be read before StartLeg overwrites legStart_.
  HexCoord back = grid.GetRestingPoint(*myOwner, previousPoint, HexCoord::AtPosition(legStart_));
  MoveReservation(grid.GetCell(back));
  StartLeg(QevGrid::GetPosition(back));
}

// What a push ends on may hurt and send the body on, a cell the way it faces.
void PushedState::Arrived() {
  AbstractFighter& me = *myOwner;
  QevGridCell* cell = targetCell_;
  if (!cell || cell->CanStay) return ChangeState();
  // Depends on the way the body faces and on the angle of the push, not on the line that it flew.
  HexCoord next = QevGrid::GetHexForwardPoint(*me.object, cell->hexCoord, pushAngle_, 1);
  if (!me.MyGrid->TakesIn(me, next)) next = me.MyGrid->GetRestingPoint(me, cell->hexCoord, next);
  // The new leg is set before the damage, so a fighter who survives a wall is already on his way
  // off it.
  StartLeg(QevGrid::GetPosition(next));
  if (cell->celltype == CellTypes::CLIFF) {
    Fall();
  } else if (cell->celltype == CellTypes::WALL && LastAttackResult->attacker) {
    float damage = me.CalculateDamage(*LastAttackResult->attacker, AttackTypes::WALL, false,
                                      CombatSettings::Get().damagePercentBecauseHitOnWall);
    me.ApplyTrapDamage(damage, nullptr, false, AttackTypes::WALL, CellTypes::WALL);
  }
  if (fsm->GetCurrentState() != this) return;  // that killed it
  if (QevGridCell* goal = me.MyGrid->GetCell(next)) MoveReservation(goal);
  // Where even the next cell won't take him in, the push ends here instead of flying on.
  if (!me.MyGrid->TakesIn(me, next)) ChangeState();
}

void PushedState::ChangeState() {
  AbstractFighter& me = *myOwner;
  // While his own attack sequence still runs, as after a counter in his turn, he goes to idle;
  // selecting a target would open a new choice in the middle of it.
  if (me.IsMyTurn() && !me.fightingState.AttacksCoroutineRunning())
    me.ChangeStateSelectingTarget();
  else
    me.ChangeStateToIdle();
}

void PushedState::Exit(FSMState* nextState) {
  CommonFighterState::Exit(nextState);
  // The fixed position becomes the cell he is really in, which after a push cut short needn't be
  // the one reserved.
  myOwner->desiredFixedPosition = QevGrid::GetPosition(myOwner->GetPoint());
  MoveReservation(nullptr);
  if (myOwner->Fx) myOwner->Fx->TogglePushed(false);
}

void PushedState::Interrupt(ITurnTarget* who) {
  CommonFighterState::Interrupt(who);
  // FightingState leaves its sequence running when a push interrupts it, so the interruption has
  // to be passed on from here.
  if (myOwner->IsMyTurn() && myOwner->fightingState.AttacksCoroutineRunning()) myOwner->fightingState.Interrupt(who);
}

}  // namespace FighterStates
