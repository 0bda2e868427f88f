#pragma once
#include "engine/base/curve.h"
#include "rules/items/loot/AbstractLimiterBehaviour.h"
#include "rules/items/loot/AbstractPermissionLoot.h"

// Makes an entry of a loot table rarer the more the player has lately had of it, and keeps it away from whoever may not
// have it.
struct LimiterLoot {
  AssetRef<AbstractPermissionLoot> m_permissionLoot;  // none: for everybody
  Curve m_curve;                                      // what remains of the chance, by the behaviour's value
  AssetRef<AbstractLimiterBehaviour> m_limiterBehabiour;

  float GetLimiterChance() const;  // a factor from 0 to 1
  DESCRIBED(LimiterLoot)
};
