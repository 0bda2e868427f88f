/*
 * Looks for an opponent and leads to the arena, or back to the city when nobody is found, the
 * price can't be met or the fight can't be opened. Enter starts the search, and the callback takes
 * the way from there. Leaving the state stops the search, so that it doesn't run on while the
 * player is elsewhere.
 */
#include "flow/states/MultiplayerCombatHandshakeState.h"

#include "core/scenes/QevSceneLoader.h"
#include "core/trade/Offer.h"
#include "data/enums/MatchDifficulties.h"
#include "data/matches/MatchSnapshot.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "online/QevOnlineManager.h"
#include "rules/league/OpponentSearch.h"
#include "windows/common/popups/ErrorMessageManager.h"
#include "windows/league/LeagueDoor.h"

namespace {
constexpr double LONGEST_WAY = 60;  // seconds

// Messages go with their scene, so this one waits for the city.
Routine SayAtHome(const char* reason) {
  Wait arrived = Until([] { return !SceneOperations::IsTransitionAcitve(); }, LONGEST_WAY);
  co_await arrived;
  ErrorMessageManager::Tell({reason});
}

void GoHome(const char* reason) {
  QevSceneLoader::ForceCanLoad();
  SceneOperations::GoToCityScene();
  // Run by GameFSM and not tied to this state, which is left on the way to the city while the
  // message still waits.
  if (reason) GameFSM::Instance->StartTask(SayAtHome(reason));
}

// Looking for another one than the first has its price; the fight's own is paid when it begins.
void StartCombat(const MultiplayerEvent& event, bool isFirst, const std::shared_ptr<MatchSnapshot>& match) {
  Offer search{.cost = event.GetCosts(MatchDifficulties::NORMAL)};
  // The first opponent is free, and so is the search in an event without costs.
  bool hasPrice = !isFirst && !search.cost.empty();
  if (hasPrice && !search.CanBeTaken()) return GoHome("NEED_RESOURCES_COMBAT_ERROR");
  QevSceneLoader::ForceCanLoad();
  if (!SceneOperations::GoToCombatScene(match)) return GoHome("NO_OPPONENT_FOUND");
  // Taken once the way to the arena has begun, so that a match that can't be opened costs nothing.
  if (hasPrice) search.Take("Next Opponent", [] {});
}
}  // namespace

void MultiplayerCombatHandshakeState::Enter(const FSMParameters& given) {
  GameState::Enter(given);
  auto [event, wish] = given.Get<Entry>();
  if (!event) {
    Log::Error("[ERROR] Nobody said for which event an opponent is looked for");
    return GoHome(nullptr);
  }
  // The callback holds its own event and isFirst, as the locals of Enter may be gone when it
  // comes. Without a match, the reason given depends on whether there is a connection.
  OpponentSearch::Instance().Find(
      *event, wish, [event = event, isFirst = wish.firstCandidate](std::shared_ptr<MatchSnapshot> match) {
        if (match && event) return StartCombat(*event, isFirst, match);
        GoHome(QevOnlineManager::IsOnline() ? "NO_OPPONENT_FOUND"
                                            : InteligentMultiplayerButton::MP_BUTTON_CONNECTION_ERROR_KEY);
      });
}

void MultiplayerCombatHandshakeState::Exit(FSMState* nextState) {
  GameState::Exit(nextState);
  OpponentSearch::Instance().Stop();
}
