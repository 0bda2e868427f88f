#pragma once
#include "data/matches/MatchSnapshot.h"

// A challenge that stands on a path of the world map.
struct RandomMatchSnapshot : MatchSnapshot {
  std::string pathTransformId;
  std::string cityTransformId;
  std::optional<DateTime> endDate;

  bool MatchWithPath(const std::string& pathId, const std::string& cityName, MatchDifficulties wanted) const;
  bool HasEndDate() const { return endDate.has_value(); }
  DateTime GetEndDate() const { return endDate.value_or(DateTime()); }
  bool IsTooOld(DateTime now) const { return (now - date).TotalDays() > 30; }
  bool HasExpired(DateTime now) const { return endDate && now > *endDate; }
  DESCRIBED_CLASS(RandomMatchSnapshot)
};
