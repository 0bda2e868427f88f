#pragma once
#include "data/enums/AttackTypes.h"
#include "data/enums/DamageTypes.h"
#include "rules/items/effects/FighterStatModifierSO.h"

// A lasting effect that a hit may leave behind: stun, bleeding, confusion and the like.
class DamageCondition : public DataAsset {
 public:
  DamageTypes damageType = DamageTypes::NONE;
  std::string damageParticles;
  bool particleAttachToHead = false;
  bool cancelOnAttacked = false;
  std::string icon;
  std::vector<SerializableFighterStatModifier> statModifiers;  // on the target while it lasts
  std::vector<std::string> actions;                            // kinds of AbstractDamageConditionAction
  float value = 1;                                             // its strength, for the actions
  DESCRIBED_CLASS(DamageCondition)

  static constexpr const char* seedID = "DamageCondition";

  // What a fighter's hits, or one hit, try to apply.
  struct DamageConditionSerializable {
    AssetRef<DamageCondition> damageCondition;
    float time = 0;  // turns
    int uses = 0;    // rolls that it may take part in; 0 without limit
    float chance = 1;
    bool targetIsExecuter = false;
    std::vector<AttackTypes> ignoreAttackTypes;
    int usesCounter = 0;

    struct SaveRoll {
      bool saved = false;
      bool byFighterModifiers = false;
    };
    float GetValue() const { return damageCondition ? damageCondition->value : 1; }
    float GetTime() const { return time; }
    int GetUses() const { return uses; }
    // The powers of both sides weigh the chance; the roll lies between 0 and 1.
    SaveRoll DoSaveRoll(float chanceModifier, float powerWeight, float roll) const;
    void MergeWith(const DamageConditionSerializable& other);
    void IncreasesUses() { ++usesCounter; }
    bool MaxUsesReached() const { return uses != 0 && usesCounter >= uses; }
    DESCRIBED(DamageConditionSerializable)
  };
};
using DamageConditionEntry = DamageCondition::DamageConditionSerializable;
