/*
 * Changes how coming attacks turn out, either by rewriting their results while charges last or by
 * scaling the damage its target takes for some turns. For the rewriting, listeners on the user and
 * on his enemies pass each result through one common test, which spends charges and edits the
 * result in place. Once the charges are gone, the action ends after the attacker has left his
 * fighting state. The blocking variant also switches a flag on its target and puts it back at the
 * end.
 */
#include "rules/fight/skills/ModifyNextAttackReceivedAction.h"

#include "core/texts/VeltrinLocalization.h"
#include "rules/fight/Arena.h"
#include "rules/fight/skills/SkillFeedback.h"
#include "rules/fight/skills/SkillsManager.h"

using NextImage = CombatFeedback::NextImage;

DESCRIBE(ModifyNextAttackReceivedAction) {
  type.Base<ActionController>();
  FIELDS(triggerAttackTypes, newAttackType, resetPushedCells, resetFleePoints, resetDamageModifier, damageMultiplier,
         showSkillLabelInNextReceivedAttack, consumeOnlyWhenValidAttack, modifyIfStuned, skillToCheckError);
}
DESCRIBE(BlockNextAttackAction) { type.Base<ModifyNextAttackReceivedAction>(); }
DESCRIBE(ModifyNextAttackDamageAction) {
  type.Base<StatsBoostAction>();
  FIELDS(stepsLength);
}

void ModifyNextAttackReceivedAction::StartExecutingAction(Callback callback) {
  ActionController::StartExecutingAction(std::move(callback));
  Executer->OnCounterReceived.Add(this, &ModifyNextAttackReceivedAction::CounterReceived);
  Executer->OnAttack.Add(this, &ModifyNextAttackReceivedAction::OwnAttack);
  // The enemies are gathered anew for each configured round, so those present by then are heard
  // too.
  MyArena->OnNextRoundConfigured.Add(this, &ModifyNextAttackReceivedAction::ListenToEnemies);
  ListenToEnemies();
  attacksCounter = int(Action->value);
  TryPlayAnimHelper(*this, false);
}

void ModifyNextAttackReceivedAction::ListenToEnemies(bool) {
  if (!Executer) return;
  for (AbstractFighter* f : MyArena->GetFighters(!Executer->IsPlayer()))
    f->OnAttack.Add(this, &ModifyNextAttackReceivedAction::EnemyAttacks);
}

// The type is compared after the rewriting, so the order of the two tests matters. If an enemy's
// blow on the user becomes a BLOCK, the user is now the attacker and the enemy the target. With a
// different type both keep their roles.
void ModifyNextAttackReceivedAction::Rewrite(const AttackResultPtr& result, AttackTypes exchangedFor) {
  if (ModifyNextReceivedAttack(*result) && result->attackType == exchangedFor)
    std::swap(result->attacker, result->target);
}
AttackResultPtr ModifyNextAttackReceivedAction::EnemyAttacks(AttackResultPtr result) {
  // Answers are left alone here, so they don't cost a charge by this way.
  bool answered = result->attackType == AttackTypes::COUNTER || result->attackType == AttackTypes::BLOCK;
  if (!answered && result->target == Executer) Rewrite(result, AttackTypes::BLOCK);
  return result;
}
AttackResultPtr ModifyNextAttackReceivedAction::OwnAttack(AttackResultPtr result) {
  bool answered = result->attackType == AttackTypes::COUNTER || result->attackType == AttackTypes::BLOCK;
  // In these answers the user already stands as the attacker, so the roles are exchanged only if
  // the result has become a DODGE.
  if (answered && result->attacker == Executer) Rewrite(result, AttackTypes::DODGE);
  return result;
}
AttackResultPtr ModifyNextAttackReceivedAction::CounterReceived(AttackResultPtr result) {
  if (result->target == Executer) Rewrite(result, AttackTypes::BLOCK);
  return result;
}

void ModifyNextAttackReceivedAction::SpendCharge() {
  --attacksCounter;
  Refresh(false);
}

bool ModifyNextAttackReceivedAction::ModifyNextReceivedAttack(AttackResult& result) {
  if (attacksCounter <= 0 || hasFinished_) return false;
  bool accepted = triggerAttackTypes.empty() || std::find(triggerAttackTypes.begin(), triggerAttackTypes.end(),
                                                          result.attackType) != triggerAttackTypes.end();
  bool stunned = !modifyIfStuned && Executer->IsConditionActive(DamageTypes::STUN);
  // Without consumeOnlyWhenValidAttack, an attack of another kind costs a charge as well, though
  // its result stays unchanged.
  if (!consumeOnlyWhenValidAttack || (accepted && !stunned)) SpendCharge();
  if (stunned) return false;
  // Has to come before the roles are exchanged in Rewrite: here the attacker is still the one
  // named in the incoming result, and it is his fight that must end first.
  if (attacksCounter <= 0) EndAfter(*result.attacker);
  if (!accepted) return false;
  if (newAttackType != AttackTypes::NONE) result.attackType = newAttackType;
  if (resetPushedCells) result.pushedCells = 0;
  if (resetFleePoints) result.fleePoints = 0;
  if (resetDamageModifier) result.damageModifier = 0;
  // Scales what the attack already carries: 10 damage with a multiplier of 0.5 becomes 5.
  result.damage *= damageMultiplier;
  if (showSkillLabelInNextReceivedAttack) MarkNextLabel(*this, *Executer, NextImage::DAMAGE);
  return true;
}

// The attack that spent the last charge is played to its end first.
void ModifyNextAttackReceivedAction::EndAfter(AbstractFighter& attacker) {
  attacker.Fsm->OnceOutOf({&attacker.fightingState}, *this, [this] {
    // Charges are counted again at this point, since MergeWith may have refilled them while the
    // attack was played.
    if (!hasFinished_ && attacksCounter <= 0) EndAction();
  });
}

void ModifyNextAttackReceivedAction::EndAction() {
  if (!hasFinished_ && Executer) {
    Executer->OnCounterReceived.Remove(this, &ModifyNextAttackReceivedAction::CounterReceived);
    Executer->OnAttack.Remove(this, &ModifyNextAttackReceivedAction::OwnAttack);
  }
  ActionController::EndAction();
}

void ModifyNextAttackReceivedAction::MergeWith(ActionController& other) {
  ActionController::MergeWith(other);
  // Using the skill again refills but does not add up: 2 charges left and a new value of 3 make 3,
  // not 5, and a smaller value takes nothing away.
  attacksCounter = std::max(attacksCounter, int(other.Action->value));
  TryPlayAnimHelper(*this, false);
  Refresh(true);
}

// Ends at once when nothing is left, without waiting for a fight as EndAfter does. Taking 3 from 2
// charges stops at 0.
void ModifyNextAttackReceivedAction::ReductionCounter(int quantity) {
  attacksCounter = std::max(0, attacksCounter - quantity);
  Refresh(false);
  if (attacksCounter < 1 && !hasFinished_) EndAction();
}

std::string ModifyNextAttackReceivedAction::DoErrorsCheckBeforeApply() {
  // With no skill set, or with that skill not running, there is no error.
  if (!skillToCheckError || !MyArena->SkillsManager->GetActiveSkillIfExist(*Executer, Target, *skillToCheckError))
    return "";
  return VeltrinLocalization::Get("CANT_USE_SKILL_BECAUSE_OF_OTHER",
                                  {VeltrinLocalization::Get(skillToCheckError->nameKey)});
}

int ModifyNextAttackReceivedAction::EvaluateWeightForAI(const ConsideredUse& use) const {
  for (ActionController* running : use.executer.MyArena->SkillsManager->GetAllActiveSkills(*use.target, use.skill))
    if (auto* same = dynamic_cast<ModifyNextAttackReceivedAction*>(running); same && same->attacksCounter > 0)
      return AI_NEVER;
  return 0;
}

void BlockNextAttackAction::StartExecutingAction(Callback callback) {
  ModifyNextAttackReceivedAction::StartExecutingAction(std::move(callback));
  // Stores the old flag while clearing it, so that EndAction can put back exactly what was there.
  originalResetAttackPointsValue_ = std::exchange(Target->resetAttackerAttackPointsWhenBlock, false);
}
void BlockNextAttackAction::EndAction() {
  // Done before the base ends the action, while hasFinished_ still tells that the flag is to be
  // restored.
  if (!hasFinished_ && Target) Target->resetAttackerAttackPointsWhenBlock = originalResetAttackPointsValue_;
  ModifyNextAttackReceivedAction::EndAction();
}

void ModifyNextAttackDamageAction::StartExecutingAction(Callback callback) {
  StatsBoostAction::StartExecutingAction(std::move(callback));
  SetCounters(stepsLength);
  Target->OnAttackReceived.Add(this, &ModifyNextAttackDamageAction::AttackReceived);
  // The target's own multiplier does the scaling, so AttackReceived has nothing to do but mark the
  // label.
  Target->ModifyDamageMultiplier(Action->value);
}
void ModifyNextAttackDamageAction::AttackReceived(AbstractFighter*, AttackTypes, float) {
  if (!hasFinished_) MarkNextLabel(*this, *Target, NextImage::DAMAGE);
}
// Starts the turns afresh without touching the multiplier again, so repeated use lengthens the
// effect but does not stack it.
void ModifyNextAttackDamageAction::MergeWith(ActionController& other) {
  ActionController::MergeWith(other);
  TryPlayAnimHelper(other, false);
  SetCounters(stepsLength);
  Refresh(true);
}
void ModifyNextAttackDamageAction::EndAction() {
  // Passes the value mirrored around 1: after a start with 1.5 this is 0.5. The guard keeps it to
  // a single call.
  if (!hasFinished_ && Target) Target->ModifyDamageMultiplier(2 - Action->value);
  StatsBoostAction::EndAction();
}
