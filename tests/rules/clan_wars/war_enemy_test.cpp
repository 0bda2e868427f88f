#include "rules/clan_wars/ClanWarEnemyMatchmaking.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "support/grown_game.h"

namespace {
using WarEnemyTest = GrownGame;

// A harder place asks for more power, and so never leads to somebody weaker.
TEST_F(WarEnemyTest, TheOpponentIsTheOneWhosePowerIsNearest) {
  ASSERT_TRUE(ComesToCityGrown());
  std::vector<PlayerProfile> players;
  for (int power : {907, 1900, 1290, 1400, 1100}) {
    PlayerProfile& player = players.emplace_back();
    player.playerId = std::to_string(power);
    player.power = power;
  }
  const ClanWarMultiplayerEvent* event = ClanWarsManager::Instance->LoadClanWarsMultiplayerEvent();
  const struct {
    int asked, mostApart;
    const char* chosen;
  } cases[] = {{1247, 249, "1290"}, {1360, 272, "1400"}, {1600, 320, "1400"}, {2500, 500, ""}, {2500, 5000, "1900"}};
  for (auto& [asked, mostApart, chosen] : cases)
    EXPECT_EQ(ClanWarEnemyMatchmaking::Choose(*event, players, asked, mostApart), chosen) << asked;

  // Whoever comes every two hours fights all who are about as strong before he meets one again.
  std::vector<std::string> met;
  for (int fight = 0; fight < 5; ++fight) {
    met.push_back(ClanWarEnemyMatchmaking::Choose(*event, players, 1247, 249));
    CurrentGame::Multiplayer().AddPlayerToLastFightList(event->GetName(), met.back(), CurrentGame::ServerTime());
    DeviceClock::Advance(TimeSpan::Hours(2));
  }
  EXPECT_EQ(met, (std::vector<std::string>{"1290", "1100", "1400", "1290", "1100"}));
}
}  // namespace
