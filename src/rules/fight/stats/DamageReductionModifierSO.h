/*
 * Declares an asset with one chance multiplier per level, and a small value that pairs a reference
 * to it with a multiplier of its own. FighterStats takes such pairs both as base reductions and as
 * modifiers.
 */
#pragma once
#include "data/enums/DamageTypes.h"
#include "engine/files/assets.h"

class DamageCondition;

// How well a kind of condition is resisted, by level.
class DamageReductionModifierSO : public DataAsset {
 public:
  struct Level {
    float chanceMultiplier = 1;
    DESCRIBED(Level)
  };
  AssetRef<DamageCondition> damageCondition;
  std::vector<Level> levels;
  const Level* GetLevel(int level) const;
  float GetChanceMultiplier(int level) const;
  DESCRIBED_CLASS(DamageReductionModifierSO)

  struct DamageReductionModifierSV {
    AssetRef<DamageReductionModifierSO> damageReductionModifier;
    float baseChanceMultiplier = 1;
    DamageTypes GetDamageType() const;
    float GetChanceMultiplier(int level) const;
    // Judged at level 0 alone, where a product of 1 would change nothing.
    bool HasValue() const { return GetChanceMultiplier(0) != 1; }
    DESCRIBED(DamageReductionModifierSV)
  };
};
