/*
 * Puts events on the board of a backend that the tests run themselves and checks what the player
 * then sees of them and may do. A member of staff signs in and writes the board, after which the
 * player's side has to fetch it before its cache knows the events. Requests are answered later and
 * not at once, so the tests wait for a condition or let time pass after them. Scores come from
 * other players, who sign in to the same backend.
 */
#include "data/player/MultiplayerRecords.h"
#include "data/pvp_events/MultiplayerEventBoardEntry.h"
#include "rules/league/MultiplayerEventsController.h"
#include "services/backend/BackendServer.h"
#include "services/backend/NameRequests.h"
#include "services/backend/PlayerRequests.h"
#include "services/backend/StatisticRequests.h"
#include "services/backend/TitleRequests.h"
#include "support/grown_game.h"
#include "windows/league/MultiplayerEventDetailWindow.h"
#include "windows/league/MultiplayerEventsWindow.h"
#include "windows/rivals/QevRankingWindow.h"

namespace {
class EventsWindowTest : public GrownGame {
 protected:
  // The name serves as id and title too, so a test can press it on the screen. The leader is both
  // the login and the name shown in the ranking.
  struct Scored {
    std::string name, ranking, leader;
    int points;
  };
  // All of them are on.
  void Announce(const std::vector<Scored>& events) {
    std::vector<MultiplayerEventBoardEntry> board;
    for (auto& [name, ranking, leader, points] : events) {
      MultiplayerEventBoardEntry& entry = board.emplace_back();
      entry.id = name;
      // From yesterday until tomorrow by the server's clock, so the event is on whatever the time
      // of day.
      entry.previewDate = entry.startDate = CurrentGame::ServerTime().AddDays(-1).ToIso();
      entry.endDate = CurrentGame::ServerTime().AddDays(1).ToIso();
      entry.eventType = "Duel Days";
      entry.titleKey = name;
      entry.eventNameForMatchmaking = "Power";
      // Points are counted under this name, and two events with different ones must not share a
      // list.
      entry.eventNameForScores = entry.eventNameForLocalScores = ranking;
      entry.combatsLimit = 10;
    }
    BackendStandIn& staff = game->Outside().backend.WayOf("staff");
    staff.Ask(LoginWithCustomID{"staff"}, {});
    // The player's id is needed to employ him, so the login has to be answered first. A failure
    // leaves just this helper, which is why callers wrap it in ASSERT_NO_FATAL_FAILURE.
    ASSERT_TRUE(PassUntil([&] { return staff.IsSignedIn(); }));
    staff.Server().Employ(staff.PlayerId());
    // Replaces the whole board, so an event that isn't in the new list is taken off it.
    staff.Ask(SetTitleData{MultiplayerEventsController::MULTIPLAYER_EVENTS_BOARD_COLLECTION_NAME, ToJson(board)}, {});
    Pass(0.5);
  }
  // None when it isn't on the board.
  static std::shared_ptr<MultiplayerEvent> Announced(const std::string& id) {
    // Reads the cache alone, so it finds nothing new before the controller has fetched the board.
    for (auto& event : MultiplayerEventsController::Instance->GetCachedEventsFromServer())
      if (event->GetMultiplayerBoardEntryId() == id) return event;
    return nullptr;
  }
};

TEST_F(EventsWindowTest, OfTwoEventsThatCountPointsAtOnceEachHasItsOwnRanking) {
  ASSERT_TRUE(ComesToCityGrown());
  const std::vector<Scored> events{{"Bears", DUEL_SCORES, "Ada", 2000}, {"Wolves", "SeasonPassScore", "Bert", 9000000}};
  ASSERT_NO_FATAL_FAILURE(Announce(events));
  for (auto& [name, ranking, leader, points] : events) {
    // Each leader has a connection of his own and must sign in before he can take a name or send
    // points.
    Backend& other = game->Outside().backend.WayOf(leader);
    other.Ask(LoginWithCustomID{leader}, {});
    other.Ask(ChangeUserName{leader}, {});
    other.Ask(UpdateStatistics{{{ranking, points}}, "IT"}, {});
  }
  QevWindow::CloseAll();
  QevWindow::Of<MultiplayerEventsWindow>().Open();
  for (const Scored& event : events) {
    ASSERT_TRUE(PassUntil([&] { return ScreenReader::Find(event.name).has_value(); }));
    Press(event.name.c_str());
    Press("rankingButton");
    Pass(1);
    // Both loops run over the same vector by reference, so equal addresses mean the same event.
    // Its own leader must be listed and the other one must not.
    for (const Scored& other : events)
      EXPECT_EQ(ScreenReader::Find(other.leader).has_value(), &other == &event) << other.leader << " " << event.name;
    Press(Key::Back);
  }
  QevWindow::Of<QevRankingWindow>().Open();
  // Ends them on the player's side while the ranking window is already open. The list is then
  // empty because they are over, and blaming the connection would mislead.
  for (auto& event : MultiplayerEventsController::Instance->GetCachedEventsFromServer()) event->isAvailable = false;
  Pass(1);
  Press(MultiplayerEventsWindow::EVENT_RANKING);
  Pass(1);
  EXPECT_FALSE(ScreenReader::Find("The ranking needs a connection")) << "they are over";
}

TEST_F(EventsWindowTest, WhoeverFightsInAnEventThatLeavesTheBoardGoesOnInIt) {
  ASSERT_TRUE(ComesToCityGrown());
  ASSERT_NO_FATAL_FAILURE(Announce({{"Bears", DUEL_SCORES, "", 0}}));
  auto& events = *MultiplayerEventsController::Instance;
  events.RetrieveMultiplayerEventsBoardEntries();
  ASSERT_TRUE(PassUntil([] { return Announced("Bears") != nullptr; }));
  // A weak pointer doesn't keep the event alive, so it tells whether the game itself still holds
  // it after the board has lost it.
  std::weak_ptr<MultiplayerEvent> bears = Announced("Bears");
  ASSERT_NO_FATAL_FAILURE(Announce({{"Wolves", DUEL_SCORES, "", 0}}));
  events.RetrieveMultiplayerEventsBoardEntries();
  ASSERT_TRUE(PassUntil([] { return Announced("Bears") == nullptr; }));
  EXPECT_FALSE(bears.expired());
}

TEST_F(EventsWindowTest, WhoeverHasFoughtAsOftenAsAnEventAllowsStillPlacesHisDefence) {
  ASSERT_TRUE(ComesToCityGrown());
  ASSERT_NO_FATAL_FAILURE(Announce({{"Bears", DUEL_SCORES, "", 0}}));
  MultiplayerEventsController::Instance->RetrieveMultiplayerEventsBoardEntries();
  ASSERT_TRUE(PassUntil([] { return Announced("Bears") != nullptr; }));
  // The pointer returned is gone after this statement, and the event lives on through the
  // controller's cache.
  MultiplayerEvent& event = *Announced("Bears");
  // As many wins as fights allowed, which is 10 here, so no further fight is left. Changing the
  // team must still lead away from this window.
  CurrentGame::Multiplayer().FindOrMakeMultiplayerEvent(event.GetName())->winCount = event.combatsLimit;
  QevWindow::CloseAll();
  auto& details = QevWindow::Of<MultiplayerEventDetailWindow>();
  details.Open(event);
  Pass(1);
  Press("changeTeam");
  Pass(1);
  EXPECT_FALSE(details.IsOpened()) << "it leads to the arena";
}
}  // namespace
