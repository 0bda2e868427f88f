#include "flow/states/MultiplayerCombatHandshakeState.h"

#include "core/scenes/QevSceneLoader.h"
#include "core/scenes/SceneSignals.h"
#include "core/texts/VeltrinLocalization.h"
#include "core/trade/Offer.h"
#include "data/enums/MatchDifficulties.h"
#include "data/matches/MatchSnapshot.h"
#include "data/resources/QevResourcesManager.h"
#include "engine/base/log.h"
#include "flow/GameFSM.h"
#include "flow/SceneOperations.h"
#include "rules/league/OpponentSearch.h"
#include "rules/matches/definitions/MultiplayerEvent.h"
#include "windows/common/popups/ErrorMessageManager.h"

namespace {
void GoHome(const char* reason) {
  QevSceneLoader::ForceCanLoad();
  SceneOperations::GoToCityScene();
  if (reason) ErrorMessageManager::Instance().ShowError(VeltrinLocalization::Get(reason));
}

// Looking for another one than the first has its price; the fight's own is paid when it begins.
void StartCombat(const MultiplayerEvent& event, bool isFirst, const std::shared_ptr<MatchSnapshot>& match) {
  if (!isFirst)
    if (auto costs = event.GetCosts(MatchDifficulties::NORMAL); !costs.empty())
      Offer{.cost = costs}.Take("Next Opponent", [] {});
  QevSceneLoader::ForceCanLoad();
  if (!SceneOperations::GoToCombatScene(match)) GoHome("NO_OPPONENT_FOUND");
}
}  // namespace

void MultiplayerCombatHandshakeState::Enter(const FSMParameters& given) {
  GameState::Enter(given);
  auto* event = given.Get<MultiplayerEvent*>("MultiplayerEvent");
  if (!event) {
    Log::Error("[ERROR] This state requires a multiplayer event in the Hashtable with the Key:{0}", "MultiplayerEvent");
    return GoHome(nullptr);
  }
  OpponentWish wish;
  wish.eventId = event->GetName();
  wish.difficulty = given.Get<MatchDifficulties>("matchDifficulty");
  wish.enemyUserId = given.Get<std::string>("enemyUserId");
  wish.revengeOf = given.Get<std::string>("idOfMatchResultSummaryIfRevenge");
  wish.firstCandidate = given.Get<bool>("firstCandidate");
  OpponentSearch::Instance().Find(
      *event, wish, [event = Ref(event), isFirst = wish.firstCandidate](std::shared_ptr<MatchSnapshot> match) {
        if (match && event)
          StartCombat(*event, isFirst, match);
        else
          GoHome("NO_OPPONENT_FOUND");
      });
}

void MultiplayerCombatHandshakeState::Exit(FSMState* nextState) {
  GameState::Exit(nextState);
  OpponentSearch::Instance().Stop();
}
