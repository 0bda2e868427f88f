#pragma once
#include "engine/world/component.h"

// Looks once a second whether the player is where the game takes him to be. Where they part for good, such as after a
// scene that could not be loaded, the game starts anew instead of standing still.
class SceneAndGameFSMStateChecker : public Component {
 public:
  static constexpr int MAX_ERRORS_ALLOWED = 5;
  static bool IsSceneOKWithCurrentState(const std::string& sceneName);
  DESCRIBED_CLASS(SceneAndGameFSMStateChecker)

 protected:
  void OnEnable() override;

 private:
  void Check();
  int numberOfErrors = 0;
};
