/*
 * Describes the fields of conditions and their entries, and decides whether an entry is resisted
 * and how two entries become one.
 */
#include "rules/fight/conditions/DamageCondition.h"

#include "engine/base/log.h"
#include "rules/fight/CombatRandom.h"
#include "rules/fight/CombatSettings.h"

DESCRIBE(DamageCondition) {
  type.Base<DataAsset>();
  FIELDS(damageType, damageParticles, particleAttachToHead, cancelOnAttacked, icon, statModifiers, actions, value);
}
DESCRIBE(DamageCondition::DamageConditionSerializable) {
  FIELDS(damageCondition, time, uses, chance, targetIsExecuter, ignoreAttackTypes);
  type.Transient("usesCounter", &DamageCondition::DamageConditionSerializable::usesCounter);
}

DamageConditionEntry::SaveRoll DamageConditionEntry::DoSaveRoll(float chanceModifier, float defenderPower,
                                                                float attackerPower) const {
  auto clamp01 = [](float v) { return std::clamp(v, 0.0f, 1.0f); };
  float a = CombatSettings::Get().saveRollChancesByPowerDifference.At(attackerPower / defenderPower);
  float c = clamp01(clamp01(a * (chance * 2)) * chanceModifier);
  float r = CombatRandom::Range(seedID, 0.0f, 1.0f, "DoSaveRoll");
  if (c > r) return {};
  // A modifier of 0 makes c 0, so the save succeeds whatever the roll. The two last flags tell
  // that case from a save won by the roll.
  return {true, chanceModifier == 0, chanceModifier != 0};
}

// Keeps the larger of each value instead of adding them, so repeating the same entry changes
// nothing.
void DamageConditionEntry::MergeWith(const DamageConditionEntry& other) {
  if (!damageCondition) damageCondition = other.damageCondition;
  if (other.damageCondition && other.damageCondition->damageType != damageCondition->damageType)
    Log::Error("[ERROR] You can't merge two damage modifiers of different type");
  time = std::max(time, other.time);
  uses = std::max(uses, other.uses);
  usesCounter = std::max(usesCounter, other.usesCounter);
}
