#pragma once
#include "data/enums/Rarity.h"

// "Gold Reward 160" or "Statues/Fighter_Statue_Wood 1 R3": how files write so many of something. Without a rarity,
// NONE.
struct AmountText {
  std::string what;
  int quantity = 0;
  Rarity rarity = Rarity::NONE;
  static std::optional<AmountText> Read(std::string_view text);
};
