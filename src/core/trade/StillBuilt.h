#pragma once
#include "core/trade/Refusal.h"

// What builders do to a building that the player needs.
struct BuildersWork {
  std::string building;  // its name, with the time that they still take
  bool isDone = false;   // he only has to tap it
  // By the key of its name; of several, the one that is ready first.
  static std::optional<BuildersWork> On(const std::string& nameKey);
  Refusal WhyNotYet() const;
};

// Why the player can't use it: builders are at work, or else what he would be told without them.
Refusal StillBuilt(const std::string& nameKey, Refusal otherwise);
