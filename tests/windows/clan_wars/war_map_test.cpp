/*
 * Plays clan wars through the buttons a player would press, from founding a clan to the result,
 * with the server, the network and the device's clock under the test's control. Answers arrive
 * later, so steps that need one wait with PassUntil, while Pass gives windows time to open or
 * close. A war goes from Searching to a found enemy once the clock is moved on by a minute, and
 * ends when it is moved on by days. The helpers that set up city and war fail by ASSERT, which
 * leaves only the helper, so they are called within ASSERT_NO_FATAL_FAILURE.
 */
#include "core/InternetConnectionChecker.h"
#include "core/texts/VeltrinLocalization.h"
#include "devtools/Cheats.h"
#include "engine/ui/display.h"
#include "online/PlayFabCore.h"
#include "rules/clan_wars/ClanWarMultiplayerEvent.h"
#include "rules/clan_wars/ClanWarsManager.h"
#include "rules/clans/Clan.h"
#include "rules/clans/server/ClanRequests.h"
#include "support/grown_game.h"
#include "windows/clan_wars/ClanWarsInfoWindow.h"
#include "windows/clan_wars/ClanWarsMap.h"
#include "windows/clan_wars/ClanWarsPreviousInfoWindows.h"
#include "windows/clans/ClanWindow.h"
#include "windows/common/QevWindow.h"
#include "windows/league/MultiplayerEventsWindow.h"

namespace {
class WarMapTest : public GrownGame {
 protected:
  void ComeToCityWithClan(int cityLevel = 15) {
    ASSERT_TRUE(ComesToCityGrown(cityLevel));
    Clan::CreateClan({.teamName = "The Third Legion"}, {});
    ASSERT_TRUE(PassUntil([] { return Clan::HasClan(); }));
  }
  void BeginWar() {
    ASSERT_NO_FATAL_FAILURE(ComeToCityWithClan());
    ClanWarsManager& war = *ClanWarsManager::Instance;
    war.TryToStartClanWars();
    ASSERT_TRUE(PassUntil([&] { return war.GetState() == ClanWarState::Searching; }));
    DeviceClock::Advance(TimeSpan::Minutes(1));
    ASSERT_TRUE(PassUntil([&] { return war.IsAtWar(); }));
  }
  bool IsOnMap() {
    return PassUntil([] { return ClanWarsMap::Instance && !SceneOperations::IsTransitionAcitve(); });
  }
};

TEST_F(WarMapTest, TheArenaLeadsToTheWarAndItsMapToOrdersAndHome) {
  ASSERT_NO_FATAL_FAILURE(ComeToCityWithClan());
  for (const char* button : {"arena", "Clan War", "infoButton"}) {
    Press(button);
    Pass(1);
  }
  Press("mainButton");  // looks for an enemy
  ClanWarsManager& war = *ClanWarsManager::Instance;
  ASSERT_TRUE(PassUntil([&] { return war.GetState() == ClanWarState::Searching; }));
  DeviceClock::Advance(TimeSpan::Minutes(1));
  ASSERT_TRUE(PassUntil([&] { return war.GetState() == ClanWarState::InPreview; }));
  Pass(1);
  float reached = Clan::PercentageOfExpOfLevel(war.EnemyTeam()->xp);
  // The ring must show exactly this share; it has to be above zero, because an empty ring would
  // match zero without having been filled.
  ASSERT_GT(reached, 0);
  auto& window = QevWindow::Of<ClanWarsInfoWindow>();
  EXPECT_EQ(window.object->Find("enemyLevel")->Get<PearlRing>()->value, reached)
      << "the ring of pearls around its level";
  Press("mainButton");  // and leads to the map once there is one
  ASSERT_TRUE(IsOnMap());
  Pass(1);

  EXPECT_EQ(int(ClanWarsMap::Instance->VisualCapturePoints().size()), war.ClanWarGraph().CapturePointsCount());
  Press("6 +3");  // the great arena in the middle
  Pass(1);
  Press("giveOrdersButton");
  ASSERT_TRUE(PassUntil([&] { return war.GetUserGivenOrder() != nullptr; }));
  // Pressed again with no time between, the button has to be ignored; after Pass(1) it withdraws
  // the order.
  Press("giveOrdersButton");
  Pass(1);
  EXPECT_TRUE(war.GetUserGivenOrder()) << "a second tap isn't meant for what stands there by then";
  Press("giveOrdersButton");
  EXPECT_TRUE(PassUntil([&] { return war.GetUserGivenOrder() == nullptr; })) << "the same button takes it back";
  EXPECT_EQ(Cheats::Do("War points", {"6", "1000"}), "");
  // Arenas are labelled from 1 on the map and in the cheat but counted from 0 here: 6 there is 5
  // here.
  ClanWarsCapturePoint& great = *war.ClanWarGraph().GetCapturePointSeenAt(5);
  ASSERT_TRUE(PassUntil([&] { return great.Owner == CapturePointOwner::MYTEAM; }));
  // A copy, so that counting down doesn't touch the war. Team 1 pulls the score up and the other
  // team down, so each round takes one point from the player's side until HolderOf names somebody
  // else.
  auto place = *war.GetClanWarData()->GetArenaData(great.GetGraphIndex());
  int untilLost = 0;
  for (int holder = ClanWarRules::HolderOf(place); ClanWarRules::HolderOf(place) == holder; ++untilLost)
    place.score -= war.IsTeam1() ? 1 : -1;
  Pass(1);
  EXPECT_TRUE(ScreenReader::Find("It is yours. Points until it is lost: " + std::to_string(untilLost)));
  auto promises = [](const char* what) { return ScreenReader::Find(what)->words; };
  EXPECT_EQ(promises("rewardQuatity") + promises("xpQuatity"), "1+1");
  // With the 1,000 points above these nine make ten wins, after which both promises read MAX.
  for (int wins = 1; wins < 10; ++wins) EXPECT_EQ(Cheats::Do("War points", {"6", "1"}), "");
  EXPECT_TRUE(PassUntil([&] { return promises("rewardQuatity") + promises("xpQuatity") == "MAXMAX"; }))
      << "nobody wins more in one war";
  ClanWarMultiplayerEvent& fight = *war.LoadClanWarsMultiplayerEvent();
  fight.SetClanWarCapturePoint(great);
  EXPECT_EQ(fight.GetTokenReward().quantity, 0) << "nor does the fight promise them";
  Press("playButton");
  Pass(1);
  EXPECT_TRUE(ClanWarsMap::Instance) << "nobody fights before the war has begun";
  Press("clanChat");
  Pass(1);
  // The back key leaves the chat and the arena below it open, so closeButton has to close them one
  // after the other, chat first.
  Press(Key::Back);
  for (const char* open : {"chatInput", "playButton"}) {
    EXPECT_TRUE(ScreenReader::Find(open)) << "the back key does nothing here";
    Press("closeButton");
    EXPECT_FALSE(ScreenReader::Find(open));
  }
  Pass(1);
  std::string timeLeft = ScreenReader::Find("timeLeft")->words;
  DeviceClock::Advance(TimeSpan::Hours(2));
  Pass(2);
  EXPECT_NE(ScreenReader::Find("timeLeft")->words, timeLeft) << "the clock goes on after a look at an arena";

  // The score is signed by team, so 2 is negated for the second one; the player reads +2 either
  // way.
  war.ClanWarGraph().GetCapturePointSeenAt(5)->SetupUserLatestScore(war.IsTeam1() ? 2 : -2);
  auto seesWin = [] {
    auto won = ScreenReader::Find("latestScore");
    return won && won->words == "+2";
  };
  Press("6 +3");
  Pass(0.5);
  EXPECT_TRUE(seesWin());
  std::string before = ScreenReader::Find("myPoints")->words;
  Pass(3);
  EXPECT_NE(ScreenReader::Find("myPoints")->words, before) << "they are counted as the bar moves";
  Press("closeButton");
  Pass(1);
  Press("6 +3");
  Pass(0.5);
  EXPECT_FALSE(seesWin()) << "whoever comes back has seen it";
  Press("cityBtn");
  ASSERT_TRUE(ReachesCity());
  EXPECT_TRUE(PassUntil([] {
    if (QevWindow::Of<ClanWarStartedPopup>().IsOpened()) return true;
    QevWindow::CloseAll();  // whatever else the city tells first
    return false;
  }));
  for (const char* button : {"closeButton", "clanWars"}) {
    Pass(1);
    Press(button);  // the city leads back to it, as long as there is war
  }
  EXPECT_TRUE(IsOnMap());
  Pass(1);
  EXPECT_EQ(ScreenReader::Find("1 +1")->words, "1 +1") << "the whole war is in view, not what stood beside an arena";
  // The check is started by hand so that the loss of the network is noticed now; the map then
  // leads back to the city by itself.
  game->Outside().network.SetUp(false);
  InternetConnectionChecker::Instance->PerformInternetCheck();
  EXPECT_TRUE(ReachesCity()) << "without the server nothing on the map is true for long";
}

TEST_F(WarMapTest, AMasterWithoutAnArenaBeginsAWarInHisClansWindow) {
  // Level 5 is too low for the arena button, unlike the 15 used elsewhere, so the war is begun
  // from the clan's window.
  ASSERT_NO_FATAL_FAILURE(ComeToCityWithClan(5));
  ASSERT_FALSE(ScreenReader::Find("arena"));
  for (const char* button : {"clan", "warButton", "mainButton"}) {
    Press(button);
    Pass(2);
  }
  EXPECT_TRUE(PassUntil([] { return ClanWarsManager::Instance->GetState() == ClanWarState::Searching; }));
  Press("close");
  Pass(1);
  EXPECT_FALSE(QevWindow::Of<MultiplayerEventsWindow>().IsOpened()) << "nobody comes to an Arena that isn't there yet";
}

TEST_F(WarMapTest, TheLastWarIsAskedForUntilThereIsAnAnswer) {
  ASSERT_NO_FATAL_FAILURE(ComeToCityWithClan());
  auto says = [](const char* key) {
    auto list = ScreenReader::Find("noWars");
    return list && list->words == VeltrinLocalization::Get(key);
  };
  game->Outside().backend.fails = true;
  QevWindow::Of<ClanWarsPreviousInfoWindows>().Open();
  Pass(1);
  EXPECT_TRUE(says("MP_BUTTON_CONNECTION_ERROR")) << ScreenReader::Describe();
  Pass(5);
  // Nothing is pressed or reopened from here on: the window has to ask again by itself once the
  // server answers.
  game->Outside().backend.fails = false;
  EXPECT_TRUE(PassUntil([&] { return says("CLAN_WARS_NONE_YET"); })) << ScreenReader::Describe();
}

TEST_F(WarMapTest, FromTheEnemysClanTheWayLeadsBackToHisOwn) {
  ASSERT_NO_FATAL_FAILURE(BeginWar());
  ClanWarsManager::Instance->TakeNoteOfWar();
  // Two and a half days are enough for the war to end and its result to be ready.
  DeviceClock::Advance(TimeSpan::Days(2.5));
  ASSERT_TRUE(PassUntil([] { return ClanWarsManager::Instance->HasNewResult(); }));
  // Clears away the windows the city opens by itself, which could lie over the clan's window.
  for (int greetings = 0; greetings < 5; ++greetings) {
    Pass(2);
    QevWindow::CloseAll();
  }
  ClanWindow& clan = QevWindow::Of<ClanWindow>();
  // Both ways start from the past result: the first closes it at once, the second goes on to the
  // enemy's clan and so needs one more close. Either must end in the player's own clan.
  for (std::vector<const char*> way :
       {std::vector{"clanWarsPreviousResult", "close"}, {"clanWarsPreviousResult", "enemyClan", "close", "close"}}) {
    clan.Open();
    Pass(2);
    for (const char* button : way) {
      Press(button);
      Pass(2);
    }
    EXPECT_EQ(clan.State(), ClanWindow::WindowState::MYCLANSTATE) << ScreenReader::Describe();
    Press("close");
    Pass(1);
    EXPECT_FALSE(clan.IsOpened());
    EXPECT_TRUE(QevWindow::Of<ClanWarsInfoWindow>().IsSeen()) << "below it lies the present war";
    QevWindow::CloseAll();
  }
  EXPECT_FALSE(ClanWarsManager::Instance->HasNewResult()) << "he has seen how it ended, and has no prize to take";
}

TEST_F(WarMapTest, FromTheWarTheWayLeadsToTheArena) {
  ASSERT_NO_FATAL_FAILURE(BeginWar());
  ClanWarsManager::Instance->TakeNoteOfWar();
  QevWindow::CloseAll();
  QevWindow::Of<ClanWarsInfoWindow>().Open();
  Pass(1);
  // The war's window was opened directly, yet closing it leads to the arena, which a city of level
  // 15 has; closing that leads nowhere further.
  Press("close");
  Pass(1);
  auto& arena = QevWindow::Of<MultiplayerEventsWindow>();
  EXPECT_TRUE(arena.IsSeen()) << ScreenReader::Describe();
  Press("close");
  Pass(1);
  EXPECT_FALSE(arena.IsOpened());
}
}  // namespace
