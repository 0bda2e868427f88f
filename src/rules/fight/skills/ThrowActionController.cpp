/*
 * Throws an object at one target when the clip reaches its hit moment, and strikes when it
 * arrives. StartExecutingAction hides the held weapon and registers the callback; Throw launches
 * the copy, and HandleOnCollision deals the damage and ends the action. Until the launch a blow to
 * the thrower ends the action; after it, the thrower's death still does. The confusion variant
 * changes only the weight for the AI.
 */
#include "rules/fight/skills/ThrowActionController.h"

#include "engine/base/log.h"
#include "engine/render/model_view.h"
#include "engine/world/world.h"
#include "rules/fight/Arena.h"
#include "rules/fight/ReplayClock.h"
#include "rules/fight/ThrowableObject.h"
#include "rules/fight/skills/SkillScriptableObject.h"
#include "rules/fight/skills/SkillStrike.h"

DESCRIBE(ThrowActionController) {
  type.Base<ActionController>();
  FIELDS(throwablePrefabName, interruptEnemyStep, healthUmbralForAIWeightWheninterruptEnemyStep);
}
DESCRIBE(ConfusionSkillActionController) { type.Base<ThrowActionController>(); }

void ThrowActionController::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  AbstractFighter& me = *Executer;
  PlayActionAnim(false);
  me.FighterMovementRotation->LookAtPoint(Target->object->Position(), true);
  std::string path = throwablesPath;
  path += "/" + throwablePrefabName;
  auto* original = Assets::Template<ThrowableObject>(path);
  if (!original) {
    Log::Error("[ERROR] No throwable object found in: {0}", path);
    return EndAction();
  }
  auto* look = original->object->GetInChildren<ModelView>(true);
  heldWeapon_.Hide(me, false, look ? look->model : "");
  me.OnAttackReceived.Add(this, &ThrowActionController::ExecuterStruck);
  me.MyLifeModule->OnKill.Add(this, &ThrowActionController::ExecuterKilled);
  me.AnimationNotifier->OnSkillTickIncrease.Add(this, &ThrowActionController::SkillTick);
  me.AnimationNotifier->RegistreSkillHitCallback(*this, [this, original] {
    // Without this test a clip that runs on after the end would still throw.
    if (!hasFinished_) Throw(*original);
  });
}

void ThrowActionController::Throw(const ThrowableObject& original) {
  AbstractFighter& me = *Executer;
  heldWeapon_.LetGo();
  newThrowable_ =
      *World::Get().Instantiate(*original.object, RaisedHand(me, false), me.object->Rotation()).Get<ThrowableObject>();
  // Subscribed before the launch, so that a collision during Throw isn't missed.
  newThrowable_->OnCollision.Add(this, &ThrowActionController::HandleOnCollision);
  newThrowable_->Throw(me, *Target);
  canBeInterrupted_ = false;
}

// The fighter passed in is ignored: the strike goes to Target. Whether it is dead is asked after
// the strike, which may have killed it, and hasFinished_ is tested once more because the strike's
// events may have ended the action.
void ThrowActionController::HandleOnCollision(AbstractFighter&) {
  if (hasFinished_) return;
  AbstractFighter& target = *Target;
  StrikeFromAfar(*Executer, target, Action->value);
  if (interruptEnemyStep && !target.IsDead()) BreakNextStep(target);
  if (!hasFinished_) EndAction();
}

void ThrowActionController::SkillTick() { ReplayClock::IncrementTickCount("SkillTick"); }
void ThrowActionController::ExecuterStruck(AbstractFighter*, AttackTypes, float) {
  if (canBeInterrupted_ && !hasFinished_) EndAction();
}
void ThrowActionController::ExecuterKilled(Object*) {
  if (!hasFinished_) EndAction();
}

void ThrowActionController::Interrupt() {
  ActionController::Interrupt();
  // Drops a throw that is still waiting for the clip.
  if (Executer) Executer->AnimationNotifier->RemoveSkillHitCallbacks();
}

void ThrowActionController::EndAction() {
  // The cleanup comes before the base call, which sets hasFinished_; on a repeated call it is
  // skipped.
  if (!hasFinished_ && Executer) {
    AbstractFighter& me = *Executer;
    heldWeapon_.Show();
    me.OnAttackReceived.Remove(this, &ThrowActionController::ExecuterStruck);
    me.MyLifeModule->OnKill.Remove(this, &ThrowActionController::ExecuterKilled);
    me.AnimationNotifier->OnSkillTickIncrease.Remove(this, &ThrowActionController::SkillTick);
  }
  ActionController::EndAction();
}

int ThrowActionController::EvaluateWeightForAI(const ConsideredUse& use) const {
  if (interruptEnemyStep) {
    if (!use.target->IsIdle() || use.target->IsMyTurn()) return AI_EVALUATION_MAX_WEIGHT;
    return use.target->MyLifeModule->GetPercentage() <= healthUmbralForAIWeightWheninterruptEnemyStep ? 0 : AI_NEVER;
  }
  auto& modifiers = use.skill.GetDamageModifiers(0);
  // Only the first modifier counts: if its condition is already active on the target, the answer
  // is AI_NEVER.
  if (modifiers.empty() || !modifiers[0].damageCondition) return 0;
  return use.target->IsConditionActive(modifiers[0].damageCondition->damageType) ? AI_NEVER : 0;
}

int ConfusionSkillActionController::EvaluateWeightForAI(const ConsideredUse& use) const {
  int weight = ThrowActionController::EvaluateWeightForAI(use);
  if (weight < 0) return weight;
  int movement = use.executer.IsMyTurn() ? use.target->GetConsumableStatPoints(StatType::MOVEMENT_POINTS)
                                         : int(use.target->GetStatValue(StatType::MOVEMENT_POINTS));
  // With 3 movement points and range 1 the reach is 4, so a fighter 4 cells away counts and one 5
  // away doesn't. The executer itself is counted among mine when it is near enough.
  int reach = movement + int(use.target->GetStatValue(StatType::ATTACK_RANGE)), mine = 0, theirs = 0;
  bool weak = false;
  for (AbstractFighter* f : use.executer.MyArena->GetFighters()) {
    if (f == use.target || f->IsDead() || HexCoord::Distance(f->GetPoint(), use.target->GetPoint()) > reach) continue;
    bool own = f->IsPlayer() == use.executer.IsPlayer();
    ++(own ? mine : theirs);
    weak |= own && f->MyLifeModule->GetPercentage() < healthUmbralForAIWeightWheninterruptEnemyStep;
  }
  if (theirs > 0) return mine > 0 ? 0 : AI_NEVER;
  // Here nobody of the target's side is near. With no one of the executer's side either, the base
  // weight stays; one healthy fighter gives 1, and two, or a weak one, give the top weight.
  return mine == 0 ? weight : mine > 1 || weak ? AI_EVALUATION_MAX_WEIGHT : 1;
}
