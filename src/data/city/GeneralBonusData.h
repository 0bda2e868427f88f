#pragma once
#include "data/enums/BonusTypes.h"

ENUM(GeneralBonusReason, int32_t, NONE, VIPPLAYER, DECORATION_STATUE)

// A flat bonus for the whole city, granted for a reason.
struct GeneralBonusData {
  BonusTypes bonusType = BonusTypes::PRODUCTION;
  GeneralBonusReason bonusReason = GeneralBonusReason::NONE;
  float bonusValue = 0;
  std::string m_bonusSourceId;  // the decoration that grants it

  bool IsEqualTo(const GeneralBonusData& other) const;  // whatever the value
  DESCRIBED(GeneralBonusData)
};
