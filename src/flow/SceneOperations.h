#pragma once
#include "engine/standard.h"

class GameState;
struct GameData;
struct MatchResult;
struct MatchSnapshot;
struct UserInfo;

// The only way from scene to scene. Nothing happens while another change runs.
class SceneOperations {
 public:
  // The player's own city, or that of another player with its profile.
  static void GoToCityScene(std::shared_ptr<GameData> spectatingCity = nullptr,
                            std::shared_ptr<UserInfo> userSpectating = nullptr);
  static void GoToCombatScene(std::shared_ptr<MatchSnapshot> matchSnapshot);
  static void GoToCombatReplay(std::shared_ptr<MatchResult> matchResult);
  static void ReturnToPreviousScene();

  static void EndLoadingScreen();  // the new scene can be seen
  static bool IsTransitionAcitve();
};
