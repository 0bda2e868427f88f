#pragma once
#include "engine/world/component.h"

// What the server may switch for all players alike, with how it stands until the server has been asked.
class PlayFabCore : public Component {
 public:
  static inline Ref<PlayFabCore> Instance;

  bool enableLocalNotifications = false;  // reminders while the game is closed
  DESCRIBED_CLASS(PlayFabCore)

 protected:
  void OnCreate() override { Instance = this; }
};
