#pragma once
#include "data/enums/ResourceTypes.h"
#include "engine/base/date.h"
#include "engine/files/assets.h"

// Tells how much of something the player has lately had from loot: 0 is too little to matter, 1 is enough. The time
// that counts begins when it is first asked for after the last one ran out.
class AbstractLimiterBehaviour : public DataAsset {
 public:
  double m_timeToResetInMinutes = 1440;
  virtual float GetNormalizedValue() = 0;
  static const Type& StaticType();
  static void Describe(TypeBuilder<AbstractLimiterBehaviour>& type);

 protected:
  bool IsOver(const std::optional<DateTime>& start) const;
};

class LimitedHardCoin : public AbstractLimiterBehaviour {
 public:
  int m_rangeMin = 40;  // so many are free
  int m_rangeMax = 80;
  float GetNormalizedValue() override;
  DESCRIBED_CLASS(LimitedHardCoin)

 private:
  void CheckTimerReset();
  void ResetData();
};

class LimiterResource : public AbstractLimiterBehaviour {
 public:
  ResourceTypes m_key = ResourceTypes::GOLD;
  int m_limit = 1;
  float GetNormalizedValue() override;
  DESCRIBED_CLASS(LimiterResource)

 private:
  void CheckTimerReset();
  void ResetData();
};
