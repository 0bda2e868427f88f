/*
 * Lists a city-wide bonus's fields and matches two by type, reason and source, so a changed amount
 * still matches.
 */
#include "data/city/GeneralBonusData.h"

DESCRIBE(GeneralBonusData) {
  FIELDS(bonusType, bonusReason, bonusValue, m_bonusSourceId);
  type.NoneWhenEmpty({"m_bonusSourceId"});
}

bool GeneralBonusData::IsEqualTo(const GeneralBonusData& other) const {
  return bonusType == other.bonusType && bonusReason == other.bonusReason && m_bonusSourceId == other.m_bonusSourceId;
}
