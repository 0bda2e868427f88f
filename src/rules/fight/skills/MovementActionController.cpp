/*
 * Moves a fighter over the hexagonal grid in one of three ways: along a found path cell by cell,
 * across an enemy's cell in one sweep, or straight to a point. An action is initialised, then
 * started, then stepped, and its steps do nothing until IsWalking sees the walking clip, so that
 * the body doesn't slide before the legs move. The path walk pays for each node as it gets there
 * and shifts its reservations along, while the sweep pays once at its start. EndAction and
 * Interrupt both put the animator back, and in the two actions that reserve cells they give these
 * up as well.
 */
#include "rules/fight/skills/MovementActionController.h"

#include "rules/fight/Arena.h"
#include "rules/fight/ReplayClock.h"

namespace {
// Being squares, 0.1 means about 0.32 units from the cell's centre and 1.45 about 1.2 units, so a
// jump attack ends the walk well before the centre.
constexpr float DEFAULT_TARGET_UMBRAL = 0.1f;  // squared distances at which a step counts as done
constexpr float ATTACK_WITH_JUMP_UMBRAL = 1.45f;
constexpr float TURN_SPEED = 400;  // degrees a second
constexpr int MOVE_THROUGH_COST = 3;

float SquaredDistance(vec3 a, vec3 b) {
  vec3 d = a - b;
  return glm::dot(d, d);
}
// Two equal points give no direction to look along, so the body then keeps its rotation.
void TurnTo(Object& body, vec3 from, vec3 point, float degrees) {
  if (point != from) body.SetRotation(RotateTowards(body.Rotation(), LookAlong(point - from), degrees));
}
void EaseTo(Animator& animator, const char* name, float to, float step) { animator.SetFloat(name, to, 0.3f, step); }
}  // namespace

DESCRIBE(MovementActionController) {
  type.Base<ActionController>();
  FIELDS(animatorMoveBoolName, dodgeTriggerName, movementSpeed, maxDodges, dodgeSpeedModifier);
}
DESCRIBE(MoveThroughActionController) {
  type.Base<ActionController>();
  FIELDS(animatorMoveBoolName, totalTime, traslationCurve, withHit);
}
DESCRIBE(ForceMoveActionController) {
  type.Base<ActionController>();
  FIELDS(animatorMoveBoolName, movementSpeed);
}

// The state being blended to counts as well as the current one, so the body sets off during the
// blend into the walk and not after it.
bool IsWalking(const AbstractFighter& fighter) {
  const Animator& animator = *fighter.MyAnimator;
  return animator.Current().tag == "MovementTag" || animator.Next().tag == "MovementTag";
}

// Just the wanted cell is fixed here. The path is sought when the action starts, from where the
// fighter stands by then.
void MovementActionController::InitializeAction(std::shared_ptr<SerializableAction> action, int level,
                                                AbstractFighter& executer, AbstractFighter* target,
                                                vec3 targetPosition) {
  ActionController::InitializeAction(std::move(action), level, executer, target, targetPosition);
  TargetHextPoint = HexCoord::AtPosition(targetPosition);
}

void MovementActionController::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  AbstractFighter& me = *Executer;
  auto* settings = dynamic_cast<SerializableMovementAction*>(Action.get());
  currentPathPoint_ = nextPoint_ = previousPoint_ = me.GetPoint();
  // Entering cells near enemies costs the fighter's own stat only when the action asks for it and
  // he isn't fleeing; otherwise the cost is 1. ConsumePoints charges with the same value, so the
  // search and the payment agree.
  nearEnemyMovementCost_ = settings && settings->affectedByEnemyRange && !context.flees
                               ? int(me.GetStatValue(StatType::NEAR_ENEMY_MOVEMENT_COST))
                               : 1;
  QevGrid::PathRules rules{.costOfMovingInEnemyArea = nearEnemyMovementCost_, .limitPathToCandidatePoints = true};
  if (auto path = me.MyGrid->GetAStarPath(me, me.GetPoint(), TargetHextPoint, me.IsPlayer(), rules)) path_ = *path;
  // No path and an empty path both end up here. The target goes back to the fighter's own cell
  // before EndAction, because CancelReserve goes over the target too.
  if (path_.empty()) {
    TargetHextPoint = me.GetPoint();
    ThereIsPath = false;
    me.ResetConsumableStatPoints(StatType::MOVEMENT_POINTS);
    EndAction();
    return;
  }
  // The last node found is the target from now on, even if it isn't the cell that was asked for.
  TargetHextPoint = path_.back().Location;
  nextPoint_ = path_[0].Location;
  // ToggleMove sets the animation selector to 0, so it has to come before CheckDodgeMovement,
  // which may put a dodge clip there.
  ToggleMove(true);
  CheckDodgeMovement(nextPoint_);
  ReserveCells();
}

void MovementActionController::StepAction() {
  AbstractFighter& me = *Executer;
  me.MyAnimator->SetBool(animatorMoveBoolName, true);  // a turn that ends now has taken it away
  // The wait is left once and not entered again, so a clip without the movement tag can't halt the
  // walk later on.
  if (waitingMoving_) waitingMoving_ = !IsWalking(me);
  if (waitingMoving_) return;
  nextPoint_ = Node() ? Node()->Location : currentPathPoint_;
  vec3 target = QevGrid::GetPosition(nextPoint_), from = me.object->Position();
  // A dodge lasts until StepDone clears the flag. Without this test the trigger could be set again
  // on every step of it, using up the dodges.
  if (!dodging_) CheckDodgeMovement(nextPoint_);
  // The speed follows the clip, so that the feet don't slide: root motion of 3 units a second
  // gives 3.6 with the default movementSpeed and 2.4 in a dodge.
  float speed = glm::length(me.MyAnimator->RootVelocity()) * (dodging_ ? dodgeSpeedModifier : movementSpeed);
  EaseTo(*me.MyAnimator, "movementForward", 1, Step());
  // In a dodge he keeps his eyes on the selected enemy while the body moves to the side or back.
  vec3 look = dodging_ && me.GetSelectedEnemy() ? me.GetSelectedEnemy()->object->Position() : target;
  me.object->SetPosition(MoveTowards(from, target, speed * Step()));
  TurnTo(*me.object, from, look, TURN_SPEED * Step());

  float limit = DEFAULT_TARGET_UMBRAL;
  auto* settings = dynamic_cast<SerializableMovementAction*>(Action.get());
  // A running attack needs two nodes behind him, no dodge on the way and the last node ahead: with
  // a path of three nodes it begins at index 2.
  if (settings && settings->jumpAttack && pathIndex_ >= 2 && pathIndex_ + 1 == path_.size() && dodgeCounter_ == 0) {
    me.runAttackFlag = true;
    limit = ATTACK_WITH_JUMP_UMBRAL;
  }
  // The distance is taken from where he stood before this step's move, so a node that he reaches
  // now is counted on the next step.
  if (SquaredDistance(from, target) < limit) StepDone();
  // This tick marks the crossing of a cell's border, whereas PathNode in StepDone marks the
  // arrival near its centre.
  if (me.GetPoint() != previousPoint_) {
    ReplayClock::IncrementTickCount("WalkedCell");
    previousPoint_ = me.GetPoint();
  }
}

void MovementActionController::StepDone() {
  // The order matters. ConsumePoints needs the old current point and index to know which step it
  // charges, and CancelReserve frees the cells that the points name at that moment, so both come
  // before the points move on.
  EnoughtMovementPoints = ConsumePoints();
  CancelReserve();
  currentPathPoint_ = nextPoint_;
  ++pathIndex_;
  if (Node()) nextPoint_ = Node()->Location;
  // Whoever was pushed onto his way stands there now: he chooses another one with the points that are left.
  QevGridCell* next = Executer->MyGrid->GetCell(nextPoint_);
  // The result is joined to that of ConsumePoints, so a free cell ahead can't make up for spent
  // points. After the last node the next point is the cell just reached.
  EnoughtMovementPoints &= next && next->IsAccessible(Executer);
  ReserveCells();
  ReplayClock::IncrementTickCount("PathNode");
  ThereIsPath = Node();
  dodging_ = false;
  if (!EnoughtMovementPoints || !ThereIsPath) EndAction();
}

// Tells whether the walk may go on after the current node is paid for. An action that doesn't
// consume points walks for free.
bool MovementActionController::ConsumePoints() {
  if (!Node()) return false;
  auto* settings = dynamic_cast<SerializableMovementAction*>(Action.get());
  if (!settings || !settings->consumeMovementPoints) return true;
  AbstractFighter& me = *Executer;
  // The step is charged by where it comes from.
  HexPathNode from{currentPathPoint_, 0, 0};
  int cost = int(me.MyGrid->GetCellCost(nearEnemyMovementCost_, from, nextPoint_, me, 99));
  // A step costs at least one point, even where the grid gives a cost of 0.
  return me.ModifyConsumableStatPoints(StatType::MOVEMENT_POINTS, -std::max(1, cost)) > 0;
}

void MovementActionController::CheckDodgeMovement(HexCoord next) {
  AbstractFighter& me = *Executer;
  AbstractFighter* enemy = me.GetSelectedEnemy();
  // Only a step taken from right beside the selected enemy can be a dodge, and with the default
  // maxDodges the first one uses up the allowance.
  if (!enemy || HexCoord::Distance(enemy->GetPoint(), me.GetPoint()) != 1 || dodgeCounter_ >= maxDodges) return;
  using Move = AbstractFighter::MOVE_ANIMATIONS;
  // The angles are relative to where the body faces. Straight ahead is missing from the list, so a
  // step forwards remains an ordinary walk.
  constexpr std::pair<float, Move> directions[] = {{60, Move::DodgeRight},
                                                   {120, Move::DodgeRight},
                                                   {-60, Move::DodgeLeft},
                                                   {-120, Move::DodgeLeft},
                                                   {-180, Move::DodgeBack}};
  for (auto [angle, clip] : directions) {
    if (QevGrid::GetHexForwardPoint(*me.object, me.GetPoint(), angle, 1) != next) continue;
    dodging_ = true;
    me.MyAnimator->SetInteger(animationSelectorParameter, int(clip));
    me.MyAnimator->SetTrigger(dodgeTriggerName);
    ++dodgeCounter_;
    return;
  }
}

void MovementActionController::ReserveCells() {
  // The points may coincide, as on the last node, where the next one is also the target. A cell
  // that somebody has already reserved is left as it is.
  for (HexCoord c : {currentPathPoint_, nextPoint_, TargetHextPoint}) {
    QevGridCell* cell = Executer->MyGrid->GetCell(c);
    if (cell && !cell->WhoHasReserved()) cell->Reserve(*Executer);
  }
}
void MovementActionController::CancelReserve() {
  for (HexCoord c : {currentPathPoint_, nextPoint_, TargetHextPoint})
    if (QevGridCell* cell = Executer->MyGrid->GetCell(c)) cell->CancelReserve(*Executer);
}

void MovementActionController::ToggleMove(bool on) {
  Animator& animator = *Executer->MyAnimator;
  animator.SetBool(animatorMoveBoolName, on);
  if (on) {
    animator.SetInteger(animationSelectorParameter, 0);
    return;
  }
  // A trigger that the animator hasn't used yet is dropped, so that no dodge begins after the walk
  // has ended.
  animator.ResetTrigger(dodgeTriggerName);
  EaseTo(animator, "movementForward", 0, Step());
  EaseTo(animator, "movementSide", 0, Step());
}

void MovementActionController::Interrupt() {
  ActionController::Interrupt();
  if (!AlreadyStarted) return;
  AbstractFighter& me = *Executer;
  // He has crossed into the next cell without getting near its centre, so StepDone hasn't charged
  // for it yet. If the two points are equal, there is no step left to pay.
  if (nextPoint_ == me.GetPoint() && currentPathPoint_ != nextPoint_) ConsumePoints();
  me.ToggleSnapToDesiredPosition(true, QevGrid::GetPosition(me.GetPoint()));
  ToggleMove(false);
  CancelReserve();
}

void MovementActionController::EndAction() {
  if (!hasFinished_) {
    ToggleMove(false);
    CancelReserve();
  }
  ActionController::EndAction();
}

void MoveThroughActionController::InitializeAction(std::shared_ptr<SerializableAction> action, int level,
                                                   AbstractFighter& executer, AbstractFighter* target,
                                                   vec3 targetPosition) {
  ActionController::InitializeAction(std::move(action), level, executer, target, targetPosition);
  targetPoint_ = HexCoord::AtPosition(targetPosition);
  // He must face the enemy before the rotation is read: the half turn built on it then leaves him
  // looking back at the enemy from the far side.
  executer.FighterMovementRotation->LookAtPoint(Target->object->Position(), true);
  originalRotation_ = executer.object->Rotation();
  targetRotation_ = glm::angleAxis(glm::radians(180.0f), vec3(0, 1, 0)) * originalRotation_;
}

void MoveThroughActionController::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  AbstractFighter &me = *Executer, &enemy = *Target;
  // A blow received on the way goes straight to Interrupt, without asking CanBeInterrupted. Both
  // ways of ending remove this handler.
  me.OnAttackReceived.Add(this, &MoveThroughActionController::OnHit);
  originalPoint_ = previousPoint_ = me.GetPoint();
  // Nobody else leaps there meanwhile, nor to where he goes back when he is stopped over the enemy.
  kept_ = {me.MyGrid->GetCell(targetPoint_), me.MyGrid->GetCell(originalPoint_)};
  for (QevGridCell* cell : kept_)
    if (!cell->WhoHasReserved()) cell->Reserve(me);
  ToggleMove(true);
  me.AvoidTraps = true;
  if (withHit) {
    me.AnimationNotifier->RegistreHitCallback(*this, [this] {
      if (Executer->Fx) Executer->Fx->OnHitBlocked(true);
      if (Target && !Target->IsDead()) Target->ChangeStatusToGround();
    });
    // Once the enemy is down, enemyHitGround_ lets CanBeInterrupted agree again. Without withHit
    // it stays false for the whole sweep.
    enemy.AnimationNotifier->RegistreHitGroundCallback(*this, [this] {
      enemyHitGround_ = true;
      if (Target && Target->Fx) Target->Fx->OnFallOrJump(false);
    });
  }
  // The full cost is taken at the start, and an interrupted sweep gives nothing back here.
  me.ModifyConsumableStatPoints(StatType::MOVEMENT_POINTS, -MOVE_THROUGH_COST);
}

void MoveThroughActionController::StepAction() {
  AbstractFighter& me = *Executer;
  if (waitingMoving_) waitingMoving_ = !IsWalking(me);
  if (waitingMoving_) return;
  // Time runs from 0 to 1 whatever the length: a step of 0.02 seconds adds 0.02 when totalTime is
  // 1 and 0.01 when it is 2.
  time_ += Step() / totalTime;
  float c = traslationCurve.keys.empty() ? time_ : traslationCurve.At(time_);
  vec3 from = QevGrid::GetPosition(originalPoint_), to = QevGrid::GetPosition(targetPoint_);
  // The curve may leave the range from 0 to 1; the clamp keeps him between the two cells.
  me.object->SetPosition(from + (to - from) * std::clamp(c, 0.0f, 1.0f));
  me.object->SetRotation(glm::slerp(originalRotation_, targetRotation_, std::clamp(c, 0.0f, 1.0f)));
  if (me.GetPoint() != previousPoint_) {
    previousPoint_ = me.GetPoint();
    ReplayClock::IncrementTickCount("PassedCell");
  }
  // The sweep ends 0.2 seconds early, at 0.8 of the way in time when totalTime is 1 and at 0.9
  // when it is 2. ToggleMove then puts him on the target cell's centre.
  if (time_ * totalTime >= totalTime - 0.2f) EndAction();
}

bool MoveThroughActionController::CanBeInterrupted() const {
  // Between leaving his cell and the enemy's fall he may be right over the enemy, where he can't
  // stop.
  return Executer->GetPoint() == originalPoint_ || enemyHitGround_;
}

void MoveThroughActionController::ToggleMove(bool on) {
  AbstractFighter& me = *Executer;
  me.MyAnimator->SetBool(animatorMoveBoolName, on);
  if (on) {
    me.MyAnimator->SetInteger(animationSelectorParameter, int(AbstractFighter::MOVE_ANIMATIONS::MoveThrough));
    return;
  }
  // Switching off also places him, so whoever calls this must first set targetPoint_ to the cell
  // where he is to end up.
  me.object->SetPosition(QevGrid::GetPosition(targetPoint_));
  me.desiredFixedPosition = me.object->Position();  // a rest or a skill may end his run, and he would glide back
  if (Target) me.FighterMovementRotation->LookAtPoint(Target->object->Position(), true);
}

void MoveThroughActionController::Interrupt() {
  AbstractFighter& me = *Executer;
  if (AlreadyStarted && !hasFinished_) {
    me.AnimationNotifier->RemoveHitCallbacks();
    if (Target) Target->AnimationNotifier->RemoveHitGroundCallbacks();
    QevGridCell* cell = me.MyGrid->GetCell(me.GetPoint());
    targetPoint_ = me.GetPoint();
    // He stops where he is if he may stand there. Otherwise he goes back to his first cell, which
    // was reserved for this, and the reservations are given up only after he has been placed.
    if (!cell || !cell->IsAccessible(&me)) {
      me.MyAnimator->Play("DodgeBack");
      targetPoint_ = originalPoint_;
    }
    ToggleMove(false);
    for (QevGridCell* cell : kept_) cell->CancelReserve(me);
    me.OnAttackReceived.Remove(this, &MoveThroughActionController::OnHit);
    me.AvoidTraps = false;
  }
  ActionController::Interrupt();
}

void MoveThroughActionController::EndAction() {
  if (!hasFinished_) {
    if (Executer->GetPoint() == originalPoint_) targetPoint_ = originalPoint_;  // called away before he has run
    Executer->OnAttackReceived.Remove(this, &MoveThroughActionController::OnHit);
    ToggleMove(false);
    for (QevGridCell* cell : kept_) cell->CancelReserve(*Executer);
  }
  Executer->AvoidTraps = false;
  ActionController::EndAction();
}

void ForceMoveActionController::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  vec3 way = TargetPosition - Executer->object->Position();
  float distance = glm::length(way);
  // The way is chosen once, at the start. A distance of 0 is left out because the division below
  // would fail.
  if (distance > 0 && distance < UMBRAL_TO_WALK_BACKWARDS) {
    float p = glm::dot(Executer->object->Forward(), way / distance);
    // p is the cosine of the angle between his facing and the way, so he walks backwards below
    // -0.7, when the point is more than about 134 degrees off: -0.8 does it, -0.6 doesn't.
    walkForwards_ = !(p < 0 && 1 - std::abs(p) < 0.3f);
  }
  ToggleMove(true);
}

void ForceMoveActionController::StepAction() {
  AbstractFighter& me = *Executer;
  me.MyAnimator->SetBool(animatorMoveBoolName, true);
  if (waitingMoving_) waitingMoving_ = !IsWalking(me);
  if (waitingMoving_) return;
  // The sign serves twice: it plays the walk backwards and turns the look away from the target, so
  // that his back leads.
  float s = walkForwards_ ? 1 : -1;
  EaseTo(*me.MyAnimator, "movementForward", s, Step());
  vec3 from = me.object->Position(), way = TargetPosition - from;
  me.object->SetPosition(MoveTowards(from, TargetPosition, movementSpeed * Step()));
  // Each step takes a share of the turn that is left: 0.4 of it in 0.02 seconds, and all of it
  // from 0.05 seconds up.
  if (way != vec3(0))
    me.object->SetRotation(glm::slerp(me.object->Rotation(), LookAlong(s * way), std::min(1.0f, Step() * 20)));
  if (glm::dot(way, way) < DEFAULT_TARGET_UMBRAL) EndAction();
}

void ForceMoveActionController::ToggleMove(bool on) {
  Animator& animator = *Executer->MyAnimator;
  animator.SetBool(animatorMoveBoolName, on);
  if (on) {
    animator.SetInteger(animationSelectorParameter, 0);
    return;
  }
  EaseTo(animator, "movementForward", 0, Step());
  EaseTo(animator, "movementSide", 0, Step());
}
void ForceMoveActionController::Interrupt() {
  ActionController::Interrupt();
  ToggleMove(false);
}
void ForceMoveActionController::EndAction() {
  ToggleMove(false);
  if (!hasFinished_) ActionController::EndAction();
}
