/*
 * Ties a mission of the campaign to the player's saved progress, in which its stars tell up to
 * which difficulty it has been won. A win raises the stars, and from then on IsAlreadyPlayed, and
 * through it HasFixedRewards, answer differently. The rest reads the mission's own lists by
 * difficulty, or numbers out of its name.
 */
#include "rules/matches/definitions/CampaignMatch.h"

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/ProgressRecords.h"
#include "engine/base/log.h"
#include "engine/base/plain_text.h"
#include "rules/matches/factory/MatchsFactorySettings.h"

DESCRIBE(CampaignMatch) {
  type.Base<BaseMatch>();
  FIELDS(campaignId, pathId, missionTitleKey, powers, recommendedPower, expectedMetalevels, intro, totalMissionIndex,
         maxFighterPower);
}

std::vector<CampaignMatch*> CampaignMatch::All() {
  auto all = Assets::LoadAll<CampaignMatch>(FOLDER);
  std::erase_if(all, [](auto* match) { return match->pathId.empty(); });  // those of the first lessons
  // Stable, so missions with the same index keep the order in which they were loaded.
  std::stable_sort(all.begin(), all.end(),
                   [](auto* a, auto* b) { return a->totalMissionIndex < b->totalMissionIndex; });
  return all;
}

std::string CampaignMatch::GetResourcesFolder() const {
  return std::string(FOLDER).append("/").append(name).append("/").append(name);
}

// Null also when no game is loaded, which IsAlreadyPlayed takes as not played.
GameProgress::CampaignResultData* CampaignMatch::GetResultsData() const {
  return CurrentGame::gameData ? CurrentGame::Progress().progress.GetCampaignResult(campaignId, pathId, name) : nullptr;
}

bool CampaignMatch::IsAlreadyPlayed(MatchDifficulties difficulty) const {
  auto* result = GetResultsData();
  // Stars count from 1 and difficulties from 0: two stars cover difficulties 0 and 1, but not 2.
  return result && result->stars >= int(difficulty) + 1;
}

int CampaignMatch::GetTotalPower(MatchDifficulties difficulty) const {
  if (size_t(difficulty) < powers.size()) return powers[size_t(difficulty)];
  Log::Error("[ERROR] No power defined in mission {0} for difficulty {1}", name, EnumName(difficulty));
  return int(std::floor(MatchsFactorySettings::Get().GetPowerMult(difficulty) * 10));
}

int CampaignMatch::GetLootMetalevel(const MatchSnapshot& match) const {
  // No list means level 0 without an error; a list that is too short gives its last entry and logs
  // one.
  if (expectedMetalevels.empty()) return 0;
  if (size_t(match.difficulty) < expectedMetalevels.size()) return expectedMetalevels[size_t(match.difficulty)];
  Log::Error("[ERROR] Expedted metalevels out of range. Taking the last one in mission: {0} ", name);
  return expectedMetalevels.back();
}

bool CampaignMatch::HasFixedRewards(MatchDifficulties difficulty) const {
  return BaseMatch::HasFixedRewards(difficulty) && !IsAlreadyPlayed(difficulty);
}

// After a win is entered here, HasFixedRewards is false for that difficulty, so the rewards must
// be determined before this call.
void CampaignMatch::DoSavegameOperationsWhenMatchEnds(MatchResult& result) const {
  if (!CurrentGame::gameData || !result.IsWinner(CurrentGame::UserId())) return;
  ProgressRecords& game = CurrentGame::Progress();
  int stars = int(result.matchSnapshot->difficulty) + 1;
  game.progress.campaignProgress[campaignId].UnlockPathIfNeeded(pathId);  // whoever fights there is on it
  // The maximum keeps an easier win from lowering the record: three stars and a new win worth one
  // remain three.
  if (auto* before = game.progress.CreateOrGetCampaignResult(campaignId, pathId, name))
    before->stars = std::max(before->stars, stars);
}

// Pieces are split at '_' and '-', and several separators in a row count as one. "Camp_A_2-5"
// gives Camp, A, 2 and 5, so piece 2 is 2 and piece 3 is 5. A missing piece, one that is no
// number, or a name without '_' gives 0.
int CampaignMatch::NumberInName(size_t piece) const {
  if (name.find('_') == std::string::npos) return 0;
  std::vector<std::string> pieces(1);
  for (char c : name) {
    if (c != '_' && c != '-')
      pieces.back() += c;
    else if (!pieces.back().empty())
      pieces.emplace_back();
  }
  int number = 0;
  return piece < pieces.size() && ReadNumber(pieces[piece], number) ? number : 0;
}
