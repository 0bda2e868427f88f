/*
 * Gives 0 without permission, else the curve's value for the limiter's reading, or 1 where there
 * is no limiter.
 */
#include "rules/items/loot/LimiterLoot.h"

DESCRIBE(LimiterLoot) { FIELDS(m_permissionLoot, m_curve, m_limiterBehabiour); }

float LimiterLoot::GetLimiterChance() const {
  if (m_permissionLoot && !m_permissionLoot->HasPermission()) return 0;
  return m_limiterBehabiour ? m_curve.At(m_limiterBehabiour->GetNormalizedValue()) : 1;
}
