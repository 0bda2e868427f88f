#pragma once
#include "data/items/ConsumableItemData.h"

class ConsumableItemPrefab;
struct FighterData;

// A potion, manual or story that the player could use on a gladiator.
struct ConsumableChoice {
  std::shared_ptr<ConsumableItemData> item;
  const ConsumableItemPrefab* kind = nullptr;
  std::string refusal;  // a key; empty: it can be used now

  // What can be used first: healing, training, experience, the smaller ones before the larger. Boosters are not for one
  // gladiator.
  static std::vector<ConsumableChoice> GetAll(FighterData& fighter);
};
