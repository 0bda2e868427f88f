#pragma once
#include "services/GamesService.h"
#include "services/standins/StandIn.h"

class GamesServiceStandIn final : public GamesService, public StandIn {
 public:
  using StandIn::StandIn;
  void ReportProgress(std::string achievement, double percent, Reply<bool> done) override {
    WriteDown("ReportProgress", achievement + " " + std::to_string(int(percent)));
    Answer([done](bool works) { done(works); });
  }
  void ShowAchievements() override {
    WriteDown("ShowAchievements");
    onAchievements.Raise();
  }
  Event<> onAchievements;  // a desktop has no list of its own: the game's is shown
};
