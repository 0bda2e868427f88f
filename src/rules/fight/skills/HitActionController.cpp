/*
 * Drives three actions by the animation: the ordinary attack, a skill blow and a dodge. Both
 * attacks register callbacks with the animation notifier and withdraw them when interrupted. On
 * the clip's hit the ordinary attack merely ends, dealing no damage in its own code, while the
 * skill blow strikes first and then ends. The dodge moves the fighter itself, by one cell at most,
 * and hands it back to snapping when it stops.
 */
#include "rules/fight/skills/HitActionController.h"

#include "engine/world/world.h"
#include "rules/fight/Arena.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/MovementActionController.h"
#include "rules/fight/skills/SkillScriptableObject.h"

DESCRIBE(HitActionController) {
  type.Base<ActionController>();
  FIELDS(memorableDeathExecuterParamater, randomAnimationSelectorParameter, forcedAnimationSelection);
}
DESCRIBE(HitSkillsActionController) { type.Base<ActionController>(); }
DESCRIBE(DodgeActionController) {
  type.Base<ActionController>();
  FIELDS(movementSpeed);
}

// The order decides where several cases apply: a running attack on a grounded target gives 4, not
// 3. A forced selection beats them all, and -1 stands for none.
int HitActionController::GetAttackAnimation() const {
  if (forcedAnimationSelection != -1) return forcedAnimationSelection;
  if (Target->IsGrounded()) return 4;
  if (Executer->runAttackFlag) return 3;
  if (HexCoord::Distance(Executer->GetPoint(), Target->GetPoint()) == 2) return 1;
  return Target->IsBack(*Executer) ? 2 : 0;
}

// Only selection 0 has random variants, so only it uses up a draw. animationSelectionIndex must be
// set before this is called.
void HitActionController::PlayActionAnim(bool playDefault) {
  if (animationSelectionIndex == 0)
    Executer->MyAnimator->SetInteger(randomAnimationSelectorParameter,
                                     CombatRandom::Range(seedID, 0, NUMBER_RANDOM_ANIMATIONS, "[RandomAnimSelector]"));
  ActionController::PlayActionAnim(playDefault);
}

// A memorable death replaces the usual choice of clip and skips the slide, even if runAttackFlag
// is set.
void HitActionController::StartExecutingAction(Callback callback) {
  AbstractFighter& me = *Executer;
  if (me.MemorableDeathExecuter == AbstractFighter::MEMORABLE_DEATHS::None) {
    animationSelectionIndex = GetAttackAnimation();
    PlayActionAnim(false);
    if (me.runAttackFlag) {
      vec3 way = Target->object->Position() - me.object->Position();
      slideTo_ = QevGrid::GetPosition(me.GetPoint());
      // Two fighters at the same spot give no direction, and normalizing a zero vector would spoil
      // the position.
      if (way != vec3(0)) *slideTo_ += glm::normalize(way) * ATTACK_WITH_JUMP_DISTANCE;
      me.ToggleSnapToDesiredPosition(false);
    }
  } else {
    me.MyAnimator->SetInteger(animationSelectorParameter, int(me.MemorableDeathExecuter));
    me.MyAnimator->SetTrigger(memorableDeathExecuterParamater);
  }
  if (me.Fx) me.Fx->OnFighterAttack();
  me.AnimationNotifier->OnDummyHit.Add(this, &HitActionController::DummyHit);
  me.AnimationNotifier->RegistreHitCallback(*this, [this] { EndAction(); });
  ActionController::StartExecutingAction(std::move(callback));
}

void HitActionController::DummyHit() {
  if (Executer->Fx) Executer->Fx->OnDummyHit();
}

void HitActionController::StepAction() {
  if (!slideTo_) return;
  vec3 position = Executer->object->Position();
  // Covers a share of what is left, so it slows down towards the goal: a step of 0.02 takes 0.2 of
  // the rest. The clamp keeps steps longer than 0.1 from overshooting.
  Executer->object->SetPosition(glm::mix(position, *slideTo_, std::clamp(Step() * 10, 0.0f, 1.0f)));
}

void HitActionController::EndAction() {
  if (!hasFinished_) {
    AbstractFighter& me = *Executer;
    // Both marks belong to this one attack; left set, they would shape the fighter's next one too.
    me.MemorableDeathExecuter = AbstractFighter::MEMORABLE_DEATHS::None;
    if (std::exchange(me.runAttackFlag, false))
      me.ToggleSnapToDesiredPosition(true, QevGrid::GetPosition(me.GetPoint()));
    me.AnimationNotifier->OnDummyHit.Remove(this, &HitActionController::DummyHit);
  }
  ActionController::EndAction();
}

void HitActionController::Interrupt() {
  Executer->AnimationNotifier->RemoveHitCallbacks();
  Executer->runAttackFlag = false;
  ActionController::Interrupt();
}

// The attack is counted before the damage is applied, whatever comes of it.
static void StrikeWithSkill(AbstractFighter& executer, AbstractFighter& target, float damageMultiplier) {
  ++executer.MyCombatStatistics.attacksDone;
  target.ApplyDamage({.attacker = &executer,
                      .type = AttackTypes::SKILL,
                      .damage = target.CalculateDamage(executer, AttackTypes::SKILL, false, damageMultiplier),
                      .hitAnimation = target.GetHitAnimation(target, AttackTypes::SKILL, 0)});
}

void HitSkillsActionController::StartExecutingAction(Callback callback) {
  AbstractFighter& me = *Executer;
  PlayActionAnim(false);
  if (me.Fx) me.Fx->OnFighterAttack();
  me.AnimationNotifier->OnDummyHit.Add(this, &HitSkillsActionController::DummyHit);
  me.OnAttackReceived.Add(this, &HitSkillsActionController::OnHit);
  me.AnimationNotifier->RegistreSkillHitCallback(*this, [this] {
    if (Target) StrikeWithSkill(*Executer, *Target, Action->value);
    // The strike may already have ended the action through the events it raises.
    if (!hasFinished_) EndAction();
  });
  ActionController::StartExecutingAction(std::move(callback));
}

void HitSkillsActionController::DummyHit() {
  if (Executer->Fx) Executer->Fx->OnDummyHit();
}

void HitSkillsActionController::EndAction() {
  if (!hasFinished_) {
    Executer->OnAttackReceived.Remove(this, &HitSkillsActionController::OnHit);
    Executer->AnimationNotifier->OnDummyHit.Remove(this, &HitSkillsActionController::DummyHit);
  }
  ActionController::EndAction();
}

// The callback strikes without looking at hasFinished_, so if it stayed registered an interrupted
// skill could still land its blow.
void HitSkillsActionController::Interrupt() {
  Executer->AnimationNotifier->RemoveSkillHitCallbacks();
  ActionController::Interrupt();
}

// Looks only at the first damage modifier. A condition the target already has makes the skill
// AI_NEVER while its life is above 0.1; at 0.05 the weight is 0 again. The case of IsBack during
// the target's own turn comes first and overrides this.
int HitSkillsActionController::EvaluateWeightForAI(const ConsideredUse& use) const {
  if (!use.target) return 0;
  if (use.executer.IsBack(*use.target) && use.target->IsMyTurn()) return AI_EVALUATION_MAX_WEIGHT;
  int level = use.executer.Data ? use.executer.Data->GetSkillLevel(use.skill.ID(), false, false) : 0;
  auto& modifiers = use.skill.GetDamageModifiers(level);
  if (modifiers.empty() || !modifiers[0].damageCondition) return 0;
  bool wasted = use.target->IsConditionActive(modifiers[0].damageCondition->damageType) &&
                use.target->MyLifeModule->GetPercentage() > 0.1f;
  return wasted ? AI_NEVER : 0;
}

void DodgeActionController::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  AbstractFighter& me = *Executer;
  // Out of the way of one blow he meets the next: two steps at once would hold each other.
  for (auto* other : World::Get().FindAll<DodgeActionController>())
    if (other != this && other->Executer == &me && !other->HasFinished()) other->EndAction();
  currentPoint_ = me.GetPoint();
  auto path = me.MyGrid->GetAStarPath(me, HexCoord::AtPosition(TargetPosition), 1);
  if (path && !me.IsExecutingASkill() && !me.IsGrounded()) path_ = *path;  // a skill is not left for it
  if (path_.size() > 1) path_.resize(1);  // a way around others would outlast the patience of whoever attacks
  // DodgeValid is still false here, so EndAction leaves the fighter's snapping and animator alone.
  if (path_.empty()) {
    TargetHextPoint = me.GetPoint();
    EndAction();
    return;
  }
  TargetHextPoint = path_.back().Location;
  DodgeValid = true;
  me.ToggleSnapToDesiredPosition(false);
  me.MyAnimator->SetInteger(animationSelectorParameter, int(AbstractFighter::MOVE_ANIMATIONS::DodgeBack));
  me.MyAnimator->SetTrigger(triggerName);
}

void DodgeActionController::StepAction() {
  AbstractFighter& me = *Executer;
  // Nothing moves until the walking clip has really begun; once it has, the flag stays down.
  if (waitingMoving_) waitingMoving_ = !IsWalking(me);
  // A blow has put it back, or it walks again or uses a skill; or another clip began in the place of this one.
  bool isLost = waitingMoving_ && !me.MyAnimator->GetBool(triggerName);
  if (isLost || me.IsSnapping() || me.IsIn(me.movingState) || me.IsExecutingASkill()) return EndAction();
  if (waitingMoving_) return;
  HexCoord goal = pathIndex_ < path_.size() ? path_[pathIndex_].Location : currentPoint_;
  if (!me.MyGrid->TakesIn(me, goal)) return EndAction();  // somebody runs or leaps there: he stays
  vec3 target = QevGrid::GetPosition(goal), from = me.object->Position(), left = target - from;
  me.object->SetPosition(MoveTowards(from, target, movementSpeed * Step()));
  AbstractFighter* enemy = me.GetSelectedEnemy();  // may leap just now, or lie below the sand since the last round
  vec3 look = (enemy && !enemy->IsDead() ? enemy->object->Position() : QevGrid::GetPosition(currentPoint_)) - from;
  look.y = 0;
  if (look != vec3(0)) me.object->SetRotation(RotateTowards(me.object->Rotation(), LookAlong(look), 400 * Step()));
  // Measured before this step's move: 0.3 away gives 0.09 and counts as arrived. The small
  // remainder is left to the snapping that StopMove turns on.
  if (glm::dot(left, left) >= 0.1f) return;
  currentPoint_ = goal;
  ++pathIndex_;
  ReplayClock::IncrementTickCount("DodgedCell");
  if (pathIndex_ >= path_.size()) EndAction();
}

// Does nothing if no dodge began, or if walking or a skill has taken over and now controls the
// position. Otherwise the fighter settles in the cell it is in now, which may still be the old
// one. The trigger is reset so that an unused one can't start the clip later.
void DodgeActionController::StopMove() {
  if (!DodgeValid || Executer->IsIn(Executer->movingState) || Executer->IsExecutingASkill()) return;
  Executer->ToggleSnapToDesiredPosition(true, QevGrid::GetPosition(Executer->GetPoint()));
  Executer->MyAnimator->ResetTrigger(triggerName);
}
void DodgeActionController::EndAction() {
  if (!hasFinished_) StopMove();
  ActionController::EndAction();
}
void DodgeActionController::Interrupt() {
  ActionController::Interrupt();
  StopMove();
}
