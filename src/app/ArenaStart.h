#pragma once
#include "engine/world/component.h"

class CampaignMatch;

// By its name, or by its number from 0.
CampaignMatch& FindMission(const std::string& nameOrNumber);

// Begins the game before the fight of one mission, without the way there. Whoever has no saved game gets a team to
// choose from: healthy, hurt and fallen gladiators. Or the computer has a team of its own there and fights for both
// sides.
class ArenaStart : public Component {
 public:
  static void Begin(const std::string& mission, uint32_t seed, bool isWatched);
  DESCRIBED_CLASS(ArenaStart)

 private:
  Routine Open(CampaignMatch& mission, uint32_t seed, bool isWatched);
};
