/*
 * Keeps a season pass: score and progress, claimed rewards on two tracks, and the missions in
 * their slots. Claims are flags indexed by stage.
 */
#include "data/live_ops/SeasonPassData.h"

#include "engine/base/log.h"

DESCRIBE(SeasonPassMissionData) { FIELDS(m_value, m_difficulty, m_id, m_timesAssigned); }

DESCRIBE(SeasonPassData) {
  FIELDS(m_seasonPassId, m_version, m_stage, m_score, m_progress, m_regularRewardsClaimed, m_premiumRewardsClaimed,
         m_selectedMissions, m_creationDate, m_missionSelectionCounters, m_purchased);
  type.NoneWhenEmpty({"m_regularRewardsClaimed", "m_premiumRewardsClaimed"});
}

std::string SeasonPassMissionData::ToString() const {
  return Log::Fill("m_value: {0}, m_difficulty: {1}, m_id: {2}, m_timesAssigned: {3}",
                   {std::to_string(m_value), std::to_string(m_difficulty), m_id, std::to_string(m_timesAssigned)});
}

SeasonPassData::SeasonPassData(SeasonPassIds season, int stages, DateTime start)
    : m_seasonPassId(season),
      m_regularRewardsClaimed(stages),
      m_premiumRewardsClaimed(stages),
      m_creationDate(start.ToUtc()) {}

// The whole record is copied except the version: a pass at 3 that takes over one at 5 stays at 3.
void SeasonPassData::Override(const SeasonPassData& other) {
  int version = m_version;
  *this = other;
  m_version = version;
}

void SeasonPassData::IncreaseScore(int quantity, int seasonTotal) {
  // The sum is made in 64 bits so that it can't overflow before it is clamped. With 90 of 100,
  // adding 20 gives 100. The max keeps the upper bound from falling below 0, which clamp doesn't
  // allow.
  m_score = int(std::clamp<int64_t>(int64_t(m_score) + quantity, 0, std::max(0, seasonTotal)));
  m_progress = seasonTotal > 0 ? float(m_score) / seasonTotal : 0;
}

void SeasonPassData::Complete(int seasonTotal) {
  m_score = seasonTotal;
  m_progress = 1;
}

// A stage outside the array counts as unclaimed.
bool SeasonPassData::IsRewardClaimed(bool premium, int stage) const {
  auto& claimed = Claimed(premium);
  return stage >= 0 && stage < int(claimed.size()) && claimed[stage];
}

void SeasonPassData::MarkRewardAsClaimed(bool premium, int stage) {
  if (stage < 0) return;
  auto& claimed = Claimed(premium);
  if (stage >= int(claimed.size())) {
    Log::Error(
        "[ERROR] Season pass rewards length changed. Max: {0} Received Stage: {1}. Claimed reward array size will be "
        "increased.",
        claimed.size(), stage);
    // With 3 flags, stage 5 makes 6; stages 3 and 4 stay unclaimed.
    claimed.resize(stage + 1);
  }
  claimed[stage] = true;
}

// The slot must not be negative. Beyond a full list it becomes the last slot; beyond a shorter one
// the list grows to reach it.
void SeasonPassData::AssignMission(const SeasonPassMissionData& mission, int slot) {
  int size = int(m_selectedMissions.size());
  if (slot >= size && size >= MISSION_SLOTS) {
    Log::Error("[ERROR] Mission assigned to invalid slot index: {0}. We will replace the last mission", slot);
    slot = MISSION_SLOTS - 1;
  } else if (slot >= size) {
    m_selectedMissions.resize(slot + 1);
    Log::Warning(
        "[WARNING] Initializing season pass selected missions list. This should only happen the first time. Slots "
        "added: {0}",
        slot + 1 - size);
  }
  auto& held = m_selectedMissions[slot];
  if (held) m_missionSelectionCounters[held->m_id] = held->m_timesAssigned;
  held = mission;
}
