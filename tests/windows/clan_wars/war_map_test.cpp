#include "core/InternetConnectionChecker.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "support/grown_game.h"
#include "windows/clan_wars/ClanWarsMap.h"
#include "windows/common/QevWindow.h"

namespace {
class WarMapTest : public GrownGame {
 protected:
  bool IsOnMap() {
    return PassUntil([] { return ClanWarsMap::Instance && !SceneOperations::IsTransitionAcitve(); });
  }
};

TEST_F(WarMapTest, TheClansHallLeadsToTheWarAndItsMapToOrdersAndHome) {
  ASSERT_TRUE(ComesToCityGrown());
  Clan::CreateClan({.teamName = "The Third Legion"}, {});
  ASSERT_TRUE(PassUntil([] { return Clan::HasClan(); }));
  Press("clan");
  Pass(1);
  Press("warButton");
  Pass(1);
  Press("mainButton");  // looks for an enemy
  ClanWarsManager& war = *ClanWarsManager::Instance;
  ASSERT_TRUE(PassUntil([&] { return war.GetState() == ClanWarState::Searching; }));
  DeviceClock::Advance(TimeSpan::Minutes(1));
  ASSERT_TRUE(PassUntil([&] { return war.GetState() == ClanWarState::InPreview; }));
  Pass(1);
  Press("mainButton");  // and leads to the map once there is one
  ASSERT_TRUE(IsOnMap());
  Pass(1);

  EXPECT_EQ(int(ClanWarsMap::Instance->VisualCapturePoints().size()), war.ClanWarGraph().CapturePointsCount());
  Press("+3");  // the great arena in the middle
  Pass(1);
  Press("giveOrdersButton");
  EXPECT_TRUE(PassUntil([&] { return war.GetUserGivenOrder() != nullptr; }));
  Pass(1);
  Press("giveOrdersButton");
  EXPECT_TRUE(PassUntil([&] { return war.GetUserGivenOrder() == nullptr; })) << "the same button takes it back";
  Press("playButton");
  Pass(1);
  EXPECT_TRUE(ClanWarsMap::Instance) << "nobody fights before the war has begun";
  Press("closeButton");
  Pass(1);
  std::string timeLeft = ScreenReader::Find("timeLeft")->words;
  DeviceClock::Advance(TimeSpan::Hours(2));
  Pass(2);
  EXPECT_NE(ScreenReader::Find("timeLeft")->words, timeLeft) << "the clock goes on after a look at an arena";

  game->Outside().network.SetUp(false);
  InternetConnectionChecker::Instance->PerformInternetCheck();
  Pass(1);
  game->Outside().network.SetUp(true);
  Pass(4);
  EXPECT_TRUE(IsOnMap()) << "a moment's gap sends nobody away";
  Press("cityBtn");
  ASSERT_TRUE(ReachesCity());
  Pass(2);
  QevWindow::CloseAll();
  Pass(1);
  Press("clanWars");  // the city leads back to it, as long as there is war
  EXPECT_TRUE(IsOnMap());
}
}  // namespace
