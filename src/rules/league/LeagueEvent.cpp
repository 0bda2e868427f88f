/*
 * Holds the rules of two kinds of event: the standing league, where fame picks a division that
 * sets loot, rewards and seasons, and scored events, where matches add points to a saved record.
 * The league is reached through Get, which falls back to a bare league of one division, so lookups
 * by division find an entry even when the data is missing. Loading sets the divisions' limits
 * apart; CheckDivisionChange then walks that ladder from the present division. Scored events need
 * their record in the player's saved data before a match ends, or neither points nor wins are
 * kept.
 */
#include "rules/league/LeagueEvent.h"

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "data/player/RosterRecords.h"
#include "data/player/UserInfo.h"
#include "engine/base/log.h"
#include "engine/base/numbers.h"

DESCRIBE(DivisionInfo) {
  FIELDS(minMetaLevel, maxMetaLevel, fameToFallDivision, fameToAscendDivision, divisionNameKey, divisionSmallIcon,
         seasonsConfigs);
}
DESCRIBE(CostByDifficulty) { FIELDS(difficulty, costs); }
DESCRIBE(LeagueEvent) {
  type.Base<MultiplayerEvent>();
  FIELDS(divisions, costsByDifficulty, extraRewardForNormalMultiplayerEvent, extraRewardForHardMultiplayerEvent,
         extraRewardForEpicMultiplayerEvent, difficultyMultipliers);
}

namespace {
constexpr const char* LEAGUE = "League";
int DivisionOf(const UserInfo* user) { return user ? user->GetDivision() : 0; }
}  // namespace

float DivisionInfo::GetDivisionProgress(int fame) const {
  // Falling at 100 and ascending at 300, a fame of 150 gives 50 / 200 = 0.25. A division without
  // length counts as full, which also avoids dividing by zero.
  int length = fameToAscendDivision - fameToFallDivision;
  return length > 0 ? std::clamp(float(fame - fameToFallDivision) / float(length), 0.0f, 1.0f) : 1;
}

LeagueEvent& LeagueEvent::Get() {
  // Made once and kept for good; its single default division keeps divisions.back() valid for the
  // lookups.
  static LeagueEvent none = [] {
    LeagueEvent made;
    made.name = LEAGUE;
    made.divisions.resize(1);
    return made;
  }();
  auto* league = dynamic_cast<LeagueEvent*>(LoadEvent(LEAGUE));
  return league && !league->divisions.empty() ? *league : none;
}

// A walk between two divisions whose limits touch would never end.
void LeagueEvent::OnLoaded() {
  for (size_t i = 1; i < divisions.size(); ++i)
    if (divisions[i].fameToFallDivision >= divisions[i - 1].fameToAscendDivision) {
      Log::Error("[ERROR] Division {0} falls at once to where it came from", i);
      // If the lower one ascends at 100 and this one falls at 100, it now falls at 99, so a fame
      // of 100 no longer drops out of the upper one.
      divisions[i].fameToFallDivision = divisions[i - 1].fameToAscendDivision - 1;
    }
}

int LeagueEvent::GetScore1(const std::string&, bool) const {
  return CurrentGame::User() ? CurrentGame::User()->GetFame() : 0;
}
int LeagueEvent::GetScore2(const std::string&, bool) const {
  return CurrentGame::User() ? CurrentGame::User()->GetPlayerPower() : 0;
}

int LeagueEvent::GetTotalPower(MatchDifficulties difficulty) const {
  const std::string& board = matchmakingLeaderboard.leaderboardName;
  int score = matchmakingLeaderboard.mainScore == MainScore::SCORE2   ? GetScore2(board, false)
              : matchmakingLeaderboard.mainScore == MainScore::SCORE1 ? GetScore1(board, false)
                                                                      : 0;
  float factor = 1;
  // The table is indexed by the enum's number. Without an entry the factor stays 1 and the result
  // is the power of the player's own best fighters.
  if (size_t(difficulty) < difficultyMultipliers.size())
    factor = difficultyMultipliers[size_t(difficulty)].At(float(score));
  else
    Log::Error("[ERROR] No difficulty multiplier for difficulty: {0}", EnumName(difficulty));
  int power = CurrentGame::gameData ? CurrentGame::Roster().GetBestFightersPower(false) : 0;
  // Rounded down: 1.5 times 333 is 499.
  return int(std::floor(factor * float(power)));
}

int LeagueEvent::GetLootMetalevel(const MatchSnapshot& match) const {
  // The division caps the level before one is added: a mean of 7 under a maximum of 5 gives 6.
  return std::min(GetMeanMetaLevel(match), GetDivisionInfoAtIndex(DivisionOf(CurrentGame::User())).maxMetaLevel) + 1;
}

std::vector<RewardCollection> LeagueEvent::GetFixedRewardsSkippingHardCoinsIfNeeded(const MatchSnapshot& match) const {
  const DivisionInfo& division = GetDivisionInfoAtIndex(DivisionOf(CurrentGame::User()));
  // std::clamp needs an upper bound that is not below the lower one, so a division with its levels
  // the wrong way round pays at its minimum.
  auto rewards = GetFixedRewardsOfLevel(std::clamp(GetMeanMetaLevel(match), division.minMetaLevel,
                                                   std::max(division.minMetaLevel, division.maxMetaLevel)));
  const std::vector<RewardCollection>* extra = nullptr;
  switch (match.difficulty) {
    case MatchDifficulties::NORMAL:
      extra = &extraRewardForNormalMultiplayerEvent;
      break;
    case MatchDifficulties::HARD:
      extra = &extraRewardForHardMultiplayerEvent;
      break;
    case MatchDifficulties::EPIC:
      extra = &extraRewardForEpicMultiplayerEvent;
      break;
    default:
      Log::Error("League Event shouldn't have NONE difficulty");
      return rewards;
  }
  rewards.insert(rewards.end(), extra->begin(), extra->end());
  return rewards;
}

const std::vector<QevResourcesCollection>* LeagueEvent::GetCostsByDifficulty(MatchDifficulties difficulty) const {
  const std::vector<QevResourcesCollection>* found = nullptr;
  // The last entry for a difficulty wins. The pointer leads into costsByDifficulty and holds only
  // as long as that list is unchanged.
  for (const CostByDifficulty& cost : costsByDifficulty)
    if (cost.difficulty == difficulty) found = &cost.costs;
  return found;
}

std::vector<QevResourcesCollection> LeagueEvent::GetCosts(MatchDifficulties difficulty) const {
  // Normal fights take the general event costs, the others the league's own table. An empty normal
  // price or a missing entry ends in the fallback of 1 gold.
  if (difficulty == MatchDifficulties::NORMAL) {
    if (auto costs = MultiplayerEvent::GetCosts(difficulty); !costs.empty()) return costs;
  } else if (auto* costs = GetCostsByDifficulty(difficulty)) {
    return *costs;
  }
  Log::Error("[ERROR] No defined cost for difficulty: {0}", EnumName(difficulty));
  return {{ResourceTypes::GOLD, 1}};
}

int LeagueEvent::GetMaxSeasons(const UserInfo& user) const {
  return int(GetDivisionInfoAtIndex(user.GetDivision()).seasonsConfigs.size());
}

const MultiplayerEvent::SeasonConfig* LeagueEvent::GetCurrentSeasonConfig(const UserInfo& user,
                                                                          DateTime serverDate) const {
  const auto& seasons = GetDivisionInfoAtIndex(user.GetDivision()).seasonsConfigs;
  int index = GetCurrentSeasonConfigIndex(user, serverDate);
  // Null when the index lies outside the division's seasons, so callers have to check.
  if (index >= 0 && index < int(seasons.size())) return &seasons[size_t(index)];
  Log::Error("Season index {0} is out of range, max seasons: {1} for division {2} with date: {3}", index,
             seasons.size(), user.GetDivision(), serverDate.ToIso());
  return nullptr;
}

bool LeagueEvent::HasOpponentSearchLimit(MatchDifficulties difficulty) const {
  return difficulty == MatchDifficulties::HARD || difficulty == MatchDifficulties::EPIC;
}
int LeagueEvent::GetOpponentSearchLimit(MatchDifficulties difficulty) const {
  return HasOpponentSearchLimit(difficulty) ? MAX_OPPONENT_SEARCH_FOR_HARD_AND_EPIC_DIFFICULTIES : -1;
}

const DivisionInfo& LeagueEvent::GetDivisionInfoAtIndex(int index) const {
  if (index < int(divisions.size())) return divisions[size_t(std::max(0, index))];
  Log::Warning("[WARNING] Current Division index: {0} is out of range. Max:{1}, returning max.", index,
               int(divisions.size()) - 1);
  return divisions.back();
}

int LeagueEvent::GetDivisionBasedOnFame(int fame) const {
  auto first = std::find_if(divisions.begin(), divisions.end(),
                            [&](const DivisionInfo& division) { return division.fameToAscendDivision > fame; });
  return int(first - divisions.begin());
}

const DivisionInfo& LeagueEvent::CheckDivisionChange(int fame, int current, int& newIndex) const {
  int before = 0;  // the step that led here
  // A stored division beyond the ladder is first brought back onto it; from there the walk moves
  // one division at a time.
  newIndex = std::clamp(current, 0, GetMaxDivisions(false));
  while (true) {
    const DivisionInfo& division = GetDivisionInfoAtIndex(newIndex);
    // Where limits overlap, the present division is kept: if the lower one ascends at 100 and the
    // upper one falls at 80, a fame of 90 stays in either, depending on where the walk began.
    int step = fame <= division.fameToFallDivision ? -1 : fame < division.fameToAscendDivision ? 0 : 1;
    int next = std::clamp(newIndex + step, 0, GetMaxDivisions(false));
    // The walk ends at rest, at either end of the ladder, or when the next step would undo the
    // last one, since it would then go back and forth without end.
    if (next == newIndex || step == -before) return division;
    before = step;
    newIndex = next;
  }
}

// ---- Scored events

DESCRIBE(ScoredEvent) { type.Base<MultiplayerEvent>(); }

namespace {
constexpr const char* NO_RECORD =
    "no multiplayer event data found with id: {0}. You need to have saved this event data before playing a match";
std::shared_ptr<MultiplayerEventData> RecordOf(const MultiplayerEvent& event) {
  return CurrentGame::gameData ? CurrentGame::Multiplayer().SearchMultiplayerEvent(event.GetName()) : nullptr;
}
}  // namespace

int ScoredEvent::GetScore1(const std::string& leaderboardId, bool accumulated) const {
  // For matchmaking the fame counts; other boards get the points from the record.
  if (leaderboardId == matchmakingLeaderboard.leaderboardName)
    return CurrentGame::User() ? CurrentGame::User()->GetFame() : 0;
  if (auto record = RecordOf(*this)) return record->GetScore1(accumulated);
  Log::Error(std::string("[ERROR] Error Can't Get Score 1! ") + NO_RECORD, GetName());
  return 0;
}

int ScoredEvent::GetScore2(const std::string&, bool) const {
  return CurrentGame::User() ? CurrentGame::User()->GetLevel() : 0;
}

int ScoredEvent::CalculateMatchScore(const MatchResult& result) const {
  const auto& winners = result.GetRoundResult(0).winnerFightersResults;
  float health = 0;
  // The mean health of the first round's winners. At 0.5 a win earns 1.5 times SCORE_QUANTITY and
  // a defeat 0.5 times it, so a loser gets more the weaker he leaves the winners.
  for (auto& [id, fighter] : winners) health += fighter.normalizedHealth / float(winners.size());
  bool won = result.IsWinner(CurrentGame::UserId());
  return RoundToEven(won ? SCORE_QUANTITY + health * SCORE_QUANTITY : (1 - health) * SCORE_QUANTITY);
}

void ScoredEvent::DoSavegameOperationsWhenMatchEnds(MatchResult& result) const {
  auto record = RecordOf(*this);
  // Returns before the base class's part too, so without a record nothing of this match is saved
  // here.
  if (!record) return Log::Error(std::string("[ERROR] Error! ") + NO_RECORD, GetName());
  record->RegisterScore1(CalculateMatchScore(result));
  if (result.IsWinner(CurrentGame::UserId()))
    record->IncreaseWins();
  else
    record->IncreaseLosses();
  MultiplayerEvent::DoSavegameOperationsWhenMatchEnds(result);
}

int ScoredEvent::GetLootMetalevel(const MatchSnapshot& match) const { return std::max(GetMeanMetaLevel(match), 0) + 1; }

std::vector<RewardCollection> ScoredEvent::GetFixedRewardsSkippingHardCoinsIfNeeded(const MatchSnapshot& match) const {
  return GetFixedRewardsOfLevel(GetLootMetalevel(match));
}
