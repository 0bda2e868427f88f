#include "rules/fight/AttackRules.h"

#include <limits>

#include "core/chance/DependentRandom.h"
#include "engine/base/log.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/CombatSettings.h"

bool AttackResult::TargetWillDie() const {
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
  float p = A + d > 0 ? A / (A + d) : 1;
  std::vector<float> weights;
  auto add = [&](float share, int count) {
    for (int i = 0; i < count; ++i, share /= 1.5f) weights.push_back(share);
  };
  add(p, 5);
  add(1 - p, 6);
  int index = Zuv::DependentRandom::WhatProcked(attacker.object->name + attacked.object->name, weights);
  int successes = index <= 4 ? index + 1 : 4 - index;
  return attacker.OnSuccesesCalculated.Raise(successes, attacked);
}

bool AttackRules::RollDiceForCritic(const AbstractFighter& owner, const AbstractFighter& attacker,
                                    AttackTypes attackType) {
  if (attackType == AttackTypes::SKILL || attackType == AttackTypes::BLOCK) return false;
  return Zuv::DependentRandom::IsProcked(owner.object->name + "Critic",
                                         attacker.GetStatValue(StatType::CRITICAL_CHANCES));
}

AttackResultPtr AttackRules::GenerateAttackResult(AbstractFighter& owner, AbstractFighter& target, int successes,
                                                  AttackTypes attackType) {
  auto result = std::make_shared<AttackResult>();
  result->successes = successes;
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
  result->isCritic = RollDiceForCritic(owner, *result->attacker, result->attackType);
  result->damage =
      result->target->CalculateDamage(*result->attacker, result->attackType, result->isCritic, result->damageModifier);
  ++owner.MyCombatStatistics.attacksDone;
  if (result->attackType == AttackTypes::COUNTER && result->attacker != &owner)
    ++result->attacker->MyCombatStatistics.attacksDone;
  return result;
}

namespace {
int Floor(float v) { return int(std::floor(v)); }
float MovementFactor(const AbstractFighter& f) {
  auto* entry = f.MyStats->GetStat(StatType::MOVEMENT_POINTS);
  return entry ? entry->Multiplier() : 1;
}
}  // namespace

void AbstractFighter::CheckAttackResultTable(AttackResult& r) {
  if (r.successes < 0) {
    Log::Error("[ERROR] _result must be always > 0");
    r.successes = 0;
  }
  r.damageModifier = std::max(1.0f, float(std::abs(r.successes) - 5));
  if (r.attackType == AttackTypes::COUNTER)
    r.damageModifier *= r.attacker->GetStatValue(StatType::COUNTER_DAMAGE_MULTIPLIER);
  r.pushedCells = Floor(r.target->GetStatValue(StatType::PUSH_MULTIPLIER) * r.pushedCells);
  if (r.attackType == AttackTypes::BLOCK) {
    r.damageModifier = 0;
    r.pushedCells = r.fleePoints = 0;
  } else if (r.target->IsGrounded() && !r.affectsGrounded) {
    r.pushedCells = 0;
  }
  r.fleePoints = int(std::nearbyint(MovementFactor(*this) * r.fleePoints));
}

void AbstractFighter::CheckDefenseResultTable(AttackResult& r) {
  if (r.attackType == AttackTypes::DODGE) std::swap(r.attacker, r.target);
  if (!r.attacker->CanAttackTo(*r.target)) {
    r.attackType = AttackTypes::BLOCK;
    r.pushedCells = 0;
  }
  r.pushedCells = r.target->IsGrounded() ? 0 : Floor(r.target->GetStatValue(StatType::PUSH_MULTIPLIER) * r.pushedCells);
  r.fleePoints = int(std::nearbyint(MovementFactor(*this) * r.fleePoints));
}

float AbstractFighter::CalculateDamage(const AbstractFighter& attacker, AttackTypes type, bool isCritic,
                                       float customDamageMultiplier) const {
  float DMG = attacker.GetStatValue(StatType::DAMAGE);
  if (type == AttackTypes::DAMAGE_CONDITION || DMG == 0) return 0;
  float c = CombatSettings::Get().damageArmorRelation.At(GetStatValue(StatType::ARMOR) / ARMOR_NUMBER_TWEAK / DMG);
  float counter = type == AttackTypes::COUNTER ? GetStatValue(StatType::COUNTER_DAMAGE_RECEIVED_MULTIPLIER) - 1 : 0;
  float back = type == AttackTypes::BACK ? (GetStatValue(StatType::BACKSTAB_DAMAGE_RECEIVED_MULTIPLIER) - 1) +
                                               (attacker.GetStatValue(StatType::BACKSTAB_DAMAGE_MULTIPLIER) - 1)
                                         : 0;
  float critical = isCritic ? attacker.GetStatValue(StatType::CRITICAL_DAMAGE_MULTIPLIER) - 1 : 0;
  float s = (customDamageMultiplier - 1) + counter + back + critical + 1;
  return DMG * (c * std::max(0.0f, s));
}

bool AbstractFighter::IsBack(const AbstractFighter& attacker) const {
  HexCoord facing = QevGrid::GetHexForwardDirection(object->LocalEuler().y, 0);
  return attacker.GetPoint() == GetPoint() - facing.Scale(int(attacker.GetStatValue(StatType::ATTACK_RANGE)));
}

HexCoord AbstractFighter::GetBack() const {
  return GetPoint() - QevGrid::GetHexForwardDirection(object->LocalEuler().y, 0);
}

void AbstractFighter::RegisterDefenseMultiplierForType(FighterTypes against, float quantity) {
  defenseMultipliersByType_.try_emplace(against, 1.0f).first->second *= quantity;
}
float AbstractFighter::GetDefenseMultiplierByType(FighterTypes against) const {
  auto found = defenseMultipliersByType_.find(against);
  return found == defenseMultipliersByType_.end() ? 1 : found->second;
}

bool AttackRules::IsInStagedDeath(const AbstractFighter& fighter) {
  constexpr auto NONE = AbstractFighter::MEMORABLE_DEATHS::None;
  return fighter.MemorableDeathExecuter != NONE || (fighter.MemorableDeathReceiver != NONE && !fighter.IsDead());
}
