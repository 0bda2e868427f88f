#pragma once
#include "engine/base/date.h"

struct FighterData;
struct MultiplayerEventData;

// Who defends the player's city while others attack it in an event.
struct Defence {
  static constexpr size_t WHOLE = 3;           // gladiators
  static inline int rewardForTheFirstOne = 5;  // amethysts, in each season
  using Team = std::vector<std::shared_ptr<FighterData>>;

  // In the order of placement; those who have left the school are missing.
  static Team Of(const MultiplayerEventData& placed);
  // Attackers meet it as strong as it is now, until the event ends.
  static void Tell(const MultiplayerEventData& placed, DateTime ends);
};
