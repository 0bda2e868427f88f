/*
 * Makes a multiplayer match count for a capture point of the clan war. SetClanWarCapturePoint
 * comes first: it copies the point's restrictions, difficulty and arena into the event, and the
 * rewards and enemy power are worked out from these. It also stores the point's index in the
 * preferences, and the end of the match reads the index from there, reports the war score through
 * OnFought and deletes it. Without a point the fame and token rewards are empty.
 */
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "data/player/UserInfo.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"
#include "engine/files/preferences.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/OpponentSearch.h"
#include "rules/matches/factory/EnemyPower.h"
#include "rules/rewards/ResourceReward.h"

Event<int, int> ClanWarMultiplayerEvent::OnFought;

DESCRIBE(ClanWarMultiplayerEvent) { type.Base<MultiplayerEvent>(); }

namespace {
constexpr const char* ATTACKED = "AttackedArena";  // a win is told to the clan though the game ends with it
}  // namespace

void ClanWarMultiplayerEvent::SetClanWarCapturePoint(ClanWarsCapturePoint& point) {
  clanWarCapturePoint = point;
  Preferences::SetInt(ATTACKED, point.GetGraphIndex());
  fighterClassRestrictions = point.MyTeamOptions.classRestrictions;
  difficultyBalance = point.MyTeamOptions.difficulty;
  const ClanWarPoint& place = point.GetSettings();
  // Replaces whatever seasons were set, so the point's arena and traps are the sole choice.
  seasonsConfigs = {{place.arenaName, AssetRef<ScenarioTrapPreset>("Matches/Traps/" + place.trapPreset)}};
}

int ClanWarMultiplayerEvent::GetClanFameReward() const {
  return clanWarCapturePoint ? clanWarCapturePoint->MyTeamOptions.clanFameReward : 0;
}

QevResourcesCollection ClanWarMultiplayerEvent::GetTokenReward() const {
  if (!clanWarCapturePoint) return {};
  QevResourcesCollection reward = clanWarCapturePoint->MyTeamOptions.reward;
  // The point's own quantity is only the input; the manager decides how many tokens a win brings.
  reward.quantity = ClanWarsManager::Instance->GetTokensOfWin(reward);
  return reward;
}

int ClanWarMultiplayerEvent::GetTotalPower(MatchDifficulties) const {
  float unused = 0;
  auto powerAt = [&](float progress) {
    return float(EnemyPower::GetCombatPowerBasedOnUserFighters(true, progress, MatchDifficulties::NORMAL, unused));
  };
  float low = powerAt(-1), high = powerAt(1);
  // A balance from -1 to 1 becomes a progress from 0 to 1. With a low of 100 and a high of 300, a
  // balance of 0 gives 200. Without the balance the low end is taken.
  float progress = useDifficultyBalance ? std::clamp((difficultyBalance + 1) * 0.5f, 0.0f, 1.0f) : 0;
  int power = RoundToEven(low + (high - low) * progress);
  Log::Info("[ClanWarMultiplayerMatch] Min:{0} Max:{1} Progress:{2} Final match power:{3}", low, high, progress, power);
  return power;
}

int ClanWarMultiplayerEvent::GetLootMetalevel(const MatchSnapshot& match) const {
  return LeagueEvent::Get().GetLootMetalevel(match);
}

std::vector<RewardCollection> ClanWarMultiplayerEvent::GetFixedRewardsSkippingHardCoinsIfNeeded(
    const MatchSnapshot& match) const {
  const UserInfo* user = CurrentGame::User();
  const DivisionInfo& division = LeagueEvent::Get().GetDivisionInfoAtIndex(user ? user->GetDivision() : 0);
  // The upper limit is raised to at least the lower one, because std::clamp is undefined when they
  // are reversed.
  auto rewards = GetFixedRewardsOfLevel(std::clamp(GetMeanMetaLevel(match), division.minMetaLevel,
                                                   std::max(division.minMetaLevel, division.maxMetaLevel)));
  const QevResourcesCollection tokens = GetTokenReward();
  // Stays null when there are no tokens, and then no reward is added for them.
  if (const ResourceReward* kind = tokens.quantity > 0 ? ResourceReward::KindOf(tokens.type) : nullptr)
    rewards.push_back({AssetRef<RewardSO>(kind->path), nullptr, tokens.quantity});
  return rewards;
}

int ClanWarMultiplayerEvent::CalculateMatchScore(const MatchResult& result) const {
  if (!result.IsWinner(CurrentGame::UserId())) return 0;
  const auto& winners = result.GetRoundResult(0).winnerFightersResults;
  float health = 0;
  // Sums each winner's share of the mean: 1.0 and 0.5 from two fighters give 0.75.
  for (auto& [id, fighter] : winners) health += fighter.originalNormalizedHealth / float(winners.size());
  // Both comparisons are strict, so a health exactly on either umbral earns the normal score.
  int score = health > HIGH_HEALTH_UMBRAL  ? HIGH_HEALTH_WINNING_SCORE
              : health < LOW_HEALTH_UMBRAL ? LOW_HEALTH_WINNING_SCORE
                                           : NORMAL_HEALTH_WINNING_SCORE;
  Log::Info("[ClanWarMultiplayerMatch] Score: {0} Average Health: {1}", score, health);
  return score;
}

void ClanWarMultiplayerEvent::DoSavegameOperationsWhenMatchEnds(MatchResult& result) const {
  // Two scores are in play: the base class's goes into the result, while OnFought below gets this
  // class's score by health.
  result.m_score = MultiplayerEvent::CalculateMatchScore(result);  // the clan's chest counts it
  OpponentSearch::Instance().ResetCandidates(true);
  if (CurrentGame::gameData && result.matchSnapshot->enemyInfo)
    CurrentGame::Multiplayer().AddPlayerToLastFightList(GetName(), result.matchSnapshot->enemyInfo->id,
                                                        CurrentGame::ServerTime());
  // Deleting the index afterwards means one attack is reported once; a match that ends without a
  // stored index raises nothing.
  if (Preferences::Has(ATTACKED)) OnFought.Raise(Preferences::GetInt(ATTACKED), CalculateMatchScore(result));
  Preferences::Delete(ATTACKED);
}
