/*
 * Checks that the choice of an enemy passes over those fought lately and comes back to them after
 * a rest.
 */
#include "rules/clan_wars/ClanWarEnemyMatchmaking.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "support/grown_game.h"

namespace {
using WarEnemyTest = GrownGame;

TEST_F(WarEnemyTest, TheFirstWhoHasRestedIsFought) {
  ASSERT_TRUE(ComesToCityGrown());
  std::vector<PlayerProfile> players(2);
  players[0].playerId = "first";
  players[1].playerId = "second";
  const ClanWarMultiplayerEvent& event = *ClanWarsManager::Instance->LoadClanWarsMultiplayerEvent();
  // Each choice is noted as fought, so the next round must go on to the next player. In the third
  // round both are resting and the choice is empty.
  for (const char* enemy : {"first", "second", ""}) {
    EXPECT_EQ(ClanWarEnemyMatchmaking::Choose(event, players), enemy);
    CurrentGame::Multiplayer().AddPlayerToLastFightList(event.GetName(), enemy, CurrentGame::ServerTime());
  }
  // Two hours are enough rest, and the order of the list decides again.
  DeviceClock::Advance(TimeSpan::Hours(2));
  EXPECT_EQ(ClanWarEnemyMatchmaking::Choose(event, players), "first");
}
}  // namespace
