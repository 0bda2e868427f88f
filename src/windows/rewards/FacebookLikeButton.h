#pragma once
#include "engine/base/event.h"
#include "engine/world/component.h"

class Text;
class VeltrinButton;

// Invites the player to the game's page on a social network, with a present for the first visit. Gone after that.
class FacebookLikeButton : public Component {
 public:
  static constexpr const char* INTERNET_CONNECTION_ERROR_KEY = "INTERNET_CONNECTION_ERROR";
  static constexpr int DEFAULT_REWARD_IF_NOT_CONFIGURED = 50;
  std::string page;  // its address
  int hardCoinsReward = -1;
  Event<> OnPressed;  // before anything comes of it
  DESCRIBED_CLASS(FacebookLikeButton)

  int GetHardcoinsReward() const;
  void SetHardcoinsReward(int hardCoins) { hardCoinsReward = hardCoins; }

 protected:
  void OnCreate() override;
  void OnEnable() override;

 private:
  void HandleOnClick(Object&);
  Ref<VeltrinButton> facebookLikeVeltrinButton;
};
