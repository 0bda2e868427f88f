/*
 * Checks that a fight can be written to a file and fought again from it as a film with the same
 * course. Stored records are replayed as they are; other tests set MatchBook::recordFile, fight
 * once, and compare the film in a second World. The rest covers records that are damaged and
 * listeners that outlive a fight. The paths are relative, so the tests have to run from the root
 * of the project.
 */
#include <gtest/gtest.h>

#include <filesystem>

#include "data/matches/MatchResult.h"
#include "engine/files/files.h"
#include "engine/files/json.h"
#include "engine/world/world.h"
#include "rules/fight/AbstractFighter.h"
#include "rules/fight/SoftOrderSystem.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/MatchBook.h"
#include "rules/matches/TeamFights.h"

namespace {
// A change of rules or numbers that alters a fight shows here. When it is meant, raise MatchSnapshot::RULES and record
// each again with `build/work/carvalon --from FILE --record FILE`.
TEST(RecordsTest, EveryRecordedFightGoesAsItWent) {
  int count = 0;
  for (auto& file : std::filesystem::directory_iterator("tests/rules/matches/records")) {
    World world;
    auto record = ArenaFight::ReadRecord(file.path());
    ArenaFight fight(record);
    EXPECT_TRUE(fight.Run()) << file.path();
    EXPECT_TRUE(fight.WentAsRecorded()) << file.path();
    // A record without a winner counts as not won by the player.
    EXPECT_EQ(fight.HasWon(), record->winner && record->winner->id == record->matchSnapshot->playerInfo->id)
        << file.path();
    ++count;
  }
  // With an empty folder the loop would pass without having fought anything.
  EXPECT_GT(count, 0);
}

// Both sides may fall by one blow; who has won then is not told by who is left.
TEST(RecordsTest, AFilmEndsForWhomItsRecordNames) {
  auto record = ArenaFight::ReadRecord("tests/rules/matches/records/two_against_two.json");
  // The blows stay as they were and just the names of the first round are exchanged, so the film
  // can't be won unless it judges by who is left.
  std::swap(record->roundResults[0].winner, record->roundResults[0].loser);
  World world;
  ArenaFight film(record);
  EXPECT_TRUE(film.Run());
  EXPECT_FALSE(film.HasWon());
}

TEST(RecordsTest, AnOrderDrawnBeforeTheFightKeepsTheNextOneInItsFilm) {
  MatchBook::recordFile = std::filesystem::path(Files::DataFolder()) / "film.json";
  {
    World world;
    ArenaFight fight(TeamFights::Prepare(1));
    CombatManager& combat = fight.Combat();
    // Sends the player's first fighter against the enemy with the given index and hands back the
    // order, so that its time can be changed.
    auto send = [&combat](size_t whom) {
      SoftOrderSystem& orders = *combat.Arena.SoftOrderSystem;
      AbstractFighter& first = *combat.GetFighters(true).at(0);
      HexCoord there = combat.GetFighters(false).at(whom)->GetPoint();
      EXPECT_TRUE(orders.RegisterOrder(OrderTargetType::Enemy, first, there, 0, false));
      return orders.GetOrder(first);
    };
    // Makes the order look as if it had been drawn a minute before the fight. The second order,
    // given at the start, must still find its place in the film.
    combat.OnPreparingCombat.Add(&combat, [&](CombatManager&) { send(0)->TimeStampInSecondsWhenAdded -= 60; });
    combat.Arena.OnCombatStarted.Add(&combat, [&](Arena&) { send(2); });
    ASSERT_TRUE(fight.Run());
  }
  // Takes the path and clears the global in one step, so the setting doesn't reach the films or
  // later tests.
  std::string file = std::exchange(MatchBook::recordFile, "");
  for (bool hasOrders : {true, false}) {  // who watches it may take part in another trial by now
    World world;
    FighterSurroundings::isFeatureActive = [hasOrders](CampaignTypes) { return hasOrders; };
    ArenaFight film(ArenaFight::ReadRecord(file));
    EXPECT_TRUE(film.Run() && film.WentAsRecorded()) << hasOrders;
  }
  // Also a global: left set, it would decide about orders in the tests that follow.
  FighterSurroundings::isFeatureActive = nullptr;
}

TEST(RecordsTest, GladiatorsAreAsStrongInTheFilmAsTheyWere) {
  MatchBook::recordFile = std::filesystem::path(Files::DataFolder()) / "film.json";
  {
    World world;
    auto match = TeamFights::Prepare(1);
    // The bonus is no part of the prepared match, so the film can go alike only if the record
    // carries it.
    match->playerInfo->fighterStatBonus = {{StatType::HEALTH, 0.073f}, {StatType::DAMAGE, 0.1f}};
    ASSERT_TRUE(ArenaFight(match).Run());
  }
  World world;
  ArenaFight film(ArenaFight::ReadRecord(std::exchange(MatchBook::recordFile, "")));
  EXPECT_TRUE(film.Run() && film.WentAsRecorded());
}

TEST(RecordsTest, AFightThatWasGivenUpEndsInItsFilmAtTheSameStep) {
  MatchBook::recordFile = std::filesystem::path(Files::DataFolder()) / "film.json";
  double seconds = 0;
  {
    World world;
    ArenaFight fight(TeamFights::Prepare(1));
    CombatManager& combat = fight.Combat();
    // Gives up in the middle of the fight, after three seconds, and not at its start, so that
    // there is a course to be repeated before the end.
    world.onLayout.Add(&fight, [&] {  // where buttons are pressed
      if (combat.IsInCombat() && fight.Seconds() > 3) combat.Surrender();
    });
    ASSERT_TRUE(fight.Run());
    seconds = fight.Seconds();
  }
  World world;
  ArenaFight film(ArenaFight::ReadRecord(std::exchange(MatchBook::recordFile, "")));
  EXPECT_TRUE(film.Run() && film.WentAsRecorded());
  EXPECT_NEAR(film.Seconds(), seconds, 0.001);
}

TEST(RecordsTest, ARecordThatCantBeFoughtSaysWhyAndASmallGapIsNoHarm) {
  std::string whole = std::filesystem::directory_iterator("tests/rules/matches/records")->path();
  using Side = MatchPlayerInfo;
  // Reads an intact record anew, lets the caller damage the player's side, and returns the path of
  // the written copy. All copies go to the same file, so one must be read before the next is
  // written.
  auto written = [&](const std::function<void(Side&)>& spoil) {
    auto record = ArenaFight::ReadRecord(whole);
    spoil(*record->matchSnapshot->playerInfo);
    std::string file = std::filesystem::path(Files::DataFolder()) / "spoilt.json";
    Files::Write(file, ToJson(*record));
    return file;
  };
  auto first = [](Side& side) -> FighterData& { return *side.fighters.begin()->second; };
  // Three things that can't be fought: a fighter type that doesn't exist, a place a million units
  // away, and a side without rounds.
  EXPECT_THROW(ArenaFight::ReadRecord(written([&](Side& s) { first(s).type = FighterTypes(77); })), std::runtime_error);
  EXPECT_THROW(ArenaFight::ReadRecord(written([](Side& s) { s.rounds[0].positions[0].x = 1e6f; })), std::runtime_error);
  EXPECT_THROW(ArenaFight::ReadRecord(written([](Side& s) { s.rounds.clear(); })), std::runtime_error);

  World world;
  ArenaFight fight(ArenaFight::ReadRecord(written([](Side& s) { s.rounds[0].positions.pop_back(); })));
  EXPECT_TRUE(fight.Run()) << "one fighter less stands there";
}

// Achievements and analytics subscribe once in a run.
TEST(RecordsTest, WhoListensToFightsHearsOfTheSecondToo) {
  std::string file = std::filesystem::directory_iterator("tests/rules/matches/records")->path();
  // Lives outside the loop, so the subscriptions belong to neither World and have to last through
  // both fights.
  Scope scope;
  int begun = 0, dead = 0;
  CombatManager::OnCombatStarted.Add(&scope, [&](CombatManager&) { ++begun; });
  AbstractFighter::OnKilled.Add(&scope, [&](AbstractFighter&) { ++dead; });
  for (int number : {1, 2}) {
    World world;
    ArenaFight fight(ArenaFight::ReadRecord(file));
    int before = dead;
    begun = 0;
    ASSERT_TRUE(fight.Run());
    EXPECT_GT(begun, 0) << number;
    EXPECT_GT(dead, before) << number;
    // Leaving a fight must not take away the listeners that the second pass relies on.
    fight.Combat().OnExit.Raise(EXIT_REASON::MATCH_ENDED);
  }
}

TEST(RecordsTest, AFileThatIsNoneIsExplained) {
  EXPECT_THROW(ArenaFight::ReadRecord("README.md"), std::runtime_error);
  EXPECT_THROW(ArenaFight::ReadRecord("nowhere.json"), std::runtime_error);
}
}  // namespace
