/*
 * Finds and changes the saved campaign results and the challenge counters. Result lookups walk
 * from campaign to path to mission and hand back a pointer into the maps, or null as soon as a
 * campaign or path has no record. The counter methods go through two selectors that turn a
 * difficulty into a pointer to its field, so one code path serves reading, raising and clearing. A
 * difficulty without a counter reads as 0 and ignores changes, and leaves a warning in the log.
 */
#include "data/world_map/GameProgress.h"

#include "engine/base/log.h"

DESCRIBE(GameProgress::CampaignResultData) {
  type.Name("GameProgress.CampaignResultData");
  FIELDS(stars);
}

DESCRIBE(GameProgress) {
  FIELDS(campaignProgress, normalChallengesWonCounter, hardChallengesWonCounter, hardChallengesToGenerate,
         epicChallengesToGenerate, volatileLastChallengeWonId);
  type.NoneWhenEmpty({"volatileLastChallengeWonId"});
}

GameProgress::CampaignProgress* GameProgress::GetCampaignProgress(const std::string& mapId) {
  auto found = campaignProgress.find(mapId);
  return found == campaignProgress.end() ? nullptr : &found->second;
}

GameProgress::CampaignResultData* GameProgress::GetCampaignResult(const std::string& campaignId,
                                                                  const std::string& pathId,
                                                                  const std::string& missionId) {
  CampaignProgress* campaign = GetCampaignProgress(campaignId);
  auto* path = campaign ? campaign->GetPathProgress(pathId) : nullptr;
  // Asks IsMissionPlayed before indexing, because indexing with a new id would add a record, and a
  // record is what marks a mission as played. A mere question must not do that.
  return path && path->IsMissionPlayed(missionId) ? &path->missionsData[missionId] : nullptr;
}

GameProgress::CampaignResultData* GameProgress::CreateOrGetCampaignResult(const std::string& campaignId,
                                                                          const std::string& pathId,
                                                                          const std::string& missionId) {
  CampaignProgress* campaign = GetCampaignProgress(campaignId);
  auto* path = campaign ? campaign->GetPathProgress(pathId) : nullptr;
  // Indexing adds a record with 0 stars if there is none, so calling this is enough to make the
  // mission count as played. A path without a record stays locked and gives null.
  return path ? &path->missionsData[missionId] : nullptr;
}

void GameProgress::SetCampaignResultStars(const std::string& campaignId, const std::string& pathId,
                                          const std::string& missionId, int stars) {
  // Replaces the stars without comparing, so a caller that passes a lower number lowers the
  // record. Without a path record nothing is stored.
  if (CampaignResultData* result = CreateOrGetCampaignResult(campaignId, pathId, missionId)) result->stars = stars;
}

CampaignMissionState GameProgress::IsDifficultyUnlocked(const std::string& campaignId, const std::string& pathId,
                                                        const std::string& missionId, MatchDifficulties difficulty) {
  CampaignResultData* result = GetCampaignResult(campaignId, pathId, missionId);
  // Stars are the highest difficulty won plus one, so they equal the next difficulty to play. With
  // 2 stars, difficulties 0 and 1 are ALREADY_PLAYED, 2 is AVAILABLE and 3 is DISABLED. No record
  // counts as 0 stars, which leaves just difficulty 0 available.
  int stars = result ? result->stars : 0, wanted = int(difficulty);
  if (wanted == stars) return CampaignMissionState::AVAILABLE;
  return wanted < stars ? CampaignMissionState::ALREADY_PLAYED : CampaignMissionState::DISABLED;
}

namespace {
// Ends the selectors' chains of conditions; their callers take the null as "no counter".
int* NoCase(MatchDifficulties difficulty) {
  Log::Warning("[WARNING] No case defined for difficulty: {0}", EnumName(difficulty));
  return nullptr;
}
}  // namespace

// Wins are counted for NORMAL and HARD, the two that lead to a harder challenge. An EPIC win has
// no counter here.
int* GameProgress::ChallengesWon(MatchDifficulties difficulty) {
  return difficulty == MatchDifficulties::NORMAL ? &normalChallengesWonCounter
         : difficulty == MatchDifficulties::HARD ? &hardChallengesWonCounter
                                                 : NoCase(difficulty);
}

// The waiting challenges are the HARD and EPIC ones; NORMAL has no such counter.
int* GameProgress::ChallengesToGenerate(MatchDifficulties difficulty) {
  return difficulty == MatchDifficulties::HARD   ? &hardChallengesToGenerate
         : difficulty == MatchDifficulties::EPIC ? &epicChallengesToGenerate
                                                 : NoCase(difficulty);
}

void GameProgress::IncreaseChallengesWon(MatchDifficulties difficulty) {
  if (int* won = ChallengesWon(difficulty)) ++*won;
}

int GameProgress::GetChallengesWon(MatchDifficulties difficulty) {
  int* won = ChallengesWon(difficulty);
  return won ? *won : 0;
}

void GameProgress::ResetChallengesWon(MatchDifficulties difficulty) {
  if (int* won = ChallengesWon(difficulty)) *won = 0;
}

int GameProgress::GetChallengesToGenerate(MatchDifficulties difficulty) {
  int* waiting = ChallengesToGenerate(difficulty);
  return waiting ? *waiting : 0;
}

void GameProgress::IncreseChallengesToGenerate(MatchDifficulties difficulty) {
  if (int* waiting = ChallengesToGenerate(difficulty)) ++*waiting;
}

void GameProgress::DecreaseChallengesToGenerate(MatchDifficulties difficulty) {
  int* waiting = ChallengesToGenerate(difficulty);
  if (!waiting) return;
  // Lowers first and checks afterwards: 1 becomes 0 and returns, while 0 becomes -1, is logged and
  // is put back to 0.
  if (--*waiting >= 0) return;
  Log::Warning("[WARNING] Challenges to generate counter {0} can't be negative. Fixing it", EnumName(difficulty));
  *waiting = 0;
}
