/*
 * Describes lasting conditions, decides by a given roll whether a target escapes one, and merges
 * two entries of the same condition.
 */
#include "rules/items/effects/DamageCondition.h"

#include "engine/base/log.h"

DESCRIBE(DamageCondition) {
  type.Base<DataAsset>();
  FIELDS(damageType, damageParticles, particleAttachToHead, cancelOnAttacked, icon, statModifiers, actions, value);
}
DESCRIBE(DamageCondition::DamageConditionSerializable) {
  FIELDS(damageCondition, time, uses, chance, targetIsExecuter, ignoreAttackTypes);
  type.Transient("usesCounter", &DamageCondition::DamageConditionSerializable::usesCounter);
}

// A weight of 0.5 leaves the chance as it is: 0.5 * (0.3 * 2) = 0.3, so a roll of 0.2 applies the
// condition and one of 0.3 saves. The inner clamp comes before the modifier, so surplus weight
// can't offset it: 0.8 * (1 * 2) is cut to 1, and a modifier of 0.5 then gives 0.5, not 0.8. A
// modifier of 0 saves on any roll from 0 up and is reported as the reason.
DamageConditionEntry::SaveRoll DamageConditionEntry::DoSaveRoll(float chanceModifier, float powerWeight,
                                                                float roll) const {
  auto clamp01 = [](float v) { return std::clamp(v, 0.0f, 1.0f); };
  if (clamp01(clamp01(powerWeight * (chance * 2)) * chanceModifier) > roll) return {};
  return {true, chanceModifier == 0};
}

void DamageConditionEntry::MergeWith(const DamageConditionEntry& other) {
  // Has to come first: it makes sure that this entry has a condition before the types are
  // compared.
  if (!damageCondition) damageCondition = other.damageCondition;
  if (other.damageCondition && other.damageCondition->damageType != damageCondition->damageType)
    Log::Error("[ERROR] You can't merge two damage modifiers of different type");
  // Takes the larger figure instead of adding: 2 and 3 turns make 3. A type mismatch is logged but
  // does not stop this, and the chance stays this entry's own.
  time = std::max(time, other.time);
  uses = std::max(uses, other.uses);
  usesCounter = std::max(usesCounter, other.usesCounter);
}
