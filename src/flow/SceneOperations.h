#pragma once
#include "engine/standard.h"

class GameState;
class MultiplayerEvent;
enum class MatchDifficulties : int32_t;
struct GameData;
struct MatchResult;
struct MatchResultSummary;
struct MatchSnapshot;
struct SerializableChainedMatch;
struct UserInfo;

// The only way from scene to scene. Whoever can't go stays where he is, and gets false: while another change runs, and
// where there is no such scene.
class SceneOperations {
 public:
  static bool CanGoTo(const std::string& scene);

  // The player's own city, or that of another player with its profile.
  static bool GoToCityScene(std::shared_ptr<GameData> spectatingCity = nullptr,
                            std::shared_ptr<UserInfo> userSpectating = nullptr);
  static bool GoToMapScene();
  static bool GoToClanWarsScene();
  static bool GoToDeveloperScene();

  static bool GoToCombatScene(std::shared_ptr<MatchSnapshot> matchSnapshot, bool exploreMode = false);
  static bool GoToCombatReplay(std::shared_ptr<MatchResult> matchResult);
  static bool GoToFirstCombat();  // that a new player learns in
  static bool GoToSinglePlayerEventCombat(std::shared_ptr<SerializableChainedMatch> singlePlayerEvent, int stageIndex);
  // Against a player who is looked for on the way. A revenge is told from whom.
  static bool GoToMultiplayerCombat(MultiplayerEvent& multiplayerEvent, MatchDifficulties matchDifficulty,
                                    const std::string& enemyUserId = "",
                                    const std::string& idOfMatchResultSummaryIfRevenge = "",
                                    bool firstCandidate = false);
  static bool GoToRevengeCombat(const MatchResultSummary& summary);

  static void ReturnToPreviousScene();

  static void EndLoadingScreen();  // the new scene can be seen
  static bool IsTransitionAcitve();
};
