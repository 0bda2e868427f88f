/*
 * Plays whole arena fights from fixed seeds and checks how they end. Some come ready-made from
 * TeamFights and report their own faults, others are set up here from a MatchSnapshot. Each
 * ArenaFight needs a World, which is declared before it and so outlives it. A finished fight
 * leaves a record in its CombatManager, and that record can be played as a fight of its own.
 */
#include <gtest/gtest.h>

#include "engine/world/world.h"
#include "rules/fight/TurnsManager.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/CombatManager.h"
#include "rules/matches/MatchBook.h"
#include "rules/matches/ReplayManager.h"
#include "rules/matches/TeamFights.h"

namespace {
TEST(TeamFightsTest, WithWhateverSkillsFightsEndInTimeAndWithoutAFault) {
  auto outcome = TeamFights::Run(30, 100);
  for (auto& fault : outcome.faults) ADD_FAILURE() << fault;
  // Guards the test itself: fights that hardly used any skills would have no faults to show
  // either.
  EXPECT_GT(outcome.skills.size(), 60u);
}

// Each of these fights once put two on one cell or somebody into a wall, or left a living one lying for dead.
TEST(TeamFightsTest, NobodyIsWhereOrHowHeCannotBe) {
  for (uint32_t seed : {10053u, 28450u, 28456u, 31212u, 34329u, 40064u, 206586u, 213861u})
    for (auto& fault : TeamFights::Run(1, seed).faults) ADD_FAILURE() << fault;
}

// His enemy shuns the walls there.
std::shared_ptr<MatchSnapshot> InCorner(HexCoord corner) {
  // The scene, the seed and both places are fixed, so the corner is what differs between two
  // calls.
  auto match = std::make_shared<MatchSnapshot>();
  match->scene = "Battle_Arena_1";
  match->randomSeed = 100;
  for (bool isPlayer : {true, false}) {
    match->AddNewRoundSnapshot({}, isPlayer);
    (isPlayer ? match->playerInfo : match->enemyInfo)->id = isPlayer ? "player" : "AI";
    auto fighter = FighterManager::Instance().bots.GenerateAIFighterData(FighterTypes::SWORD_SHIELD, 0, {.value = 250},
                                                                         nullptr, !isPlayer);
    match->AddFighter(*fighter, QevGrid::GetPosition(isPlayer ? corner : HexCoord{3, 0}),
                      LookAlong(vec3(isPlayer ? 1 : -1, 0, 0)), 1, 0, isPlayer);
  }
  return match;
}

// Ends the step of the player's fighter at once and leaves the enemy's steps alone, so that the
// enemy has to come to him. The cast assumes that whoever gets a turn is an AbstractFighter.
void Rest(ITurnTarget* who) {
  if (auto* fighter = static_cast<AbstractFighter*>(who); fighter->IsPlayer()) fighter->EndStep();
}

TEST(TeamFightsTest, WhoeverWaitsInACornerIsStruckAtLast) {
  for (HexCoord corner : {HexCoord{-6, 2}, {-4, -2}}) {
    SCOPED_TRACE(corner.ToString());
    World world;
    ArenaFight fight(InCorner(corner));
    // Added before Run, so that the player rests from his first step on.
    TurnsManager::OnTurnStepStarts.Add(&fight, Rest);
    EXPECT_TRUE(fight.Run());
  }
}

TEST(TeamFightsTest, ARecordedFightWithAllSkillsIsPlayedAgainToTheSameEnd) {
  for (uint32_t seed : {3u, 4u, 5u, 6u}) {
    SCOPED_TRACE(seed);
    std::vector<std::string> first, again;
    std::shared_ptr<MatchResult> record;
    {
      // The first fight and its world are gone before the second ones are made; just the record
      // and the log outlive this block.
      World world;
      ArenaFight fight(TeamFights::Prepare(seed), &first);
      fight.Combat().Get<MatchBook>()->recordsAlways = true;
      fight.Combat().ToggleAutoMode(true);
      ASSERT_TRUE(fight.Run());
      record = fight.Combat().MatchResults;
    }
    World world;
    ArenaFight fight(record, &again);
    ASSERT_TRUE(fight.Run());
    EXPECT_FALSE(fight.Combat().Get<MatchBook>()->Replay->IsInvalid());
    // Compares the last entries alone, so a difference on the way shows here only if it changes
    // the end.
    EXPECT_EQ(first.back(), again.back());
  }
}
}  // namespace
