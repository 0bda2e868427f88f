/*
 * Runs a fighter along a straight line and, in the derived classes, finishes with a blow or a
 * shove. FindEnds works out the possible end cells without changing anything; the check before use
 * and the start both rely on it, and the start then draws one. From there the clip leads: its
 * movement start opens the run, its curve places the fighter, and its hit calls HitAction, which
 * switches to the second leg. goToCord and returnToPosition tell StepAction which leg is on, and
 * with neither set it moves nothing. EndAction gives back the reserved cell and the listeners.
 */
#include "rules/fight/skills/DashAction.h"

#include "engine/base/log.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/hex/HexKit.h"
#include "rules/fight/hex/HexSearch.h"
#include "rules/fight/skills/JumpBaseAction.h"

DESCRIBE(DashAction) {
  type.Base<ActionController>();
  FIELDS(minDistanceForDisplacement, requireEnemyTarget, goThroughEnemies, CanInterrupted,
         endActionWhenReturnToPosition, m_teleportAction);
}
DESCRIBE(DashActionWithAttack) { type.Base<DashAction>(); }
DESCRIBE(DashActionWithPush) {
  type.Base<DashAction>();
  FIELDS(chargeAction, damageMultiplier);
}

// Tries the whole line first and falls back on the first obstacle only when the line is not open.
// An empty list of points means refusal. A dash to a free cell has no fallback: its only candidate
// is the aimed cell itself.
DashAction::Ends DashAction::FindEnds(const AbstractFighter& executer, AbstractFighter* targetEnemy,
                                      vec3 targetPosition) const {
  QevGrid& grid = *executer.MyGrid;
  bool enemies = !executer.IsPlayer();
  HexCoord from = executer.GetPoint(), aimed = HexCoord::AtPosition(targetPosition);
  if (!grid.IsInsideGrid(aimed)) return {};
  AbstractFighter* onAimed = grid.GetCell(aimed)->GetFighterIfAny(enemies, nullptr, false);
  if (!requireEnemyTarget && (onAimed || aimed == from)) return {};

  // Gives the enemy that stops the run in this cell, or null. With goThroughEnemies set, an enemy
  // stops it only if its push multiplier is 0.
  auto blocker = [&](const QevGridCell& cell) -> AbstractFighter* {
    AbstractFighter* enemy = cell.GetFighterIfAny(enemies, nullptr, false);
    return enemy && goThroughEnemies && enemy->GetStatValue(StatType::PUSH_MULTIPLIER) != 0 ? nullptr : enemy;
  };
  auto closed = [&](const QevGridCell* cell) {
    return !cell || cell->IsATrap() || !cell->CanStay || cell->OccupiedBy(!enemies, &executer);
  };
  std::vector<HexCoord> line = HexKit::Line(from, aimed, true);
  line.push_back(aimed);
  HexSearch search;
  // The search may use only cells of the line, so it tests whether the line is open and never
  // finds a detour. The enemy on the aimed cell counts as passable, or no path could ever reach
  // it.
  auto path = search.Path(
      from, aimed,
      [&](const HexPathNode&, HexCoord to) -> uint32_t {
        const QevGridCell* cell = grid.GetCell(to);
        if (closed(cell) || std::find(line.begin(), line.end(), to) == line.end()) return 0;
        AbstractFighter* enemy = blocker(*cell);
        return !enemy || enemy == onAimed;
      },
      true);

  std::vector<HexCoord> candidates;
  AbstractFighter* target = targetEnemy;
  if (path) {
    auto onPath = [&](HexCoord c) {
      return std::any_of(path->begin(), path->end(), [&](auto& node) { return node.Location == c; });
    };
    // The line ends with the aimed cell, so a size of 1 means nothing lies between and the fighter
    // strikes from where it stands. With three cells, indices 1 and 0 are the candidates, the
    // nearer one first.
    size_t n = line.size();
    if (!requireEnemyTarget)
      candidates = {aimed};
    else if (n == 1)
      candidates = {from};
    else if (n == 2)
      candidates = {line[0]};
    else
      for (HexCoord c : {line[n - 2], line[n - 3]})
        if (onPath(c)) candidates.push_back(c);
  } else {
    // The first enemy in the way is struck instead, from the last cells before it.
    target = nullptr;
    // If the obstacle is a closed cell and not an enemy, target stays null and an attacking dash
    // is refused below. Stopping at index 1 leaves only index 0 as a candidate; stopping at index
    // 0 leaves the fighter's own cell.
    auto stop = std::find_if(line.begin(), line.end(), [&](HexCoord c) {
      const QevGridCell* cell = grid.GetCell(c);
      return closed(cell) || blocker(*cell);
    });
    if (stop != line.end() && grid.GetCell(*stop)) target = blocker(*grid.GetCell(*stop));
    if (requireEnemyTarget && stop == line.begin()) candidates = {from};
    for (int back = 1; requireEnemyTarget && back <= 2 && stop - line.begin() >= back; ++back)
      candidates.push_back(*(stop - back));
  }
  // Both branches may offer a cell two steps short of the enemy. Only direct neighbours of the
  // final target remain, since the blow is later tested with IsBeside.
  if (requireEnemyTarget) {
    if (!target || target->IsPlayer() == executer.IsPlayer()) return {};
    std::erase_if(candidates, [&](HexCoord c) { return HexCoord::Distance(c, target->GetPoint()) != 1; });
  }
  std::erase_if(candidates, [&](HexCoord c) {  // somebody is being shoved there
    const AbstractFighter* reserved = grid.GetCell(c)->WhoHasReserved();
    return reserved && reserved != &executer;
  });
  return {candidates, target};
}

// The draw is made even for a single cell, but not when there is none. Calling this just to look
// would therefore use up a draw; FindEnds is there for that.
std::optional<DashAction::Goal> DashAction::GetValidAttackPosition(AbstractFighter& executer,
                                                                   AbstractFighter* targetEnemy,
                                                                   vec3 targetPosition) const {
  auto [points, target] = FindEnds(executer, targetEnemy, targetPosition);
  if (points.empty()) return std::nullopt;
  return Goal{points[CombatRandom::Range(SEED_ID, 0, int(points.size()), "[DashAction] Point")], target};
}

// Without a template the zero vector comes back together with an error text, so the text and not
// the position tells of the failure.
vec3 DashAction::GetAISkillPositionForFloorSkills(const ConsideredUse& use, std::string& error) const {
  auto* teleport = Assets::Template<TeleportAction>(m_teleportAction);
  if (teleport) return teleport->GetAISkillPositionForFloorSkills(use, error);
  error = "No valid position";
  return vec3(0);
}

// Without a draw: what is refused leaves no trace in a record.
std::string DashAction::DoErrorsCheckBeforeApply() {
  return FindEnds(*Executer, Target, TargetPosition).points.empty() ? NO_POSITION_FOUND_ERROR : "";
}

void DashAction::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  AbstractFighter& me = *Executer;
  originalPosition_ = QevGrid::GetPosition(me.GetPoint());
  auto goal = GetValidAttackPosition(me, Target, TargetPosition);
  if (!goal) {  // the board has changed since the check
    Log::Warning("{0} finds no way any more", object->name);
    return EndAction();
  }
  validTargetPoint = goal->point;
  // An enemy met on the way replaces the one aimed at, so everything from here on has to read
  // Target and not the original choice.
  if (goal->target) Target = *goal->target;
  validTargetCell_ = me.MyGrid->GetCell(validTargetPoint);
  // A reservation that already exists is left as it is. EndAction cancels the fighter's own.
  if (!validTargetCell_->WhoHasReserved()) validTargetCell_->Reserve(me);
  if (validTargetPoint != me.GetPoint()) me.ToggleSnapToDesiredPosition(false);
  ticks_.Start(me, TargetPosition);
  me.OnAttackReceived.Add(this, &DashAction::ExecuterStruck);
  me.MyLifeModule->OnKill.Add(this, &DashAction::ExecuterKilled);
  me.AnimationNotifier->OnSkillTickIncrease.Add(this, &DashAction::SkillTick);
  if (Target != Executer) enemyToLookAt_ = Target;
  if (Strikes())
    me.AnimationNotifier->RegistreSkillHitCallback(*this, [this] {
      if (!hasFinished_) HitAction();
    });
  if (requireEnemyTarget) {
    StartDashAttack();
  } else {
    // The turn ends later, when this action may be gone or finished, hence the weak look at self.
    // Until preRotated_ is set StepAction does nothing but watch for death.
    me.FighterMovementRotation->LookAtPoint(TargetPosition, false, [this, self = Ref(this)] {
      if (!self || hasFinished_) return;
      preRotated_ = true;
      StartDashAttack();
    });
  }
}

void DashAction::StartDashAttack() {
  PlayActionAnim(false);
  Executer->AnimationNotifier->RegisterMovementStartCallback(*this, [this] {
    if (hasFinished_) return;
    AbstractFighter& me = *Executer;
    // With the default minimum of 1, a fighter that strikes from its own cell has distance 0 and
    // doesn't run; the clip's hit then carries the action on.
    goToCord = HexCoord::Distance(me.GetPoint(), validTargetPoint) >= minDistanceForDisplacement;
    if (me.Fx) {
      me.Fx->DodgeParticles(0);
      me.Fx->TogglePushed(true);
    }
  });
}

void DashAction::SkillTick() { ReplayClock::IncrementTickCount("SkillTick"); }

void DashAction::StepAction() {
  if (Executer->IsDead()) return End();
  if (!requireEnemyTarget && !preRotated_) return;
  if (goToCord)
    Run();
  else if (returnToPosition)
    Return();
  else
    return;
  // Only steps that belong to a leg are counted, and not the one that ended the action.
  if (!hasFinished_) ticks_.Count(*Executer);
}

void DashAction::Run() {
  AbstractFighter& me = *Executer;
  vec3 end = QevGrid::GetPosition(validTargetPoint);
  float done = me.MyAnimator->CurveAt(CURVE);
  me.object->SetPosition(originalPosition_ + (end - originalPosition_) * std::clamp(done, 0.0f, 1.0f));
  // The run is over within 0.25 of the end, or as soon as the curve is at zero or below. On a way
  // of 4 units a curve of 0.95 leaves 0.2 and ends it. The curve must therefore be above zero by
  // the first step after the movement start, or the run stops where it began.
  if (glm::distance(me.object->Position(), end) >= 0.25f && done > 0) return;
  goToCord = false;
  if (enemyToLookAt_)
    me.FighterMovementRotation->FixRotation(enemyToLookAt_->object->Position() - me.object->Position());
  if (EndsWithRun()) End();
}

// The way leads to the middle of validTargetPoint, not to where the dash began. It starts from
// wherever the blow found the fighter, and clearing goToCord cuts off a run that was still going.
void DashAction::ReturnToPosition() {
  goToCord = false;
  returnToPosition = true;
  returnToPositionCompleted = false;
  originalHitPosition_ = Executer->object->Position();
}

void DashAction::Return() {
  AbstractFighter& me = *Executer;
  vec3 end = QevGrid::GetPosition(validTargetPoint);
  float done = me.MyAnimator->CurveAt(CURVE);
  // A curve that has fallen to zero finishes this leg too, and the position is then set exactly,
  // so no remainder is left.
  if (done <= 0 || glm::distance(me.object->Position(), end) <= 0.15f) {
    me.object->SetPosition(end);
    returnToPositionCompleted = true;
    if (endActionWhenReturnToPosition) End();
    return;
  }
  vec3 look = enemyToLookAt_ ? enemyToLookAt_->object->Position() - me.object->Position() : vec3(0);
  look.y = 0;  // somebody else may throw him up just now
  // A zero vector has no heading to turn to. The share of the turn is capped at 1: a step of 0.01
  // makes 0.4 of it, and from 0.025 on the whole turn is made at once.
  if (look != vec3(0))
    me.object->SetRotation(
        glm::slerp(me.object->Rotation(), LookAlong(look), std::min(1.0f, Step() * IN_AIR_ROTATION_SPEED)));
  me.object->SetPosition(originalHitPosition_ + (end - originalHitPosition_) * std::clamp(done, 0.0f, 1.0f));
}

// Comes straight from the event, so a blow breaks off the dash even while CanBeInterrupted says
// no. EndAction goes first because its cleanup depends on hasFinished_ still being false.
void DashAction::ExecuterStruck(AbstractFighter*, AttackTypes, float) {
  if (hasFinished_) return;
  Executer->MyAnimator->SetTrigger(Executer->hitAnimatorParameter);
  EndAction();
  Interrupt();
}

// Undoes what the start set up, once, before the base class closes the action. returnToPosition
// tells whether the clip's hit has come: if so the fighter settles in the end cell, otherwise
// RestAfterSkill decides with the starting cell as its reference.
void DashAction::EndAction() {
  if (!hasFinished_ && Executer) {
    AbstractFighter& me = *Executer;
    me.OnAttackReceived.Remove(this, &DashAction::ExecuterStruck);
    me.MyLifeModule->OnKill.Remove(this, &DashAction::ExecuterKilled);
    me.AnimationNotifier->OnSkillTickIncrease.Remove(this, &DashAction::SkillTick);
    if (validTargetCell_) validTargetCell_->CancelReserve(me);
    if (returnToPosition)
      me.ToggleSnapToDesiredPosition(true, QevGrid::GetPosition(validTargetPoint));
    else
      RestAfterSkill(me, HexCoord::AtPosition(originalPosition_));
    if (me.Fx) me.Fx->TogglePushed(false);
  }
  ActionController::EndAction();
}

void DashActionWithAttack::HitAction() {
  // Measured from the end cell at the moment of the hit, so a target that has moved off since the
  // start is missed. The way back begins regardless.
  if (Target && !Target->IsDead() && IsBeside(*Target))
    LandSkillHit(*MakeSkillHit(*Executer, *Target), Action->value, AbstractFighter::HIT_ANIMATIONS::Front);
  if (!hasFinished_) ReturnToPosition();
}

// The flag must be cleared before the run starts, or Return would close the action while the
// target is still being shoved.
void DashActionWithPush::StartExecutingAction(Callback callback) {
  endActionWhenReturnToPosition = false;
  DashAction::StartExecutingAction(std::move(callback));
}
void DashActionWithPush::HitAction() {
  pushEnded_ = true;
  if (Target && !Target->IsDead() && IsBeside(*Target)) {
    auto hit = MakeSkillHit(*Executer, *Target, int(Action->value));
    LandSkillHit(*hit, DamageShare(Action->value), Executer->GetHitAnimation(*hit));
    // PushAway returns false when no shove begins, and then there is nothing to wait for. A miss
    // leaves pushEnded_ true for the same reason.
    pushEnded_ = !PushAway(*this, hit, [this] { pushEnded_ = true; });
  }
  if (!hasFinished_) ReturnToPosition();
}
void DashActionWithPush::StepAction() {
  DashAction::StepAction();
  // Waits for both the fighter's return and the end of the shove, whichever comes last. A target
  // that dies or vanishes ends the action at once, even during the run.
  if ((returnToPositionCompleted && pushEnded_) || !Target || Target->IsDead()) End();
}
int DashActionWithPush::EvaluateWeightForAI(const ConsideredUse& use) const {
  const auto* charge = Assets::Template<ActionController>(chargeAction);
  return charge ? charge->EvaluateWeightForAI(use) : 0;
}
