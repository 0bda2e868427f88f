#pragma once
#include <set>

#include "engine/world/component.h"

// What the player hears by himself when he comes home and nothing else is going on: one thing after the other.
class CityGreetings : public Component {
 public:
  static constexpr float AFTER = 0.9f;  // seconds of quiet; a lesson that is due begins sooner
  DESCRIBED_CLASS(CityGreetings)

 protected:
  void OnFrame() override;

 private:
  static bool AskAboutReminders();
  static bool TellEndOfPatronage();
  bool OfferPendingSkills();
  std::set<std::string> offeredSkills_;  // whose, since the game has begun: what can't be shown is not opened for ever
  float quiet_ = 0;
};
