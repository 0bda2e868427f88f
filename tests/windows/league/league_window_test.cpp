/*
 * Follows a player through the arena league. Points are won by speaking to the backend directly,
 * so the league has to learn of them from the server, and the device clock is moved by hand to let
 * fights and seasons end. The first test carries one score from 60 points up to a prize that can
 * be claimed once. The other two press buttons of the arena's window when no gladiator can fight
 * and when the window is shown anew under the finger.
 */
#include "engine/files/preferences.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/MultiplayerManager.h"
#include "rules/matches/CombatManager.h"
#include "services/Backend.h"
#include "services/Services.h"
#include "services/standins/StandIns.h"
#include "support/grown_game.h"
#include "windows/common/prices/QevBuyHardWindow.h"
#include "windows/league/MultiplayerEventInfoWithDifficulty.h"
#include "windows/league/MultiplayerEventsWindow.h"

namespace {
class LeagueWindowTest : public GrownGame {
 protected:
  // As a fight on another device would.
  void Win(int points) {
    Services::Get().backend.Ask(BeginMatch{"somebody"});
    Pass(0.5);
    // The clock goes one second beyond SHORTEST between the two requests, so that the fight has
    // lasted long enough when it is reported.
    DeviceClock::Advance(TimeSpan::Seconds(BeginMatch::SHORTEST + 1));
    Services::Get().backend.Ask(ReportMatch{"somebody", "", points});
    Pass(0.5);
  }
  static bool Shows(const char* points) {
    // Looks for a part of the text, so "60" would be found in "160" too. Without a bar the answer
    // is false.
    auto bar = ScreenReader::Find("m_progressText");
    return bar && bar->words.find(points) != std::string::npos;
  }
};

TEST_F(LeagueWindowTest, ItStaysTrueWhileAnswersGetLostAndDaysPass) {
  ASSERT_TRUE(ComesToCityGrown());
  MultiplayerManager& league = *MultiplayerManager::Instance;
  Win(60);
  league.RefreshServerData();
  ASSERT_TRUE(PassUntil([&] { return league.Score() == 60; }));
  game->Outside().backend.failsOften = 1;
  QevWindow::CloseAll();
  // A wrong seen score above the true one: the window must replace 900 by 60, not keep the higher
  // number.
  Preferences::SetInt(MultiplayerEventInfoWithDifficulty::SCORE_KEY, 900);  // another player's, or of another week
  Pass(0.5);
  Press("arena");
  EXPECT_TRUE(PassUntil([] { return Shows("60"); })) << ScreenReader::Describe();
  EXPECT_EQ(MultiplayerEventInfoWithDifficulty::GetSeenScore(), 60) << "or to reach the prize would be no news";
  game->Outside().backend.failsOften = 0;
  Win(50);
  DeviceClock::Advance(TimeSpan::Hours(1));
  EXPECT_TRUE(PassUntil([] { return Shows("110"); })) << ScreenReader::Describe();

  // The score stands at 60 + 50 = 110, and 200 more make 310. The second win adds what MinScore()
  // still lacks, so the sum is exactly MinScore().
  for (int points : {200, league.MinScore() - 310}) Win(points);  // the least that brings a prize
  DeviceClock::Advance(TimeSpan::Days(7));
  ASSERT_TRUE(PassUntil([&] { return league.SeasonHasEnded(); }));
  SaveGameManager::Instance->ToggleSaving(false);  // the server hears nothing of it yet
  EXPECT_TRUE(league.ClaimPrize());
  league.RefreshServerData();
  ASSERT_TRUE(PassUntil([&] { return !league.WaitingForServer(); }));
  EXPECT_FALSE(league.ClaimPrize()) << "once is enough";
}

TEST_F(LeagueWindowTest, NobodyBuysGoldForAFightWithoutGladiators) {
  ASSERT_TRUE(ComesToCityGrown());
  GameData& mine = *CurrentGame::gameData;
  const LeagueEvent& league = LeagueEvent::Get();
  auto defence = mine.FindOrMakeMultiplayerEvent(league.GetName());
  defence->uploadedDate = CurrentGame::ServerTime();
  defence->seasonIndex = league.GetCurrentSeasonConfigIndex(*CurrentGame::User(), CurrentGame::ServerTime());
  for (auto& fighter : mine.fighters) fighter->normalizedHealth = 0;
  // Gold is missing as well as healthy gladiators, so a window that looked at the price first
  // would offer to sell gold. The word about busy fighters has to come before that.
  mine.resources["GOLD"] = 0;
  Press("arena");
  Pass(1);
  Press("enterCombatButton");
  EXPECT_FALSE(QevBuyHardWindow::Instance().IsSeen());
  EXPECT_TRUE(ScreenReader::Find(Words::Key("ALL_FIGHTERS_BUSY_ERROR").Get())) << ScreenReader::Describe();
}

TEST_F(LeagueWindowTest, ADoorOpensThoughTheServerAnswersAsItIsPressed) {
  ASSERT_TRUE(ComesToCityGrown());
  Press("arena");
  Pass(1);
  auto door = ScreenReader::Find("placeDefenceButton");
  ASSERT_TRUE(door) << ScreenReader::Describe();
  vec2 finger = Ui::Get().ToPixel(door->area.Middle());
  // Press and release are sent one by one, so that the window can be opened again 0.05 seconds
  // after the finger has left the button.
  Input::Get().Press(finger);
  Pass(0.05);
  Input::Get().Release(finger);
  Pass(0.05);
  QevWindow::Of<MultiplayerEventsWindow>().Open();  // an answer shows all anew, too
  EXPECT_TRUE(PassUntil([] { return CombatManager::Instance != nullptr; })) << ScreenReader::Describe();
}
}  // namespace
