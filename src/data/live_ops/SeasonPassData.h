#pragma once
#include "data/Flag.h"
#include "data/live_ops/SeasonPassIds.h"
#include "engine/base/date.h"

// One mission of the season in a slot.
struct SeasonPassMissionData {
  int m_value = 0;
  int m_difficulty = 0;
  std::string m_id;
  int m_timesAssigned = 0;  // in this season, this time included
  std::string ToString() const;
  DESCRIBED(SeasonPassMissionData)
};

// The player's season pass.
struct SeasonPassData {
  static constexpr int MISSION_SLOTS = 3;

  SeasonPassIds m_seasonPassId = SeasonPassIds::None;
  int m_version = 0;
  int m_stage = 0;  // the first whose points are not all earned, or the last
  int m_score = 0;  // 0 to the season's total
  float m_progress = 0;
  std::vector<Flag> m_regularRewardsClaimed;  // one for each stage
  std::vector<Flag> m_premiumRewardsClaimed;
  std::vector<std::optional<SeasonPassMissionData>> m_selectedMissions;  // by slot
  DateTime m_creationDate;                                               // UTC
  OrderedMap<std::string, int> m_missionSelectionCounters;
  bool m_purchased = false;

  SeasonPassData() = default;
  SeasonPassData(SeasonPassIds season, int stages, DateTime start);
  void Override(const SeasonPassData& other);  // the version stays
  bool IsCompleted() const { return m_progress >= 1; }
  void IncreaseScore(int quantity, int seasonTotal);
  void Complete(int seasonTotal);
  bool IsRewardClaimed(bool premium, int stage) const;
  void MarkRewardAsClaimed(bool premium, int stage);
  void AssignMission(const SeasonPassMissionData& mission, int slot);
  DESCRIBED(SeasonPassData)

 private:
  std::vector<Flag>& Claimed(bool premium) { return premium ? m_premiumRewardsClaimed : m_regularRewardsClaimed; }
  const std::vector<Flag>& Claimed(bool premium) const { return const_cast<SeasonPassData*>(this)->Claimed(premium); }
};
