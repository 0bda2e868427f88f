/*
 * Three passives that listen to the attacks of their owner and his enemies. They change the
 * passing AttackResult in place and hand it on, so later readers see the new type, damage and
 * roles. The first counts attacks and turns one into a block or dodge, which it announces by a
 * static event; the third hears that event as well as attacks, and puts a condition on the
 * opponent. The second stores damage received and adds a share of it to the owner's attacks until
 * the turn step ends.
 */
#include "rules/fight/skills/AttackReactionPassives.h"

#include "rules/fight/Arena.h"
#include "rules/fight/TurnsManager.h"
#include "rules/fight/skills/HeldItem.h"
#include "rules/fight/skills/SkillFeedback.h"
#include "rules/fight/skills/SkillsManager.h"

// Shared by all instances, so a listener has to compare the executer of the one who raises it.
Event<AutoBlockOrDodgeNextAttackPassiveAction&, AttackResultPtr>
    AutoBlockOrDodgeNextAttackPassiveAction::AutoBlockTriggered;

DESCRIBE(AutoBlockOrDodgeNextAttackPassiveAction) {
  type.Base<PassiveActionController>();
  FIELDS(m_dodge, m_skillReadyIcon);
}
DESCRIBE(PassiveAccumulatedDamageToTauntAction) {
  type.Base<PassiveActionController>();
  FIELDS(m_tauntSkill);
}
DESCRIBE(ApplyConditionOnAttackReceivedPassiveAction) {
  type.Base<PassiveActionController>();
  FIELDS(m_attackTypesFilter, m_damageConditionToApply, m_particles);
}

namespace {
bool IsAnswer(const AttackResult& result) {
  return result.attackType == AttackTypes::COUNTER || result.attackType == AttackTypes::BLOCK;
}
}  // namespace

void AutoBlockOrDodgeNextAttackPassiveAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  Executer->OnAttack.Add(this, &AutoBlockOrDodgeNextAttackPassiveAction::OwnAttack);
  Executer->OnCounterReceived.Add(this, &AutoBlockOrDodgeNextAttackPassiveAction::CounterReceived);
  MyArena->OnCombatStarted.Add(this, &AutoBlockOrDodgeNextAttackPassiveAction::ListenToEnemies);
  Refresh(true);
}
void AutoBlockOrDodgeNextAttackPassiveAction::ListenToEnemies(Arena& arena) {
  if (!Executer) return;
  // The other side's fighters, asked for when combat starts.
  for (AbstractFighter* f : arena.GetFighters(!Executer->IsPlayer()))
    f->OnAttack.Add(this, &AutoBlockOrDodgeNextAttackPassiveAction::EnemyAttacks);
}

// Counts an attack and, when it is due, turns it. False means that the caller must leave the roles
// alone: the type isn't counted, or it is a skill. True doesn't mean that the attack was turned,
// so callers look at the type as well.
bool AutoBlockOrDodgeNextAttackPassiveAction::ModifyNextReceivedAttack(const AttackResultPtr& result) {
  AttackTypes type = result->attackType;
  if (type == AttackTypes::TRAP || type == AttackTypes::WALL || type == AttackTypes::DODGE ||
      type == AttackTypes::CLIFF)
    return false;
  // Counted before the test, so the present attack is included. A skill counts too, but is neither
  // turned nor resets the count.
  ++attacksReceived_;
  if (GetAttacksLeft() < 1 && type != AttackTypes::SKILL) {
    attacksReceived_ = 0;
    result->attackType = m_dodge ? AttackTypes::DODGE : AttackTypes::BLOCK;
    result->pushedCells = result->fleePoints = 0;
    result->damageModifier = 0;
    if (!m_dodge) result->damage = 0;  // a dodge without room lands the blow
    CombatFeedback::SetNextImageForLabel.Raise(*Executer->object, m_skillReadyIcon, CombatFeedback::NextImage::DAMAGE);
    AutoBlockTriggered.Raise(*this, result);
  }
  Refresh(true);
  return type != AttackTypes::SKILL;
}

// In a block the one who blocks stands as attacker, as in any answer. The owner is the target
// here, so a block swaps the roles and a dodge leaves them.
AttackResultPtr AutoBlockOrDodgeNextAttackPassiveAction::EnemyAttacks(AttackResultPtr result) {
  if (result->target == Executer && !IsAnswer(*result) && ModifyNextReceivedAttack(result) &&
      result->attackType == AttackTypes::BLOCK)
    std::swap(result->attacker, result->target);
  return result;
}
// The reverse case: the owner is answering and already stands as attacker. A block fits that; for
// a dodge the enemy has to become the attacker again.
AttackResultPtr AutoBlockOrDodgeNextAttackPassiveAction::OwnAttack(AttackResultPtr result) {
  if (result->attacker == Executer && IsAnswer(*result) && ModifyNextReceivedAttack(result) &&
      result->attackType == AttackTypes::DODGE) {
    std::swap(result->attacker, result->target);
    result->damage = 0;  // what he would have struck back with
  }
  return result;
}
// A counter against the owner has him as target, so again it is the block that swaps.
AttackResultPtr AutoBlockOrDodgeNextAttackPassiveAction::CounterReceived(AttackResultPtr result) {
  if (result->target == Executer && ModifyNextReceivedAttack(result) && result->attackType == AttackTypes::BLOCK)
    std::swap(result->attacker, result->target);
  return result;
}

void PassiveAccumulatedDamageToTauntAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  Executer->OnAttack.Add(this, &PassiveAccumulatedDamageToTauntAction::OwnAttack);
  Executer->OnAttackReceived.Add(this, &PassiveAccumulatedDamageToTauntAction::OnAttackReceived);
  TurnsManager::OnTurnStepEnds.Add(this, &PassiveAccumulatedDamageToTauntAction::StepEnds);
  MyArena->OnCombatStarted.Add(this, &PassiveAccumulatedDamageToTauntAction::ListenToEnemies);
  // Also at once, so that a passive started during a fight hears the enemies without waiting for a
  // combat to start.
  ListenToEnemies(*MyArena);
  ActionController* taunt = Taunt();
  // Read once, at the start, and cut to a whole number. It is 0 without a taunt, and then nothing
  // is ever added to an attack.
  percentajeToApply_ = taunt ? int(taunt->Action->value) : 0;
}
void PassiveAccumulatedDamageToTauntAction::ListenToEnemies(Arena& arena) {
  if (!Executer) return;
  for (AbstractFighter* f : arena.GetFighters(!Executer->IsPlayer()))
    f->OnAttack.Add(this, &PassiveAccumulatedDamageToTauntAction::EnemyAttacks);
}
// Null once the taunt is no longer active on the owner; the methods below take that as the sign to
// finish.
ActionController* PassiveAccumulatedDamageToTauntAction::Taunt() const {
  return m_tauntSkill && Executer ? MyArena->SkillsManager->GetActiveSkillIfExist(*Executer, Executer, *m_tauntSkill)
                                  : nullptr;
}

// Rounded up: with 30 percent, 25 stored points add 7.5, which becomes 8.
float PassiveAccumulatedDamageToTauntAction::CalculateDamageToAdd(float stored) const {
  return percentajeToApply_ > 0 ? std::ceil(float(percentajeToApply_) * stored / 100) : 0;
}
// The addition in whole percent of health, rounded down: 8 points of 200 health are 4. Without
// health it is 0, which also avoids a division by zero.
int PassiveAccumulatedDamageToTauntAction::ShareOfHealth(float damage) const {
  int health = int(Executer->GetStatValue(StatType::HEALTH));
  return health > 0 ? int(CalculateDamageToAdd(damage)) * 100 / health : 0;
}

void PassiveAccumulatedDamageToTauntAction::OnAttackReceived(AbstractFighter*, AttackTypes type, float damage) {
  if (hasFinished_) return;
  if (!Taunt()) {
    // With the taunt gone nothing more is stored, but what is there already stays until it is used
    // up or lost.
    if (totalDamageToAdded_ == 0) EndAction();
    return;
  }
  if (type == AttackTypes::TRAP || type == AttackTypes::WALL || type == AttackTypes::DAMAGE_CONDITION ||
      type == AttackTypes::CLIFF)
    return;
  // A counter empties the store first; its own damage then starts the new one.
  if (type == AttackTypes::COUNTER) RestartCounterAndDestroyIfNecessary();
  int health = int(Executer->GetStatValue(StatType::HEALTH));
  // Whole hundreds of health count. With 250 health and 30 percent this is 200 / 30 = 6. A hit of
  // 5 would add 2 points, 0 percent of health, so 6 is stored; a hit of 7 adds 3 points, 1
  // percent, and is stored as it is. Below 100 health the least is 0.
  int least = percentajeToApply_ > 0 ? health / 100 * 100 / percentajeToApply_ : 0;  // so that a small hit counts too
  float added = ShareOfHealth(damage) > 0 ? damage : float(least);
  totalDamageToAdded_ += added;
  if (added > 0) Refresh(true);
}

AttackResultPtr PassiveAccumulatedDamageToTauntAction::OwnAttack(AttackResultPtr result) {
  if (hasFinished_) return result;
  if (result->attacker == Executer && result->attackType != AttackTypes::BLOCK) {
    result->damage += CalculateDamageToAdd(totalDamageToAdded_);
    // The store isn't emptied yet, so further attacks in the same turn step get the same addition.
    // StepEnds empties it.
    attackApplied_ = true;
  } else if (result->attacker != Executer && result->attackType == AttackTypes::COUNTER) {
    // The owner's attack was countered, and the store is lost.
    RestartCounterAndDestroyIfNecessary();
  }
  return result;
}
AttackResultPtr PassiveAccumulatedDamageToTauntAction::EnemyAttacks(AttackResultPtr result) {
  // Here a block by an enemy costs the store as well as a counter.
  if (!hasFinished_ && result->target == Executer && IsAnswer(*result)) RestartCounterAndDestroyIfNecessary();
  return result;
}
void PassiveAccumulatedDamageToTauntAction::StepEnds(ITurnTarget*) {
  // The exchange clears the mark even when the action has finished, so one attack empties the
  // store once.
  if (std::exchange(attackApplied_, false) && !hasFinished_) RestartCounterAndDestroyIfNecessary();
}
// Zeroed before Refresh, so that listeners who read the effect get 0. Then it ends if the taunt
// has run out in the meantime.
void PassiveAccumulatedDamageToTauntAction::RestartCounterAndDestroyIfNecessary() {
  totalDamageToAdded_ = 0;
  Refresh(false);
  if (!Taunt()) EndAction();
}
// Percent of health, not points of damage.
std::string PassiveAccumulatedDamageToTauntAction::GetReadableEffect(bool) const {
  return std::to_string(ShareOfHealth(totalDamageToAdded_));
}

void ApplyConditionOnAttackReceivedPassiveAction::StartExecutingAction(Callback callback) {
  PassiveActionController::StartExecutingAction(std::move(callback));
  // The whole part of the value: 2.7 gives a time of 2.
  m_damageConditionToApply.time = std::trunc(Action->value);
  Executer->OnAttack.Add(this, &ApplyConditionOnAttackReceivedPassiveAction::OnAttack);
  AutoBlockOrDodgeNextAttackPassiveAction::AutoBlockTriggered.Add(
      this, &ApplyConditionOnAttackReceivedPassiveAction::AutoBlocked);
}
// A failed attack was answered: its roles are those of the answer.
AttackResultPtr ApplyConditionOnAttackReceivedPassiveAction::OnAttack(AttackResultPtr result) {
  bool failed = result->successes < 1;
  auto& owner = failed ? result->attacker : result->target;
  // With an empty filter nothing is applied from here; AutoBlocked doesn't ask the filter.
  if (owner == Executer && std::ranges::count(m_attackTypesFilter, result->attackType))
    ApplyCondition(failed ? result->target : result->attacker, result);
  return result;
}
// The event is raised before the roles are swapped, so the owner may be on either side: target of
// a plain attack, attacker in an answer. The condition goes to whichever is the other.
void ApplyConditionOnAttackReceivedPassiveAction::AutoBlocked(AutoBlockOrDodgeNextAttackPassiveAction& by,
                                                              AttackResultPtr result) {
  if (by.Executer == Executer && result->attackType == AttackTypes::BLOCK)
    ApplyCondition(result->attacker == Executer ? result->target : result->attacker, result);
}
void ApplyConditionOnAttackReceivedPassiveAction::ApplyCondition(AbstractFighter* other,
                                                                 const AttackResultPtr& result) {
  // The same result can arrive both by the block event and by OnAttack; remembering the last one
  // applies the condition once. The reference is weak and doesn't keep the result alive.
  if (hasFinished_ || !other || other->IsDead() || lastAttackedResult_.lock() == result) return;
  lastAttackedResult_ = result;
  MarkNextLabel(*this, *Executer, CombatFeedback::NextImage::DAMAGE);
  EmitAt(m_particles, RaisedHand(*Executer, false));
  // Sets a condition but no damage, and plays no hit animation.
  other->ApplyDamage({.attacker = Executer,
                      .type = AttackTypes::SKILL,
                      .playHitAnimation = false,
                      .condition = &m_damageConditionToApply});
}
