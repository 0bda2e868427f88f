/*
 * Keeps the Arena button in step with the connection and counts what waits behind it. Two endless
 * routines start with the button: one asks for new results every minute, the other refreshes its
 * look twice a second. A click refreshes once more and then either opens the events or tells of
 * the missing connection. The badge reads its count from the same two managers.
 */
#include "windows/league/LeagueDoor.h"

#include "data/player/CurrentGame.h"
#include "data/player/GameData.h"
#include "engine/ui/button.h"
#include "online/QevOnlineManager.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/league/MultiplayerManager.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/league/MultiplayerEventInfoWithDifficulty.h"
#include "windows/league/MultiplayerEventsWindow.h"

DESCRIBE(InteligentMultiplayerButton) { type.Base<Component>(); }
DESCRIBE(MultiplayerEventsNotificationBadge) { type.Base<CountingBadge>(); }

namespace {
constexpr float SECONDS_BETWEEN_QUESTIONS = 60;
}  // namespace

void InteligentMultiplayerButton::OnStart() {
  Get<VeltrinButton>()->OnClickEvent.Add(this, &InteligentMultiplayerButton::MpButton_OnClickEvent);
  // The controller is looked up anew in each round, so it may appear or go while the routine runs.
  StartTask([]() -> Routine {
    while (true) {
      MultiplayerEventsController* events = MultiplayerEventsController::Instance;
      if (events && QevOnlineManager::IsOnline()) events->CheckForNewMultiplayerResults();
      co_await Seconds(SECONDS_BETWEEN_QUESTIONS);
    }
  }());
  if (MultiplayerManager* league = MultiplayerManager::Instance; league && !league->WaitingForServer())
    league->RefreshServerData();
  // The button is passed as a parameter, not captured: a coroutine keeps its parameters, while
  // captures would vanish with the temporary lambda.
  StartTask([](InteligentMultiplayerButton* self) -> Routine {
    while (true) {
      self->Refresh();
      co_await Seconds(0.5f);
    }
  }(this));
}

// Without a connection nobody could be led there for the first time.
bool InteligentMultiplayerButton::IsKnownOrOpen() {
  // Counts as known when no tutorial stage is active, when there is no game data, or when that
  // tutorial is completed. Otherwise only starting up or being online shows the button.
  const bool isKnown = !FighterSurroundings::activeTutorialStage || !CurrentGame::gameData ||
                       CurrentGame::gameData->IsTutorialCompleted("MultiplayerCity1Tutorial");
  return isKnown || CurrentGame::isStartingUp || QevOnlineManager::IsOnline();
}

void InteligentMultiplayerButton::Refresh() {
  object->SetActive(MultiplayerManager::HasArena() && IsKnownOrOpen());
  // Whoever comes back is signed in again, which is no lack of a connection.
  const MultiplayerManager* league = MultiplayerManager::Instance;
  // During the start the last value stays, which is true at first, so the button does not flicker
  // to offline.
  if (!CurrentGame::isStartingUp)
    available_ = QevOnlineManager::IsOnline() && league && league->HasData() && !league->WaitingForServer();
  Tile& tile = *Get<Tile>();
  tile.icon = available_ ? "dual-swords" : "offline";
  tile.fill = available_ ? "foot" : "stone";
}

void InteligentMultiplayerButton::MpButton_OnClickEvent(Object&) {
  // The state may be half a second old, so it is read again before deciding.
  Refresh();
  if (available_) return QevWindow::Of<MultiplayerEventsWindow>().Open();
  ErrorMessageManager::Tell({MP_BUTTON_CONNECTION_ERROR_KEY});
}

int MultiplayerEventsNotificationBadge::Count() const {
  int count = 0;
  if (const MultiplayerEventsController* events = MultiplayerEventsController::Instance)
    count = int(events->GetOutdadedEvents().size());
  if (const MultiplayerManager* league = MultiplayerManager::Instance) {
    int seen = MultiplayerEventInfoWithDifficulty::GetSeenScore(), least = league->MinScore();
    // The bool adds at most 1, even if the season has ended and a prize is reached too. With a
    // least score of 50, a seen score of 40 and a present one of 60 it adds 1; with 55 seen and
    // the season still running, nothing.
    count += league->SeasonHasEnded() || (seen < least && league->Score() >= least);
  }
  return count;
}
