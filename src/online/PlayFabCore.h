#pragma once
#include "engine/world/component.h"
#include "online/AuthenticateRequest.h"

struct NewsItem;

// What the server may switch for all players alike, with how it stands until the server has been asked; and who is
// signed in. It outlives a new start of the game.
class PlayFabCore : public Component {
 public:
  static inline Ref<PlayFabCore> Instance;

  bool enableLocalNotifications = false;  // reminders while the game is closed
  bool enableHeroRent = false;            // new players may try heroes for some days
  std::shared_ptr<NewsItem> news;         // none when there are none

  AuthenticateRequest authRequest;
  SignInKind newestAccount = SignInKind::Identity;  // goes before another that is signed in too
  // It is settled whether the city on the device or the one on the server goes on. Nothing is uploaded before.
  bool _alreadyChecked = false;
  bool simulateFirstTime = false;  // for developers: ask which of the two it is
  DESCRIBED_CLASS(PlayFabCore)

 protected:
  void OnCreate() override { Instance = this; }
};
