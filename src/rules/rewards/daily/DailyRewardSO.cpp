/*
 * Reads the calendar's recipes from a data asset and hands one out by index, held within the list.
 */
#include "rules/rewards/daily/DailyRewardSO.h"

#include "engine/base/log.h"

DESCRIBE(DailyRewardSO) {
  type.Base<DataAsset>();
  FIELDS(m_dailyRewards);
}

const DailyRewardSO::Recipe& DailyRewardSO::GetReward(int index) const {
  static const Recipe nothing;
  // With no recipes clamp would get an upper bound of -1, below its lower one, which is undefined.
  if (m_dailyRewards.empty()) return nothing;
  if (index >= GetNumberOfRewards()) Log::Error("[ERROR] The index is higher than the length of the daily rewards");
  return m_dailyRewards[size_t(std::clamp(index, 0, GetNumberOfRewards() - 1))];
}
