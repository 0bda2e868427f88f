#pragma once
#include "engine/base/event.h"

struct UserInfo;

// What the game's flow tells every room of the scene that runs, and what they ask of it.
struct SceneSignals {
  static inline Event<const UserInfo&> SceneInitialized;  // with whose scene it is
  static inline Event<> SceneExit;                        // a scene change has begun
  static inline Event<> WantsHome;                        // who looked at another player's city goes back
};
