#pragma once
#include "data/items/ChestReward.h"

// A present as messages and prizes name it: so many of something of one type.
struct Gift {
  std::string type;
  std::string name;
  int quantity = 0;
  std::string chestPath;
  std::string ToString() const;
  DESCRIBED(Gift)
};

// What the body of a message with a present holds, as JSON.
struct GiftContent {
  std::vector<Gift> concreteGifts;
  ChestReward::ChestRewardInfo chestReward;
  std::string chestModelPath;
  DESCRIBED(GiftContent)
};
