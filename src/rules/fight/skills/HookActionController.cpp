/*
 * Runs a skill whose clip throws a hook at the target, drags the target towards the executer and,
 * with hasFinalHit, strikes it there. The clip's skill-hit events drive SkillHit: the first
 * launches the hook, the second strikes. From the launch on, the hook's own three events lead
 * through HookGrab, Pull and HookReturned. StepAction waits until the hook is back, and for the
 * final blow if there is one, before it ends the action. EndAction takes back the subscriptions on
 * both fighters and can come early, even with the hook in flight.
 */
#include "rules/fight/skills/HookActionController.h"

#include "engine/base/log.h"
#include "engine/render/model_view.h"
#include "engine/world/world.h"
#include "rules/fight/Arena.h"
#include "rules/fight/hex/HexKit.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/fight/skills/SkillStrike.h"

using HitClip = AbstractFighter::HIT_ANIMATIONS;

DESCRIBE(HookActionController) {
  type.Base<ActionController>();
  FIELDS(hookControllerPrefab, hasFinalHit, launchHookSound, pullHoookSound);
}

void HookActionController::InitializeAction(std::shared_ptr<SerializableAction> action, int level,
                                            AbstractFighter& executer, AbstractFighter* target, vec3 targetPosition) {
  // A target overrides the given position, so the later throw aims at where it stood when the
  // action was initialized.
  if (target) targetPosition = target->object->Position();
  ActionController::InitializeAction(std::move(action), level, executer, target, targetPosition);
}

std::string HookActionController::DoErrorsCheckBeforeApply() {
  // Needs a Target. Neighbours are at distance 1 and are refused, as no cell lies between them to
  // pull across; from distance 2 the pull covers one cell.
  return HexCoord::Distance(Executer->GetPoint(), Target->GetPoint()) > 1 ? "" : "SKILL_POSITION_ERROR";
}

void HookActionController::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  AbstractFighter& me = *Executer;
  PlayActionAnim(false);
  auto* hook = Assets::Template<HookController>(hookControllerPrefab);
  auto* look = hook ? hook->object->GetInChildren<ModelView>(true) : nullptr;
  leftHandItem_.Hide(me, true, look ? look->model : "");
  // With a final blow to come, the right hand keeps its item. HookReturned calls Show for both
  // hands in either variant.
  if (!hasFinalHit) rightHandItem_.Hide(me, false);
  me.AnimationNotifier->OnSkillHit.Add(this, &HookActionController::SkillHit);
  me.OnAttackReceived.Add(this, &HookActionController::ExecuterStruck);
  Target->OnAttackReceived.Add(this, &HookActionController::TargetStruck);
}

void HookActionController::SkillHit() {
  if (hasFinished_) return;
  if (skillHitCounter_ == 0)
    LaunchHook();
  else if (skillHitCounter_ == 1 && hasFinalHit)
    FinalHitWithDamage();
  ++skillHitCounter_;
}

void HookActionController::LaunchHook() {
  auto* original = Assets::Template<HookController>(hookControllerPrefab);
  if (!original) {
    Log::Error("[ERROR] No hook found in: {0}", hookControllerPrefab);
    return EndAction();
  }
  AbstractFighter& me = *Executer;
  leftHandItem_.LetGo();
  vec3 hand = RaisedHand(me, true);
  hookController_ = *World::Get().Instantiate(*original->object, hand, me.object->Rotation()).Get<HookController>();
  hookController_->GrabPositionReached.Add(this, &HookActionController::HookGrab);
  hookController_->OnPull.Add(this, &HookActionController::Pull);
  hookController_->ReturnPositionReached.Add(this, &HookActionController::HookReturned);
  // The aim is one unit above the target position, the same height at which an attached hook rides
  // on its target.
  hookController_->Throw(hand, TargetPosition + vec3(0, 1, 0));
  if (!launchHookSound.empty()) CombatFeedback::SoundAt.Raise(launchHookSound, me.object->Position());
}

bool HookActionController::TargetIsCaught() const {
  // The cell decides, not the distance: a target that has left the hook's cell by the time it
  // bites or pulls is missed.
  return Target && !Target->IsDead() && hookController_ && Target->GetPoint() == hookController_->GetPoint();
}

void HookActionController::HookGrab() {
  if (!TargetIsCaught()) return;
  if (Target->Fx) Target->Fx->OnHitBlocked(true);
  hookController_->AttachToTarget(Target->object);
  Target->ApplyDamage({.attacker = Executer, .type = AttackTypes::SKILL});
}

void HookActionController::Pull() {
  AbstractFighter& me = *Executer;
  if (!pullHoookSound.empty()) CombatFeedback::SoundAt.Raise(pullHoookSound, me.object->Position());
  if (!TargetIsCaught()) return;
  AbstractFighter& target = *Target;
  if (target.Fx) target.Fx->DodgeParticles(0.1f);
  // From distance 4 the way is 3 cells, which leaves the target adjacent. GetHitAnimation gets it
  // as -3, because the target moves towards its attacker.
  int way = HexCoord::Distance(me.GetPoint(), target.GetPoint()) - 1;
  auto hit = MakeSkillHit(me, target, way, true);
  auto end = FreeCellBeforeMe();
  if (hit->pushedCells < 1 || !end) return hookController_->DettachFromCurrentTarget();
  // Attached anew, because a blow from someone else during the bite may have loosened the hook
  // through TargetStruck.
  hookController_->AttachToTarget(target.object);
  target.ApplyDamage(
      {.attacker = &me, .type = hit->attackType, .hitAnimation = me.GetHitAnimation(target, AttackTypes::SKILL, -way)});
  if (target.IsDead()) return;
  target.ChangeStateToPush(hit, *end, 180, false);
}

// Where the target comes to rest: before its puller, or behind whoever stands there.
std::optional<HexCoord> HookActionController::FreeCellBeforeMe() const {
  AbstractFighter& me = *Executer;
  std::vector<HexCoord> way = HexKit::Line(me.GetPoint(), Target->GetPoint(), false);
  // The cell in front of the executer goes first and wins if it is accessible; otherwise the cells
  // of the line are tried in their order.
  way.insert(way.begin(), QevGrid::GetHexForwardPoint(*me.object, me.GetPoint(), 0, 1));
  for (HexCoord c : way)
    if (QevGridCell* cell = me.MyGrid->GetCell(c); cell && cell->IsAccessible(Target)) return c;
  return std::nullopt;
}

void HookActionController::HookReturned() {
  hasHookReturned_ = true;
  leftHandItem_.Show();
  rightHandItem_.Show();
  if (hookController_) hookController_->object->Destroy();
}

void HookActionController::FinalHitWithDamage() {
  // Set before the checks, so that a blow that finds nobody within reach still lets StepAction end
  // the action.
  hitDone_ = true;
  AbstractFighter& me = *Executer;
  if (!Target || Target->IsDead() || HexCoord::Distance(me.GetPoint(), Target->GetPoint()) != 1) return;
  Target->FighterMovementRotation->LookAtPoint(me.object->Position(), true);
  LandSkillHit(*MakeSkillHit(me, *Target), Action->value, HitClip::Front);
}

void HookActionController::TargetStruck(AbstractFighter* attacker, AttackTypes, float) {
  // The executer's own blows, dealt in HookGrab and Pull, must not loosen the hook.
  if (attacker != Executer && hookController_) hookController_->DettachFromCurrentTarget();
}

void HookActionController::StepAction() {
  if (!hasHookReturned_) return;
  if (!hasFinalHit || hitDone_) return EndAction();
  if (Target) Executer->FighterMovementRotation->LookAtPoint(Target->object->Position(), false);
}

void HookActionController::EndAction() {
  if (!hasFinished_) {
    // Gives the items back and destroys the hook when the action is cut short before the hook has
    // returned.
    HookReturned();
    if (Executer) {
      Executer->AnimationNotifier->OnSkillHit.Remove(this, &HookActionController::SkillHit);
      Executer->OnAttackReceived.Remove(this, &HookActionController::ExecuterStruck);
    }
    if (Target) Target->OnAttackReceived.Remove(this, &HookActionController::TargetStruck);
  }
  ActionController::EndAction();
}

std::optional<int> HookActionController::TrapsOnTheWay(const AbstractFighter& executer,
                                                       const AbstractFighter& target) const {
  bool trap = false;
  for (HexCoord c : HexKit::Line(executer.GetPoint(), target.GetPoint(), true)) {
    QevGridCell* cell = executer.MyGrid->GetCell(c);
    if (!cell) continue;
    // Tested before this cell's own trap is noted, so a blocked cell matters once a trap came
    // earlier on the line. Free, trap, blocked gives none; blocked, trap, free gives 1.
    if (trap && !cell->IsAccessible(nullptr)) return std::nullopt;
    trap |= cell->AssignedTrap != nullptr;
  }
  return int(trap);
}

int HookActionController::EvaluateWeightForAI(const ConsideredUse& use) const {
  if (!use.target || use.target->IsDead() || use.target->GetStatValue(StatType::PUSH_MULTIPLIER) <= 0.01f)
    return AI_NEVER;
  auto traps = TrapsOnTheWay(use.executer, *use.target);
  if (!traps) return AI_NEVER;
  // A trap on the way is worth the maximum without a final blow and 1 with it. Without a trap the
  // weight is AI_NEVER, which the cases below can still raise.
  int weight = *traps == 0 ? AI_NEVER : hasFinalHit ? 1 : AI_EVALUATION_MAX_WEIGHT;
  if (weight == AI_EVALUATION_MAX_WEIGHT || !use.triggerTarget || use.triggerTarget->IsDead()) return weight;
  float mine = use.executer.MyLifeModule->GetPercentage(), theirs = use.target->MyLifeModule->GetPercentage();
  if (use.trigger == SkillAIEvaluationTrigger::OnEnemyPreAttack && use.triggerTarget != &use.executer &&
      mine >= EXECUTER_HEALTH_UMBRAL) {
    HexCoord behind = QevGrid::GetHexForwardPoint(*use.triggerTarget->object, use.triggerTarget->GetPoint(), 180, 1);
    if (behind == use.target->GetPoint() && use.executer.MyGrid->IsInsideGrid(behind)) return AI_EVALUATION_MAX_WEIGHT;
    if (use.triggerTarget->MyLifeModule->GetPercentage() <= ALLY_LOW_HEALTH_UMBRAL) return std::max(weight, 1);
    // With the executer at 0.6 life and triggerTarget at 0.8, a target at 0.04 earns the maximum,
    // one at 0.1 at least 1, and one at 0.2 keeps its weight.
    if (hasFinalHit && theirs < ENEMY_HEALTH_UMBRAL_2) return AI_EVALUATION_MAX_WEIGHT;
    if (hasFinalHit && theirs < ENEMY_HEALTH_UMBRAL_1) return std::max(weight, 1);
  }
  if (use.trigger == SkillAIEvaluationTrigger::OnMovementEnd && use.triggerTarget == &use.executer) {
    // Attack points are left but no enemy is in range, so pulling one closer gives them a use.
    bool canStrike = use.executer.GetConsumableStatPoints(StatType::ATTACK_POINTS) >= 1 &&
                     use.executer.GetEnemiesInRange(false).empty();
    if (canStrike && (hasFinalHit || mine >= EXECUTER_HEALTH_UMBRAL)) return std::max(weight, 1);
  }
  return weight;
}
