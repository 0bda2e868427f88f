/*
 * Describes the ranking tab for events that count points. Both the test whether the tab is open
 * and the request for its rows look the event up anew, so neither relies on one that may have
 * ended in between. The rows come from the event's own leaderboard, along with the player's
 * recorded score.
 */
#include "data/player/CurrentGame.h"
#include "data/player/MultiplayerRecords.h"
#include "online/QevOnlineManager.h"
#include "rules/league/LeagueEvent.h"
#include "rules/league/MultiplayerEventsController.h"
#include "windows/league/MultiplayerEventsWindow.h"
#include "windows/rivals/RankingTab.h"

namespace {
// The event that counts points and has begun, while the Arena still shows it. Of several, the one whose ranking was
// wanted last.
const ScoredEvent* FindScoredEvent() {
  DateTime now = CurrentGame::ServerTime();
  const ScoredEvent* found = nullptr;
  // The first event that fits is taken, and a later one replaces it only if its name is
  // rankedEvent. With A before B, B is found if it was wanted last, and A in any other case.
  for (const MultiplayerEvent* event : MultiplayerEventsWindow::ListEvents())
    if (auto* scored = dynamic_cast<const ScoredEvent*>(event))
      if (EventStanding::Of(*event, now).phase != EventStanding::Phase::Preview)
        if (!found || event->GetName() == MultiplayerEventsWindow::rankedEvent) found = scored;
  return found;
}

const RankingTab duelsTab{{.name = MultiplayerEventsWindow::EVENT_RANKING,
                           .order = 6,
                           .icon = "event",
                           .label = "DUEL_DAYS",
                           .isOpen = [] { return FindScoredEvent() != nullptr; },
                           .ask =
                               [](auto answer) {
                                 constexpr int SHOWN_PLAYERS = 100;
                                 const ScoredEvent* event = FindScoredEvent();
                                 // The asker still gets an answer, with no rows, and is not left
                                 // waiting.
                                 if (!event) return answer(true, {});  // it has ended meanwhile
                                 const std::string& board = event->rankingLeaderboard.leaderboardName;
                                 auto record = CurrentGame::Multiplayer().SearchMultiplayerEvent(event->GetName());
                                 // A player without a record for this event is sent with a score
                                 // of 0.
                                 QevOnlineManager::Instance->GetEventLeaderboard(
                                     board, record ? record->GetScore1(true) : 0, SHOWN_PLAYERS, answer);
                               }}};
}  // namespace
