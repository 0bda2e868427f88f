/*
 * Computes the outcome of an attack. The roll gives a number of successes, and its sign decides
 * whether the attack table or the defense table of the fighter who rolled fills in the result;
 * critical hit and damage are worked out after that. A negative roll swaps the roles, so that the
 * defender becomes the attacker of the result.
 */
#include "rules/fight/AttackRules.h"

#include "core/chance/DependentRandom.h"
#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"

bool AttackResult::TargetWillDie() const {
  // Exactly enough damage kills: 10 life against damage 5 with a multiplier of 2 is a death.
  return target && !target->MyLifeModule->invulnerable &&
         target->MyLifeModule->GetCurrentLife() <= damage * target->DamageMultiplier();
}

std::string AttackResult::ToString() const {
  return Log::Fill(
      "<color={0}>[AttackResult] {1} From: {2} To:{3} Damage:{4} Succeses:{5} Pushed Cells:{6} Flee Points:{7}</color>",
      {attacker && attacker->IsPlayer() ? "cyan" : "yellow", EnumName(attackType),
       attacker ? attacker->object->name : "", target ? target->object->name : "", Log::ToText(damage),
       Log::ToText(successes), Log::ToText(pushedCells), Log::ToText(fleePoints)});
}

int AttackRules::RollDiceForSucceses(AbstractFighter& attacker, AbstractFighter& attacked, AttackTypes attackType) {
  if (attackType == AttackTypes::SKILL) return 1;
  float A = attacker.GetStatValue(StatType::ATTACK);
  float d = 0;
  if (!attacked.IsConditionActive(DamageTypes::STUN)) {
    d = attacked.GetDefenseMultiplierByType(attacker.type) * attacked.GetStatValue(StatType::DEFENSE) * 0.5f;
    if (attackType == AttackTypes::BACK) d *= attacked.GetStatValue(StatType::BACK_DEFENSE_MULTIPLIER);
  }
  // With A = 10 and d = 5 hits start from 2/3 and failures from 1/3, and each further step weighs
  // 1.5 times less. Against a stunned defender d is 0, so with any attack p is 1 and failures have
  // no weight.
  float p = A + d > 0 ? A / (A + d) : 1;
  std::vector<float> weights;
  auto add = [&](float share, int count) {
    for (int i = 0; i < count; ++i, share /= 1.5f) weights.push_back(share);
  };
  add(p, 5);
  add(1 - p, 6);
  int index = Zuv::DependentRandom::WhatProcked(attacker.object->name + attacked.object->name, weights);
  // Indices 0 to 4 become 1 to 5, and 5 to 10 become -1 to -6; there is no outcome of 0.
  int successes = index <= 4 ? index + 1 : 4 - index;
  if (attacked.m_isBanner) successes = std::max(successes, 1);  // it neither blocks nor strikes back
  return attacker.OnSuccesesCalculated.Raise(successes, attacked);
}

bool AttackRules::RollDiceForCritic(const AbstractFighter& owner, const AbstractFighter& attacker,
                                    AttackTypes attackType) {
  if (attackType == AttackTypes::SKILL || attackType == AttackTypes::BLOCK) return false;
  // The draw is keyed by the fighter who rolled, but the chance is that of whoever strikes in the
  // result.
  return Zuv::DependentRandom::IsProcked(owner.object->name + "Critic",
                                         attacker.GetStatValue(StatType::CRITICAL_CHANCES));
}

AttackResultPtr AttackRules::GenerateAttackResult(AbstractFighter& owner, AbstractFighter& target, int successes,
                                                  AttackTypes attackType) {
  auto result = std::make_shared<AttackResult>();
  result->successes = successes;
  // With 3 attack points in all and 2 left this is the second attack.
  result->succesiveAttacksCounter =
      int(owner.GetStatValue(StatType::ATTACK_POINTS)) - owner.GetConsumableStatPoints(StatType::ATTACK_POINTS) + 1;
  if (successes >= 0) {
    result->attackType = attackType;
    result->target = target;
    result->attacker = owner;
    owner.CheckAttackResultTable(*result);
  } else {  // the outcome is the defender's
    result->target = owner;
    result->attacker = target;
    owner.CheckDefenseResultTable(*result);
  }
  result->attackerHexpoint = result->attacker->GetPoint();
  result->targetHexPoint = result->target->GetPoint();
  // The tables come first, because the critical draw and the damage read the type and the modifier
  // from the result.
  result->isCritic = RollDiceForCritic(owner, *result->attacker, result->attackType);
  result->damage =
      result->target->CalculateDamage(*result->attacker, result->attackType, result->isCritic, result->damageModifier);
  ++owner.MyCombatStatistics.attacksDone;
  if (result->attackType == AttackTypes::COUNTER && result->attacker != &owner)
    ++result->attacker->MyCombatStatistics.attacksDone;
  return result;
}

bool AttackRules::IsInStagedDeath(const AbstractFighter& fighter) {
  constexpr auto NONE = AbstractFighter::MEMORABLE_DEATHS::None;
  // The executer counts for as long as he is marked, the victim only until he is dead.
  return fighter.MemorableDeathExecuter != NONE || (fighter.MemorableDeathReceiver != NONE && !fighter.IsDead());
}
