#pragma once
#include "core/scenes/SceneSignals.h"
#include "data/enums/ResourceTypes.h"
#include "data/storage/ConversionMode.h"
#include "flow/AccountLink.h"
#include "flow/InitBoostrap.h"
#include "flow/OnlineRecords.h"
#include "flow/SaveConflicts.h"
#include "flow/states/MapStates.h"
#include "flow/states/MultiplayerCombatHandshakeState.h"
#include "flow/states/OnlineInitState.h"
#include "flow/states/SceneStates.h"
#include "flow/states/StartUpStates.h"

struct UserInfo;

ENUM(GameStates, int, None, City, WorldMap, Combat, ClanWars)

// The root of the running game: it stands in the first scene, outlives all others, makes the managers, and owns the
// machine whose states are the steps of the start-up and the scenes.
class GameFSM : public Component {
 public:
  static constexpr int INITIAL_ARMORY_CAPACITY = 5;
  static constexpr int INITIAL_CONSUMABLES_CAPACITY = 5;
  static constexpr const char* SPLASH_TRANSITION = "SplashToGameTransition";
  static constexpr const char* CLOUDS_TRANSITION = "CloudsTransition";
  static constexpr const char* MULTIPLAYER_TRANSITION = "OnlineCombatTransition";
  static constexpr uint64_t MIN_DISK_SPACE = 75000000;
  static Ref<GameFSM> Instance;

  static inline bool needsNoLessons = false;  // the person who plays this run

  // Settings of the first scene.
  std::string gameVersion;
  std::string gamePWD;  // the pass phrase of what is saved
  int compatibilityVersion = 0;
  bool enableTutorial = true;  // new players begin with a fight
  bool enableSaveGame = true;
  bool enableFacebookLogin = true;  // players may sign in with an account that they have elsewhere
  ConversionMode writeMode = ConversionMode::CompressedAndEncrypted;
  bool requireOnlineFirstExecution = false;
  std::vector<std::string> scenesToInitializeOnline;  // a start in any other one stays offline
  std::vector<std::string> scenesToAvoidAutomaticInitialization;
  int hardCoinRewardWhenChangeDefenseTeam = 5;

  InitBoostrap startUp{*this};
  OnlineRecords records{*this};
  SaveConflicts conflicts{*this};
  AccountLink account{*this};

  Ref<FSM> fsm;
  AndroidAskForPermissionsState androidAskForPermissionsState;
  LocalInitState localInitState;
  GraphicsConfigurationState graphicsConfigurationState;
  OnlineInitState onlineInitState;
  CheckCanPlayState checkCanPlayState;
  DownloadContentState downloadContentState;
  FinalInitCallBeforePlayingState finalInitGameState;
  GameGoToBackgroundState goToBackgroundState;
  LoadingState loadingState;
  CityState cityState;
  MapState mapState;
  ClanWarsState clanWarsState;
  DeveloperSceneState developerSceneState;
  CombatState combatState;
  RestartState restartState;
  MultiplayerCombatHandshakeState opponentState;
  Ref<GameState> multiplayerCombatHandshakeState;  // who looks for opponents

  GameState* lastEnteredState = nullptr;  // steps of the start-up do not count
  bool FirstExecution = false;            // nobody has played this game yet
  bool IsExitting = false;                // one scene has been left and the next is not there yet
  std::string currentSceneName;
  // The game was changed by the start-up and is saved at its end.
  static bool RequireSaveAfterInit;

  bool LastEnteredStateIsEqualTo(const FSM::FSMState& state) const;
  GameStates ActualGameStateBasedOnCurrentScene();
  GameState* GetStateOfScene(const std::string& sceneName);  // none for a scene that is only passed through
  bool AvoidsInitialization() const;                         // in this scene
  static bool IsTutorialActive();
  bool IsAtRest() const;  // at home or on the map with nothing under way; windows may be open
  // Nothing else wants the player there: a good moment to tell or ask him something.
  bool IsQuiet() const;
  static bool ThereIsSpaceAvailable();
  void TryAgain() { startUp.RestartGame(); }  // for buttons

  void HandleOnResourcesModified(ResourceTypes resource, int oldQuantity, int newQuantity, Object* source);

  DESCRIBED_CLASS(GameFSM)

 protected:
  void OnCreate() override;
  void OnPause(bool paused) override;

 private:
  void SetUp();
  void FulfilWishes();  // of rooms that know no other scene
  void MakeMachine();
  void Resume();
  bool isSetup_ = false;
};
