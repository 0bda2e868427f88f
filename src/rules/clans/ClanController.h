#pragma once
#include "data/player/PlayersOwn.h"
#include "data/social/OnlineMessage.h"
#include "engine/world/component.h"
#include "services/UnderWay.h"

// Keeps the player's clan as it is on the server: asked for in every new scene, and again from time to time.
class ClanController : public Component {
 public:
  static inline Ref<ClanController> Instance;
  static inline PlayersOwn<std::vector<OnlineMessage>> untold;  // letters about him that he has not heard of
  DESCRIBED_CLASS(ClanController)
  void Refresh();

 protected:
  void OnCreate() override;
  void OnFrame() override;

 private:
  void Hear(bool isKnown, const std::string& clanOfCity);
  std::string playerId_;      // whose clan is asked for
  PlayersOwn<bool> isKnown_;  // the server has answered
  PlayersOwn<double> next_;   // by the screen's clock
  UnderWay isAsking_;
};
