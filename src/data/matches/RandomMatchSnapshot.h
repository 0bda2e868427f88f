#pragma once
#include "data/matches/MatchSnapshot.h"

// A challenge that stands on a path of the world map.
struct RandomMatchSnapshot : MatchSnapshot {
  static constexpr int LONGEST_DAYS = 30;  // that one stays
  std::string pathTransformId;
  std::string cityTransformId;
  std::optional<DateTime> endDate;

  bool MatchWithPath(const std::string& pathId, const std::string& cityName, MatchDifficulties wanted) const;
  bool HasEndDate() const { return endDate.has_value(); }
  DateTime GetEndDate() const { return endDate.value_or(date.AddDays(LONGEST_DAYS)); }
  bool IsTooOld(DateTime now) const { return (now - date).TotalDays() > LONGEST_DAYS; }
  bool HasExpired(DateTime now) const { return endDate && now > *endDate; }
  DESCRIBED_CLASS(RandomMatchSnapshot)
};
