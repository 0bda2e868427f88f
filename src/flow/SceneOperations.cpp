/*
 * Takes the game from one scene to another. The public methods choose a scene name, a transition
 * and the data for the state to come, and GoTo checks the scene, starts loading it and puts the
 * state machine into loadingState. A refusal at any step comes back as false. The jumps reach the
 * states through GameFSM::Instance, so it must exist before they are called.
 */
#include "flow/SceneOperations.h"

#include "core/scenes/QevSceneLoader.h"
#include "data/matches/MatchResult.h"
#include "data/player/CurrentGame.h"
#include "data/pvp_events/MatchResultSummary.h"
#include "engine/base/log.h"
#include "engine/files/assets.h"
#include "engine/world/world.h"
#include "flow/GameFSM.h"
#include "rules/gladiators/FighterSurroundings.h"
#include "rules/league/MultiplayerEventsController.h"
#include "rules/matches/definitions/SerializableChainedMatch.h"
#include "rules/matches/factory/MatchsFactory.h"
#include "windows/common/popups/ErrorMessageManager.h"

namespace {
constexpr const char* DEFAULT_TRANSITION = "DefaultTransition";
constexpr const char* FIRST_COMBATS = "Matches/CampaignMatches/";

// The state changes only after the loader has accepted the scene, so a refused jump leaves the
// state machine as it was. The target state and its entry data travel as parameters of
// loadingState.
bool GoTo(const std::string& scene, const char* transition, GameState& nextState, FSMParameters handedOver = {}) {
  if (!SceneOperations::CanGoTo(scene) || !QevSceneLoader::LoadScene(scene, false, transition)) return false;
  GameFSM& game = *GameFSM::Instance;
  game.fsm->ChangeState(&game.loadingState, {.nextState = &nextState, .handedOver = std::move(handedOver)});
  return true;
}
bool GoToCombat(const std::string& scene, const char* transition, CombatState::Entry entry) {
  return GoTo(scene, transition, GameFSM::Instance->combatState, FSMParameters(std::move(entry)));
}

// The maps lie above the clouds over the city.
const char* FromCity() {
  GameFSM& game = *GameFSM::Instance;
  return game.fsm->GetCurrentState() == &game.cityState ? GameFSM::CLOUDS_TRANSITION : DEFAULT_TRANSITION;
}
const char* ToCity() {
  GameFSM& game = *GameFSM::Instance;
  const FSM::FSMState* from = game.fsm->GetCurrentState();
  // Splash is told by the active scene and comes before the states, so it wins whatever state the
  // machine is in.
  if (Scenes::Active() == "Splash") return GameFSM::SPLASH_TRANSITION;
  return from == &game.mapState || from == &game.clanWarsState ? GameFSM::CLOUDS_TRANSITION : DEFAULT_TRANSITION;
}
}  // namespace

// The loader is asked first: while it is busy the answer is a quiet false, and only a missing or
// empty name is logged as an error. "City" is looked up as "scenes/City".
bool SceneOperations::CanGoTo(const std::string& scene) {
  if (!QevSceneLoader::CanLoad()) return false;
  bool exists = !scene.empty() && Assets::Exists("scenes/" + scene);
  if (!exists) Log::Error("[ERROR] There is no scene {0}", scene);
  return exists;
}

// Two nulls mean the player's own city, two values a visit to another player's. The pair belongs
// together, as both go into one entry for cityState.
bool SceneOperations::GoToCityScene(std::shared_ptr<GameData> city, std::shared_ptr<UserInfo> user) {
  if (bool(city) != bool(user)) Log::Error("One parameter is set but not the two");
  bool goes = GoTo("City", ToCity(), GameFSM::Instance->cityState, FSMParameters(CityState::Entry{city, user}));
  if (!goes) Log::Warning("[WARNING] Go to city cancelled because there is a loading active");
  return goes;
}

bool SceneOperations::GoToMapScene() { return GoTo("WorldMap", FromCity(), GameFSM::Instance->mapState); }
bool SceneOperations::GoToClanWarsScene() { return GoTo("ClanWarsMap", FromCity(), GameFSM::Instance->clanWarsState); }
bool SceneOperations::GoToDeveloperScene() {
  return GoTo("DeveloperScene", DEFAULT_TRANSITION, GameFSM::Instance->developerSceneState);
}

// The match must not be null, since the scene is read from it before anything is checked.
bool SceneOperations::GoToCombatScene(std::shared_ptr<MatchSnapshot> match, bool exploreMode) {
  return GoToCombat(match->scene, DEFAULT_TRANSITION, {.matchSnapshot = match, .exploreMode = exploreMode});
}

// The scene comes from the snapshot inside the result, so both must be set. The entry carries only
// the result, which marks the fight as a replay.
bool SceneOperations::GoToCombatReplay(std::shared_ptr<MatchResult> result) {
  return GoToCombat(result->matchSnapshot->scene, DEFAULT_TRANSITION, {.matchResultReplay = result});
}

bool SceneOperations::GoToFirstCombat() {
  std::string name = FighterSurroundings::HasOrders() ? "FirstCombatMissionWithOrders" : "FirstCombatMissionNoOrders";
  // Folder and file share one name, as in
  // "Matches/CampaignMatches/FirstCombatMissionNoOrders/FirstCombatMissionNoOrders". If the match
  // can't be loaded or no snapshot comes of it, the answer is false and no jump is tried.
  const BaseMatch* first = BaseMatch::LoadBaseMatchFromResources(FIRST_COMBATS + name + "/" + name);
  auto match = first ? MatchsFactory::GenerateMatchSnapshot(*first, MatchDifficulties::NORMAL, true) : nullptr;
  if (!match) return false;
  const char* transition = Scenes::Active() == "Splash" ? GameFSM::SPLASH_TRANSITION : DEFAULT_TRANSITION;
  return GoToCombat(match->scene, transition, {.matchSnapshot = match});
}

bool SceneOperations::GoToSinglePlayerEventCombat(std::shared_ptr<SerializableChainedMatch> event, int stageIndex) {
  const SerializableChainedMatch::Stage* stage = event->GetStage(stageIndex);
  // An index without a stage gives null, and the && then returns false before the scene is read.
  return stage && GoToCombat(stage->scene, DEFAULT_TRANSITION, {.singlePlayerEvent = event, .stageIndex = stageIndex});
}

bool SceneOperations::GoToMultiplayerCombat(MultiplayerEvent& event, MatchDifficulties difficulty,
                                            const std::string& enemyUserId, const std::string& revengeOf,
                                            bool firstCandidate) {
  // This state is held by pointer and may be null, so it is checked before GoTo takes a reference
  // to it. The jump leads to the scene "Empty", and the details of the search go along in the
  // entry.
  GameState* handshake = GameFSM::Instance->multiplayerCombatHandshakeState;
  if (!handshake) {
    Log::Error("[ERROR] Nobody looks for other players to fight");
    return false;
  }
  return GoTo("Empty", GameFSM::MULTIPLAYER_TRANSITION, *handshake,
              FSMParameters(MultiplayerCombatHandshakeState::Entry{
                  event, {event.GetName(), difficulty, enemyUserId, revengeOf, firstCandidate}}));
}

bool SceneOperations::GoToRevengeCombat(const MatchResultSummary& summary) {
  MultiplayerEvent* event = MultiplayerEventsController::Instance->Find(summary.eventId);
  if (!event) return false;
  // An empty reason means that the event can be played now; any other text is shown to the player.
  // The revenge is aimed at the attacker of the summary, whose own id goes along as revengeOf.
  std::string reason = event->CanBePlayed(CurrentGame::ServerTime());
  if (reason.empty())
    return GoToMultiplayerCombat(*event, summary.difficulty, summary.attacker.playerId, summary.GetId(), true);
  ErrorMessageManager::Tell({reason});
  return false;
}

// Fights are not gone back to, and neither is what was before the first scene; the city is.
void SceneOperations::ReturnToPreviousScene() {
  const std::string& previous = GameFSM::Instance->loadingState.PreviousScene;
  bool goes = previous == "WorldMap"         ? GoToMapScene()
              : previous == "ClanWarsMap"    ? GoToClanWarsScene()
              : previous == "DeveloperScene" ? GoToDeveloperScene()
                                             : false;
  // Also reached when one of the jumps above was refused, so the city is tried as the last resort.
  if (!goes) GoToCityScene();
}

// Does nothing when no transition is there.
void SceneOperations::EndLoadingScreen() {
  if (auto* cover = World::Get().Find<SceneTransition>()) cover->EndLoadingScreen();
}

// A transition counts as active for as long as its object is found in the world.
bool SceneOperations::IsTransitionAcitve() { return World::Get().Find<SceneTransition>(); }
