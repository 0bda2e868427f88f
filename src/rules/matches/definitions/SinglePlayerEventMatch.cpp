/*
 * Decides whether a lost stage of a live event still pays, and remembers that it has. Both methods
 * build the same key with PaidLoss: one looks it up in the run's extra data, the other stores it
 * when the match ends, so PaysWhenLost has to be asked before the savegame operations of the same
 * match.
 */
#include "rules/matches/definitions/SinglePlayerEventMatch.h"

#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/player/ProgressRecords.h"

DESCRIBE(SinglePlayerEventMatch) {
  type.Base<BaseMatch>();
  FIELDS(stageIndex, extraFixedRewardsLootMetaLevel, powerModifier);
}

namespace {
// A lost fight pays for the rounds that were won, but only once a day.
std::string PaidLoss(const LiveEventData& run, const MatchSnapshot& match) {
  // Seed 42 without a stored day gives PaidLoss42; another day gives another key, so the fight can
  // pay again.
  return "PaidLoss" + std::to_string(match.fixedSeed) + run.GetExtraData(LiveEventData::LAST_PLAYED_DAY).value_or("");
}
}  // namespace

bool SinglePlayerEventMatch::PaysWhenLost(const MatchSnapshot& match) const {
  const auto& run = CurrentGame::Progress().liveEventData;
  return BaseMatch::PaysWhenLost(match) && !(run && run->HasExtraData(PaidLoss(*run, match)));
}

void SinglePlayerEventMatch::DoSavegameOperationsWhenMatchEnds(MatchResult& result) const {
  const std::string me = CurrentGame::UserId();
  const auto& run = CurrentGame::Progress().liveEventData;
  // A loss without a won round leaves no mark, so it does not use up the day's payment.
  if (run && !result.IsWinner(me) && result.GetRoundsWon(me) > 0)
    run->RegisterExtraData(PaidLoss(*run, *result.matchSnapshot), result.matchSnapshot->date.ToIso());
}
