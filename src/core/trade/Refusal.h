#pragma once
#include "engine/standard.h"

// Why the player can't have something now: the key of a text and what fills its gaps. Empty when nothing is against it.
struct Refusal {
  std::string key;
  std::vector<std::string> values;  // in the player's language
  explicit operator bool() const { return !key.empty(); }
  std::string Text() const;  // in the player's language
};
