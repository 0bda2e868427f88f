/*
 * Runs dashes that hit the enemies they pass. Each step moves the runner through DashAction and
 * then sweeps the cells at his sides, and a list kept for the whole dash stops the sweep from
 * striking an enemy twice. The throw leaves the sweep once it holds its target: the clip's skill
 * hits start the holding and the throwing, StepAction moves both bodies, and EndAction gives back
 * the lock and the reservations. A blow can end the action, so hasFinished_ is asked again after
 * it.
 */
#include "rules/fight/skills/SweepingDashes.h"

#include "rules/fight/Arena.h"
#include "rules/fight/QevGrid.h"
#include "rules/fight/skills/NewFighterAI.h"

using HitClip = AbstractFighter::HIT_ANIMATIONS;

DESCRIBE(SweepingDash) {
  type.Base<DashAction>();
  FIELDS(pushedCells, distanceHitCheck, endWhenMovementEnds);
}
DESCRIBE(DashActionWithShove) {
  type.Base<SweepingDash>();
  FIELDS(m_endActionDelay);
}
DESCRIBE(DashActionWithCyclone) { type.Base<SweepingDash>(); }
DESCRIBE(DashShovePutBackAction) {
  type.Base<DashActionWithShove>();
  FIELDS(enemyThrowTime, flyMovementCurve, throwHeight, rotateAtTheEnd);
}

// Asking also marks the enemy, so a second call for him gives false even if no blow followed the
// first.
bool SweepingDash::FirstTime(AbstractFighter& enemy) {
  if (std::ranges::count(enemiedPushed_, &enemy)) return false;
  enemiedPushed_.push_back(&enemy);
  return true;
}

void SweepingDash::StepAction() {
  DashAction::StepAction();
  Sweep();
}

void SweepingDash::Sweep() {
  std::vector<HexCoord> cells;
  for (float side : {distanceHitCheck, -distanceHitCheck}) {
    HexCoord c = Executer->GetPoint(vec3(side, 0, 0));
    if (cells.empty() || cells[0] != c) cells.push_back(c);
  }
  for (HexCoord c : cells) {
    if (hasFinished_) return;
    QevGridCell* cell = Executer->MyGrid->GetCell(c);
    AbstractFighter* enemy = cell ? cell->GetFighterIfAny(!Executer->IsPlayer(), nullptr, false) : nullptr;
    if (!enemy || !FirstTime(*enemy)) continue;
    if (!enemy->CanBeInterrupted()) return;
    SweepHit(*enemy);
    if (enemy->Fx) enemy->Fx->OnHitBlocked(false);
  }
}

void DashActionWithShove::StartExecutingAction(Callback callback) {
  DashAction::StartExecutingAction(std::move(callback));
  // The start may already have ended the dash, and then there is no landing to wait for.
  if (endWhenMovementEnds && !hasFinished_)
    Executer->AnimationNotifier->RegistreHitGroundCallback(*this,
                                                           [this] { After(m_endActionDelay, [this] { End(); }); });
}

void DashActionWithShove::SweepHit(AbstractFighter& enemy) {
  AbstractFighter& me = *Executer;
  auto hit = MakeSkillHit(me, enemy, pushedCells);
  LandSkillHit(*hit, Action->value, me.GetHitAnimation(*hit));
  if (hit->pushedCells < 1 || enemy.IsDead()) return;
  constexpr float ASIDE = 60;
  HexCoord from = enemy.GetPoint();
  // The point only tells whether there is room. If the search gives back the starting cell, the
  // enemy falls where he stands; otherwise the push is given the hit and the same ASIDE, not the
  // point.
  HexCoord end = me.MyGrid->GetValidTargetPointInStraightOrPerpendicularLine(from, me, from, hit->pushedCells, ASIDE);
  if (end == from)
    enemy.ChangeStatusToGround();
  else
    enemy.ChangeStateToPush(hit, ASIDE);
}

void DashActionWithShove::EndAction() {
  // Read before the base finishes the action, so that a repeated call does not turn the runner
  // again.
  bool first = !hasFinished_;
  SweepingDash::EndAction();
  if (!first || !Executer || Executer->IsDead()) return;
  if (AbstractFighter* nearest = Executer->MyGrid->GetNearestEnemy(*Executer))
    Executer->FighterMovementRotation->LookAtPoint(QevGrid::GetPosition(nearest->GetPoint()), false);
}

void DashActionWithCyclone::StartExecutingAction(Callback callback) {
  DashAction::StartExecutingAction(std::move(callback));
  if (endWhenMovementEnds && !hasFinished_)
    Executer->AnimationNotifier->RegistreHitGroundCallback(*this, [this] {
      if (!hasFinished_) HitAction();
    });
}

void DashActionWithCyclone::SweepHit(AbstractFighter& enemy) {
  LandSkillHit(*MakeSkillHit(*Executer, enemy, pushedCells), Action->value, HitClip::Front);
}

void DashActionWithCyclone::HitAction() {
  AbstractFighter& me = *Executer;
  for (HexCoord c : me.GetPoint().Neighbors(0)) {
    QevGridCell* cell = me.MyGrid->GetCell(c);
    AbstractFighter* enemy = cell ? cell->GetFighterIfAny(!me.IsPlayer(), nullptr, true) : nullptr;
    // Enemies cut during the run are marked already and are not cut again here.
    if (enemy && FirstTime(*enemy)) SweepHit(*enemy);
    if (hasFinished_) return;
  }
  ReturnToPosition();
}

void DashActionWithCyclone::ExecuterStruck(AbstractFighter* attacker, AttackTypes type, float damage) {
  if (CanBeInterrupted()) DashAction::ExecuterStruck(attacker, type, damage);
}

std::string DashShovePutBackAction::DoErrorsCheckBeforeApply() {
  std::string error = DashAction::DoErrorsCheckBeforeApply();
  if (!error.empty()) return error;
  bool isBeside = HexCoord::Distance(Executer->GetPoint(), Target->GetPoint()) <= 1;
  // The dash must end at this very target, and one that is already beside the executer leaves no
  // run to make.
  bool canThrow = !isBeside && FindEnds(*Executer, Target, TargetPosition).target == Target;
  return canThrow ? "" : "SKILL_POSITION_ERROR";
}

int DashShovePutBackAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  auto [points, target] = FindEnds(use.executer, use.target, use.position);
  bool isBeside = HexCoord::Distance(use.executer.GetPoint(), use.target->GetPoint()) <= 1;
  return isBeside || points.empty() || target != use.target ? AI_NEVER : 0;
}

void DashShovePutBackAction::StartExecutingAction(Callback callback) {
  // Taken before the base starts, since the run changes the executer's place and EndAction needs
  // these cells even if the start ends the action at once.
  originalPoint_ = Executer->GetPoint();
  from_ = QevGrid::GetPosition(originalPoint_);
  originalTargetPoint_ = Target->GetPoint();
  DashActionWithShove::StartExecutingAction(std::move(callback));
  if (hasFinished_) return;
  FirstTime(*Target);  // it is held, not shoved
  Target->TargetOfSkillLock = true;
  Executer->AnimationNotifier->OnSkillHit.Add(this, &DashShovePutBackAction::SkillHit);
  QevGridCell* start = Executer->MyGrid->GetCell(originalPoint_);
  if (!start->WhoHasReserved()) start->Reserve(*Target);  // nobody else is shoved there meanwhile
}

void DashShovePutBackAction::SkillHit() {
  if (hasFinished_) return;
  // The clip's first skill hit strikes and holds, the second throws, and later ones are only
  // counted.
  if (hitsCounter_ == 0)
    HitAction();
  else if (hitsCounter_ == 1)
    ThrowEnemy();
  ++hitsCounter_;
}

void DashShovePutBackAction::HitAction() {
  AbstractFighter& me = *Executer;
  phase_ = Phase::HOLDING;
  goToCord = false;
  reached_ = me.object->Position();
  ++me.MyCombatStatistics.attacksDone;
  if (Target && IsBeside(*Target)) {
    auto hit = MakeSkillHit(me, *Target, pushedCells);
    LandSkillHit(*hit, Action->value, me.GetHitAnimation(*hit));
  }
  // The blow may have killed the target or moved it off its cell, and then there is nobody to
  // throw.
  if (!hasFinished_ && !TargetIsHeld()) EndAction();
}

void DashShovePutBackAction::ThrowEnemy() {
  if (!TargetIsHeld() || !IsBeside(*Target)) return EndAction();
  AbstractFighter& target = *Target;
  Animator& animator = *target.MyAnimator;
  animator.SetInteger(target.animationSelectionIdleParamater, int(AbstractFighter::IDLE_ANIMATIONS::Ground));
  animator.SetInteger(target.animationSelectorParameter, int(HitClip::MoveThrough));
  animator.SetTrigger(target.hitAnimatorParameter);
  originalTargetAnimatorSpeed_ = animator.GetFloat(FALL_SPEED);
  animator.SetFloat(FALL_SPEED, TARGET_ANIMATOR_SPEED);
  if (target.Fx) target.Fx->OnHitBlocked(true);
  target.ToggleSnapToDesiredPosition(false);
  // The executer will come to stand here, so the cell is kept for him unless somebody has it
  // already.
  QevGridCell* place = Executer->MyGrid->GetCell(originalTargetPoint_);
  if (!place->WhoHasReserved()) place->Reserve(*Executer);
  throwingEnemy_ = true;
}

void DashShovePutBackAction::Fly() {
  if (!Target || Target->IsDead()) return EndAction();
  // The lower limit keeps a throw time of 0 from dividing by zero.
  float normalized = time_ / std::max(0.05f, enemyThrowTime), p = flyMovementCurve.At(normalized);
  vec3 away = QevGrid::GetPosition(originalTargetPoint_);
  float t = std::clamp(p, 0.0f, 1.0f);
  // The straight way from the target's cell to the run's start gets an arc on top: 4t(1 - t) is 0
  // at both ends and 1 halfway, so a throwHeight of 3 lifts him 2.25 at t = 0.25 and 3 at t = 0.5.
  Target->object->SetPosition(away + (from_ - away) * t + vec3(0, throwHeight * 4 * t * (1 - t), 0));
  time_ += Step();
  // Either the curve or the clock can finish the flight, so a curve that never reaches 1 does not
  // leave him in the air.
  if (p >= 1 || normalized >= 1) EnemyThrowEnds();
}

void DashShovePutBackAction::EnemyThrowEnds() {
  throwingEnemy_ = false;
  Target->ToggleSnapToDesiredPosition(true, from_);
  Target->MyAnimator->SetFloat(FALL_SPEED, originalTargetAnimatorSpeed_);
}

void DashShovePutBackAction::StepAction() {
  if (phase_ == Phase::RUNNING) return DashActionWithShove::StepAction();
  if (throwingEnemy_) Fly();
  // time_ is not reset when the throw ends, so the executer still goes on to his new place after
  // the enemy has landed.
  bool thrown = time_ > 0;
  if (phase_ == Phase::HOLDING && thrown && !hasFinished_) TakePlace();
}

void DashShovePutBackAction::TakePlace() {
  AbstractFighter& me = *Executer;
  vec3 end = QevGrid::GetPosition(originalTargetPoint_);
  float done = std::clamp(me.MyAnimator->CurveAt(CURVE), 0.0f, 1.0f);
  me.object->SetPosition(reached_ + (end - reached_) * done);
  // A clip that is over leaves no curve to wait for.
  bool clipIsOver = me.MyAnimator->Current().tag != "SkillsState";
  // He has arrived when the curve is full, when the clip is over, or when less than
  // DISTANCE_UMBRAL_TO_STOP is left.
  if (done < 1 && !clipIsOver && glm::distance(me.object->Position(), end) >= DISTANCE_UMBRAL_TO_STOP) return;
  me.object->SetPosition(end);
  // The phase stays HOLDING, so this is asked again with each step until the enemy is down.
  if (throwingEnemy_) return;
  if (!rotateAtTheEnd) return EndAction();
  phase_ = Phase::TURNING;
  LookAtNearestenemyBeforeEnd();
}

void DashShovePutBackAction::LookAtNearestenemyBeforeEnd() {
  AbstractFighter& me = *Executer;
  AbstractFighter* enemy = me.MyAI->GetPriorityEnemyIfSet();
  if (!enemy) enemy = me.MyAI->GetNearestEnemyExcludingIgnoredOnes(MyArena->GetFighters(!me.IsPlayer()));
  if (!enemy) return EndAction();
  // The turn can outlast the action, so the callback looks whether the action still exists before
  // ending it.
  me.FighterMovementRotation->LookAtPoint(QevGrid::GetPosition(enemy->GetPoint()), false, [this, self = Ref(this)] {
    if (self) End();
  });
}

void DashShovePutBackAction::EndAction() {
  // Both are noted first, because EnemyThrowEnds clears throwingEnemy_ and the base finishes the
  // action, while the steps after them still depend on the old values.
  bool first = !hasFinished_, isInTheAir = throwingEnemy_;
  if (first && Executer) {
    Executer->AnimationNotifier->OnSkillHit.Remove(this, &DashShovePutBackAction::SkillHit);
    Executer->MyGrid->GetCell(originalTargetPoint_)->CancelReserve(*Executer);
    if (Target) {
      AbstractFighter& target = *Target;
      if (isInTheAir) EnemyThrowEnds();  // broken off
      target.TargetOfSkillLock = false;
      target.MyAnimator->SetInteger(target.animationSelectionIdleParamater, int(target.GetIdleAnimation(true)));
    }
  }
  DashActionWithShove::EndAction();
  if (!first || !Executer || !Target) return;
  // Kept until he lies there, so that nobody else comes to rest in it.
  constexpr float FALLS = 0.15f;
  auto lies = [&target = *Target, place = originalPoint_] { target.MyGrid->GetCell(place)->CancelReserve(target); };
  isInTheAir ? void(Target->After(FALLS, lies)) : lies();
  // The lock is off by now, so a target that is ready for its step announces it here.
  if (Target->ReadyToStartStep()) Target->OnReadyToStartStep.Raise(*Target);
}
