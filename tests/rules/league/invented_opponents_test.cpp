/*
 * Plays whole arena fights between a generated player and an invented opponent, and checks that
 * the share of wins stays near even at several city levels. Each seed builds the player, generates
 * the match, adds three fighters and simulates the result, so one seed stands for one repeatable
 * fight.
 */
#include <gtest/gtest.h>

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "data/player/UserInfo.h"
#include "data/player/UserLocalData.h"
#include "engine/base/random.h"
#include "engine/world/world.h"
#include "rules/gladiators/FighterManager.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/OnlineMatches.h"
#include "rules/matches/ArenaFight.h"
#include "rules/matches/MissionFights.h"
#include "rules/rivals/GrownPlayer.h"

namespace {
// An ordinary player with a city of that level brings his three best, not all of them rested.
bool WinsAgainstInvented(int cityLevel, uint32_t seed) {
  // The team is placed by index, so GetBest3Fighters must not return more than these three places.
  constexpr vec3 PLACES[] = {{-11.587f, 0, 0}, {-11.587f, 0, 6.69f}, {-11.587f, 0, -6.69f}};
  World world;
  GrownPlayer player = GrownPlayer::Make(cityLevel - 1, seed);
  CurrentGame::gameData = player.game;
  CurrentGame::userSaveGame = std::make_shared<UserLocalData>();
  CurrentGame::userSaveGame->user = player.user;
  FighterManager::Instance().customization.UpdatePlayerItemsRaritiesForBotsGeneration();
  // Seeded again after the player is made, so the opponent and the health values below depend on
  // this seed alone.
  Random::General().Seed(seed);
  auto match = OnlineMatches::GenerateOnlineMatchWithDummyEnemy(
      LeagueEvent::Get(), DateTime(2026, 12, 1, 0, 0, 0, DateKind::Utc), MatchDifficulties::NORMAL);
  // The player's team stands at negative x looking towards positive x, so a forward vector with
  // negative x faces it.
  for (quat turned : match->enemyInfo->rounds.front().rotations)
    EXPECT_LT((turned * vec3(0, 0, 1)).x, 0) << "they look towards whoever comes";
  // Both seeds are set before ArenaFight is built from the match.
  match->randomSeed = match->fixedSeed = int(seed);
  match->isPaid = true;
  auto team = player.game->GetBest3Fighters(false);
  for (size_t i = 0; i < team.size(); ++i) {
    team[i]->normalizedHealth = Random::General().Range(0.8f, 1.0f);
    match->AddFighter(*team[i], PLACES[i], LookAlong({1, 0, 0}), 1, 0, true);
  }
  ArenaFight fight(match);
  return MissionFights::Wins(fight);
}

// They grow with him: neither do beginners run into better gladiators, nor does anybody outgrow them.
class InventedOpponentsTest : public testing::TestWithParam<int> {};
TEST_P(InventedOpponentsTest, AreAnEvenMatchForEveryCity) {
  constexpr int FIGHTS = 100;
  int won = 0;
  for (uint32_t seed = 1; seed <= FIGHTS; ++seed) won += WinsAgainstInvented(GetParam(), seed);
  // The band is wide enough for chance in 100 fights and leans slightly towards the player.
  EXPECT_TRUE(won >= 45 && won <= 63) << won;
}
INSTANTIATE_TEST_SUITE_P(CityLevels, InventedOpponentsTest, testing::Values(5, 15, 25));
}  // namespace
