/*
 * Describes match results and reads them from the view of one user. A round stores its fighters'
 * results as the winner's and the loser's, and the user's id picks between the two. Who attacked
 * and who defended comes from the match snapshot, so queries about these sides need it to be set.
 * Results enter a round through AddFighterResults and are folded into one for each fighter by
 * GetMergeRoundsFighterResults.
 */
#include "data/matches/MatchResult.h"

#include "engine/base/log.h"

DESCRIBE(MatchResult::UserInfo) {
  type.Name("MatchResult.UserInfo");
  FIELDS(name, id);
}

DESCRIBE(MatchResult::RoundResult) {
  type.Name("MatchResult.RoundResult");
  FIELDS(roundIndex, winner, loser, winnerFame, loserFame, winnerFightersResults, loserFighterResults);
}

DESCRIBE(MatchResult) {
  FIELDS(winner, loser, roundResults, totalWinnerFame, totalLoserFame, matchSnapshot, fixedRewardsRegistry,
         randomRewardsRegistry, surrender, multiChests, simulated, replayInfo, m_score);
}

// Each side of a round holds one result for a fighter: a second one is logged and dropped, and the
// first stays.
void MatchResult::RoundResult::AddFighterResults(const FighterResult& result, bool win) {
  FighterResults& results = win ? winnerFightersResults : loserFighterResults;
  if (results.contains(result.fighterId))
    return Log::Error("[ERROR[ You are trying to add two FighterResults for the same fighter: {0}", result.fighterId);
  results[result.fighterId] = result;
}

// Whoever is not the winner gets the loser's results, and so does every id in a round without a
// winner.
const MatchResult::FighterResults& MatchResult::RoundResult::ResultsOf(const std::string& userId) const {
  return IAmTheWinner(userId) ? winnerFightersResults : loserFighterResults;
}

// The round number is ignored, as this object is one round already. The pointer leads into this
// round's own map and is null when the user's side has no such fighter.
const FighterResult* MatchResult::RoundResult::GetFighterResult(const std::string& fighterId, int,
                                                                const std::string& userId) const {
  const FighterResults& results = ResultsOf(userId);
  auto found = results.find(fighterId);
  return found == results.end() ? nullptr : &found->second;
}

// Only the attacker's id is compared: an unset user or an unknown id gives the defender.
MatchPlayerInfo* MatchResult::SideOf(const std::optional<UserInfo>& user) const {
  MatchPlayerInfo* attacker = GetAttackerInfo();
  return attacker && user && attacker->id == user->id ? attacker : GetDefenderInfo();
}

// An index past the end is logged and gives the last round: with 2 rounds, 5 gives round 1. A
// negative one gives the first. Without rounds the answer is a shared empty result, so that the
// reference stays valid.
const MatchResult::RoundResult& MatchResult::GetRoundResult(int roundIndex) const {
  static const RoundResult none;
  int last = int(roundResults.size()) - 1;
  if (roundIndex > last) Log::Error("[ERROR] RoundIndex out of range. Current: {0} Max: {1}", roundIndex, last);
  return last < 0 ? none : roundResults[std::clamp(roundIndex, 0, last)];
}

const MatchResult::FighterResults& MatchResult::GetAttackerFighterResults(int roundIndex) const {
  return GetRoundResult(roundIndex).ResultsOf(GetAttackerInfo()->id);
}

const MatchResult::FighterResults& MatchResult::GetDefenderFighterResults(int roundIndex) const {
  return GetRoundResult(roundIndex).ResultsOf(GetDefenderInfo()->id);
}

MatchResult::FighterResults MatchResult::GetMergeRoundsFighterResults(const std::string& userId) const {
  FighterResults merged;
  for (const RoundResult& round : roundResults)
    for (auto& [id, result] : round.ResultsOf(userId)) {
      // The blank result needs the id first, or the merge would report a mismatch. Two rounds with
      // 10 and 15 xp then give 25.
      if (!merged.contains(id)) merged[id] = FighterResult(id);
      merged[id].MergeResultFromOtherRound(result);
    }
  return merged;
}

int MatchResult::GetRoundsWon(const std::string& userId) const {
  if (roundResults.empty()) return 0;
  // Only the last round is looked at, and those before it count as won: with 3 rounds this is 3 if
  // the user won the last, else 2.
  return int(roundResults.size()) - !roundResults.back().IAmTheWinner(userId);
}

void MatchResult::SetFixedsRewards(SaveableRegistry rewards) {
  fixedRewardsRegistry = std::move(rewards);
  // What was loaded belongs to the rewards just replaced, so it must not outlive them.
  loadedFixedRewardsRegistry = nullptr;
}

std::shared_ptr<ReplayMatchInfo> MatchResult::GetReplayInfo() const {
  if (!replayInfo) Log::Error("[ERROR] You are getting a null replay. Call HasReplay() before using this method");
  return replayInfo;
}
