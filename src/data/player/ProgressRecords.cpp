/*
 * Moves the player's progress forward: campaigns, tutorial stages, the one live event, the clan
 * chest challenge and the count of days. Campaign calls are handed on to the record of that
 * campaign and do nothing if it has none. Live event calls work on liveEventData, which may be
 * null, and those that are given an event's id check it first. A challenge is set, marked as
 * played and then consumed, which moves it to the list of past ones.
 */
#include "data/player/ProgressRecords.h"

#include "data/player/CurrentGame.h"
#include "data/storage/SaveSoon.h"
#include "engine/base/log.h"

bool ProgressRecords::UnlockCampaignPathIfNeeded(const std::string& campaign, const std::string& path) {
  auto* record = progress.GetCampaignProgress(campaign);
  return record && record->UnlockPathIfNeeded(path);
}

void ProgressRecords::CampaignProgressClaimChest(const std::string& campaign, const std::string& path,
                                                 const std::string& mission) {
  if (auto* record = progress.GetCampaignProgress(campaign)) record->ClaimChest(path, mission);
}

void ProgressRecords::SetCampaignProgress(const std::string& campaign, const GameProgress::CampaignProgress& record) {
  progress.campaignProgress[campaign] = record;
}

void ProgressRecords::RemoveCampaignProgressRandomMatch(const std::string& campaign, const std::string& match) {
  if (auto* record = progress.GetCampaignProgress(campaign)) record->RemoveRandomMatch(match);
}

// Adds up the stars of each mission on each path: a path with 3 and 2 stars and another with 1
// give 6. A campaign not yet begun gives 0.
int ProgressRecords::GetProgressValue() const {
  auto campaign = progress.campaignProgress.find(CAMPAIGN_KEY);
  if (campaign == progress.campaignProgress.end()) return 0;
  int stars = 0;
  for (auto& [path, record] : campaign->second.pathProgress)
    for (auto& [mission, result] : record.missionsData) stars += result.stars;
  return stars;
}

void ProgressRecords::AddTutorialStage(const std::string& stage, const TutorialSaveInfo& info) {
  // A stage that is already there keeps its record, so what was consumed can't be undone by adding
  // it again.
  if (tutorialStages.contains(stage))
    return Log::Error("[ERROR] We can't have duplicate entries of tutorial stages added: {0}", stage);
  tutorialStages[stage] = info;
}

void ProgressRecords::MarkTutorialStageAddedResources(const std::string& stage) {
  // Looks first because [] would make a stage that was never added.
  if (tutorialStages.contains(stage)) tutorialStages[stage].hasAddedResources = true;
}

// A stage that was reset keeps its entry, but counts as not completed until it is consumed again.
bool ProgressRecords::IsTutorialCompleted(const std::string& stage) const {
  auto found = tutorialStages.find(stage);
  return stage.empty() || (found != tutorialStages.end() && found->second.consumed);
}

// Also stands in for the null check: the methods below read liveEventData only after this has
// returned true.
bool ProgressRecords::IsEventAlreadyAdded(const std::string& eventId) const {
  return liveEventData && liveEventData->eventId == eventId;
}

// Joins whichever event is stored; entryId is used only for the log. A second join is logged but
// goes through, and leaves the flags as they were.
void ProgressRecords::JoinToSinglePlayerEvent(const std::string& entryId) {
  if (!liveEventData) return Log::Error("[ERROR] The single player event you want to join doesn't exist");
  if (liveEventData->joined) Log::Warning("[WARNING] You are joining twice to the single player event: {0}", entryId);
  liveEventData->joined = liveEventData->playBefore = true;
}

void ProgressRecords::MarkSpecialRewardToBeClaimed(std::shared_ptr<SaveableRegistry> reward) {
  if (!liveEventData)
    return Log::Error("[ERROR] The single player event you want to set has a especial reward doesn't exist");
  liveEventData->hasRewardToBeClaimed = true;
  liveEventData->eventReward = std::move(reward);
}

namespace {
void LogOtherEvent(const std::string& eventId) {
  Log::Error("[ERROR] The player isn't participating in this event: {0}", eventId);
}
}  // namespace

bool ProgressRecords::IsEventCompleted(const std::string& eventId) const {
  if (IsEventAlreadyAdded(eventId)) return liveEventData->isCompleted;
  LogOtherEvent(eventId);
  // The answer for another event is the same as for an unfinished one; only the log tells them
  // apart.
  return false;
}

void ProgressRecords::CompleteEvent(const std::string& eventId) {
  if (!IsEventAlreadyAdded(eventId)) return LogOtherEvent(eventId);
  liveEventData->isCompleted = true;
  // Completing an event asks for the save itself; the other methods here don't call it, so their
  // callers have to see to that.
  SaveAndUploadSoon();
}

int ProgressRecords::GetCurrentStageByEventId(const std::string& eventId) const {
  if (IsEventAlreadyAdded(eventId)) return liveEventData->stageIndex;
  Log::Error("[LiveEvent] The event you request the current stage doesn't exist");
  // Can't be told from the real stage 0, so check IsEventAlreadyAdded first where that matters.
  return 0;
}

// A current challenge that wasn't consumed yet is replaced and doesn't reach the list of past
// ones.
void ProgressRecords::SetCurrentChallengeId(const std::string& id) {
  m_currentClanChestChallenge = std::make_shared<ClanChestChallengeParticipation>();
  m_currentClanChestChallenge->m_id = id;
}

void ProgressRecords::MarkCurrentChallengeAsPlayed() {
  if (!m_currentClanChestChallenge) return Log::Error("[ERROR] There is no Clan Chest Challenge");
  m_currentClanChestChallenge->m_participed = true;
}

void ProgressRecords::ConsumeCurrentClanChestChallenge() {
  if (!m_currentClanChestChallenge) return;
  // Must be set before the move, which leaves the current pointer empty.
  m_currentClanChestChallenge->m_consumed = true;
  m_clanChestChallenge.push_back(std::move(m_currentClanChestChallenge));
  m_currentClanChestChallenge = nullptr;
}

void ProgressRecords::UpdateDateFromDailyReward() { lastDailyCollectDay = CurrentGame::ServerTime(); }

void ProgressRecords::UpdateDateFromDailyHeatCheck() { lastDailyHeatCheck = CurrentGame::ServerTime(); }

// Say 5 days are counted and the last was three full days ago: offlineDays is 3 and daysPlaying 6.
// Once CountDay has run, the total is 6 and today adds nothing, so daysPlaying is still 6, while
// offlineDays is 0. On the very first day they are 0 and 1.
void ProgressRecords::GetOfflineDaysAndTotalDaysPlaying(DateTime now, int& offlineDays, int& daysPlaying) const {
  bool isFirst = !m_lastDayDate.IsSet(), isCounted = !isFirst && now.DayOfYear() == m_lastDayDate.DayOfYear();
  offlineDays = isCounted || isFirst ? 0 : std::abs((now - m_lastDayDate).Days());
  daysPlaying = m_totalDaysGameWasOpened + !isCounted;
}

void ProgressRecords::CountDay(DateTime now) {
  int away = 0;
  // The total is both read and written here, which works because the sum is formed before it is
  // stored. The date must move only afterwards, or today would pass for counted already. A second
  // call on the same day changes nothing.
  GetOfflineDaysAndTotalDaysPlaying(now, away, m_totalDaysGameWasOpened);
  if (!m_lastDayDate.IsSet() || now.DayOfYear() != m_lastDayDate.DayOfYear()) m_lastDayDate = now;
}
