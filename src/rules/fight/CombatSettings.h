#pragma once
#include "engine/base/curve.h"
#include "engine/files/assets.h"

// Curves and shares that every fight uses.
class CombatSettings : public DataAsset {
 public:
  Curve damageArmorRelation;               // ARMOR / 5 / DAMAGE to the share of the damage that lands
  Curve saveRollChancesByPowerDifference;  // attacker's power / defender's to a factor of the condition's chance
  float damagePercentBecauseHitOnWall = 0.5f;
  float memorableDeathDebugProbability = 0.5f;
  static const CombatSettings& Get();
  DESCRIBED_CLASS(CombatSettings)
};
