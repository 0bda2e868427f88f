/*
 * Follows a match from the snapshots taken during its rounds, through its results, to the summary
 * kept afterwards, and also checks data saved with multiplayer events. Snapshots hold gladiators
 * once per player and their places per round. Results merge a gladiator's rounds, and summaries
 * are built either from a finished match or from a loosely typed backend record. Several tests
 * capture the log, because bad input is reported there while the call still returns.
 */
#include "data/matches/MatchResult.h"
#include "data/matches/RandomMatchSnapshot.h"
#include "data/pvp_events/MatchResultSummary.h"
#include "data/pvp_events/MultiplayerEventData.h"
#include "engine/base/log.h"

namespace {
FighterData Gladiator(std::string id, int power = 100) {
  FighterData fighter;
  fighter.id = std::move(id);
  fighter.power = power;
  fighter.InitializeInventory();
  return fighter;
}

TEST(MatchSnapshot, KeepsTheFirstCopyOfAGladiatorAndItsLastPlace) {
  MatchSnapshot match;
  // A round has to be there before gladiators are placed in it, since AddFighter refers to it by
  // index.
  match.AddNewRoundSnapshot({}, true);
  FighterData maximus = Gladiator("maximus", 100);
  match.AddFighter(maximus, {1, 0, 0}, {1, 0, 0, 0}, 1, 0, true);
  maximus.power = 900;
  // Adding the same id again updates place and scale but not the stored gladiator, so power stays
  // 100 although the source now has 900. The id isn't listed twice either.
  match.AddFighter(maximus, {2, 0, 0}, {1, 0, 0, 0}, 1.5f, 0, true);
  match.UpdateFighterPosition("maximus", {3, 0, 0}, {1, 0, 0, 0}, 0, true);

  EXPECT_EQ(match.playerInfo->GetFighter("maximus")->power, 100);
  const RoundSnapshot& round = match.playerInfo->rounds[0];
  EXPECT_EQ(round.fightersIds, std::vector<std::string>{"maximus"});
  // The place comes from UpdateFighterPosition, the latest of the three calls. The scale comes
  // from the second AddFighter, as the position update takes none.
  EXPECT_EQ(round.positions[0], vec3(3, 0, 0));
  EXPECT_EQ(round.scales[0], 1.5f);

  Log::Capture log;
  // With one round the highest index is 0. Index 4 is reported, but the gladiator still enters the
  // player's collection, which grows to 2.
  match.AddFighter(Gladiator("late"), {}, {1, 0, 0, 0}, 1, 4, true);
  EXPECT_TRUE(log.Has("[ERROR] Invalid round index 4, max: 0"));
  EXPECT_EQ(match.GetFightersCollection(true).size(), 2u);
}

TEST(MatchSnapshot, ACloneIsOfTheSameKindAndSharesNothing) {
  RandomMatchSnapshot challenge;
  challenge.pathTransformId = "path 3";
  challenge.AddNewRoundSnapshot({}, false);
  challenge.AddFighter(Gladiator("brute"), {}, {1, 0, 0, 0}, 1, 0, false);
  auto copy = challenge.Clone<RandomMatchSnapshot>();
  EXPECT_TRUE(SameFields(*copy, challenge));
  // Changing the copy must leave the source at 100, which shows that the nested gladiators were
  // copied and not shared.
  copy->enemyInfo->GetFighter("brute")->power = 7;
  EXPECT_EQ(challenge.enemyInfo->GetFighter("brute")->power, 100);
  EXPECT_EQ(challenge.Clone()->enemyInfo->GetFighter("brute")->power, 100);
}

TEST(RandomMatchSnapshot, IsTooOldAfterThirtyWholeDays) {
  RandomMatchSnapshot challenge;
  challenge.date = DateTime(2026, 3, 1);
  // March 1 to March 31 is exactly 30 days and is still accepted. One second more is too old, so
  // the limit isn't rounded to a later day.
  EXPECT_FALSE(challenge.IsTooOld(DateTime(2026, 3, 31)));
  EXPECT_TRUE(challenge.IsTooOld(DateTime(2026, 3, 31).AddSeconds(1)));
}

TEST(MatchResult, MergesTheRoundsOfAGladiator) {
  MatchResult match;
  match.matchSnapshot = std::make_shared<MatchSnapshot>();
  match.matchSnapshot->playerInfo = std::make_shared<MatchPlayerInfo>();
  match.matchSnapshot->playerInfo->id = "me";
  for (int round = 0; round < 2; ++round) {
    MatchResult::RoundResult& result = match.roundResults.emplace_back();
    // Round 0 goes to the player and round 1 to the AI, which gives the player one round won.
    result.winner.emplace().id = round == 0 ? "me" : "AI";
    FighterResult fought("maximus");
    fought.xp = 10 + round;
    fought.level = 5 - round;
    fought.normalizedHealth = round == 0 ? 0.75f : 0.25f;
    fought.startingNormalizedHealth = 0.9f;
    result.AddFighterResults(fought, round == 0);
  }
  // Experience is summed, 10 + 11 = 21. Level stays at 5 although the second round says 4, and
  // health becomes the 0.25 of the second round. Starting health is 1 even though both rounds say
  // 0.9.
  const FighterResult merged = match.GetMergeRoundsFighterResults("me").at("maximus");
  EXPECT_EQ(merged.xp, 21);
  EXPECT_EQ(merged.level, 5);
  EXPECT_EQ(merged.normalizedHealth, 0.25f);
  EXPECT_EQ(merged.startingNormalizedHealth, 1);
  EXPECT_EQ(match.GetRoundsWon("me"), 1);

  Log::Capture log;
  // An index past the end is logged and answered with the last round, so the caller still gets a
  // valid reference.
  EXPECT_EQ(&match.GetRoundResult(5), &match.roundResults[1]);
  EXPECT_TRUE(log.Has("Current: 5 Max: 1"));
}
TEST(MatchResultSummary, OfARevengeIsAvengedFromTheStart) {
  MatchResult match;
  match.matchSnapshot = std::make_shared<MatchSnapshot>();
  // A filled id marks this match as a revenge for an earlier one. The summary then counts as
  // avenged at once, while revengeSuccesful stays false even though the attacker won.
  match.matchSnapshot->matchResultSummaryIdWhenRevenge = "old";
  match.matchSnapshot->date = DateTime(2026, 3, 1);
  match.matchSnapshot->playerInfo = std::make_shared<MatchPlayerInfo>();
  match.matchSnapshot->enemyInfo = std::make_shared<MatchPlayerInfo>();
  match.matchSnapshot->playerInfo->id = "me";
  match.matchSnapshot->enemyInfo->id = "you";
  match.winner.emplace().id = "me";
  match.totalWinnerFame = 12, match.totalLoserFame = -9;
  MatchResult::RoundResult& round = match.roundResults.emplace_back();
  round.winner = match.winner;
  for (auto [id, level, power] : {std::tuple{"a", 3, 100}, {"b", 4, 101}}) {
    MatchResult::FighterResult result(id);
    result.level = level, result.power = power, result.normalizedHealth = 0.5f;
    round.AddFighterResults(result, true);
  }
  auto summary = MatchResultSummary::CreateInstance(match, "LeagueEvent");
  EXPECT_TRUE(summary.IsAvenged());
  EXPECT_FALSE(summary.revengeSuccesful);
  EXPECT_EQ(summary.attackerFameDiff, 12);
  EXPECT_EQ(summary.attacker.metalevel, 3);
  // The mean of 100 and 101 lies exactly halfway, and rounding half to even gives 100; 101.5 would
  // give 102.
  EXPECT_EQ(summary.attacker.combatPowerMean, 100) << "100.5 goes to the even number";
  EXPECT_EQ(summary.attacker.remainingLifePercentage, 0.5f);
  // No results were added for the defender, so its total has to come out as 0 from an empty set.
  EXPECT_EQ(summary.defender.totalPower, 0);
}

TEST(MatchResultSummary, ReadsRecordsOfTheEarlierBackend) {
  OrderedMap<std::string, AnyJson> record;
  // The record mixes forms: numbers as text, a flag as 1, a date in milliseconds since 1970 and
  // the word null as text. The last three digits of the date, 500, become the half second expected
  // below.
  ASSERT_TRUE(FromJson(R"({"attackerId": "me", "defenderFame": "1200", "defenderRemainingLifePercentage": "0.25",
      "attackerPlayerPower": 77, "rewardClaimed": 1, "matchDate": 1772323200500, "revengeTaken": "null"})",
                       record));
  Log::Capture log;
  auto summary = MatchResultSummary::CreateInstance(record);
  EXPECT_EQ(summary.attacker.playerId, "me");
  EXPECT_EQ(summary.attacker.playerPower, 77);
  EXPECT_EQ(summary.defender.fame, 1200);
  EXPECT_EQ(summary.defender.remainingLifePercentage, 0.25f);
  EXPECT_TRUE(summary.rewardClaimed);
  EXPECT_FALSE(summary.IsAvenged());
  EXPECT_EQ(summary.matchDate.ToIso(), "2026-03-01T00:00:00.5Z");
  // The record names no difficulty, so NORMAL is what a summary falls back to.
  EXPECT_EQ(summary.difficulty, MatchDifficulties::NORMAL);
  EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

TEST(MultiplayerEventData, KnowsItsPasswordAlsoFromOlderSaves) {
  MultiplayerEventData event;
  // Without a saved password even the empty text doesn't match.
  EXPECT_FALSE(event.HasPassword(""));
  event.SavePassword("spqr");
  // What is kept is a 64-character form and not the four letters typed. Giving that form itself as
  // the password fails.
  EXPECT_EQ(event.GetSavedPassword().size(), 64u);
  EXPECT_TRUE(event.HasPassword("spqr"));
  EXPECT_FALSE(event.HasPassword(event.GetSavedPassword()));
  // Puts the plain text where older saves had it, bypassing SavePassword, and it must still match.
  event.extraData["password"] = AnyJson::From(std::string("spqr"));
  EXPECT_TRUE(event.HasPassword("spqr"));
}

TEST(MultiplayerEventData, KeepsAPosition) {
  MultiplayerEventData event;
  vec2 where;
  DateTime date;
  EXPECT_FALSE(event.GetCachedGpsCoordinates(where, date));
  // Both coordinates have exact binary fractions, so they can be compared for equality after
  // storing.
  event.CacheGpsCoordinates(41.875f, -12.5f, DateTime(2026, 3, 1));
  EXPECT_TRUE(event.GetCachedGpsCoordinates(where, date));
  EXPECT_EQ(where, vec2(41.875f, -12.5f));
  EXPECT_EQ(date, DateTime(2026, 3, 1));
}
}  // namespace
