#include "flow/SceneOperations.h"

#include "core/scenes/QevSceneLoader.h"
#include "data/matches/MatchResult.h"
#include "engine/base/log.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"

namespace {
constexpr const char* DEFAULT_TRANSITION = "DefaultTransition";

bool GoTo(const std::string& scene, const char* transition, GameState& nextState, FSMParameters parameters) {
  if (!QevSceneLoader::CanLoad() || !QevSceneLoader::LoadScene(scene, false, transition)) return false;
  parameters.Set("nextState", &nextState);
  GameFSM& game = *GameFSM::Instance;
  game.fsm->ChangeState(&game.loadingState, std::move(parameters));
  return true;
}
}  // namespace

void SceneOperations::GoToCityScene(std::shared_ptr<GameData> city, std::shared_ptr<UserInfo> user) {
  GameFSM& game = *GameFSM::Instance;
  if (bool(city) != bool(user)) Log::Error("One parameter is set but not the two");
  const char* transition = Scenes::Active() == "Splash" ? GameFSM::SPLASH_TRANSITION : DEFAULT_TRANSITION;
  if (!GoTo("City", transition, game.cityState, {{"city", city}, {"user", user}}))
    Log::Warning("[WARNING] Go to city cancelled because there is a loading active");
}

void SceneOperations::GoToCombatScene(std::shared_ptr<MatchSnapshot> match) {
  GoTo(match->scene, DEFAULT_TRANSITION, GameFSM::Instance->combatState, {{"matchSnapshot", match}});
}

void SceneOperations::GoToCombatReplay(std::shared_ptr<MatchResult> result) {
  GoTo(result->matchSnapshot->scene, DEFAULT_TRANSITION, GameFSM::Instance->combatState,
       {{"matchResultReplay", result}});
}

// Fights are not gone back to; the city is.
void SceneOperations::ReturnToPreviousScene() { GoToCityScene(); }

void SceneOperations::EndLoadingScreen() {
  if (auto* cover = World::Get().Find<SceneTransition>()) cover->EndLoadingScreen();
}

bool SceneOperations::IsTransitionAcitve() { return World::Get().Find<SceneTransition>(); }
