#pragma once
#include "core/scenes/SceneTransition.h"
#include "engine/world/scenes.h"

// Changes the game's scene behind a transition: the screen is covered, the old scene gives way to an empty one, the new
// one comes, and the cover goes. One change at a time.
class QevSceneLoader : public Component {
 public:
  // False when another change runs or there is no such transition ("transitions/NAME").
  static bool LoadScene(const std::string& nextLevel, bool additive = false,
                        const std::string& transitionName = "DefaultTransition");
  // Additive names join a change that runs, as long as it has not asked for its scenes.
  static bool LoadScene(std::vector<std::string> nextLevels, bool additive = false,
                        const std::string& transitionName = "DefaultTransition");
  static bool CanLoad() { return !ScemeTransitionRunning(); }
  static void ForceCanLoad();  // whatever became of the last change

  static bool ScemeTransitionRunning();
  static bool LoadingScene();  // the scenes themselves are being changed
  static const std::string& NextScene();
  static float TimeSinceLastSceneLoad();  // seconds; near 0 while one loads

  static Event<>& OnPreSceneLoaded();
  static Event<>& OnSceneLoaded();                    // the cover has been told to go
  static Event<const std::string&>& OnSceneFailed();  // the game has no scene then
  DESCRIBED_CLASS(QevSceneLoader)

 private:
  static QevSceneLoader& Host();
  bool PrepareTransition(const std::string& name);
  // Both are called by the transition. A change that was forced to make way is no longer listened to.
  void StartLoading(int change);
  void EndLoading(int change);
  Routine LoadingProcess();
  Routine Load();
  void Finish(const SceneLoad* failed);

  std::vector<std::string> nextScenes_;
  bool additiveLoad_ = false;
  bool isRunning_ = false;
  bool isLoading_ = false;
  int change_ = 0;
  double startedAt_ = 0;
  Ref<SceneTransition> sceneTransition_;
};
